/*
 * Implements four bars with messages: a short popup, the tutorial's instruction, the progress of
 * the current mission and a comment by the wren. Each passes its fixed Kind to the PopupBar base,
 * prepares its text in the constructor where a layout is kept, and paints itself at the base's x
 * and y. Draw also registers the touch areas, whose values carry a button type and, for popups and
 * tutorials, an id. Equals compares what a bar is about, not its number.
 */
#include "game/view/notice_bars.h"

#include <algorithm>

#include "base/deref.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/material_data.h"
#include "game/data/mission_data.h"
#include "game/data/tutorial_data.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/town/town_system.h"
#include "game/view/button_system.h"
#include "game/view/game_view.h"
#include "game/view/meters.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game::popupBar {
using namespace AppData;
namespace {

// Popups and comments have a limited duration, whereas tutorial and mission use DURATION_INFINITE
// and offer buttons that complete or cancel them.
constexpr PopupBar::Kind kPopup{.category = PopupBarIds::CategoryPopup,
                                .type = PopupBarIds::TypePopup,
                                .priority = 0,
                                .height = 24,
                                .duration = 80,
                                .single = false,
                                .emphatic = false};
constexpr PopupBar::Kind kTutorial{.category = PopupBarIds::CategoryTutorialBar,
                                   .type = PopupBarIds::TypeTutorial,
                                   .priority = 1,
                                   .height = 48,
                                   .duration = PopupBar::DURATION_INFINITE,
                                   .single = false,
                                   .emphatic = true};
constexpr PopupBar::Kind kMission{.category = PopupBarIds::CategoryMissionBar,
                                  .type = PopupBarIds::TypeMission,
                                  .priority = 99,
                                  .height = 26,
                                  .duration = PopupBar::DURATION_INFINITE,
                                  .single = false,
                                  .emphatic = false};
constexpr PopupBar::Kind kAssistComment{.category = PopupBarIds::CategoryBottomInfoBar,
                                        .type = PopupBarIds::TypeAssistComment,
                                        .priority = 98,
                                        .height = 38,
                                        .duration = 100,
                                        .single = true,
                                        .emphatic = true};

constexpr int kWrenLeft = 220;  // right end of a message

// In the set game
constexpr int kPopupFrame = 99, kCommentBar = 105, kTutorialFrame = 66, kTutorialFrame2 = 127;

// `pose` is the number of the animation; the picture is the same for all of them.
void DrawWren(Graphics& g, int x, int y, int pose, int frame) {
    DrawChara(g, x, y, pose, frame, RESCOM2_IMG_WREN);
}

}  // namespace

// ---- Popup

constexpr int kOneLine = 14;  // two lines only fit with small letters

Popup::Popup(int id, std::string_view text, std::optional<Header> header)
    : PopupBar(id, kPopup), header_(header) {
    if (header_) {
        const ResourceManager& set = Deref(GetResourceManager(header_->ResId));
        // The text starts 4 pixels right of the header's first sprite: a width of 16 without an
        // offset gives 20. Without that sprite textLeft_ keeps its initial value.
        if (auto sprite = Deref(set.seb[header_->SebId].get()).GetSprite(0, 0))
            textLeft_ = sprite->w + sprite->transX + 4;  // beside the picture
    }
    textLayout_.SetAnchor(Graphics::ANCHOR_MIDDLE);
    textLayout_.SetColor(ColorBlack);
    textLayout_.SetFontSize(10);
    textLayout_.SetLineSpace(-2);
    textLayout_.SetSize(kWrenLeft - textLeft_, kind.height);
    textLayout_.SetText(text);
    // The height is measured with large letters first. If the text needs more than one line, it is
    // set a second time after the change to size 8, so that the layout is made with the small
    // letters.
    if (textLayout_.GetHeight() <= kOneLine) return;
    textLayout_.SetFontSize(8);
    textLayout_.SetLineSpace(-1);
    textLayout_.SetText(text);
}

void Popup::Draw(Graphics& g) {
    Sprites(RSRES_GAME).DrawSeb(g, x, y, kPopupFrame);
    if (header_)
        DrawSprite(g, Deref(GetResourceManager(header_->ResId)), header_->SebId, x + 5, y + 6,
                   {.frame = 0, .picture = header_->ImgId});
    // A single line sits one pixel lower than two lines, which need the full height.
    bool isLong = textLayout_.GetHeight() > kOneLine;
    textLayout_.Draw(g, x + textLeft_, isLong ? y : y + 1);
    // The wren is larger than the space to the right of the text, so it is cut to 20 by 23 pixels.
    // The clip has to be taken back before anything else is drawn.
    g.PushImageClip(x + kWrenLeft, y, 20, 23);
    DrawWren(g, x + 228, y + 28, RESCOM2_SEB_CHARA_TALK_L, frame);
    g.PopImageClip();
    if (place)
        GameView::AddTouch(g, ID_BUTTON, x, y, Width, kind.height,
                           VALUE_POPUP_BAR_INFO_BUTTON | id);
}

// The same text is enough; header and id may differ. The cast gives null for another kind of bar,
// which is therefore never equal.
bool Popup::Equals(const PopupBar& other) const {
    const auto* popup = dynamic_cast<const Popup*>(&other);
    return popup && popup->textLayout_.GetText() == textLayout_.GetText();
}

// ---- TutorialBar

TutorialBar::TutorialBar(int id, TutorialData& tutorial)
    : PopupBar(id, kTutorial), tutorial_(tutorial), textLayout_(true, true) {
    textLayout_.SetAnchor(Graphics::ANCHOR_MIDDLE);
    textLayout_.SetColor(ColorBlack);
    textLayout_.SetFontSize(10);
    // The anchor centres the text within this box, so the box has to match the offsets of 33 and 3
    // in Draw.
    textLayout_.SetSize(Width - 68, kind.height - 6);  // leaves the space of the town's menu free
    textLayout_.SetText(tutorial.isFirstTouch() ? tutorial.firstExplain()
                                                : tutorial.everyExplain());
}

// Changes the words only. The frame follows by itself, because Draw asks isFirstTouch each time.
void TutorialBar::SetSecondText() { textLayout_.SetText(tutorial_.everyExplain()); }

void TutorialBar::Draw(Graphics& g) {
    bool first = tutorial_.isFirstTouch();
    // Both touch areas of the bar get the same priority and margins, each from an option of its
    // own.
    auto option = [] {
        return TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY).Margin(5, 5, 5, 10);
    };
    DrawSprite(g, Sprites(RSRES_GAME), first ? kTutorialFrame : kTutorialFrame2, x, y,
               {.frame = frame});
    textLayout_.Draw(g, x + 33, y + 3);
    DrawWren(g, x + 12, y + 45, RESCOM2_SEB_CHARA_TALK_R, frame);
    // The area ends at x + 224, just before the closing button at x + 225, so the two meanings
    // stay apart.
    GameView::AddTouch(g, ID_BUTTON, x, y + 1, 224, 48,
                       VALUE_TUTORIAL_EXECUTE_BUTTON | tutorial_.id, option());
    if (tutorial_.canBeClosed())
        DrawTouchButton(g, Sprites(), RESCOM_SEB_CANCEL_BUTTON_S, x + 225, y + 6,
                        {.kind = ID_BUTTON,
                         .value = VALUE_TUTORIAL_COMPLETE_BUTTON | tutorial_.id,
                         .sprite = {.frame = 0},
                         .touch = option()});
}

// Compared by tutorial, not by text, so the bar remains equal after SetSecondText.
bool TutorialBar::Equals(const PopupBar& other) const {
    const auto* bar = dynamic_cast<const TutorialBar*>(&other);
    return bar && bar->tutorial_.id == tutorial_.id;
}

// ---- MissionBar

MissionBar::MissionBar(int id, std::string_view text) : PopupBar(id, kMission), text_(text) {}

// Looked up anew on each call, so the bar follows the saved state. Null means that no mission is
// running, for which -1 is stored.
MissionData* MissionBar::Mission() {
    int id = Saved(SAVEI_CHALLENGE_MISSION_ID);
    return id == -1 ? nullptr : Data::missionData.Find(id);
}

namespace {

// Only what is stored counts.
bool HasNoRoomFor(const MissionData& errand) {
    // Only missions to collect a certain material can be blocked by full stores. The result is
    // true if not a single town has a warehouse with space for that kind; one with space is enough
    // for false. With no towns at all it is true as well.
    if (errand.condType != MissionData::TYPE_MATERIAL_GET || errand.condTarget == -1) return false;
    World& world = Worlds::Instance().Main;
    int kind = Data::materialData.Get(errand.condTarget).GetParamId();
    return std::ranges::all_of(world.system<TownSystem>().towns(), [&](const Entity* town) {
        const auto& stores = world.system<WarehouseSystem>();
        return std::ranges::empty(stores.SearchEmptyWarehouses(town, kind));
    });
}

}  // namespace

void MissionBar::Draw(Graphics& g) {
    const MissionData* mission = Mission();
    // Leaves before PushFont, so that the font stack stays balanced.
    if (!mission) return;
    // Multiplied in 64 bits, as a value of 30,000,000 times 100 would not fit into an int. The
    // result is rounded down: 199 of 200 gives 99, so the mission only counts as complete when the
    // goal is really reached. A goal of 0 or less is complete at once.
    int percent = mission->clearBorder() > 0
                      ? int(int64_t(mission->nowValue()) * 100 / mission->clearBorder())
                      : 100;
    g.PushFont(10);
    g.SetColor(ColorWhite);
    if (percent >= 100) {
        Sprites().DrawSeb(g, x, y, RESCOM_SEB_MISSION_COMPLETE);
        g.DrawString(LT("ミッション達成!"), x + 70, y + 13, kMiddle);
        g.DrawStringBold(LT("報酬を受取"), x + 195, y + 13, ColorBlack, kMiddle);
        // Only the right part with the reward reacts, not the whole bar.
        GameView::AddTouch(g, ID_BUTTON, x + 148, y, 90, 26, VALUE_MISSION_COMPLETE,
                           TouchOption::Create(TouchOption::FLAG_TOUCH_LIGHT));
    } else {
        Sprites().DrawSeb(g, x, y, RESCOM_SEB_MISSION_FRAME);
        // The width of the date is returned, so the label after it moves along: 12/24 takes more
        // space than 1/2.
        int width = DrawNumImage(g, fmt::format("{}/{}", GetRealMonth(), GetRealDay()),
                                 RESCOM_SEB_NUM_M_03, x + 4, y + 2);
        Sprites().DrawSeb(g, x + width + 5, y + 2, RESCOM_SEB_MISSION);
        DrawHorizontalMeter(g, RESCOM_SEB_MISSION_GAUGE, x + 22, y + 14, percent);
        g.SetColor(ColorYellow);
        g.DrawString(fmt::format("{}/{}", mission->nowValue(), mission->clearBorder()), x + 120,
                     y + 15, Graphics::ANCHOR_CENTER);
        g.SetColor(ColorWhite);
        constexpr int kReading = 60;
        // Title and warning take turns: frames 0 to 59 show the title, 60 to 119 the warning if
        // there is no room. The search through the warehouses is skipped while the title is due.
        bool tells = frame / kReading % 2 && HasNoRoomFor(*mission);
        g.DrawString(tells ? LT("倉庫がいっぱいです") : mission->GetMissionTitle(), x + 212, y + 3,
                     Graphics::ANCHOR_RIGHT);
        ButtonSystem::DrawButton(g, x + 225, y + 4, RSRES_COM, RESCOM_SEB_CANCEL_BUTTON_S,
                                 {.value = VALUE_MISSION_CANCEL_BUTTON,
                                  .sprite = {.frame = 0},
                                  .touch = TouchOption::Create().Margin(10, 10, 10, 10)});
    }
    g.PopFont();
}

// text_ is used for this comparison; the title on the bar comes from the mission's data.
bool MissionBar::Equals(const PopupBar& other) const {
    const auto* bar = dynamic_cast<const MissionBar*>(&other);
    return bar && bar->text_ == text_;
}

// ---- AssistCommentBar

AssistCommentBar::AssistCommentBar(int id, std::string_view comment)
    : PopupBar(id, kAssistComment), comment(comment) {}

void AssistCommentBar::Draw(Graphics& g) {
    Sprites(RSRES_GAME).DrawSeb(g, x, y, kCommentBar);
    DrawWren(g, x + 14, y + 34, RESCOM2_SEB_CHARA_TALK_R, frame);
    // The box begins to the right of the wren and ends at x + 235. The text is aligned to the left
    // and centred vertically, so short comments sit in the middle.
    TextLayout::Draw(g, comment, x + 31, y + 6, 204, 26, ColorBlack, 2,
                     Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE);
}

// Bars with the same comment are equal, whatever their ids.
bool AssistCommentBar::Equals(const PopupBar& other) const {
    const auto* bar = dynamic_cast<const AssistCommentBar*>(&other);
    return bar && bar->comment == comment;
}

}  // namespace game::popupBar
