#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "base/ref.h"
#include "game/ecs/system.h"
#include "game/view/notice_bars.h"

namespace morvo {
struct TouchEvent;
struct TouchOption;
struct Rect;
template <class T>
struct Vector2D;
}  // namespace morvo
namespace game {
class Entity;
class SlideBar;

// The bars at the bottom of the town, the notices at its left edge, and what a tap on the town
// shows. Code that has something to tell the player says
//
//     InfoSystem::AddPopup(world, "開拓が終わりました");
class InfoSystem final : public BaseSystem {
  public:
    static constexpr int EMPHASIZE_LENGTH = 6;
    using Header = popupBar::Popup::Header;
    using BaseSystem::BaseSystem;

    static void AddPopup(World& world, std::string_view text, std::optional<Header> header = {});
    // … about something at this place. A tap on the message moves the view there.
    static void AddPopupAt(World& world, std::string_view text, morvo::Location at);
    static void DropPopupsAt(World& world, morvo::Location at);
    static void DropPopup(World& world, std::string_view text);  // it is no longer true
    static constexpr int kAttackers = -1;  // the button with their number, in place of a message

    void Init(World& world) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
    void OnPause() override;

    // If an equal bar is already visible, that one bounces instead, except with `force`.
    void AddPopupBar(Ref<PopupBar> bar, bool force = false);
    void AddSlideBar(Ref<SlideBar> bar);
    void RemovePopupBar(const PopupBar* bar);  // immediately
    static void DropPopupBar(PopupBar* bar);   // lets it move down first
    bool CloseInfoBar();  // of a touched person or building; false: there is none

    PopupBar* SearchPopupBar(int id) const;
    PopupBar* SearchPopupBarTypeOf(int type) const;
    PopupBar* SearchSamePopupBar(const PopupBar& bar) const;
    popupBar::TutorialBar* SearchTutorialBar(const TutorialData& tutorial) const;
    popupBar::MissionBar* SearchMissionBar(const MissionData* mission) const;
    SlideBar* SearchSlideBar(int id) const;
    int GetPopupBarIndex(const PopupBar* bar) const;
    PopupBar* GetPopupBar(int index) const;  // counted from the bottom; null: there are not so many

    // These create bars with a new id but do not show them.
    Ref<PopupBar> CreateResidentInfo(Entity* resident) const;
    Ref<PopupBar> CreateFacilityInfo(Entity* facility) const;
    Ref<PopupBar> CreateMonsterInfo(Entity* monster) const;
    Ref<PopupBar> CreatePopup(std::string_view text, std::optional<Header> header = {}) const;
    Ref<PopupBar> CreateTutorialBar(TutorialData& tutorial) const;
    Ref<PopupBar> CreateMissionBar(std::string_view text) const;
    Ref<PopupBar> CreateAssistCommentBar(std::string_view comment) const;
    Ref<SlideBar> CreateAttackNoticeBar(Entity& town) const;

    void EndAlarms();          // the notices at the left slide out
    int GetAlarmsEnd() const;  // lower edge of the notices at the left; 0: there are none
    int GetTopY() const;       // the lower edge of the town's buttons
    // The bars lift buttons, maybe under the finger. There the land answers for a while longer, so
    // that a second touch on a building does not press a button.
    morvo::TouchOption LiftedTouch(morvo::TouchOption touch, const morvo::Rect& button) const;
    // Leaves space below the bars for the buttons of an edit mode.
    void SetOffsetBottom(int offset) { offsetBottom_ = offset; }

  private:
    void UpdatePopupBars();
    bool Waits(const PopupBar& message) const;
    void UpdateSlideBars();
    float EmphasisScale() const;
    float EmphasisOffset() const;

    void OnCameraTouchClick(const morvo::Vector2D<int>& point);
    void OnTouch(const morvo::TouchEvent& event);
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* button);
    void OnTownAttack(Entity* town);
    void OpenInfo(const PopupBar& bar);
    void AskToCancelMission();
    void AskToRemove(const PopupBar& bar);  // facility_removal.cpp
    void Remove(int barId, Entity& facility);

    std::vector<Ref<PopupBar>> popupBars_;  // from bottom to top
    std::vector<Ref<SlideBar>> slideBars_;
    int emphasizeFrame_ = -1;
    Ref<PopupBar> emphasizePopupBar_;
    int offsetBottom_ = 0;
    morvo::Pos landTouch_;  // the last one, in pixels of the view
    int64_t landTouchAt_ = 0;
    bool landTouched_ = false;
};

}  // namespace game
