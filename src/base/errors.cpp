#include "base/errors.h"

#include "base/hooks.h"

namespace morvo {
namespace {

std::string Explain(NotPermitException::PermissionType type, const std::string& message) {
    const char* text =
        type == NotPermitException::PermissionType::Storage
            ? "権限：ストレージを許可して起動し直してください。<br>※ゲームの保存に必要となります。"
            : "アプリの設定画面から「アプリの権限」をすべてオンにして再起動して下さい。";
    return Hooks::translate(text) + "<br>" + message;
}

}  // namespace

NotPermitException::NotPermitException(PermissionType type, const std::string& message)
    : MorvoException(message, Explain(type, message)), type_(type) {}

}  // namespace morvo
