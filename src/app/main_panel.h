#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/canvas.h"
#include "base/ref.h"
#include "base/text.h"
#include "host/host.h"

namespace morvo {

// An open text input. The form manager calls Update until it is closed.
class FepPanel : public std::enable_shared_from_this<FepPanel> {
  public:
    virtual ~FepPanel() = default;
    static Ref<FepPanel> Current() { return current_; }  // null: none is open
    bool Update();                                       // true: it was closed in this update
    // Wide letters count as two.
    static int GetStringLength(std::string_view text) { return CountColumns(text); }
    static bool IsSimpleChara(char32_t character) { return IsHalfWidth(character); }

  protected:
    void Start();
    Host::InputRequest Request() const;
    virtual void OnClosed(std::optional<std::string> text) = 0;  // null: the player has cancelled

    std::string title_, text_;
    int inputMode_ = 0, maxLength_ = 0;

  private:
    static inline Ref<FepPanel> current_;
};

// Asks the player for a short text and repeats this until the text is valid.
//
//     MainPanel::Create("名前", name, 12)->Show([=](auto text) { if (text) … });
class MainPanel final : public FepPanel {
  public:
    enum InputMode { NUMBER, ALPHA, KANA };
    static constexpr char END_MARK = '\b';  // end of names typed by players
    using OnFinishMethod = std::function<void(std::optional<std::string>)>;

    static Ref<MainPanel> Create(const std::string& label, const std::string& defaultText,
                                 int maxLength, InputMode mode = KANA,
                                 const std::string& itemName = "名前");
    void Show(OnFinishMethod onFinish);  // returns immediately
    std::optional<std::string> Show();   // waits; empty: the player has cancelled
    void SetEndMark(bool on) { endMark_ = on; }
    void SetTrim(bool on) { trim_ = on; }
    void SetItemName(std::string name) { itemName_ = std::move(name); }  // of the value to enter
    void SetProhibition(std::u32string characters) { prohibition_ = std::move(characters); }

    // An error message in the player's language, or an empty text if the text is valid.
    std::optional<std::string> Check(const std::string& text) const;

  private:
    void OnClosed(std::optional<std::string> text) override;
    bool Accept(std::string& text);  // false: the player was told what is wrong
    int GetLength(std::string_view text) const;

    std::string originalText_, defaultText_, itemName_;
    std::u32string prohibition_ = U"/|<>\\";  // texts show a backslash as a yen sign
    int limit_ = 0;
    bool endMark_ = true, trim_ = false;
    OnFinishMethod onFinish_;
    std::array<Canvas::SoftLabel, 4> softLabels_;
};

using InputPanel = MainPanel;

}  // namespace morvo
