#pragma once

#include <memory>

#include "app/touch.h"
#include "game/common/my_form_base.h"
#include "game/debug/rows.h"
#include "game/ecs/world.h"

namespace game {

class DebugPage;

// The menu for developers: a long list of tools for the world over which it was opened. In a
// program that was started with --dev, key 0 opens it. The tools are in rows.cpp.
class DebugForm final : public MyFormBase {
  public:
    enum State {
        STATE_MAIN,
        STATE_CHARA,
        STATE_ATLAS,
        STATE_MONSTER,
        STATE_GACHA,
        STATE_FRIEND,
        STATE_EVENTS,
        STATE_USE_FACILITY,
    };

    explicit DebugForm(World& world);
    DebugForm();  // for the main world
    ~DebugForm() override;
    // Whether the menu was requested. Forms with a world of their own open the menu for that world.
    static bool IsAsked();
    static void OpenIfAsked();  // for the main world, unless such a form or the menu is on top
    // Keys for faster time: how often a world is updated in this frame
    static int CountUpdates(int usual);

    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    int GetTouchValue(int type, int index) override;
    void SetTouchValue(int type, int value) override;
    std::string TypeName() const override { return "DebugForm"; }

    // Opens a page of the menu, or the list from its top.
    void ChangeState(int state);
    void ShowPage(int state);                     // … without scrolling the list
    void ReplaceBy(const Ref<MyFormBase>& form);  // closes the menu and opens the form instead
    void Message(std::string_view text);          // shown above the menu, with one button

    World& world() const { return world_; }
    template <class System>
    System& Sys() const {  // throws if this world does not have the system
        return world_.system<System>();
    }

    // Values of the rows while the menu is open. The first material has the number 1.
    struct Choices {
        int bgm = 0, se = 0, platform = 0, subForm = 0, event = 0, talk = 0, eventMessage = 0,
            getEvent = 0, job = 0, area = 0, battleArea = 0, battlePattern = 0, battleMembers = 16,
            treasure = 0, research = 0, material = 1, egg = 0, item = 0, areaGroup = 0,
            departureMode = 0, nearPlane = 0, farPlane = 1000;
    };
    Choices choice;

    // ---- For pages of the menu
    static int MoveCursor(int& select, int& scroll, int rows, int visible);
    // A moving arrow that presses its key while it is touched.
    void DrawTouchArrow(Graphics& g, std::string_view text, int x, int y, int keyId,
                        const TouchOption& option) const;
    void DrawArrowRow(Graphics& g, int y, int marginTop) const;
    int frame() const { return frame_; }
    int select_ = 0, scrollValue_ = 0, select2_ = 0, scrollValue2_ = 0;

  private:
    void RunRow();
    void DrawList(Graphics& g);
    std::string TextOf(const Row& row);
    int VisibleRows() const { return (GetGameHeight() - 78) / 12; }

    World& world_;
    std::unique_ptr<DebugPage> page_;  // null: the list is shown
    int frame_ = 0;
};

// A page of the menu, for tools that need more space than a row.
class DebugPage {
  public:
    virtual ~DebugPage() = default;
    virtual void Update(DebugForm& menu) = 0;
    virtual void Draw(DebugForm& menu, Graphics& g) = 0;
    virtual int LeftLabel() const { return 0; }       // AppData::SoftLabel
    virtual bool KeepsList() const { return false; }  // does not scroll it at the end
};
std::unique_ptr<DebugPage> MakeAtlasPage();
std::unique_ptr<DebugPage> MakeEventsPage();
std::unique_ptr<DebugPage> MakeLotteryPage();
std::unique_ptr<DebugPage> MakeMonsterPage();
std::unique_ptr<DebugPage> MakeFriendPage();
std::unique_ptr<DebugPage> MakeFacilityPage();

}  // namespace game
