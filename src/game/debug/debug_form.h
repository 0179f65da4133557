#pragma once

#include <memory>

#include "app/touch.h"
#include "game/common/my_form_base.h"
#include "game/debug/rows.h"
#include "game/ecs/world.h"

namespace game {

class DebugPage;

// The developers' menu: one long list of tools that work on the world it was opened over. Key 0
// opens it in a program started with --dev. The tools stand in rows.cpp.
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
    DebugForm();  // over the realm
    ~DebugForm() override;
    // Whether somebody asks for the menu: forms with a world of their own open it over that.
    static bool IsAsked();
    static void OpenIfAsked();  // over the realm, unless such a form or the menu is on top

    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    int GetTouchValue(int type, int index) override;
    void SetTouchValue(int type, int value) override;
    std::string TypeName() const override { return "DebugForm"; }

    // Opens one of the menu's own screens, or the list again at its top.
    void ChangeState(int state);
    void ShowPage(int state);                     // … and the list stays where it is
    void ReplaceBy(const Ref<MyFormBase>& form);  // the menu closes, the form opens in its place
    void Message(std::string_view text);          // with one button, over the menu

    World& world() const { return world_; }
    template <class System>
    System& Sys() const {  // throws where this world has none
        return world_.system<System>();
    }

    // What the rows remember while the menu is open
    struct Choices {
        int bgm = 0, se = 0, platform = 0, subForm = 0, event = 0, talk = 0, eventMessage = 0,
            getEvent = 0, job = 0, area = 0, battleArea = 0, battlePattern = 0, battleMembers = 16,
            treasure = 0, research = 0, material = 0, egg = 0, item = 0, areaGroup = 0,
            departureMode = 0, nearPlane = 0, farPlane = 1000;
    };
    Choices choice;

    // ---- For the menu's own screens
    static int MoveCursor(int& select, int& scroll, int rows, int visible);
    // An arrow that twitches and presses its key for as long as the finger stays.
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
    std::unique_ptr<DebugPage> page_;  // null: the list
    int frame_ = 0;
};

// One of the menu's own screens, for what does not fit into a row.
class DebugPage {
  public:
    virtual ~DebugPage() = default;
    virtual void Update(DebugForm& menu) = 0;
    virtual void Draw(DebugForm& menu, Graphics& g) = 0;
    virtual int LeftLabel() const { return 0; }       // AppData::SoftLabel
    virtual bool KeepsList() const { return false; }  // the list is as it was when this one closes
};
std::unique_ptr<DebugPage> MakeAtlasPage();
std::unique_ptr<DebugPage> MakeEventsPage();
std::unique_ptr<DebugPage> MakeLotteryPage();
std::unique_ptr<DebugPage> MakeMonsterPage();
std::unique_ptr<DebugPage> MakeFriendPage();
std::unique_ptr<DebugPage> MakeFacilityPage();

}  // namespace game
