#pragma once
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "game/common/loading_banner.h"
#include "game/common/my_form_base.h"
#include "game/common/save_files.h"
#include "game/program/title_scene.h"

namespace morvo {
class Offscreen;
class ResourceManager;
}  // namespace morvo

namespace game {

// The start of the game: loads the data for the title, shows the title, loads the rest, and begins
// or continues a game.
class BootForm final : public MyFormBase {
  public:
    enum State {
        STATE_BOOT = 0,
        STATE_LOAD,
        STATE_REGIST,
        STATE_ERROR,
        STATE_BLUR_OUT,
        STATE_TITLE_IN,
        STATE_MENU,
        STATE_START_LOAD2,
        STATE_LOAD2,
        STATE_ATLAS,
        STATE_FADE_OUT,
    };

    BootForm();
    ~BootForm() override;

    bool Init() override;
    bool Update() override;
    void Draw(morvo::Graphics& g) override;
    bool Finish() override;
    int GetTouchValue(int type, int index) override;
    void SetTouchValue(int type, int value) override;
    std::string TypeName() const override;

  private:
    struct Step {
        std::string_view file;  // named in the error if it cannot be read
        std::function<void()> load;
    };

    void ChangeState(int state);
    void Fail(std::string_view file, const std::exception& error);
    void UpdateError();

    // Loading happens in steps, one per update, so that the picture keeps moving.
    void PrepareFirstLoad();
    void PrepareSecondLoad();
    void AddSteps(std::span<const int> sets);
    bool LoadNext();  // false: everything is loaded

    void UpdateTitle();  // this and all that follows: boot_title.cpp
    void PlaceMenu(int frame);
    void UpdateMenu();
    void UpdateAccountButton();
    void AskForNickname();
    bool UpdateMigration();  // false: another device may be taking the save
    void DrawMigration(morvo::Graphics& g);
    void StartLoading(bool firstGame = false);
    void AskForRuler();
    void OfferNewRealm();
    bool StartGame();
    void OfferAnotherWay(const std::exception& error);

    void DrawLoading(morvo::Graphics& g);
    void DrawMenu(morvo::Graphics& g);

    int state_ = STATE_BOOT;
    int frame_ = 0, loop_ = 0;
    std::vector<Step> steps_;
    size_t done_ = 0;
    std::string error_;

    Ref<morvo::ResourceManager> resLoad_, resTitle_;
    Ref<morvo::Offscreen> offscreen_;
    TitleScene scene_;
    int darkAlpha_ = 128, logoY_ = -175, menuY_ = 0;
    int selMenu_ = 0;  // the selected button
    int64_t migrationCheckTime_ = 0;
    bool isMoving_ = false;         // shows the keys for moving a save
    int64_t accountHeldSince_ = 0;  // −1: held long enough

    bool newRealm_ = false;
    AppData::SaveFile save_ = AppData::SaveFile::Current;  // the file to continue from
    std::string name_;
    int gender_ = 0;
    std::optional<LoadingBanner> banner_;
};

}  // namespace game
