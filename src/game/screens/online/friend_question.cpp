#include "game/main/save_recorder.h"
#include "game/online/my_friend.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "language/language.h"
#include "service/http.h"

namespace game {
namespace {

// A question about another player, and what the service makes of the answer.
class FriendQuestion final : public SubForm {
  public:
    struct Kind {
        const char *question, *buttons, *done;
        Fetch<bool> (*ask)(int friendId);
        bool asksTwice = false;
        SubFormRef (*otherwise)(const Friend& other) = nullptr;  // asked after "no"
    };
    FriendQuestion(const Friend& other, const Kind& kind)
        : SubForm(TYPE_FRIEND_QUESTION), other_(other), kind_(kind) {}

  private:
    void OnInit() override {
        AskOnce([this] { kind_.asksTwice ? AskOnce(Send()) : Send()(); });
    }

    void AskOnce(std::function<void()> yes) {
        enum { NO, YES };
        Await(MakeDialog(Language::LT(kind_.question, other_.name), Language::LT(kind_.buttons)),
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
            Notice(Language::LT(kind_.done, other_.name), [this] { Pop(); });
        });
    }

    Friend other_;
    const Kind& kind_;
};

constexpr FriendQuestion::Kind kApply = {"<0>さん\nにフレンド申請を送ります", "やめる\t申請する",
                                         "申請しました。\n許可されるまでお待ちください",
                                         MyFriend::CgiApplyFriend};
constexpr FriendQuestion::Kind kApprove = {"<0>さん\nから申請があります。",
                                           "拒否する\t承認する",
                                           "<0>さんが\nﾌﾚﾝﾄﾞになりました!",
                                           MyFriend::CgiApproveFriend,
                                           false,
                                           CreateFriendRefuse};
constexpr FriendQuestion::Kind kRefuse = {"<0>さん\nの申請を拒否しますか？", "いいえ\tはい", "",
                                          MyFriend::CgiRefuseFriend};
constexpr FriendQuestion::Kind kRemove = {"<0>さん\nを削除しますか?", "やめる\t削除する", "",
                                          MyFriend::CgiRefuseFriend, true};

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
