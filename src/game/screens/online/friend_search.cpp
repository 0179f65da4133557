/*
 * Lets the player look for another player by number or at random, and passes on the player's own
 * number. Both searches end in the same method, which opens the friend application for the player
 * found or says why there is none. The number typed stays in the form as text and is turned into
 * an integer only when the search starts.
 */
#include "app/main_panel.h"
#include "base/errors.h"
#include "base/text.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/online/morvo_service.h"
#include "game/online/my_friend.h"
#include "game/screens/online/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/view/game_view.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "host/host.h"
#include "language/language.h"
#include "service/http.h"

namespace game {
namespace {

// Also keeps the number within an int: nine digits reach at most 999999999.
constexpr int kIdLength = 9;
constexpr const char* kNobodyHasIt =
    "フレンドが\n見つかりませんでした。\n入力内容を確認してください。";
constexpr const char* kNobodyIsAbout = "いまはだれもいません。\nまたあとで探してください。";

// Finds other players by their number or at random. Also shows the player's own number.
class FriendSearch final : public SubForm {
    enum Button { ID, SEARCH, ANYBODY, TELL };

    void OnButton(int button) override {
        switch (button) {
            case ID:
                return EnterId();
            case SEARCH:
                return Search();
            case ANYBODY:
                return Find(MyFriend::CgiRandomFriend(), kNobodyIsAbout);
            default:
                // The text with the number is shared only if SendInvitation returns false.
                if (MyFriend::SendInvitation()) return;
                Host::Get().Share(
                    Language::LT("テサリー港で遊ぼう!\nフレンドID：<0>", MyFriend::GetFriendID()),
                    MyFriend::GetFriendPage(), "");
        }
    }

    void EnterId() {
        auto panel = MainPanel::Create(Language::LT("フレンドのID"), id_, kIdLength,
                                       MainPanel::NUMBER, Language::LT("フレンドのID"));
        panel->SetEndMark(false);
        panel->Show(Keep([this](std::optional<std::string> id) {
            // No value means that the input was given up, and the earlier number stays.
            if (!id) return;
            // An input of "#123.456" becomes "123456". If nothing is left, the field counts as
            // empty again.
            std::erase_if(*id, [](char c) { return c == '#' || c == '.'; });  // as others write it
            id_ = *id;
        }));
    }
    void Search() {
        if (id_.empty()) return Notice("フレンドIDを入力してください");
        int id = 0;
        try {
            // Text that can't be parsed leaves id at 0, so the check below answers it like a
            // number that nobody has.
            id = ParseInt(id_);
        } catch (const FormatException&) {  // not a valid number
        }
        // The player's own number gets the same answer, without a request to the service.
        if (id <= 0 || id_ == MyFriend::GetFriendID()) return Notice(kNobodyHasIt);
        Find(MyFriend::CgiSearchFriend(id), kNobodyHasIt);
    }
    // Both kinds of search come here. The pointer nobody is kept until the answer arrives, so it
    // must point to text that lasts, such as the constants above.
    void Find(Fetch<std::optional<Friend>> ask, const char* nobody) {
        // There are two levels: the outer optional is empty if the request failed, the inner one
        // if it succeeded but found no player.
        Online(*this, ask, [this, nobody](std::optional<std::optional<Friend>> found) {
            if (!found) return Notice(Http::GetErrorText());
            if (!*found) return Notice(nobody);
            Push(CreateFriendApply(**found));
        });
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "フレンドを探す", CLOSE_BUTTON);
        DrawBox(g, 18, 34, 200, 66, {AppData::Rgb(209, 152, 92), AppData::Rgb(252, 244, 200)});
        g.SetColor(AppData::Rgb(30, 30, 30));
        g.DrawString(Language::LT("あなたのID"), 118, 42, Graphics::ANCHOR_CENTER);
        g.PushFont(16);
        int id = MorvoService::GetInstance().GetFriendIdInt();
        // While the number is 0 the line stays blank, so that the player doesn't take 0 for a
        // number to pass on.
        g.DrawStringBold(id ? AppData::Comma(id) : "", 118, 56, AppData::ColorWhite,
                         Graphics::ANCHOR_CENTER);
        g.PopFont();
        DrawButton(g, "IDを教える", 83, 77, TELL,
                   {.seb = RESCOM_SEB_BUTTON_MINI_00, .fontSize = 10});

        g.SetColor(AppData::Rgb(30, 30, 30));
        g.DrawString(Language::LT("フレンドのID"), 118, 112, Graphics::ANCHOR_CENTER);
        DrawBox(g, 24, 128, 188, 24, {AppData::Rgb(116, 90, 57), AppData::ColorWhite});
        // An empty field shows a hint in grey, and a number appears in dark text.
        g.SetColor(id_.empty() ? AppData::Rgb(166, 167, 179) : AppData::Rgb(30, 30, 30));
        g.DrawString(id_.empty() ? Language::LT("ここに入力") : id_, 118, 135,
                     Graphics::ANCHOR_CENTER);
        // The input field is only a drawn box. This touch area has the same rectangle and reports
        // ID as a button, which brings the touch to OnButton.
        GameView::AddTouch(g, ID_BUTTON, 24, 128, 188, 24, VALUE_BUTTON | ID);
        DrawButton(g, "検索", 18, 162, SEARCH);
        DrawButton(g, "だれかを探す", 120, 162, ANYBODY);
    }

    std::string id_;
};

}  // namespace

SubFormRef CreateFriendSearch() { return std::make_shared<FriendSearch>(); }

}  // namespace game
