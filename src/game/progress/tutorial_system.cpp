#include "game/progress/tutorial_system.h"

#include <algorithm>
#include <span>

#include "app/touch.h"
#include "base/cell_util.h"
#include "base/coordinate.h"
#include "base/deref.h"
#include "game/combat/enemy_base_system.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/map_chip_data.h"
#include "game/data/script.h"
#include "game/data/tutorial_data.h"
#include "game/economy/material_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/map/sight.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/progress/bonus_button_system.h"
#include "game/progress/event_scripts.h"
#include "game/progress/terms.h"
#include "game/town/land_system.h"
#include "game/view/button_system.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/draw_list.h"
#include "game/view/figures.h"
#include "game/view/fukidashi_system.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/menu_system.h"
#include "game/view/notice_bars.h"
#include "game/view/projection.h"
#include "game/view/shortcut_system.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// Sprite in the set game
constexpr int kSheep = 143;

// The tail of the balloon is not closer to its ends.
constexpr int kCorner = 16;

// Distance in cells from the lower corner of the map to the place for the first town hall
constexpr int FROM_CORNER = 23;

bool HasEnded(const TutorialData& tutorial) {
    return AppData::CheckTerm(tutorial.endTermScript, true);
}

// Before the first residents come, the ruler is shown thinking about where to begin.
bool IsBeginning(World& world) { return !world.GetSubSet(ComponentType::Resident).count(); }

// A plot waits for its owner.
bool HasFreePlot(World& world) {
    for (const Entity& land : world.GetSubSet(ComponentType::Land))
        if (land.land().Check(LandComponent::FLAG_GIVE)) return true;
    return false;
}

bool AsksForHome(const TutorialData& tutorial) {
    return std::ranges::any_of(tutorial.endTermScript,
                               [](const Ints& line) { return line.at(0) == Script::HomeownerNum; });
}

bool IsBehindTent(World& world, Location at) {
    Rect before{at.x, at.y, 2, 2};
    for (const Entity& e : world.GetSubSet(ComponentType::Human))
        if (e.human().Check(HumanComponent::FLAG_TENT) && before.Contains(e.cell().xi, e.cell().yi))
            return true;
    return false;
}

// The cell is free, and nothing in front of it hides it.
bool CanBeSeen(World& world, Location at) {
    const Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, true);
    if (!IsAlive(ground)) return false;
    const MapChipData& chip = ground->mapChip().GetData();
    Rect place{at.x, at.y, 1, 1};
    return (chip.type == MapChipData::TYPE_TERRAIN || chip.type == MapChipData::TYPE_ROAD ||
            chip.type == MapChipData::TYPE_FARMING) &&
           chip.category != MapChipData::CATEGORY_WATER &&
           !MaterialSystem::HasNatureChild(*ground) && !IsBehindTree(world, place) &&
           !IsBehindRoof(world, place) && !IsBehindTent(world, at);
}

// Whether the balloon of somebody there would cover a room, where the player touches furniture.
bool HidesRoom(World& world, Location at) {
    constexpr Rect kBalloon{-90, -76, 180, 52};  // from the feet below it
    constexpr int kFar = 7;                      // in cells: what lies behind it
    const MapComponent& map = world.map();
    Pos feet = Coordinate::CellLocationToIsometric(at.x, at.y, map.stepX, map.stepZ);
    return std::ranges::any_of(
        CellUtil::GetRange(at.x - kFar, at.y - kFar, kFar + 3, kFar + 3, Direction::DOWN),
        [&](Location cell) {
            const Entity* floor = MapSystem::GetMapChip(world, cell.x, cell.y, false);
            if (!IsAlive(floor) || floor->mapChip().GetData().type != MapChipData::TYPE_FLOOR)
                return false;
            Pos room = Coordinate::CellLocationToIsometric(cell.x, cell.y, map.stepX, map.stepZ);
            return kBalloon.Contains(room.x - feet.x, room.y - feet.y);
        });
}

}  // namespace

void TutorialSystem::Init(World& world) {
    runningTutorial_ = nullptr;
    shown_ = nullptr;
    loopCounter_ = 0;
    textLayout_ = TextLayout(true, true);
    PlaceHituji();
    world.AddEventHandler<&TutorialSystem::OnButtonTouch>(EventType::ButtonTouch, this);
}

Rect TutorialSystem::FirstPlace() const {
    const MapComponent& map = world().map();
    return {map.width - FROM_CORNER - 3, map.height - FROM_CORNER - 3, 9, 9};
}
int TutorialSystem::hitujiX() const { return hituji_.x * world().map().stepX; }
int TutorialSystem::hitujiZ() const { return hituji_.y * world().map().stepZ; }

// ---- Steps of the guide

bool TutorialSystem::NeedsUpdate(int) { return enabled() && AppData::IsTopFormGame(); }

void TutorialSystem::Update(int frameCount) {
    constexpr int SEARCH_INTERVAL = 10;
    loopCounter_++;
    if (runningTutorial_) {
        if (HasEnded(*runningTutorial_)) CompleteTutorial(*runningTutorial_);
        textLayout_.Frame();
    }
    if (!runningTutorial_ && loopCounter_ % SEARCH_INTERVAL == 0)
        if (TutorialData* next = SearchRunnableTutorial()) StartTutorial(*next);
    if (frameCount > 0) return;
    PlaceHituji();
    if (runningTutorial_) TellAfar();
}

// While the sheep is outside of the view, its text is shown at the lower edge of the screen, long
// enough to be read, and again after a while.
void TutorialSystem::TellAfar() {
    constexpr int kToRead = 200, kAgain = 2400;
    // The bar would move those buttons from under the finger.
    if (world().system<ShortcutSystem>().IsInUse()) return;
    auto& info = world().system<InfoSystem>();
    auto* bar = info.SearchTutorialBar(*runningTutorial_);
    bool isNear = BalloonArea().has_value();
    bool isDue = runsFor_++ % kAgain < kToRead, tells = isDue && !isNear;
    if (tells && !bar) info.AddPopupBar(info.CreateTutorialBar(*runningTutorial_));
    if (!tells && bar) bar->Drop();
}

TutorialData* TutorialSystem::SearchRunnableTutorial() {
    auto isOpen = [](const TutorialData& step) { return !step.isEnd() && !HasEnded(step); };
    // The step that ran when the realm was saved goes on, even if the material is spent by now.
    TutorialData* begun = Data::tutorialData.First(
        [&](const TutorialData& step) { return step.isFound() && isOpen(step); });
    if (begun) return begun;
    return Data::tutorialData.First([&](const TutorialData& step) {
        return isOpen(step) && AppData::CheckTerm(step.startTermScript, true);
    });
}

void TutorialSystem::StartTutorial(TutorialData& tutorial) {
    runningTutorial_ = &tutorial;
    tutorial.Find(false);
    runsFor_ = 0;
    ChangeTextLayoutText(tutorial.isFirstTouch());
}

void TutorialSystem::CompleteTutorial(TutorialData& tutorial) {
    tutorial.Done();
    InfoSystem::DropPopupBar(world().system<InfoSystem>().SearchTutorialBar(tutorial));
    if (runningTutorial_ == &tutorial) runningTutorial_ = nullptr;
}

void TutorialSystem::ChangeTextLayoutText(bool first) {
    if (!runningTutorial_) return;
    textLayout_ = TextLayout(true, true);
    textLayout_.SetAnchor(Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE);
    textLayout_.SetColor(AppData::ColorBlack);
    first ? textLayout_.SetSize(158, 24) : textLayout_.SetSize(170, 17);
    textLayout_.SetText(first ? runningTutorial_->firstExplain()
                              : runningTutorial_->everyExplain());
}

// The sheep stands beside the door of the first town hall, or at the place for it. On a narrow
// screen its balloon would cover the hall, so the sheep stands in front of the hall. On a low
// screen it starts beside the ruler, because the first balloon would cover the sheep.
void TutorialSystem::PlaceHituji() {
    constexpr int LOW_VIEW = 400;
    const MapComponent& map = world().map();
    const Location before = hituji_;
    bool isSeen = AppData::Get().frmGame_ != nullptr;
    bool isNarrow = isSeen && AppData::IsPortrait();
    bool isLow = isSeen && GameView::GetInstance().GetGameHeight() < LOW_VIEW;
    hituji_ = {map.width - FROM_CORNER, map.height - FROM_CORNER + (isLow ? 4 : 0)};
    const Entity* town = world().GetSubSet(ComponentType::Town).entity();
    const Entity* hall = town ? town->town().townhall : nullptr;
    if (!IsAlive(hall) || !hall->hasCell()) return;
    auto [x, y] = Location{hall->cell().xi, hall->cell().yi};
    hituji_ = isNarrow ? Location{x + 2, y + 6} : Location{x - 3, y + 1};
    // Other places nearby. None is much lower on the screen, where the buttons are. On a narrow
    // one, none is farther left, where the screen ends, or far to the right, under the main menu.
    // On a wide one, none is farther right, at the hall.
    constexpr Location kAside[] = {{0, 0},   {1, -1}, {0, -1},  {1, 0},   {2, -2},  {1, -2},
                                   {2, -1},  {3, -3}, {2, -3},  {3, -2},  {3, -4},  {4, -3},
                                   {-1, -1}, {0, -2}, {1, -3},  {2, -4},  {0, -3},  {1, -4},
                                   {2, -5},  {1, -5}, {-1, -2}, {-2, -2}, {-2, -3}, {-3, -3}};
    // On a narrow screen, the trade centre's button would be in front of the first place.
    std::span<const Location> steps = std::span(kAside).subspan(isNarrow ? 1 : 0);
    const Location door = hituji_;
    auto place = [&](Location aside) {
        if (!isNarrow) std::swap(aside.x, aside.y);
        return Location{door.x + aside.x, door.y + aside.y};
    };
    // It stays where it is until something hides it, also if a tree at a better place was felled.
    // Its balloon leaves the rooms of houses free, if there is such a place.
    auto isThere = [&](Location aside) { return place(aside) == before; };
    bool isNear = std::ranges::any_of(steps, isThere);
    for (bool sparesRooms : {true, false}) {
        auto isGood = [&](Location at) {
            return CanBeSeen(world(), at) && !(sparesRooms && HidesRoom(world(), at));
        };
        if (isNear && isGood(before)) {
            hituji_ = before;
            return;
        }
        for (Location step : steps)
            if (isGood(place(step))) {
                hituji_ = place(step);
                return;
            }
    }
}

const MapChipData* TutorialSystem::wantedBuilding() const {
    if (!runningTutorial_) return nullptr;
    for (const Ints& line : runningTutorial_->endTermScript) {
        if (line.at(0) == Script::Build) return Data::mapChipData.Find(line.at(1));
        if (line.at(0) == Script::TownsNum)
            return MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_TOWN_HALL);
    }
    if (!AsksForHome(*runningTutorial_) || HasFreePlot(world())) return nullptr;
    return Data::mapChipData.First([](const MapChipData& chip) {
        return chip.category == MapChipData::CATEGORY_LAND && chip.isFound();
    });
}

// ---- Pictures

bool TutorialSystem::NeedsDrawDynamic() {
    return enabled() || (CameraScrollSystem::IsScrollingCamera() && IsBeginning(world()));
}

void TutorialSystem::KeepOff(const Entity* building) {
    shown_ = building;
    shownFrom_ = AppData::Get().frmGame_->GetMiddle();
}

void TutorialSystem::DrawDynamic(Graphics& g) {
    if (IsBeginning(world())) DrawRuler(g);
    const GameForm& town = *AppData::Get().frmGame_;
    if (IsAlive(shown_) && shown_->hasSeb() && town.GetMiddle() == shownFrom_) {
        const SebComponent& look = shown_->seb();
        Pos at = AppData::ToScreenPos(shown_, true);
        Rect house = GetSpriteRect(Sprites(AppData::ResourceSet(look.res)), look.id, look.frame);
        house.x += at.x, house.y += at.y;
        GameView::KeepFromGuide(house.Scaled(town.GetScale()));
    }
    if (!runningTutorial_ || world().system<EnemyBaseSystem>().IsAttacking()) return;
    Pos sheep = AppData::ToScreenPos(world(), hitujiX(), 0, hitujiZ(), true);
    GameView::AddTouchBehind(g, ID_BUTTON, sheep.x - 15, sheep.y - 27, 30, 30,
                             VALUE_TUTORIAL_EXECUTE_BUTTON | runningTutorial_->id);
    std::optional<Rect> balloon = BalloonArea();
    if (!balloon) return;  // there is no room for it
    int zoom = town.GetScale();
    g.MaskBalloon(balloon->x * 100 / zoom, balloon->y * 100 / zoom, balloon->width * 100 / zoom,
                  balloon->height * 100 / zoom);  // other speech balloons must not cover it
}

// The sheep is drawn together with the trees and buildings around it.
void TutorialSystem::LateUpdate() {
    if (!runningTutorial_) return;
    int x = hitujiX(), z = hitujiZ();
    Pos at = AppData::ToScreenPos(world(), x, 0, z, true);
    if (!AppData::IsInOffscreen(at.x - 15, at.y - 27, 30, 30)) return;
    int cell = hituji_.y * world().map().width + hituji_.x;
    AppData::InsertZSortObject({.res = AppData::RSRES_GAME,
                                .seb = kSheep,
                                .x = at.x,
                                .y = at.y,
                                .depth = cell * 100 + x + z + 20,
                                .frame = loopCounter_});
}

void TutorialSystem::DrawRuler(Graphics& g) const {
    constexpr int FEET = 36, FONT_SIZE = 9;
    const MapComponent& map = world().map();
    Pos at = AppData::ToScreenPos(world(), (map.width - FROM_CORNER + 2) * map.stepX, 0,
                                  (map.height - FROM_CORNER + 2) * map.stepZ, true);
    if (AppData::CheckStartFlag(AppData::OstrelStart))
        FukidashiSystem::DrawFukidashi(g, at.x, at.y, AppData::LT("どうしようかな"),
                                       AppData::ColorBlue, FONT_SIZE);
    DrawHuman(g, Deref(DataCache::kingData()), AppData::Saved(AppData::SAVEI_GENDER), at.x,
              at.y + FEET, {.seb = 0, .frame = loopCounter_});
}

// The balloon is above the sheep's head. It has the same size at every zoom, so that it can be
// read. While the sheep is in the view, the whole balloon is.
std::optional<Rect> TutorialSystem::BalloonArea() const {
    constexpr int WIDTH = 180;
    constexpr int MENU = 44, PANEL = 62, BONUS = 57;  // sizes of the right, top and left parts
    if (world().system<EnemyBaseSystem>().IsAttacking()) return {};  // the alarm is there
    const GameForm& town = *AppData::Get().frmGame_;
    Pos at = AppData::ToScreenPos(world(), hitujiX(), 30, hitujiZ(), true);
    if (!AppData::IsInOffscreen(at.x - 15, at.y, 30, 30)) return {};
    int x = at.x * town.GetScale() / 100, y = at.y * town.GetScale() / 100;
    constexpr int ROW = 21;   // of buttons, above the bars at the bottom
    constexpr int WOOL = 16;  // below `y`
    if (y < PANEL || y + WOOL / 2 > world().system<InfoSystem>().GetTopY() - ROW)
        return {};              // only the feet or the back are visible
    constexpr int CORNER = 40;  // size of the buttons there, which rise with the bars
    int right = GameView::GetInstance().GetGameWidth() - CORNER;
    if (y + WOOL / 2 > world().system<InfoSystem>().GetTopY() - CORNER &&
        ((x < CORNER && AppData::CheckStartFlag(AppData::GachaStart)) ||
         (x > right && AppData::CheckStartFlag(AppData::HighSpeed))))
        return {};
    int last = GameView::GetInstance().GetGameWidth() - MENU - WIDTH;
    bool hasPrizes = !AppData::IsPortrait() && world().system<BonusButtonSystem>().ShowsAny();
    int first = hasPrizes ? std::min(BONUS, last) : 0;
    int height = runningTutorial_->isFirstTouch() ? 48 : 30;
    Rect balloon{std::max(std::min(x - WIDTH / 2, last), first), std::max(y + 3 - height, PANEL),
                 WIDTH, height};
    // Above the bars at the bottom, and the buttons that stand on them
    constexpr int BUTTONS = 40;
    int lowest = world().system<InfoSystem>().GetTopY() - BUTTONS - balloon.height;
    balloon.y = std::max(std::min(balloon.y, lowest), PANEL);
    constexpr int POINTER = 8;
    // The player may have to touch the boards of plots and the buttons of buildings. The balloon
    // goes beside them if it still points at the sheep there, or else to the nearest place above
    // them, or else below.
    const std::vector<Rect>& buttons = GameView::WorldButtons();
    auto hides = [&](const Rect& at) {
        return std::ranges::any_of(buttons, [&](const Rect& button) {
            return at.Right() > button.x && at.x < button.Right() && at.y < button.Bottom() &&
                   at.Bottom() + POINTER > button.y;
        });
    };
    auto isPossible = [&](const Rect& at) {
        bool points = at.x == balloon.x || (x >= at.x + kCorner && x <= at.Right() - kCorner);
        return points && at.x >= first && at.x <= last && at.y >= PANEL && at.y <= lowest;
    };
    std::vector<Rect> places{balloon};
    for (const Rect& button : buttons) {
        for (int left : {button.x - WIDTH, button.Right()})
            places.push_back({left, balloon.y, WIDTH, balloon.height});
        for (int top : {button.y - balloon.height - POINTER, button.Bottom()})
            places.push_back({balloon.x, top, WIDTH, balloon.height});
    }
    std::erase_if(places, [&](const Rect& at) { return !isPossible(at); });
    std::vector<Rect> crowded = places;
    std::erase_if(places, hides);
    auto coversSheep = [&, from = balloon](const Rect& at) {
        return at.y > std::max(from.y, y + WOOL - at.height);
    };
    auto place = std::ranges::min_element(places, {}, [&, from = balloon](const Rect& at) {
        return std::tuple(coversSheep(at), std::abs(at.y - from.y), std::abs(at.x - from.x));
    });
    if (place != places.end() && coversSheep(*place)) return {};  // a bar tells the same
    if (place != places.end()) return *place;
    // Reminders hide no buttons, and nothing hides the one for the menu of a plot, which the player
    // has just called and which soon goes again.
    if (!runningTutorial_->isFirstTouch() || world().system<LandSystem>().OffersMenu()) return {};
    auto hidden = [&](const Rect& at) {
        int pixels = 0;
        for (const Rect& button : buttons)
            pixels +=
                std::max(std::min(at.Right(), button.Right()) - std::max(at.x, button.x), 0) *
                std::max(std::min(at.Bottom(), button.Bottom()) - std::max(at.y, button.y), 0);
        return pixels;
    };
    auto least = std::ranges::min_element(crowded, {}, hidden);
    return least != crowded.end() ? *least : balloon;
}

void TutorialSystem::DrawBalloon(Graphics& g) {
    std::optional<Rect> area = BalloonArea();
    if (!area) return;
    auto [x, y, width, height] = *area;
    bool first = runningTutorial_->isFirstTouch();
    auto option = TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY).Margin(5, 5, 5, 0);
    // The tail points at the sheep, even if the edge of the view has moved the balloon.
    constexpr int kTail = 7;
    int sheep = AppData::ToScreenPos(world(), hitujiX(), 0, hitujiZ(), true).x *
                AppData::Get().frmGame_->GetScale() / 100;
    DrawFukidashi(g, x, y - loopCounter_ / 10 % 2, width, height - kTail,
                  std::clamp(sheep - x, kCorner, width - kCorner));
    textLayout_.Draw(g, x + 8, first ? y + 8 : y + 2);
    GameView::AddTouch(g, ID_BUTTON, x, y + 1, 164, height,
                       VALUE_TUTORIAL_EXECUTE_BUTTON | runningTutorial_->id, option);
    if (runningTutorial_->canBeClosed())
        DrawTouchButton(g, Sprites(), RESCOM_SEB_CANCEL_BUTTON_S, x + 172, y + 1,
                        {.kind = ID_BUTTON,
                         .value = VALUE_TUTORIAL_COMPLETE_BUTTON | runningTutorial_->id,
                         .sprite = {.frame = 0},
                         .touch = TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY)});
}

bool TutorialSystem::PointsAtMenu(int menu) const {
    return runningTutorial_ && !runningTutorial_->isFirstTouch() &&
           runningTutorial_->targetType == TutorialData::TARGET_TYPE_MENU &&
           runningTutorial_->targetValue == menu && AppData::IsMenuOpen(menu) &&
           !(AsksForHome(*runningTutorial_) && HasFreePlot(world()));  // its board is next
}

// Together with the menu that the guide talks about
void TutorialSystem::Draw(Graphics& g) {
    if (runningTutorial_ && AppData::IsTopFormGame()) DrawBalloon(g);
    int menu = runningTutorial_ ? runningTutorial_->targetValue : -1,
        row = MenuSystem::IndexOf(menu);
    if (row == -1 || !AppData::IsTopFormGame() || !PointsAtMenu(menu)) return;
    Pos at = world().system<MenuSystem>().GetMenuPos(row);
    // Left of the number in the corner of the button
    DrawSprite(g, Sprites(), RESCOM_SEB_COCO, at.x - 2, at.y + 22, {.frame = loopCounter_});
}

// ---- Touches

void TutorialSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    int value = ButtonSystem::GetClicked(e);
    TutorialData* tutorial = Data::tutorialData.Find(TouchNumberOf(value));
    if (!tutorial) return;
    switch (TouchValueTypeOf(value)) {
        case VALUE_TUTORIAL_COMPLETE_BUTTON:
            if (!tutorial->isEnd()) CompleteTutorial(*tutorial);
            break;
        case VALUE_TUTORIAL_EXECUTE_BUTTON: {
            bool first = tutorial->isFirstTouch();
            AppData::ExecuteScript(first ? tutorial->firstTouchScript : tutorial->everyTouchScript);
            tutorial->AddOneTouchCount();
            if (!first) break;
            ChangeTextLayoutText(false);
            if (auto* bar = world().system<InfoSystem>().SearchTutorialBar(*tutorial)) {
                bar->SetSecondText();
                bar->ResetTextLayout();
            }
            break;
        }
    }
}

}  // namespace game
