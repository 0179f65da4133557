/*
 * Asks the player whether to apply to, approve, refuse or remove another player, and carries out
 * the answer. Constant tables of the type Kind hold the texts, the service call and the
 * follow-ups, and one form runs them all: it shows the question, sends the request, fetches the
 * friend list again and then reports or closes. The three functions at the end choose the table.
 */
#include "game/common/colors.h"
#include "game/online/my_friend.h"
#include "game/screens/dialog.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"
#include "service/http.h"

namespace game {
namespace {

// Two people stand beside the name of another player. There is a note below.
class FriendDialog final : public Dialog {
  public:
    // The labels in buttons are separated by tabs. Their order matters, because FriendQuestion
    // takes the first answer as YES and the second as NO.
    struct Look {
        const char *title, *text, *note, *buttons;  // without a text: the playing time
        int left = RESCOM2_SEB_CHARA_TALK_R, right = RESCOM2_SEB_CHARA_TALK_L;
    };
    FriendDialog(const Friend& other, const Look& look)
        : Dialog("", Language::LT(look.buttons), {}, {.title = look.title}), look_(look) {
        // Without a text, the message is the name and, on the next line, the playing time split
        // into hours and minutes: 135 minutes give 2 and 15.
        text_ = look.text
                    ? Language::LT(look.text, other.name)
                    : Language::LT("<0>さん", other.name) + "\n" +
                          Language::LT("ﾌﾟﾚｲ <0>時間<1>分", other.minute / 60, other.minute % 60);
    }

  private:
    void DrawMessage(Graphics& g) override {
        constexpr int kTop = 33, kHeight = 48, kSide = 26;
        g.SetColor(AppData::Rgb(105, 94, 93));
        g.FillRect(6, kTop, winW_ - 12, kHeight);
        DrawChara(g, kSide, kTop + 38, look_.left, loopCounter_, RESCOM2_IMG_WREN);
        DrawChara(g, winW_ - kSide, kTop + 38, look_.right, loopCounter_, RESCOM2_IMG_TOWNSMAN);
        // The text keeps 52 pixels free on both sides, twice the distance of each figure's middle
        // from the edge, so that it stays between the two figures.
        TextLayout::Draw(g, text_, 2 * kSide, kTop, winW_ - 4 * kSide, kHeight, AppData::ColorWhite,
                         4, kMiddle);
        g.DrawString(Language::LT(look_.note), winW_ / 2, kTop + 60, Graphics::ANCHOR_CENTER,
                     AppData::Rgb(120, 120, 125));
    }

    // Only a reference, so a Look must outlive its dialog. The ones used here are constants with
    // static lifetime.
    const Look& look_;
};

// Asks the player a question about another player and sends the answer to the service.
class FriendQuestion final : public SubForm {
    enum { YES, NO };

  public:
    struct Kind {
        FriendDialog::Look question;
        Fetch<bool> (*ask)(int friendId);
        const FriendDialog::Look *again = nullptr, *done = nullptr;  // asked, and shown, after it
        SubFormRef (*otherwise)(const Friend& other) = nullptr;      // the next question after "no"
    };
    FriendQuestion(const Friend& other, const Kind& kind)
        : SubForm({.window = WINDOW_NONE, .layer = LAYER_MENU}), other_(other), kind_(kind) {}

  private:
    void OnInit() override {
        // A second question, if the table has one, decides instead of the first, and there
        // anything but YES closes the form without a request. An answer that is neither YES nor NO
        // closes it too, without the follow-up for "no".
        Show(kind_.question, [this](int answer) {
            if (answer == YES && kind_.again)
                return Show(*kind_.again, [this](int sure) { sure == YES ? Send() : void(Pop()); });
            if (answer == YES) return Send();
            if (answer == NO && kind_.otherwise) Push(kind_.otherwise(other_));
            Pop();
        });
    }
    void Show(const FriendDialog::Look& look, std::function<void(int answer)> then) {
        Await(std::make_shared<FriendDialog>(other_, look),
              [then](SubForm& dialog) { then(dialog.GetResult()); });
    }

    void Send() {
        // An empty result means that the request failed, and the form closes after the error text.
        // The bool inside is not looked at.
        Online(*this, kind_.ask(other_.friendId), [this](std::optional<bool> done) {
            if (!done) return Notice(Http::GetErrorText(), [this] { Pop(); });
            Refresh();
        });
    }
    void Refresh() {
        Online(*this, MyFriend::CgiGetFriendList(), [this](std::optional<MyFriend::Lists> lists) {
            // If the list can't be fetched, the old one stays and the form goes on, since the
            // request itself has already succeeded.
            if (lists) MyFriend::GetInstance().RefreshFriendList(std::move(*lists));
            kind_.done ? Tell() : void(Pop());
        });
    }
    void Tell();

    // A copy, because the requests and dialogs end long after the constructor has returned.
    Friend other_;
    const Kind& kind_;
};

using Look = FriendDialog::Look;
constexpr const char* kUntold = "※相手には通知されません※";
constexpr Look kSent = {"報告", "<0>さん\nに申請しました。", "許可されるまでお待ちください",
                        "友達に知らせよう\t閉じる"};
constexpr Look kApproved = {"フレンドの承認", "<0>さん\nを承認しました。", "フレンド増加",
                            "了解",           RESCOM2_SEB_CHARA_JUMP,      RESCOM2_SEB_CHARA_JUMP};
constexpr Look kRemoveForSure = {"確認", "<0>さん\nを削除しますか?", kUntold, "削除する\tもどる"};

constexpr FriendQuestion::Kind kApply = {
    .question = {"フレンド申請を送ります", nullptr, "承認まで時間がかかります", "申請する\tやめる"},
    .ask = MyFriend::CgiApplyFriend,
    .done = &kSent,
};
// "No" does not refuse yet. It leads to the question of kRefuse, where the player can still go
// back and leave the application open.
constexpr FriendQuestion::Kind kApprove = {
    .question = {"フレンド申請がありました!", nullptr, "反映まで時間がかかります",
                 "承認する\t拒否する"},
    .ask = MyFriend::CgiApproveFriend,
    .done = &kApproved,
    .otherwise = CreateFriendRefuse,
};
constexpr FriendQuestion::Kind kRefuse = {
    .question = {"確認", nullptr, kUntold, "拒否する\tもどる"},
    .ask = MyFriend::CgiRefuseFriend,
};
// Removing a friend uses the same service call as refusing an application. The difference is the
// second question.
constexpr FriendQuestion::Kind kRemove = {
    .question = {"確認", nullptr, kUntold, "削除する\tもどる"},
    .ask = MyFriend::CgiRefuseFriend,
    .again = &kRemoveForSure,
};

// People who have asked each other are friends at once.
void FriendQuestion::Tell() {
    // Relies on the list that Refresh has just fetched. If the other player had already applied,
    // an application makes both friends, and the message of approval appears instead of the one
    // about waiting.
    bool waits = kind_.done == &kSent && !MyFriend::GetInstance().IsFriend(other_.friendId);
    Show(waits ? kSent : kApproved, [this, waits](int answer) {
        if (!waits || answer != YES) return void(Pop());
        MyFriend::TellOfRequest();
        // Shows the message again after the player has told the friend, until the player closes it
        // with the other button.
        Tell();
    });
}

}  // namespace

SubFormRef CreateFriendApply(const Friend& other) {
    return std::make_shared<FriendQuestion>(other, kApply);
}
SubFormRef CreateFriendApprove(const Friend& other) {
    return std::make_shared<FriendQuestion>(other, kApprove);
}
SubFormRef CreateFriendRefuse(const Friend& other) {
    // The state in the given Friend decides: an existing friend is removed, anybody else is
    // refused.
    return std::make_shared<FriendQuestion>(
        other, other.state == Friend::STATE_FRIEND ? kRemove : kRefuse);
}

}  // namespace game
