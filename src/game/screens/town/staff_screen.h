#pragma once
#include <string_view>

#include "game/screens/sub_form.h"

namespace game {

// The window in which somebody gets a post: a scene, rows that tell who does it, and two buttons,
// one to let that person go and one to close. Appoint gets the person who was chosen.
class StaffScreen : public SubForm {
  protected:
    enum Button { CHOOSE, PAUSE, DONE, MORE };  // screens number their own from MORE on
    StaffScreen(const ScreenTraits& traits, Entity& facility)
        : SubForm(traits), facility_(facility) {}

    virtual void Appoint(Entity& resident) = 0;
    virtual void Pause() = 0;
    virtual void Confirm();

    void OnSelect() override { Confirm(); }
    void OnButton(int button) override;
    void ChooseStaff();  // from the list of residents

    void DrawFrame(morvo::Graphics& g, std::string_view title, std::string_view task);
    // Land behind what the drawing function shows; of a full scene pale, with a row below it.
    enum SceneSize { BAND = 64, FULL = 118 };
    void DrawScene(morvo::Graphics& g, SceneSize size, const std::function<void()>& draw);
    void DrawBuilding(morvo::Graphics& g, int x, int y);
    struct Row {
        int x = 20, y = 0, w = 196, h = 22;
        int button = CHOOSE;  // −1: touched as an element of a list
    };
    // An empty value reads "not set".
    void DrawRow(morvo::Graphics& g, const Row& row, std::string_view label,
                 std::string_view value);
    void DrawButtons(morvo::Graphics& g, bool canPause, bool canConfirm = true);

    Entity& facility_;
};

}  // namespace game
