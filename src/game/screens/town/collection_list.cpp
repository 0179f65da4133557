/*
 * Shows the animals, fish, art and insects of the realm on tabs and, when opened from a shelf,
 * puts one of them on it. OnInit fills a vector of exhibits for each tab and finds the tab that
 * fits the house on the land; the list and the drawing then work with indexes into these vectors.
 * A choice goes from OnSelect through CanShow and, if something would be lost, a question, to Show
 * and PutOn, which change the stock and the shelf. Stock and the found and new marks belong to the
 * global data tables, into which the exhibits only point.
 */
#include <algorithm>
#include <array>

#include "base/list_util.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/collection_data.h"
#include "game/data/data.h"
#include "game/data/data_types.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/news.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/world.h"
#include "game/map/destruct_system.h"
#include "game/program/game_save.h"
#include "game/progress/define.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/tab_bar.h"
#include "game/view/figures.h"
#include "game/view/icons.h"
#include "game/view/library_drawing.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// There is a tab for each kind of hall.
enum Tab { ANIMAL, FISH, ART, INSECT, TABS };
// The rows are read by Tab value, so they must keep the order of the enum. The -1 is never
// compared, because ExhibitsOf handles animals apart.
constexpr struct {
    const char* name;
    int category;  // category of the pieces; animals are monsters
    int house;
} kTabs[TABS] = {
    {"動物", -1, HouseData::CATEGORY_ZOO},
    {"魚", CollectionData::CATEGORY_FISH, HouseData::CATEGORY_AQUARIUM},
    {"美術品", CollectionData::CATEGORY_ART, HouseData::CATEGORY_MUSEUM},
    {"虫", CollectionData::CATEGORY_INSECT, HouseData::CATEGORY_INSECTARIUM},
};

// An animal or a piece of the collection
struct Exhibit {
    // Exactly one of the two pointers is set. The accessors take piece whenever animal is null, so
    // an empty Exhibit must not be asked for anything.
    MonsterData* animal = nullptr;
    CollectionData* piece = nullptr;

    BaseData& data() const { return animal ? static_cast<BaseData&>(*animal) : *piece; }
    IStock& stock() const { return animal ? static_cast<IStock&>(*animal) : *piece; }
    std::string_view name() const { return animal ? animal->name : piece->name; }
};

std::vector<Exhibit> ExhibitsOf(int tab) {
    std::vector<Exhibit> found;
    if (tab == ANIMAL) {
        for (MonsterData& animal : Data::monsterData)
            if (animal.Check(MonsterData::FLAG_FOR_ZOO)) found.push_back({.animal = &animal});
    } else {
        for (CollectionData& piece : Data::collectionData)
            if (piece.category == kTabs[tab].category) found.push_back({.piece = &piece});
    }
    return found;
}

// ---- Placing on a shelf. This removes the old piece.

Entity& CreateOn(const Entity& shelf, const Exhibit& exhibit) {
    constexpr int kTurnedPicture = 297;
    World& world = shelf.world();
    const PositionComponent& p = shelf.position();
    // The spot is moved by -1 in x and z and raised by the height of the shelf: a shelf at (10, 0,
    // 20) with height 12 gives (9, 12, 19).
    Spot top{p.x - 1, p.y + float(shelf.mapChip().GetData().height), p.z - 1};
    if (exhibit.animal) {
        Entity& animal = *world.CreateAnimal(
            {.id = exhibit.animal->id, .at = top, .dir = 2, .maxLevel = 1}, nullptr);
        AISystem::ChangeState(animal, MonsterComponent::STATE_IDLE, 0);
        animal.ai().work1 = animal.ai().work2 = 0;
        return animal;
    }
    Entity& piece = world.CreateProduct(top, DataTypes::Collection, exhibit.piece->id, 1);
    // A shelf may have no direction; then a picture keeps its usual look, as do pieces that aren't
    // art.
    const DirectionComponent* faces = shelf.findDirection();
    if (exhibit.piece->category == CollectionData::CATEGORY_ART && faces &&
        Direction::IsRightOrLeft(faces->dir))
        piece.seb().id = kTurnedPicture;
    return piece;
}

void PutOn(Entity& shelf, const Exhibit& exhibit) {
    Entity* shown = Search(shelf.cell().children, [](const Entity* thing) {
        return IsAlive(thing) && (thing->hasProduct() || thing->hasMonster());
    });
    // The old piece is destroyed, not returned to stock. It goes first so that the shelf holds one
    // exhibit, and SubStock relies on the caller having checked that a piece is left.
    if (shown) CellSystem::DestroyChild(&shelf, shown);
    exhibit.stock().SubStock(1);
    CellSystem::AddChild(&shelf, &CreateOn(shelf, exhibit));
}

// The collection of the realm. If it is opened from a shelf, the player can put a piece there that
// fits the hall.
class CollectionList final : public SubForm {
  public:
    CollectionList(Entity* shelf, const Entity* land)
        : SubForm({.type = TYPE_COLLECTION_LIST, .offsetY = 13}), shelf_(shelf), land_(land) {}

  private:
    static constexpr int kWidth = 54, kHeight = 49;

    void OnInit() override {
        for (int tab = 0; tab < TABS; tab++) {
            auto& shown = exhibits_[tab] = ExhibitsOf(tab);
            tabs_.SetNew(
                tab, std::ranges::any_of(shown, [](const Exhibit& e) { return e.data().isNew(); }));
            // Pairs are compared by stock first, then by found, in descending order: (true, true),
            // (true, false), (false, true), (false, false). The stable sort keeps the table order
            // among equals.
            if (shelf_)  // pieces that fit come first
                std::ranges::stable_sort(shown, std::greater{}, [](const Exhibit& e) {
                    return std::pair(e.stock().stock() > 0, e.data().isFound());
                });
            // If the land is gone or its house is no hall of these kinds, hall_ stays -1.
            if (game::IsAlive(land_) && land_->land().houseData().category == kTabs[tab].house)
                hall_ = tab;
        }
        if (hall_ >= 0) tabs_.Turn(hall_);
        OnTab(tabs_.current());
    }
    // Drops the new marks of both tables at once, so also for tabs that the player didn't open.
    void OnFinish() override { AppData::DeleteNew({&Data::monsterData, &Data::collectionData}); }
    void OnTab(int tab) override { list_.Show(int(exhibits_[tab].size())); }
    void OnUpdate() override {
        // OnSelect uses hall_ as an index when a shelf is given, so a shelf in an unfitting house
        // closes the screen here.
        if (!shelf_ || hall_ >= 0) return;
        Toast::Add(Language::LT("この家では展示できません"), Toast::COLOR_AQUA);
        Pop();
    }

    bool CanShow(const Exhibit& exhibit) const {
        return tabs_.current() == hall_ && exhibit.data().isFound() && exhibit.stock().stock() > 0;
    }
    void OnSelect() override {
        auto index = list_.chosen();
        if (!shelf_ || !index || !game::IsAlive(shelf_)) return;
        const Exhibit& exhibit = exhibits_[tabs_.current()][*index];
        if (tabs_.current() != hall_)
            return Toast::Add(
                Language::LT("この家で見せるのは<0>です", Language::LT(kTabs[hall_].name)),
                Toast::COLOR_AQUA);
        if (!CanShow(exhibit)) return;
        // An empty text means that nothing would be lost, so no question is needed. Otherwise it
        // is compared with the translated name, since putting up the same piece would only waste
        // one.
        std::string lost = DestructSystem::LostWith(*shelf_);
        if (lost.empty()) return Show(exhibit);
        if (lost == Language::LT(exhibit.name()))
            return Toast::Add(Language::LT("もう同じ物があります"), Toast::COLOR_AQUA);
        Ask(Language::LT("かわりに<0>を飾りますか?", Language::LT(exhibit.name())) + "<br>" +
                Language::LT("<0>は戻ってきません", lost),
            [this, exhibit] { Show(exhibit); });
    }
    void Show(const Exhibit& exhibit) {
        // Checked again because the question may have been open for a while. Without the shelf no
        // stock is used, but the screen still closes.
        if (game::IsAlive(shelf_)) PutOn(*shelf_, exhibit);
        AppData::ReserveAutoSave();
        Pop();
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "収集リスト", CLOSE_BUTTON);
        const auto& shown = exhibits_[tabs_.current()];
        DrawBox(g, 7, 47, 223, 153, {AppData::Rgb(204, 151, 87), AppData::Rgb(251, 244, 198)});
        tabs_.Draw(g, 6, 26);
        list_.Draw(g, 9, 49, [&](int i, int x, int y) {
            // The test of shelf_ isn't redundant: the land is passed on even when the list is only
            // for looking, so hall_ can be set without a shelf.
            list_.opens = shelf_ && CanShow(shown[i]);
            DrawCell(g, shown[i], x, y);
        });
        auto chosen = list_.chosen();
        // The name of a piece not yet found stays hidden; the text of the tab is shown in its
        // place.
        bool known = chosen && shown[*chosen].data().isFound();
        g.DrawString(
            known ? shown[*chosen].name() : Define::COLLECTION_LIST_EXPLAIN_TEXTS[tabs_.current()],
            winW_ / 2, 203, Graphics::ANCHOR_CENTER, AppData::ColorBrown);
    }
    void DrawCell(Graphics& g, const Exhibit& exhibit, int x, int y) const {
        DrawSprite(g, Sprites(), RESCOM_SEB_ITEMBOX_BACK, x, y);
        bool found = exhibit.data().isFound();
        if (!found) g.PushBlendMode(Graphics::BLEND_LIGHT, 0, 0, 0, 255);  // as a shadow
        if (exhibit.animal)
            DrawMonsterEx(g, *exhibit.animal, x + 32, y + 34, {.dir = 2}, {.xl = 50});
        else
            DrawCollectionIcon(g, x + 27, y + 24, *exhibit.piece, kMiddle);
        if (!found) g.PopBlendMode();
        if (shelf_ && !CanShow(exhibit)) Lib::FillAlpha(g, Lib::BLACK, x + 1, y + 1, 52, 47);
        DrawNewMark(g, x + 3, y + 3, exhibit.data(), loopCounter_);
        // A found piece can have a stock of 0, for example after the last one went onto a shelf.
        if (found)
            DrawNumImage(g, AppData::LT("x<0>", exhibit.stock().stock()), RESCOM_SEB_NUM_M_02,
                         x + 52, y + 48,
                         {.anchor = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM});
    }

    Entity* shelf_;  // null: only to look at
    const Entity* land_;
    int hall_ = -1;  // the tab for the house of the shelf
    std::array<std::vector<Exhibit>, TABS> exhibits_;
    TabBar tabs_{
        *this,
        {{kTabs[ANIMAL].name}, {kTabs[FISH].name}, {kTabs[ART].name}, {kTabs[INSECT].name}},
        55};
    // Four columns of 54 with three gaps take 219, and three rows of 49 with two gaps take 149,
    // which leaves 2 on each side within the box of 223 by 153.
    ScreenList list_{*this,
                     {.cellW = kWidth,
                      .cellH = kHeight,
                      .gapX = 1,
                      .gapY = 1,
                      .columns = 4,
                      .height = 149,
                      .asksTwice = true}};
};

}  // namespace

SubFormRef CreateCollectionList(int mode, Entity* shelf, Entity* land) {
    // In other modes the shelf is dropped, which turns off placing and the sorting by stock.
    bool exhibits = mode == COLLECTION_LIST_MODE_EXHIBITION_SELECT;
    return std::make_shared<CollectionList>(exhibits ? shelf : nullptr, land);
}

}  // namespace game
