#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "base/coordinate.h"
#include "game/view/popup_bar.h"
#include "graphics/text_layout.h"

namespace game {
struct MissionData;
struct TutorialData;

namespace popupBar {

// A message with a picture on the left.
class Popup final : public PopupBar {
  public:
    struct Header {
        int ResId, SebId;
        int ImgId = -1;  // replaces the sprite's own picture
    };
    Popup(int id, std::string_view text, std::optional<Header> header = {});

    std::optional<morvo::Location> place;  // a tap on the bar moves the view there

    void Draw(morvo::Graphics& g) override;
    bool Equals(const PopupBar& other) const override;

  private:
    void Wait() override { textLayout_.Frame(); }

    morvo::TextLayout textLayout_;
    std::optional<Header> header_;
    int textLeft_ = 16;
};

// Wren's advice for the first steps.
class TutorialBar final : public PopupBar {
  public:
    TutorialBar(int id, TutorialData& tutorial);

    TutorialData& Tutorial() const { return tutorial_; }
    void SetSecondText();
    void ResetTextLayout() { textLayout_.Reset(); }

    void Draw(morvo::Graphics& g) override;
    bool Equals(const PopupBar& other) const override;

  private:
    void Wait() override { textLayout_.Frame(); }

    TutorialData& tutorial_;
    morvo::TextLayout textLayout_;
};

// The mission of the day and its progress.
class MissionBar final : public PopupBar {
  public:
    MissionBar(int id, std::string_view text);

    static MissionData* Mission();  // null: the player has accepted none

    void Draw(morvo::Graphics& g) override;
    bool Equals(const PopupBar& other) const override;

  private:
    std::string text_;
};

class AssistCommentBar final : public PopupBar {
  public:
    AssistCommentBar(int id, std::string_view comment);

    void Draw(morvo::Graphics& g) override;
    bool Equals(const PopupBar& other) const override;

    const std::string comment;
};

}  // namespace popupBar
}  // namespace game
