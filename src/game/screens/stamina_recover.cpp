/*
 * Checks whether there is enough energy for an action and otherwise offers a way to get more.
 * HasStaminaFor answers at once, so the caller gets false even if the player refills in the dialog
 * that it opens, and the action has to be started again.
 */
#include "game/common/app_data.h"
#include "game/common/currency.h"
#include "game/common/sound.h"
#include "game/data/param.h"
#include "game/economy/costs.h"
#include "game/economy/holdings.h"
#include "game/economy/stamina_system.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/view/library_texts.h"
#include "game/view/toast.h"
#include "language/language.h"

namespace game {

// Offers the energy that waits in the pumps, or all that fits for diamonds.
SubFormRef MakeStaminaRecoverDialog(std::string_view text, int cost) {
    enum { kCollect, kBuy };
    // AddStamina returns what did not fit. With a maximum of 100 and 30 in the bar, 30 are left
    // over and the refill counts; with a full bar all 100 are left over, and false makes the
    // payment return the diamonds.
    auto fill = [] {
        int most = AppData::GetMaxStamina();
        if (AppData::AddStamina(most) >= most) return false;  // there was no room at all
        AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2);
        return true;
    };
    // Captures copies, because the dialog answers after this function has returned.
    auto answer = [cost, fill](int button) {
        if (button == kCollect)
            Worlds::Instance().Main.system<StaminaSystem>().CollectStaminaFromAllFacilities();
        else if (button == kBuy && !AppData::CheckCoin(cost))
            AppData::ExecNotEnoughEvent(AppData::CURRENCY_COIN);
        else if (button == kBuy)
            AppData::Push(CreatePayCost(fill, {{cost, AppData::CURRENCY_COIN, 0}}));
    };
    return MakeDialog(
        "<pic=stamina><br>" + Language::LT(text),
        fmt::format("回収する\t<po=lm><pic=money>{}", Lib::NumToPic(cost, "num_m_02")), answer);
}

bool HasStaminaFor(int cost) {
    if (AppData::CheckStamina(cost)) return true;
    // With a full bar, a refill cannot help: a cost of 120 is beyond a maximum of 100. So there is
    // a short message instead of an offer.
    if (AppData::GetStamina() >= AppData::GetMaxStamina()) {
        Toast::Clear();
        Toast::Add(Language::LT("<0>が不足しています", "<pic=stamina>"), Toast::COLOR_AQUA);
    } else {
        AppData::Push(MakeStaminaRecoverDialog(
            Language::LT("<0>が不足しています。<br>最大まで回復します",
                         Language::LT(Param::Names[Param::Stamina])),
            Worlds::Instance().Main.system<StaminaSystem>().CalcRecoverCost()));
    }
    return false;
}

}  // namespace game
