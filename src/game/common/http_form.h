#pragma once
#include <any>
#include <exception>
#include <functional>
#include <map>
#include <string>

#include "base/job.h"
#include "game/common/my_form_base.h"

namespace game {

// The answers to one or several requests to the service.
class ResultData {
  public:
    void Add(const std::string& key, std::any data) { data_[key] = std::move(data); }
    bool HasKey(const std::string& key) const { return data_.contains(key); }
    // Null if there is no answer with this name and type.
    template <class T>
    const T* Get(const std::string& key) const {
        auto entry = data_.find(key);
        return entry == data_.end() ? nullptr : std::any_cast<T>(&entry->second);
    }
    auto begin() const { return data_.begin(); }
    auto end() const { return data_.end(); }

    bool Succeed = false;
    std::string Error;  // text for the player, if it has failed
    std::exception_ptr Exception;

  private:
    std::map<std::string, std::any> data_;
};
using HttpMethod = std::function<void(ResultData& data)>;

// Sends several requests to the service while a turning sign is shown. `connect` runs on a worker
// thread and must use only its own data. `result` gets the answers after this form has closed. For
// a single answer ConnectForm is shorter.
//
//     Push(std::make_shared<HttpForm>(
//         [id](ResultData& data) { data.Add("name", AskForName(id)); },
//         [this](ResultData& data) { name_ = *data.Get<std::string>("name"); }));
class HttpForm final : public MyFormBase {
  public:
    static constexpr int FORMID_HTTP = 909;

    HttpForm(HttpMethod connect, HttpMethod result)
        : MyFormBase(FORMID_HTTP),
          connectMethod_(std::move(connect)),
          resultMethod_(std::move(result)) {}

    void SetConnectMethod(HttpMethod method) { connectMethod_ = std::move(method); }
    void SetResultMethod(HttpMethod method) { resultMethod_ = std::move(method); }
    // After a failure the player gets a message, and `result` is not called.
    bool ProcessError = true;
    bool IsCancelable = false;  // not used by the form itself

    bool Init() override;
    bool Update() override;
    void Draw(morvo::Graphics& g) override;
    std::string TypeName() const override { return "HttpForm"; }

    static void DrawConnect(morvo::Graphics& g);

  private:
    void Close();

    HttpMethod connectMethod_, resultMethod_;
    Ref<ResultData> resultData_;  // null: no answer yet
};

}  // namespace game
