#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/errors.h"
#include "io/stream.h"

namespace morvo {

// Why the service refuses. The first line of its answer, when that begins with "NG".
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

enum : int32_t { HTTP_OK = 0, HTTP_NG = -98 };  // nobody answered, or not so that we understand

// Nobody answered, or the service refused.
class ConnectionException final : public MorvoException {
  public:
    ConnectionException(int code, const std::string& message, std::string displayMessage = "")
        : MorvoException(message, std::move(displayMessage)), code_(code) {}
    int code() const { return code_; }
    std::string DisplayMessage() const override;  // the service's own words, if it found some

  private:
    int code_;
};

struct Question {
    std::string url;
    std::optional<Bytes> body = {};
    std::string secret = {};
    bool check = true;   // the answer begins with "OK" or "NG"
    bool split = false;  // it has several parts, each behind its length
};
// Waits for the answer: on a worker. Without `split` it has exactly one part.
std::vector<Bytes> Connect(const Question& question);
std::vector<Bytes> ReadReply(std::span<const uint8_t> reply, bool check, bool split);

// ---- For the screen whose question has come to an end; UI thread.
void SetError(const std::exception* error);  // none: it was answered
int GetErrorCode();
std::string GetErrorText();  // "<br>" between the lines

}  // namespace Http

}  // namespace morvo
