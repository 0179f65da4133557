#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "game/view/popup_bar.h"
#include "graphics/text_layout.h"

namespace game {
struct MissionData;
struct TutorialData;

namespace popupBar {

// A message, with a picture before it.
class Popup final : public PopupBar {
  public:
    struct Header {
        int ResId, SebId;
        int ImgId = -1;  // in place of the sprite's own
    };
    Popup(int id, std::string_view text, std::optional<Header> header = {});

    void Draw(morvo::Graphics& g) override;
    bool Equals(const PopupBar& other) const override;

  private:
    void Wait() override { textLayout_.Frame(); }

    morvo::TextLayout textLayout_;
    std::optional<Header> header_;
    int textLeft_ = 16;
};

// What Wren says about the first steps.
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

// The day's mission and how far it has come.
class MissionBar final : public PopupBar {
  public:
    MissionBar(int id, std::string_view text);

    static MissionData* Mission();  // null where none was accepted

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
