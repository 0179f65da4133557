#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/game.h"
#include "graphics/text_layout.h"

namespace morvo {
class InputStream;
class OutputStream;
}  // namespace morvo
namespace game {

// A message for PopupSystem. The bars of the town are something else: popup_bar.h.
struct Popup {
    enum class Type { Assist, Mail, NewFindResearch, Customer, ReturnTown };

    bool Says(std::string_view message) const;  // compares with its first line
    int GetDisplayLength() const;               // in updates
    void Update();
    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);

    Type type = Type::Assist;
    int id = 0;
    int chara = 0;  // picture of the speaker, in the set com_2
    int offY = 0;   // how far it has risen
    int frame = 0, line = 0;
    bool infinitely = false;   // stays until other code removes it
    std::string args;          // for the caller
    std::optional<int> count;  // number of new finds
    std::vector<TextLayout> textLays;

  private:
    friend class PopupSystem;
    void SetLines(std::vector<std::string> lines);
};

// Short messages that rise, stack up and disappear. Any screen can have them; only the demo for
// developers does. The town uses InfoSystem.
class PopupSystem {
  public:
    static constexpr int MAX_POPUPS = 32;
    static PopupSystem& GetInstance();

    void Init() { popups_.clear(); }
    // Returns the index of the message. −1: there are too many, or the assistant already says the
    // same.
    int CreatePopup(Popup::Type type, int chara, std::string_view message, bool infinitely = false,
                    std::string args = {}, std::optional<int> count = {});
    bool ExistSameMessagePopup(std::string_view message) const;
    void RemovePopup(Popup::Type type);
    void RemovePopup(std::string_view message);
    void RemoveAllInfinityPopups();
    int GetPopupsNum() const { return int(popups_.size()); }
    Popup* SearchPopup(int id);

    void Update();
    void Draw(Graphics& g, int bottom);
    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);

  private:
    std::vector<Popup> popups_;  // oldest first
    int creationCount_ = 0;
};

}  // namespace game
