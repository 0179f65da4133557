#include "game/online/my_friend.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "language/language.h"
#include "service/http.h"

namespace game {
namespace {

constexpr const char* kAreFriends = "<0>さんが\nﾌﾚﾝﾄﾞになりました!";

// Asks the player a question about another player and sends the answer to the service.
class FriendQuestion final : public SubForm {
  public:
    struct Kind {
        const char *question, *note, *buttons, *done;
        Fetch<bool> (*ask)(int friendId);
        bool asksTwice = false, canTell = false;
        SubFormRef (*otherwise)(const Friend& other) = nullptr;  // the next question after "no"
    };
    FriendQuestion(const Friend& other, const Kind& kind)
        : SubForm({.window = WINDOW_NONE, .layer = LAYER_MENU}), other_(other), kind_(kind) {}

  private:
    void OnInit() override {
        AskOnce([this] { kind_.asksTwice ? AskOnce(Send()) : Send()(); });
    }

    void AskOnce(std::function<void()> yes) {
        enum { NO, YES };
        std::string played = Language::LT(
            "ﾌﾟﾚｲ <0>時間<1>分", fmt::format("{}\t{}", other_.minute / 60, other_.minute % 60));
        Await(MakeDialog(fmt::format("{}\n{}\n<co=120,120,125>{}</co>",
                                     Language::LT(kind_.question, other_.name), played,
                                     Language::LT(kind_.note)),
                         Language::LT(kind_.buttons)),
              [this, yes](SubForm& dialog) {
                  if (dialog.GetResult() == YES) return yes();
                  if (dialog.GetResult() == NO && kind_.otherwise) Push(kind_.otherwise(other_));
                  Pop();
              });
    }
    std::function<void()> Send() {
        return [this] {
            Online(*this, kind_.ask(other_.friendId), [this](std::optional<bool> done) {
                if (!done) return Notice(Http::GetErrorText(), [this] { Pop(); });
                Refresh();
            });
        };
    }
    void Refresh() {
        Online(*this, MyFriend::CgiGetFriendList(), [this](std::optional<MyFriend::Lists> lists) {
            if (lists) MyFriend::GetInstance().RefreshFriendList(std::move(*lists));
            if (!*kind_.done) return void(Pop());
            auto close = [this] { Pop(); };
            // People who have asked each other are friends at once.
            bool areFriends = MyFriend::GetInstance().IsFriend(other_.friendId);
            std::string done = Language::LT(areFriends ? kAreFriends : kind_.done, other_.name);
            if (areFriends || !kind_.canTell) return Notice(done, close);
            Ask(
                done,
                [this] {
                    MyFriend::TellOfRequest();
                    Pop();
                },
                close, "閉じる\t友達に知らせよう");
        });
    }

    Friend other_;
    const Kind& kind_;
};

constexpr const char* kUntold = "※相手には通知されません※";
constexpr FriendQuestion::Kind kApply = {
    .question = "<0>さん\nにフレンド申請を送ります",
    .note = "承認まで時間がかかります",
    .buttons = "やめる\t申請する",
    .done = "申請しました。\n許可されるまでお待ちください",
    .ask = MyFriend::CgiApplyFriend,
    .canTell = true,
};
constexpr FriendQuestion::Kind kApprove = {
    .question = "<0>さん\nから申請があります。",
    .note = "反映まで時間がかかります",
    .buttons = "拒否する\t承認する",
    .done = kAreFriends,
    .ask = MyFriend::CgiApproveFriend,
    .otherwise = CreateFriendRefuse,
};
constexpr FriendQuestion::Kind kRefuse = {
    .question = "<0>さん\nの申請を拒否しますか？",
    .note = kUntold,
    .buttons = "いいえ\tはい",
    .done = "",
    .ask = MyFriend::CgiRefuseFriend,
};
constexpr FriendQuestion::Kind kRemove = {
    .question = "<0>さん\nを削除しますか?",
    .note = kUntold,
    .buttons = "やめる\t削除する",
    .done = "",
    .ask = MyFriend::CgiRefuseFriend,
    .asksTwice = true,
};

}  // namespace

SubFormRef CreateFriendApply(const Friend& other) {
    return std::make_shared<FriendQuestion>(other, kApply);
}
SubFormRef CreateFriendApprove(const Friend& other) {
    return std::make_shared<FriendQuestion>(other, kApprove);
}
SubFormRef CreateFriendRefuse(const Friend& other) {
    return std::make_shared<FriendQuestion>(
        other, other.state == Friend::STATE_FRIEND ? kRemove : kRefuse);
}

}  // namespace game
