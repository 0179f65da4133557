#pragma once
#include <functional>
#include <optional>

#include "base/job.h"
#include "base/log.h"
#include "game/common/loading_banner.h"
#include "game/common/my_form_base.h"
#include "service/http.h"

namespace game {

// Covers the screen while a worker thread loads something, and then closes.
//
//     Push(ConnectForm::Make<Page>([url] { return Download(url); },
//                                  [this](std::optional<Page> page) { … }));
//
// `fetch` must use only data that it got by value. `apply` runs when the screen below is on top
// again. If `fetch` has failed, `apply` gets an empty value, and Http::GetErrorText() tells the
// reason. After a long wait the player can give up, which counts as a failure, too.
class ConnectForm final : public MyFormBase {
  public:
    static constexpr int FORMID_CONNECT = 902;

    template <class Result>
    static Ref<ConnectForm> Make(std::function<Result()> fetch,
                                 std::function<void(std::optional<Result>)> apply,
                                 int label = LoadingBanner::DISP_TYPE_CONNECT, int hintFlag = 0) {
        auto form = std::make_shared<ConnectForm>(label, hintFlag);
        form->start_ = [overlay = std::weak_ptr(form), fetch, apply] {
            auto finish = [=](std::optional<Result> result) {
                if (auto form = overlay.lock()) form->Close([=] { apply(result); });
            };
            auto fail = [=](const std::exception& error) {
                Log::Info("connection", error);
                Http::SetError(&error);
                finish(std::nullopt);
            };
            if (auto form = overlay.lock()) form->fail_ = fail;
            return Start(Job<Result>{.fetch = fetch, .apply = finish, .fail = fail}, Lane::Service);
        };
        return form;
    }

    ConnectForm(int label, int hintFlag)
        : MyFormBase(FORMID_CONNECT), label_(label), banner_(hintFlag) {}

    bool Init() override;
    bool Update() override;
    void Draw(morvo::Graphics& g) override;
    std::string TypeName() const override { return "ConnectForm"; }

  private:
    void Close(std::function<void()> then);

    int label_;
    LoadingBanner banner_;
    std::function<morvo::JobHandle()> start_;
    std::function<void(const std::exception&)> fail_;
    morvo::JobHandle job_;
};

// A request to the service. It is created on the UI thread and contains all the data that it needs,
// because a worker thread calls it.
template <class Result>
using Fetch = std::function<Result()>;

// Sends a request from a form, which is covered in the meantime. If that form was closed before the
// answer, `then` does not run.
//
//     Online(*this, MyFriend::CgiSearchFriend(id), [this](auto found) { … });
template <class Result, class Then>
void Online(MyFormBase& form, Fetch<Result> fetch, Then then) {
    form.Push(ConnectForm::Make<Result>(
        std::move(fetch),
        [&form, asker = form.weak_from_this(), then](std::optional<Result> answer) mutable {
            if (auto alive = asker.lock()) form.Proceed([&] { then(std::move(answer)); });
        }));
}

}  // namespace game
