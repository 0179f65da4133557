#pragma once
#include <string_view>

#include "game/screens/sub_form.h"

namespace game {

// The window that gives a post to a resident: a picture, rows for the person and for settings, and
// two buttons, one to take the post away and one to close. Appoint is called with the chosen
// person.
class StaffScreen : public SubForm {
  protected:
    enum Button { CHOOSE, PAUSE, DONE, MORE };  // buttons of derived screens start at MORE
    StaffScreen(const ScreenTraits& traits, Entity& facility)
        : SubForm(traits), facility_(facility) {}

    virtual void Appoint(Entity& resident) = 0;
    virtual void Pause() = 0;
    virtual void Confirm();

    void OnSelect() override { Confirm(); }
    void OnButton(int button) override;
    void ChooseStaff();  // opens the list of residents

    void DrawFrame(morvo::Graphics& g, std::string_view title, std::string_view task);
    // Draws land behind the picture. With FULL it is pale, and there is a row below it.
    enum SceneSize { BAND = 64, FULL = 118 };
    void DrawScene(morvo::Graphics& g, SceneSize size, const std::function<void()>& draw);
    void DrawBuilding(morvo::Graphics& g, int x, int y);
    struct Row {
        int x = 20, y = 0, w = 196, h = 22;
        int button = CHOOSE;  // −1: it is an element of a list
    };
    // An empty value is shown as "not set".
    void DrawRow(morvo::Graphics& g, const Row& row, std::string_view label,
                 std::string_view value);
    void DrawButtons(morvo::Graphics& g, bool canPause, bool canConfirm = true);

    Entity& facility_;
    bool hasPaused_ = false;  // the player wants nobody there
};

}  // namespace game
