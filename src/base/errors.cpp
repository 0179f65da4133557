#include "base/errors.h"

#include "base/hooks.h"

namespace morvo {

// The text is translated here, not in the constructor, because a worker thread may have thrown the
// error.
std::string NotPermitException::DisplayMessage() const {
    const char* text =
        type_ == PermissionType::Storage
            ? "権限：ストレージを許可して起動し直してください。<br>※ゲームの保存に必要となります。"
            : "アプリの設定画面から「アプリの権限」をすべてオンにして再起動して下さい。";
    return Hooks::translate(text) + "<br>" + what();
}

}  // namespace morvo
