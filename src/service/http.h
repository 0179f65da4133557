#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/errors.h"
#include "io/stream.h"

namespace morvo {

// Why the service refuses a request: the first line of an answer that begins with "NG".
namespace ErrorCode {
enum : int32_t {
    ERROR_NG = 1,
    ERROR_MAINTENANCE = 2,
    ERROR_CHECK_SUM = 3,
    ERROR_VERSIONUP = 4,
    ERROR_PARAM_MISSING = 5,
    ERROR_PARAM_NG = 6,
    ERROR_USER_AGENT = 7,
    ERROR_WRITE_FILE = 9,
    ERROR_READ_FILE = 10,
    ERROR_MAKE_DIR = 11,
    ERROR_DB_CONNECT = 100,
    ERROR_DB_TRANSACTION = 101,
    ERROR_DB_COMMIT = 102,
    ERROR_DB_ROLLBACK = 103,
    ERROR_DB_QUERY = 104,
    ERROR_FRIEND_FULL = 200,
    ERROR_FRIEND_APPLY_FULL = 201,
    ERROR_FRIEND_ALREADY_APPLY = 202,
    ERROR_FRIEND_ALREADY_FRIEND = 203,
    ERROR_FRIEND_SEARCH_NOT_FOUND = 204,
    ERROR_FRIEND_FAILE_APPROBE = 205,
    ERROR_FRIEND_CONNECTION = 206,
    ERROR_GIFT_NOT_FOUND = 210,
};
}

namespace Http {

// HTTP_NG: there was no answer, or none that makes sense.
enum : int32_t { HTTP_OK = 0, HTTP_NG = -98 };

// There was no answer, or the service refused.
class ConnectionException final : public MorvoException {
  public:
    ConnectionException(int code, const std::string& message, std::string displayMessage = "")
        : MorvoException(message, std::move(displayMessage)), code_(code) {}
    int code() const { return code_; }
    std::string DisplayMessage() const override;  // in the words of the service, if it sent some

  private:
    int code_;
};

struct Question {
    std::string url;
    std::optional<Bytes> body = {};
    std::string secret = {};
    bool check = true;   // the answer begins with "OK" or "NG"
    bool split = false;  // it has several parts, each after its length
};
// Sends a request and waits for the answer, so it must run on a worker. Without `split` there is
// exactly one part.
std::vector<Bytes> Connect(const Question& question);
std::vector<Bytes> ReadReply(std::span<const uint8_t> reply, bool check, bool split);

// ---- The error of the last request, for screens to show. UI thread.
void SetError(const std::exception* error);  // null: it succeeded
int GetErrorCode();
std::string GetErrorText();  // "<br>" between the lines

}  // namespace Http

}  // namespace morvo
