/*
 * Works out how a price will be paid, asks if diamonds have to stand in for something, and then
 * takes everything in one go. The first update splits the summed costs into `bill_`, what will be
 * taken, and `missing_`, what diamonds replace. Nothing leaves the player until Pay, which runs
 * directly if nothing is missing and otherwise after the player agrees in Offer. Refuse and
 * Decline end the form without payment.
 */
#include <algorithm>

#include "base/list_util.h"
#include "game/common/currency.h"
#include "game/common/number_text.h"
#include "game/data/event_data.h"
#include "game/data/param.h"
#include "game/economy/costs.h"
#include "game/economy/stamina_system.h"
#include "game/ecs/world.h"
#include "game/progress/event_scripts.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/view/library_texts.h"

namespace game {
namespace {

std::string InDigits(int coins) { return Lib::NumToPic(coins, "num_m_02"); }
std::string Amount(int pointType, int value) {
    return fmt::format("<pic={}>{}", Param::PicKeys[pointType], value);
}

// Takes a price that can have several currencies. If one is missing, diamonds can replace it, and
// the player is asked. The screen shows nothing but its questions.
class PayCost final : public SubForm {
  public:
    PayCost(std::function<bool()> buy, std::vector<Cost> costs)
        : SubForm({.type = TYPE_PAY_COST, .right = SOFT_NONE, .window = WINDOW_NONE}),
          buy_(std::move(buy)),
          costs_(std::move(costs)) {}

  private:
    void OnUpdate() override {
        // Later updates return here, so the bill is built only once.
        if (std::exchange(asked_, true)) return;
        for (const Cost& cost : Sum(costs_)) {
            if (AppData::CheckCost(cost)) {
                Charge(cost);
            } else if (AppData::IsPaidInCoins(cost)) {
                // Diamonds cannot be replaced by diamonds, so a lack of them ends the purchase.
                return Refuse(AppData::CURRENCY_COIN);
            } else {
                int held = AppData::GetHeld(cost);
                // With a price of 100 and 60 held, 40 are missing. If those convert to 4 diamonds,
                // the bill gets 4 diamonds and the 60 held.
                Cost missing{cost.Value - held, cost.Currency, cost.PointType};
                int coins = AppData::CalcCostSubstituteCoin(missing.Value, cost);
                // A negative result means that diamonds cannot replace this currency. Leaving in
                // the middle of the loop is fine, since the bill has only been written, not paid.
                if (coins < 0) return Refuse(cost.Currency);
                substitute_ += coins;
                Charge({coins, AppData::CURRENCY_COIN, 0});
                Charge({held, cost.Currency, cost.PointType});
                missing_.push_back(missing);
            }
        }
        missing_.empty() ? Pay() : Offer();
    }

    // Adds up the costs of each currency. Otherwise two costs could each be affordable but not both
    // together.
    static std::vector<Cost> Sum(const std::vector<Cost>& costs) {
        std::vector<Cost> sums;
        for (Cost cost : costs) {
            if (cost.Currency == AppData::CURRENCY_POINT && cost.PointType == Param::Coin)
                cost.Currency = AppData::CURRENCY_COIN;
            // Both fields have to match, so points of different types stay separate sums.
            Cost* same = Search(sums, [&](const Cost& other) {
                return other.Currency == cost.Currency && other.PointType == cost.PointType;
            });
            if (same)
                same->Value += cost.Value;
            else
                sums.push_back(cost);
        }
        return sums;
    }

    // Only notes the cost. `coins_` grows with diamonds that are part of the price as well as with
    // those that replace something.
    void Charge(const Cost& cost) {
        bill_.push_back(cost);
        if (AppData::IsPaidInCoins(cost)) coins_ += cost.Value;
    }

    void Offer() {
        std::string list, most;
        for (const Cost& cost : missing_) {
            int type = AppData::PointTypeOf(cost), room = AppData::GetMaxPoint(type);
            list += Amount(type, cost.Value) + " ";
            // Held plus missing is the full price. If the store takes 500 and the price is 800,
            // saving up cannot help, so the text advises a bigger store.
            if (cost.Currency == AppData::CURRENCY_POINT &&
                room < AppData::GetHeld(cost) + cost.Value)
                most += (most.empty() ? "" : " ") + Amount(type, room);
        }
        std::string text = AppData::LT("<0><br>が不足しています", list) +
                           fmt::format("<br><pic=money>{}",
                                       AppData::LT("<0> で実行します", InDigits(substitute_)));
        if (!most.empty()) text += "<br>" + AppData::LT("倉は<0>まで。倉を増やそう", most);
        int waiting = world_->system<StaminaSystem>().CountWaitingStamina();
        if (waiting > 0 && Contains(missing_, AppData::CURRENCY_STAMINA, &Cost::Currency))
            text += "<br>" + AppData::LT("街に<pic=stamina><0>あります", waiting);
        AskForCoins(text, substitute_, [this] {
            // The check in OnUpdate saw only the diamonds in the price itself. With 50 there and
            // 20 as a substitute, 70 are needed, which is tested here. A total above 999 is asked
            // about a second time.
            if (AppData::GetCoin() < coins_)
                Refuse(AppData::CURRENCY_COIN);
            else if (coins_ > 999)
                AskForCoins(AppData::LT("ダイヤ<0>個<br>消費しますか？", coins_), coins_,
                            [this] { Pay(); });
            else
                Pay();
        });
    }

    void AskForCoins(const std::string& text, int coins, std::function<void()> yes) {
        Ask(
            text, std::move(yes), [this] { Decline(); },
            fmt::format("{}\t<po=lm><pic=money>{}&<po=rm><bo=fefefe>{}</bo>", "いいえ",
                        InDigits(coins), AppData::LT("使用")));
    }

    // If the player does not want to pay with diamonds, an event explains where to get the missing
    // thing. It is shown only once for each thing.
    void Decline() {
        Pop();
        for (const Cost& cost : missing_) {
            int type = AppData::PointTypeOf(cost);
            if (type < Param::Grass || type > Param::Stamina) continue;
            if (AppData::GetPoint(type) >= AppData::GetMaxPoint(type)) continue;  // no room for it
            // The event number is counted from the point type, so these events have to keep the
            // order of the types in Param. The return limits a refusal to one event.
            int advice = type == Param::Stamina ? int(EVENT_STAMINA_NOT_ENOUGH)
                                                : EVENT_MONEY_NOT_ENOUGH + type;
            if (AppData::IsFirstExecEvent(advice)) return void(AppData::ExecEvent(advice));
        }
    }

    // Takes the whole price and gives the goods, or changes nothing.
    void Pay() {
        AppData::Payment payment;
        // Stops at the first cost that cannot be taken. Then `buy_` is not called, and GiveBack
        // below returns what was already taken.
        bool paid =
            std::ranges::all_of(bill_, [&](const Cost& cost) { return payment.Take(cost); });
        bool bought = false;
        try {
            bought = paid && buy_();
        } catch (...) {
            // An exception from the purchase must not cost the player anything, so the payment is
            // returned before it is passed on.
            payment.GiveBack();
            throw;
        }
        if (!bought) payment.GiveBack();
        Pop();
    }

    void Refuse(int currency) {
        Pop();
        AppData::ExecNotEnoughEvent(currency);
    }

    // Runs after the price is taken. It has to return true only if the goods were given, because
    // false brings the payment back.
    std::function<bool()> buy_;
    std::vector<Cost> costs_, bill_, missing_;
    int coins_ = 0, substitute_ = 0;  // `coins_`: to pay; `substitute_`: for missing things
    bool asked_ = false;
};

}  // namespace

SubFormRef CreatePayCost(std::function<bool()> buy, std::vector<Cost> costs) {
    return std::make_shared<PayCost>(std::move(buy), std::move(costs));
}

}  // namespace game
