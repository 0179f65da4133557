#pragma once

#include <atomic>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "base/errors.h"
#include "io/stream.h"

namespace morvo {

// The reasons for which the service refuses a request. They are in the first line of an answer that
// starts with "NG".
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
// Whether the connection or the whole service had a problem. Then the same request may succeed
// later. It is possible that the service has already processed it.
bool IsTrouble(int code);

namespace Http {

// HTTP_NG: no answer, or an invalid one. The last two are reserved; nothing here reports them.
enum : int32_t { HTTP_OK = 0, HTTP_NG = -98, HTTP_NOMYMENU = -1, HTTP_PERMISSION = -99 };

// Thrown if there was no answer, or if the service has refused the request.
class ConnectionException final : public MorvoException {
  public:
    ConnectionException(int code, const std::string& message, std::string displayMessage = "",
                        std::string reply = "")
        : MorvoException(message, std::move(displayMessage)),
          reply(std::move(reply)),
          code_(code) {}
    int code() const { return code_; }
    int GetStatus() const { return -1; }
    std::string DisplayMessage() const override;  // the words of the service, if there are any

    std::string reply;  // the complete answer
    std::string url;    // of the request

  private:
    int code_;
};

struct Question {
    std::string url;
    std::optional<Bytes> body = {};
    std::string secret = {};
    bool check = true;   // the answer must start with "OK" or "NG"
    bool split = false;  // the answer has several parts, each after its length
};
// Sends a request and waits for the answer, so call it on a worker thread. Without `split` the
// result has exactly one part.
std::vector<Bytes> Connect(const Question& question);
std::vector<Bytes> ReadReply(std::span<const uint8_t> reply, bool check, bool split);
void Interrupt();  // ends all running requests; works on any thread

// ---- The error of this thread's last request. Screens read it on the UI thread, so ConnectForm
// copies the error of the worker thread to that one.
void SetError(const std::exception* error);  // null: success
int GetErrorCode();
std::string GetErrorText();   // "<br>" between the lines
std::string GetErrorText2();  // the complete answer
std::string GetErrorUrl();
// These also clear the error.
int PopErrorCode();
std::string PopErrorText();
std::string PopErrorUrl();

// Whether the player is asked to try again after a connection error. Only on while the player is
// waiting.
inline std::atomic<bool> IsRetryEnable = false;
// Shows that question and waits for the answer. Works on any thread.
bool AskForRetry(const char* text);

}  // namespace Http

// Sends requests one after the other and stores the error of the last one. Http has one such object
// for each thread.
class HttpObject {
  public:
    explicit HttpObject(bool retryEnable = false) : IsRetryEnable(retryEnable) {}
    HttpObject(const HttpObject&) = delete;

    std::vector<Bytes> Connect(const Http::Question& question);
    bool IsConnect() const { return isConnecting_; }
    void Interrupt() { interrupted_ = true; }  // works on any thread

    void SetError(const std::exception* error);
    int GetErrorCode() const { return code_; }
    std::string GetErrorText() const;
    const std::string& GetErrorText2() const { return reply_; }
    const std::string& GetErrorUrl() const { return url_; }
    int PopErrorCode() { return std::exchange(code_, Http::HTTP_OK); }
    std::string PopErrorText();
    std::string PopErrorUrl() { return std::exchange(url_, ""); }

    std::atomic<bool> IsRetryEnable;

  private:
    std::vector<Bytes> ConnectOnce(const Http::Question& question);

    std::atomic<bool> isConnecting_ = false, interrupted_ = false;
    bool hasLineFailed_ = false;
    int code_ = Http::HTTP_OK;
    std::string text_, reply_, url_;
};

// While this object exists, all requests of this thread use it. The player is not asked anything,
// and other threads can end these requests separately.
class ConnectObject final : public HttpObject {
  public:
    ConnectObject();
    ~ConnectObject();

  private:
    HttpObject* before_;
};

}  // namespace morvo
