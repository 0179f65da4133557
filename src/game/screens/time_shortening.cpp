// Dialogs that finish something now instead of later, for diamonds.
#include "game/common/app_data.h"
#include "game/common/currency.h"
#include "game/common/number_text.h"
#include "game/economy/costs.h"
#include "game/economy/define.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/view/library_texts.h"

namespace game {

// Builds the question together with its answer. The answer captures its values by copy, because it
// runs after this function has returned.
SubFormRef MakeTimeShorteningDialog(std::string_view text, int cost,
                                    std::function<int64_t()> getRemainingTimeSeconds,
                                    std::function<void()> execute, bool isReconfirmation) {
    constexpr int kDear = 1000;  // asks again before a price like this
    auto answer = [=](int button) {
        if (button != 1) return;
        // The remaining time is asked for at the moment of the answer, as it may have run down
        // while the dialog was open. At or below the minimum the work finishes without payment.
        if (getRemainingTimeSeconds() <= Define::MIN_TIME_SHORTENING_SECOND) {
            AppData::Push(MakeDialog("ダイヤを消費しませんでした"));
            execute();
        } else if (cost >= kDear && !isReconfirmation) {
            // Opens the same question once more with isReconfirmation set, so the second yes goes
            // on to the payment. A cost of 999 is paid at once, while 1000 asks twice.
            AppData::Push(MakeTimeShorteningDialog(
                AppData::LT("時間短縮にダイヤ<0>個<br>消費しますか？", cost), cost,
                getRemainingTimeSeconds, execute, true));
        } else if (AppData::PayCost({cost, AppData::CURRENCY_COIN, 0})) {
            // Runs only after PayCost has reported success.
            execute();
        }
    };
    return MakeDialog(
        text,
        fmt::format("{}\t<po=lm><pic=money>{}&<po=rm><bo=fefefe>{}</bo>", AppData::LT("いいえ"),
                    Lib::NumToPic(cost, "num_m_02"), AppData::LT("使用")),
        answer);
}

}  // namespace game
