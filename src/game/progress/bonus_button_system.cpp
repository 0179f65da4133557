/*
 * Chooses, draws and handles the bonus buttons at the left edge of the screen. LotExContents hides
 * the old buttons and draws lots for new ones. Update then counts the frames of those shown, Draw
 * places them by that count, and OnButtonTouch starts the action and hides the button. frames_
 * carries this state between them, while the time of the last press is kept per kind and blocks
 * that kind in later lots.
 */
#include "game/progress/bonus_button_system.h"

#include <algorithm>

#include "app/touch.h"
#include "base/config.h"
#include "base/list_util.h"
#include "base/random.h"
#include "game/combat/enemy_base_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/online/install.h"
#include "game/progress/define.h"
#include "game/progress/my_tapjoy.h"
#include "game/progress/trophy_system.h"
#include "game/progress/tutorial_system.h"
#include "game/screens/menus/open.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/button_system.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/land_boards.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "host/host.h"

namespace game {
namespace {

// A button is left out if its action is not available.
bool IsOpen(World& world, int kind) {
    switch (kind) {
        case BonusButtonSystem::EX_BONUS_MORVO:
            return !Config::URL_INSTALL_LIST.empty();
        case BonusButtonSystem::EX_BONUS_CAPTURE:
            return BonusButtonSystem::SearchAvailableShareBonusItem() &&
                   !world.system<TownSystem>().towns().empty();
        case BonusButtonSystem::EX_BONUS_TAPJOY:
        case BonusButtonSystem::EX_BONUS_MOVIE:
            return Host::Get().GetOffers().Connected();
        case BonusButtonSystem::EX_BONUS_CHAT:
            return !Config::URL_CHAT.empty();
        default:
            return false;
    }
}

}  // namespace

int BonusButtonSystem::GetDefineNum(int kind) {
    // Kinds up to EX_BONUS_MOVIE have a row of their own and EX_BONUS_TRIAL has row 4. The rest
    // share row 0, so EX_BONUS_CHAT gets the chance and the pause of EX_BONUS_MORVO.
    if (kind <= EX_BONUS_MOVIE) return kind;
    return kind == EX_BONUS_TRIAL ? 4 : 0;
}

void BonusButtonSystem::SetLastClickDate(int kind, int64_t seconds) {
    lastClickDate_[kind] = seconds == -1 ? AppData::GetTimeSeconds() : seconds;
}

void BonusButtonSystem::Init(World& world) {
    // The array starts as zeros, which would mean shown.
    frames_.fill(-1);
    lastClickDate_.resize(EX_BONUS_END);
    world.AddEventHandler<&BonusButtonSystem::OnButtonTouch>(EventType::ButtonTouch, this);
}

void BonusButtonSystem::Update(int) {
    // The comparison adds 1 to a shown button and 0 to a hidden one, so −1 stays −1.
    for (int& frame : frames_) frame += frame >= 0;
}

ItemData* BonusButtonSystem::SearchAvailableShareBonusItem() {
    return Data::itemData.First([](const ItemData& item) {
        return item.category == ItemData::CATEGORY_BONUS && item.type == ItemData::TYPE_SHARE &&
               item.bonusMaxValue >= 1 && !item.purcahsed();
    });
}

void BonusButtonSystem::LotExContents() {
    constexpr int kMost = 2, kHour = 3600;
    int64_t now = AppData::GetTimeSeconds();
    frames_.fill(-1);
    for (int64_t& date : lastClickDate_)
        if (date > now) date = 0;  // the clock was set back
    // Kinds are tried in the order of the enum and the loop ends after two hits, so a late kind
    // such as EX_BONUS_CHAT gets no try when two earlier ones were chosen.
    for (int kind = 0, shown = 0; kind < EX_BONUS_END && shown < kMost; kind++) {
        int row = GetDefineNum(kind);
        // The pause must be exceeded, not just reached: with 12 hours, a press 43200 seconds ago
        // still blocks the button and one 43201 seconds ago does not.
        if (!IsOpen(world(), kind) ||
            now - lastClickDate_[kind] <= Define::EX_CONTENTS_LOCK_HOUR[row] * kHour ||
            !Random::Hits(Define::EX_CONTENTS_RATE[row]))
            continue;
        frames_[kind] = 0;
        shown++;
    }
}

void BonusButtonSystem::Draw(Graphics& g) {
    constexpr int kButton = 214, kWidth = 56, kHeight = 25, kSlide = 20;
    // Reset first, so that GetEnd reports no buttons when the next line returns.
    end_ = 0;
    if (!AppData::IsTopFormGame() || world().system<TrophySystem>().Shows()) return;
    // They stand below alarms, and below boards and balloons that ask something of the player.
    List<Rect> taken = BoardsInView(world());
    const auto& guide = world().system<TutorialSystem>();
    constexpr int kSheep = 32;  // it stands below its balloon
    if (auto balloon = guide.isTutorialRunning() ? guide.BalloonArea() : std::nullopt)
        taken.push_back({balloon->x, balloon->y, balloon->width, balloon->height + kSheep});
    int y = std::max({AppData::IsPortrait() ? 95 : 45, world().system<InfoSystem>().GetAlarmsEnd(),
                      world().system<EnemyBaseSystem>().GetCountEnd()});
    for (int kind = 0; kind < EX_BONUS_END; kind++) {
        if (!Shows(kind)) continue;
        // y is captured by reference, so the search below tests the moved position. With y = 95,
        // an area from 90 to 130 moves the button to 130. A covering area must end below y, so
        // each step goes further down and the loop ends.
        auto covers = [&](const Rect& area) {
            return area.x < kWidth && area.y < y + kHeight && area.Bottom() > y;
        };
        while (const Rect* area = Search(taken, covers)) y = area->Bottom();
        int frame = frames_[kind];
        // Slides in from −40 during the first 20 frames. After that the integer division gives 0
        // for 25 frames and −1 for the next 25, a nudge of one pixel.
        int x = frame <= kSlide ? Graph::Easing(-40, 0, kSlide, frame, 100) : frame % 50 / -25;
        DrawTouchButton(g, Sprites(), kButton, x, y,
                        {.kind = ID_BUTTON,
                         .value = VALUE_BONUS_BUTTON | kind,
                         .sprite = {.frame = kind},
                         .touch = TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY)});
        g.PushFont(10);
        TextLayout::Draw(g, Define::EX_CONTENTS_TEXT[kind], x + 15, y + 1, kWidth - 16, kHeight - 4,
                         AppData::ColorBrown, 0, Graphics::ANCHOR_MIDDLE);
        g.PopFont();
        end_ = y += kHeight;
    }
}

void BonusButtonSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    int value = ButtonSystem::GetClicked(e), kind = TouchNumberOf(value);
    // The range check protects the index into frames_ and lastClickDate_.
    if (TouchValueTypeOf(value) != VALUE_BONUS_BUTTON || kind < 0 || kind >= EX_BONUS_END) return;
    if (const ItemData* item = SearchAvailableShareBonusItem(); item && kind == EX_BONUS_CAPTURE)
        AppData::Push(CreateCapture(item));
    if (kind == EX_BONUS_MORVO) InstallManager::OpenInstallList();
    if (kind == EX_BONUS_TAPJOY) AppData::Push(CreateTapjoy(MyTapjoy::CONTENT_TYPE_OFFERWALL));
    if (kind == EX_BONUS_MOVIE) AppData::Push(CreateTapjoy(MyTapjoy::CONTENT_TYPE_MOVIE));
    if (kind == EX_BONUS_CHAT)
        if (SubFormRef chat = CreateChat()) AppData::Push(chat);
    // The press counts even if no screen was opened, and the button stays hidden until a later
    // lot.
    SetLastClickDate(kind);
    frames_[kind] = -1;
}

}  // namespace game
