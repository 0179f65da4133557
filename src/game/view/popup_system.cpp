/*
 * Keeps a list of short messages, oldest first, and stacks them upwards from the bottom.
 * CreatePopup splits a text into lines that are shown one after another. Update advances each
 * message, works out its height from the one below and removes those whose time is over; Draw only
 * uses the heights and lines that Update left behind, so Update has to run first. The list can be
 * written to a stream and rebuilt from it.
 */
#include "game/view/popup_system.h"

#include <algorithm>

#include "base/errors.h"
#include "base/list_util.h"
#include "base/log.h"
#include "game/common/colors.h"
#include "game/view/game_view.h"
#include "game/view/library_drawing.h"
#include "game/view/library_pictures.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "io/stream_util.h"

namespace game {
namespace {

constexpr int kWidth = 233, kHeight = 24;
constexpr int kSlide = 8, kSwing = 80;  // updates to rise and to leave
constexpr int kLine = 74;               // updates that a line stays
constexpr int kFinds = 82;              // width of the notice of new finds
enum { RESGAME_SEB_POPUP = 4, RESGAME_SEB_FIND_NEW_RESEARCH = 54 };

}  // namespace

// ---- One message

bool Popup::Says(std::string_view message) const {
    return !textLays.empty() && textLays[0].GetText() == message;
}

// Two lines give 2 × 74 + 6 = 154 updates. A message without lines still lasts as long as one with
// a single line, 80.
int Popup::GetDisplayLength() const { return std::max(int(textLays.size()), 1) * kLine + 6; }

void Popup::SetLines(std::vector<std::string> lines) {
    textLays.clear();
    for (const std::string& text : lines) {
        TextLayout& layout = textLays.emplace_back();
        layout.SetSize(kWidth, kHeight);
        layout.SetFontSize(10);
        layout.SetAnchor(kMiddle);
        layout.SetText(text);
    }
}

void Popup::Update() {
    frame++;
    if (textLays.empty()) return;
    // Lines change at frames 82, 156 and so on, each 74 after the one before; the last one stays.
    int typed = frame - kSlide;
    if (typed > 0 && typed % kLine == 0 && line + 1 < int(textLays.size())) line++;
    textLays[line].Frame();
}

void Popup::Serialize(OutputStream& out) const {
    // Deserialize reads the same fields in this order; the type comes first because it decides
    // whether the number of finds follows.
    for (int value : {int(type), id, chara, offY, frame, line}) StreamUtil::WriteInt(out, value);
    StreamUtil::WriteBoolean(out, infinitely);
    StreamUtil::WriteString(out, args);
    StreamUtil::WriteBoolean(out, count.has_value());
    if (count) {
        StreamUtil::WriteInt(out, 1);
        if (type == Type::NewFindResearch) StreamUtil::WriteInt(out, *count);
    }
    StreamUtil::WriteInt(out, int(textLays.size()));
    for (const TextLayout& text : textLays) StreamUtil::WriteString(out, text.GetText());
}

void Popup::Deserialize(InputStream& in) {
    type = Type(StreamUtil::ReadInt(in));
    for (int* value : {&id, &chara, &offY, &frame, &line}) *value = StreamUtil::ReadInt(in);
    infinitely = StreamUtil::ReadBoolean(in);
    args = StreamUtil::ReadString(in);
    count.reset();
    if (StreamUtil::ReadBoolean(in)) {
        StreamUtil::ReadInt(in);  // not used, always 1
        if (type == Type::NewFindResearch) count = StreamUtil::ReadInt(in);
    }
    std::vector<std::string> lines;
    for (int left = StreamUtil::ReadInt(in); left > 0; left--)
        lines.push_back(StreamUtil::ReadString(in));
    SetLines(std::move(lines));
    // A stored index outside the lines would make Update and Draw reach past the vector.
    line = std::clamp(line, 0, std::max(int(textLays.size()) - 1, 0));
    // How far the text was typed isn't stored, so the lines up to the current one are flushed.
    for (int i = 0; i <= line && i < int(textLays.size()); i++) textLays[i].Flush();
}

// ---- All messages

PopupSystem& PopupSystem::GetInstance() {
    static PopupSystem system;
    return system;
}

int PopupSystem::CreatePopup(Popup::Type type, int chara, std::string_view message, bool infinitely,
                             std::string args, std::optional<int> count) {
    if (GetPopupsNum() == MAX_POPUPS) {
        Log::Info("PopupSystem.createPopup: over max");
        return -1;
    }
    if (ExistSameMessagePopup(message)) return -1;
    Popup& popup = popups_.emplace_back();
    popup.type = type;
    popup.id = creationCount_;
    popup.chara = chara;
    popup.infinitely = infinitely;
    popup.args = std::move(args);
    popup.count = count;
    // Starting with one empty line gives an empty message a line too; a text with one break gives
    // two.
    std::vector<std::string> lines(1);
    for (char c : message) c == '\n' ? void(lines.emplace_back()) : lines.back().push_back(c);
    popup.SetLines(std::move(lines));
    for (TextLayout& text : popup.textLays) text.SetSpeed(text.GetSpeed());  // for English
    // The ids wrap to 0 after INT_MAX − 1, so the sum can't overflow.
    creationCount_ = (creationCount_ + 1) % INT_MAX;
    // This index holds only until an older message is removed; the id stays.
    return GetPopupsNum() - 1;
}

bool PopupSystem::ExistSameMessagePopup(std::string_view message) const {
    return std::ranges::any_of(popups_, [&](const Popup& popup) {
        return popup.type == Popup::Type::Assist && popup.Says(message);
    });
}

void PopupSystem::RemovePopup(Popup::Type type) {
    std::erase_if(popups_, [&](const Popup& popup) { return popup.type == type; });
}
void PopupSystem::RemovePopup(std::string_view message) {
    std::erase_if(popups_, [&](const Popup& popup) { return popup.Says(message); });
}
void PopupSystem::RemoveAllInfinityPopups() {
    std::erase_if(popups_, [](const Popup& popup) { return popup.infinitely; });
}

// The pointer leads into popups_, so don't keep it once messages are added or removed.
Popup* PopupSystem::SearchPopup(int id) { return Search(popups_, id, &Popup::id); }

void PopupSystem::Update() {
    int below = 0;  // each message is above the last one
    for (Popup& popup : popups_) {
        popup.Update();
        // Each message climbs from the current height of the one below, so the stack sinks along
        // when an older one leaves. Two settled assist messages stand at 27 and 54.
        int rest = below + (popup.type == Popup::Type::Mail ? 32 : 27);
        // One line lasts 80 updates: it starts to sink at 72 and is back at 0 at 80.
        int leaves = popup.GetDisplayLength() - kSlide;
        if (popup.frame < leaves)
            popup.offY = Graph::Easing(0, rest, kSlide, popup.frame, kSwing);
        else if (popup.infinitely)
            popup.offY = rest;
        else
            popup.offY = Graph::Easing(rest, 0, kSlide, popup.frame - leaves, kSwing);
        below = popup.offY;
    }
    std::erase_if(popups_, [](Popup& popup) {
        // An infinite message is set back to its display length each time, which keeps the counter
        // from growing and holds the message at `rest`.
        bool over = popup.frame > popup.GetDisplayLength();
        if (over) popup.frame = popup.GetDisplayLength();
        return over && !popup.infinitely;
    });
}

void PopupSystem::Draw(Graphics& g, int bottom) {
    const GameView& view = GameView::GetInstance();
    ResourceManager& game = Sprites(AppData::RSRES_GAME);
    g.PushOrigin((view.GetGameWidth() - 240) / 2, 0, false);
    for (int i = GetPopupsNum() - 1; i >= 0; i--) {  // older messages cover newer ones
        Popup& popup = popups_[i];
        int y = bottom - popup.offY;
        if (popup.type == Popup::Type::Assist || popup.type == Popup::Type::Customer) {
            DrawSprite(g, game, RESGAME_SEB_POPUP, 3, y);
            if (!popup.textLays.empty()) popup.textLays[popup.line].Draw(g, 3, y);
            if (popup.type == Popup::Type::Assist)
                DrawChara(g, 231, y + 35, RESCOM2_SEB_CHARA_TALK_L, 0, popup.chara);
        } else if (popup.type == Popup::Type::NewFindResearch) {
            // 72 is GetDisplayLength() − kSlide for a single line, so the notice slides out just
            // as its time ends; change them together.
            constexpr int kTop = 49, kLeaves = 72;
            int x = popup.frame < kLeaves
                        ? Graph::Easing(-kFinds, 0, kSlide, popup.frame, kSwing)
                        : Graph::Easing(0, -kFinds, kSlide, popup.frame - kLeaves, kSwing);
            constexpr int kWindow = 204;  // beside the upper half of a centred window
            g.PushOrigin();
            auto [left, top] =
                SetOffsetPos(g, 0, kWindow, 12, view.GetGameHeight(), Lib::ANCHOR_HEIGHT_CENTER);
            g.SetOrigin(left, std::max(top, 50));
            DrawSprite(g, game, RESGAME_SEB_FIND_NEW_RESEARCH, x, kTop);
            DrawNumberCircle(g, x + 71, kTop + 3, popup.count.value_or(0), 0);
            g.PopOrigin();
        }
    }
    g.PopOrigin();
}

void PopupSystem::Serialize(OutputStream& out) const {
    StreamUtil::WriteInt(out, GetPopupsNum());
    for (const Popup& popup : popups_) popup.Serialize(out);
    // The ids follow once more as a list of their own, from which Deserialize takes the order.
    StreamUtil::WriteInt(out, GetPopupsNum());
    for (const Popup& popup : popups_) StreamUtil::WriteInt(out, popup.id);
}

void PopupSystem::Deserialize(InputStream& in) {
    std::vector<Popup> read;
    for (int left = StreamUtil::ReadInt(in); left > 0; left--) {
        // Thrown before popups_ is cleared, so a count that is too high leaves the current
        // messages as they are.
        if (int(read.size()) == MAX_POPUPS)
            throw IllegalFileException("more popups than there can be");
        read.emplace_back().Deserialize(in);
    }
    popups_.clear();
    for (int left = StreamUtil::ReadInt(in); left > 0; left--) {
        // Ids without a message are skipped, messages that aren't listed are dropped, and erasing
        // a match stops a repeated id from finding one that was moved out.
        auto found = std::ranges::find(read, StreamUtil::ReadInt(in), &Popup::id);
        if (found == read.end()) continue;
        popups_.push_back(std::move(*found));
        read.erase(found);
    }
}

}  // namespace game
