/*
 * Keeps the people chosen for a conquest, prices them and draws the controls that open the choice.
 * The chosen residents and friends sit in shared lists, which OpenList and OpenFriends pass on to
 * other screens, so a change made there shows in the next price or drawing here. Residents are
 * reached through members(), which picks the list that applies and drops the destroyed ones first.
 * Enlist then writes the choice into a Conquest as ids. The free functions at the end draw parts
 * that do not depend on the choice.
 */
#include "game/screens/parties/party_choice.h"

#include <algorithm>

#include "base/config.h"
#include "game/combat/conquest.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/economy/holdings.h"
#include "game/economy/stamina_system.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/online/game_friend.h"
#include "game/screens/online/open.h"
#include "game/screens/people/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/status.h"
#include "game/town/town_system.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/status_render_system.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;
constexpr int32_t kBorder = Rgb(139, 94, 40), kPaper = Rgb(253, 247, 203);

constexpr int kBoxHeight = 37;

// The whole box is the touch area, not just the number. VALUE_BUTTON is combined with the button's
// id to form the value of the touch.
void DrawCountBox(Graphics& g, std::string_view text, const std::string& count, int x, int y,
                  int width, int button) {
    DrawBox(g, x, y, width, kBoxHeight, {kBorder, Rgb(255, 241, 204), Rgb(246, 219, 160)});
    g.PushFont(10);
    g.DrawString(Language::LT(text), x + width / 2, y + 6, Graphics::ANCHOR_CENTER,
                 AppData::ColorBrown);
    g.PopFont();
    g.DrawString(count, x + width / 2, y + 27, kMiddle, AppData::ColorBrown);
    GameView::AddTouch(g, ID_BUTTON, x, y, width, kBoxHeight, VALUE_BUTTON | button);
}

Entity* CurrentTown() { return Worlds::Instance().Main.system<TownSystem>().currentTown(); }

}  // namespace

// Friends need all three: the caller's wish, a build with internet, and a saved helper id above
// zero. The result is fixed here, so a helper sent later does not count for this object.
PartyChoice::PartyChoice(std::shared_ptr<Conquest> conquest, bool canCallFriends)
    : conquest_(std::move(conquest)),
      canCallFriends_(canCallFriends && Config::INTERNET &&
                      AppData::Saved(AppData::SAVEL_HELPER_ENTITY_ID) > 0) {}

// The null key holds the one list shared by all towns; otherwise the current town is the key. A
// missing list is created on first use. Each call also removes destroyed people, so callers may
// dereference what they get, but a position in the list may shift between calls.
std::vector<Entity*>& PartyChoice::members() {
    EntityList& chosen = parties_[fromAnyTown_ ? nullptr : CurrentTown()];
    if (!chosen) chosen = std::make_shared<std::vector<Entity*>>();
    std::erase_if(*chosen, &IsNullOrDestroyed);
    return *chosen;
}

// Entry cost, plus each resident, plus each friend. A friend that the manager no longer finds adds
// nothing, though the id stays in the list.
int PartyChoice::CalcTotalConquestCost() {
    int cost = conquest_->EntryCost();
    for (const Entity* member : members()) cost += conquest_->CostOf(*member);
    for (int id : *friends_)
        if (auto sent = GameFriendManager::GetInstance().GetGameFriend(id))
            cost += CalcFriendCost(*sent);
    return cost;
}

// Replaces the ids that the party held before, so calling it twice does not double them. It also
// stamps each friend with the present time as the last conquest. A current town is required,
// because its id is read directly.
void PartyChoice::Enlist(Conquest& party, Entity* extra) {
    party.memberIds.clear();
    party.friendIds = List<int>(friends_->begin(), friends_->end());
    for (int id : *friends_)
        GameFriendManager::GetInstance().SetFriendLastConquestTime(id, AppData::GetTimeMillis());
    party.townId = CurrentTown()->town().id;
    for (const Entity* member : members()) party.memberIds.push_back(member->id());
    // Somebody who is both chosen and passed as the extra person joins only once.
    if (extra && std::ranges::count(members(), extra) == 0) party.memberIds.push_back(extra->id());
}

SubFormRef PartyChoice::OpenList(bool townSwitch) {
    fromAnyTown_ = townSwitch;
    // Called for its side effect: it creates the list if needed, so that the pointer passed below
    // is not null. The flag must be set before this, since it decides which list is meant.
    members();
    return CreateResidentList({.mode = RESIDENT_LIST_MODE_CONQUEST_MEMBER_SELECT,
                               .members = parties_[fromAnyTown_ ? nullptr : CurrentTown()],
                               .conquest = conquest_,
                               .townSwitch = townSwitch});
}
SubFormRef PartyChoice::OpenFriends() { return CreateFriendCallSelect(friends_, conquest_); }

void PartyChoice::DrawMemberBox(Graphics& g, int x, int y, int button) {
    DrawCountBox(g, "出撃メンバーを選択",
                 fmt::format("{} / {}", members().size(), conquest_->maxMembersNum), x, y, 120,
                 button);
}
// Without friends the single box moves to the middle. With them, the boxes cover 17 to 137 and 139
// to 219, with a gap of 2.
void PartyChoice::DrawBoxes(Graphics& g, int y, int members, int friends) {
    if (!canCallFriends_) return DrawMemberBox(g, 59, y, members);
    DrawMemberBox(g, 17, y, members);
    DrawCountBox(g, "フレンド選択", fmt::format("{} / 1", friends_->size()), 139, y, 80, friends);
}

void PartyChoice::DrawFigures(Graphics& g, int x, int y, int frame, int memberButton,
                              int friendButton) {
    constexpr int kRow = 6, kStep = 24, kPlaces = 12;
    // At most two rows of six are drawn. A larger party keeps all its members, but those after the
    // twelfth do not appear.
    int places = std::min(conquest_->maxMembersNum, kPlaces);
    if (canCallFriends_) {
        x -= kStep;
        // The card starts 4 to the right of the rings. With 8 places and `x` already moved, the
        // first row is 6 wide, so the rings' area ends at x + 72 and the card begins at x + 76.
        int card = x + kStep / 2 * std::min(places, kRow) + 4;
        DrawFriend(g, card, y, frame);
        GameView::AddTouch(g, ID_BUTTON, card, y - 31, 40, 45, VALUE_BUTTON | friendButton);
    }
    // Centre of the first ring. Six places give x - 60, so the touch area starts at x - 72 and is
    // 144 wide.
    int left = x - kStep / 2 * (std::min(places, kRow) - 1);
    constexpr int kTall = 36;  // the touch area of a free place is as high as a person
    GameView::AddTouch(g, ID_BUTTON, left - kStep / 2, y - kTall, kStep * std::min(places, kRow),
                       kTall + 24, VALUE_BUTTON | memberButton);
    for (int i = 0; i < places; i++) {
        // Place 7, the eighth, is the second of the lower row: left + 24, and 17 further down.
        int at = left + i % kRow * kStep, foot = y + i / kRow * 17;
        g.FillArc(at - 10, foot - 5, 20, 10, 0, 360, kBorder);
        g.FillArc(at - 9, foot - 4, 18, 8, 0, 360, kPaper);
        if (i < int(members().size()))
            DrawHuman(g, *members()[i], at, foot, {.seb = Pose::WALKS, .dir = 2, .frame = frame});
    }
}

// The frame is drawn even if nobody is chosen or the friend cannot be found. Its top, y - 31, must
// match the touch area set in DrawFigures.
void PartyChoice::DrawFriend(Graphics& g, int x, int y, int frame) const {
    constexpr int kHeight = 45;
    DrawSprite(g, Sprites(), RESCOM_SEB_FRIEND_FRAME, x, y + 14 - kHeight, {.frame = 0});
    if (friends_->empty()) return;
    if (auto sent = GameFriendManager::GetInstance().GetGameFriend(friends_->front()))
        DrawHuman(g, sent->GetFriendCharaEntity(), x + 20, y + 4,
                  {.seb = Pose::WALKS, .dir = 2, .frame = frame});
}

void DrawInsideCave(Graphics& g, bool endless, const std::function<void()>& drawScene) {
    constexpr int kTop = 45;
    DrawBackdrop(g, [&] {
        // `endless` serves as the frame number: 0 for an ordinary cave, 1 for the endless one.
        DrawSprite(g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_DUNGEON, 0, kTop,
                   {.frame = endless, .scale = 200});
        drawScene();
    });
}

void DrawEnergyBar(Graphics& g) {
    constexpr int kWidth = 115, kHeight = 12;
    int panel = GameView::GetInstance().GetGameWidth() - StatusRenderSystem::STATUS_BAR_WIDTH;
    g.PushOrigin(0, 0, false);
    // In a narrow view the bar stops at the left edge: with the panel at 100, 100 - 115 would be
    // -15, so 0 is used.
    Worlds::Instance().Main.system<StaminaSystem>().DrawStaminaGauge(
        g, std::max(panel - kWidth, 0), StatusRenderSystem::STATUS_BAR_HEIGHT - kHeight);
    g.PopOrigin();
}

void DrawCornerButton(Graphics& g, std::string_view text, int button) {
    constexpr int kHeight = 36, kWidth = 48;
    int y = GameView::GetInstance().GetGameHeight() - kHeight - 2;
    g.PushOrigin(0, 0, false);
    DrawTouchButton(g, Sprites(), RESCOM_SEB_GROW_SUB_MENU, 2, y,
                    {.kind = ID_BUTTON, .value = VALUE_BUTTON | button});
    g.PushFont(10);
    TextLayout::Draw(g, Language::LT(text), 2, y, kWidth, kHeight, AppData::ColorWhite, 2, kMiddle);
    g.PopFont();
    g.PopOrigin();
}

// The colour of the price depends on the energy alone. `enabled` is left to the caller, so a price
// that is too high does not disable the button by itself.
void DrawChallenge(Graphics& g, int x, int y, int cost, int button, bool enabled) {
    DrawButton(g, "挑戦する", x, y, button, {.enabled = enabled});
    DrawStaminaBox(g, fmt::to_string(cost), x + 15, y + 28, 70, 16, kBorder, kPaper,
                   AppData::CheckStamina(cost));
}

}  // namespace game
