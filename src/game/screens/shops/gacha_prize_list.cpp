/*
 * Lists what a lottery can give, one row for each different prize. OnInit builds the rows once, by
 * sorting, dropping repeats and translating the names, and hands them to the list widget; after
 * that OnDraw only paints.
 */
#include <algorithm>
#include <tuple>

#include "game/common/colors.h"
#include "game/progress/gacha_system.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/gacha_parts.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/rank_list.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// All prizes of a lottery, sorted by rank.
class GachaPrizeList final : public SubForm {
  public:
    explicit GachaPrizeList(GachaType type)
        : SubForm({.type = TYPE_GACHA_PRIZE_LIST}), type_(type) {}

  private:
    void OnInit() override {
        std::vector<GachaPrize> prizes = GachaSystem::GetPossiblePrizeList(type_);
        // The id is part of the key so that repeats of the same prize become neighbours.
        auto order = [](const GachaPrize& prize) {
            return std::tuple(prize.Rank, prize.DataType, prize.DataId);
        };
        std::ranges::sort(prizes, {}, order);
        // Removes only equal neighbours, so it has to come after the sort.
        prizes.erase(std::unique(prizes.begin(), prizes.end()), prizes.end());
        std::vector<RankList::Row> rows;
        for (const GachaPrize& prize : prizes) {
            std::string name = Language::LT(prize.GetName());
            // One win of a map chip can bring several pieces, so the row also tells the number, as
            // in "x3" after the name.
            if (prize.DataType == DataTypes::MapChip)
                name += "  " + Language::LT("x<0>", GachaSystem::GetPrizeEarnNum(prize));
            // The name is already translated here, and the rank travels with it for the list to
            // use.
            rows.push_back({prize.Rank, name});
        }
        list_.Show(rows);
    }
    void OnDraw(Graphics& g) override {
        DrawWindow(g, Language::LT("<0>出現一覧", GachaPrize::GetTypeName(type_)), CLOSE_BUTTON);
        g.DrawString("下記リストから抽選で出現", winW_ / 2, 31, Graphics::ANCHOR_CENTER,
                     AppData::ColorBrown);
        list_.Draw(g, 11, 47);
    }

    GachaType type_;
    RankList list_{*this};
};

}  // namespace

SubFormRef CreateGachaPrizeList(GachaType type) { return std::make_shared<GachaPrizeList>(type); }

}  // namespace game
