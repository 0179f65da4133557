#pragma once
#include <any>
#include <exception>
#include <functional>
#include <map>
#include <string>

#include "base/job.h"
#include "game/common/my_form_base.h"

namespace game {

// The answers of one request to the service, or of several.
class ResultData {
  public:
    void Add(const std::string& key, std::any data) { data_[key] = std::move(data); }
    bool HasKey(const std::string& key) const { return data_.contains(key); }
    // Null if there is nothing of that name and type.
    template <class T>
    const T* Get(const std::string& key) const {
        auto entry = data_.find(key);
        return entry == data_.end() ? nullptr : std::any_cast<T>(&entry->second);
    }
    auto begin() const { return data_.begin(); }
    auto end() const { return data_.end(); }

    bool Succeed = false;
    std::string Error;  // for the player, if it did not
    std::exception_ptr Exception;

  private:
    std::map<std::string, std::any> data_;
};
using HttpMethod = std::function<void(ResultData& data)>;

// Asks the service in several steps, under a turning sign. `connect` runs on a worker and touches
// nothing but its data; `result` gets them when this form has closed. ConnectForm is shorter where
// there is one answer.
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
    // A failure is told to the player, and `result` is not called.
    bool ProcessError = true;
    bool IsCancelable = false;  // the form itself does not read this

    bool Init() override;
    bool Update() override;
    void Draw(morvo::Graphics& g) override;
    std::string TypeName() const override { return "HttpForm"; }

    static void DrawConnect(morvo::Graphics& g);

  private:
    void Close();

    HttpMethod connectMethod_, resultMethod_;
    Ref<ResultData> resultData_;  // null: still on its way
};

}  // namespace game
