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
// Whether the line or the whole service was in trouble, so that the same request may succeed later.
// It may even have been carried out.
bool IsTrouble(int code);

namespace Http {

// HTTP_NG: there was no answer, or none that makes sense.
enum : int32_t { HTTP_OK = 0, HTTP_NG = -98 };

// There was no answer, or the service refused.
class ConnectionException final : public MorvoException {
  public:
    ConnectionException(int code, const std::string& message, std::string displayMessage = "",
                        std::string reply = "")
        : MorvoException(message, std::move(displayMessage)),
          reply(std::move(reply)),
          code_(code) {}
    int code() const { return code_; }
    int GetStatus() const { return -1; }
    std::string DisplayMessage() const override;  // in the words of the service, if it sent some

    std::string reply;  // the whole refusal, as it came
    std::string url;    // of the request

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
void Interrupt();  // ends all requests that are on their way; from any thread

// ---- The error of this thread's last request. Screens ask on the UI thread, for which ConnectForm
// repeats what the worker has met.
void SetError(const std::exception* error);  // null: it succeeded
int GetErrorCode();
std::string GetErrorText();   // "<br>" between the lines
std::string GetErrorText2();  // the whole refusal
std::string GetErrorUrl();
// These also forget it.
int PopErrorCode();
std::string PopErrorText();
std::string PopErrorUrl();

// Whether the player is asked to try again where a line fails; off, unless somebody waits for it.
inline std::atomic<bool> IsRetryEnable = false;
// That question, from any thread; it waits for the answer.
bool AskForRetry(const char* text);

}  // namespace Http

// A line for one request after the other, with the error of the last one. Http has one for each
// thread.
class HttpObject {
  public:
    explicit HttpObject(bool retryEnable = false) : IsRetryEnable(retryEnable) {}
    HttpObject(const HttpObject&) = delete;

    std::vector<Bytes> Connect(const Http::Question& question);
    bool IsConnect() const { return isConnecting_; }
    void Interrupt() { interrupted_ = true; }  // from any thread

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

// While it lives, the requests of this thread go through it: without any question to the player,
// and others can end them alone.
class ConnectObject final : public HttpObject {
  public:
    ConnectObject();
    ~ConnectObject();

  private:
    HttpObject* before_;
};

}  // namespace morvo
