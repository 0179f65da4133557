#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "base/ref.h"
#include "game/ecs/system.h"
#include "game/view/notice_bars.h"

namespace morvo {
struct TouchEvent;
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

    void Init(World& world) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
    void OnPause() override;

    // A bar that shows already bounces instead, unless forced.
    void AddPopupBar(Ref<PopupBar> bar, bool force = false);
    void AddSlideBar(Ref<SlideBar> bar);
    void RemovePopupBar(const PopupBar* bar);  // at once
    static void DropPopupBar(PopupBar* bar);   // goes down

    PopupBar* SearchPopupBar(int id) const;
    PopupBar* SearchPopupBarTypeOf(int type) const;
    PopupBar* SearchSamePopupBar(const PopupBar& bar) const;
    popupBar::TutorialBar* SearchTutorialBar(const TutorialData& tutorial) const;
    popupBar::MissionBar* SearchMissionBar(const MissionData* mission) const;
    SlideBar* SearchSlideBar(int id) const;
    int GetPopupBarIndex(const PopupBar* bar) const;
    PopupBar* GetPopupBar(int index) const;  // from the bottom up; null beyond the top

    // Bars with an id of their own, not yet shown.
    Ref<PopupBar> CreateResidentInfo(Entity* resident) const;
    Ref<PopupBar> CreateFacilityInfo(Entity* facility) const;
    Ref<PopupBar> CreateMonsterInfo(Entity* monster) const;
    Ref<PopupBar> CreatePopup(std::string_view text, std::optional<Header> header = {}) const;
    Ref<PopupBar> CreateTutorialBar(TutorialData& tutorial) const;
    Ref<PopupBar> CreateMissionBar(std::string_view text) const;
    Ref<PopupBar> CreateAssistCommentBar(std::string_view comment) const;
    Ref<SlideBar> CreateAttackNoticeBar(Entity& town) const;

    int GetTopY() const;  // where the town's buttons at the bottom have their feet
    // Room for the buttons of an edit mode below them.
    void SetOffsetBottom(int offset) { offsetBottom_ = offset; }

  private:
    void UpdatePopupBars();
    void UpdateSlideBars();
    float EmphasisScale() const;
    float EmphasisOffset() const;

    void OnCameraTouchClick(const morvo::Vector2D<int>& point);
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* button);
    void OnTownAttack(Entity* town);
    void OpenInfo(const PopupBar& bar);
    void AskToCancelMission();
    void AskToRemove(const PopupBar& bar);  // facility_removal.cpp
    void Remove(int barId, Entity& facility);

    std::vector<Ref<PopupBar>> popupBars_;  // from the bottom up
    std::vector<Ref<SlideBar>> slideBars_;
    int emphasizeFrame_ = -1;
    Ref<PopupBar> emphasizePopupBar_;
    int offsetBottom_ = 0;
};

}  // namespace game
