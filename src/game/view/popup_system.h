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

// A message of the queue below. The bars of the town are others: popup_bar.h.
struct Popup {
    enum class Type { Assist, Mail, NewFindResearch, Customer, ReturnTown };

    bool Says(std::string_view message) const;  // in its first line
    int GetDisplayLength() const;               // in updates
    void Update();
    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);

    Type type = Type::Assist;
    int id = 0;
    int chara = 0;  // who speaks: a picture of the set com_2
    int offY = 0;   // how far it has risen
    int frame = 0, line = 0;
    bool infinitely = false;   // stays until it is removed
    std::string args;          // kept for the caller
    std::optional<int> count;  // of new finds
    std::vector<TextLayout> textLays;

  private:
    friend class PopupSystem;
    void SetLines(std::vector<std::string> lines);
};

// Short messages that rise from a line, stack up and leave by themselves, wherever a screen of its
// own wants them; the town has InfoSystem. The demo for developers shows them.
class PopupSystem {
  public:
    static constexpr int MAX_POPUPS = 32;
    static PopupSystem& GetInstance();

    void Init() { popups_.clear(); }
    // Its place, or −1: there are too many, or the assistant says so already.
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
    std::vector<Popup> popups_;  // the oldest first
    int creationCount_ = 0;
};

}  // namespace game
