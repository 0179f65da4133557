#include "service/http.h"

#include <future>

#include "base/calendar.h"
#include "base/clock_time.h"
#include "base/config.h"
#include "base/hooks.h"
#include "base/job.h"
#include "base/string_util.h"
#include "base/text.h"
#include "host/host.h"
#include "host/http.h"
#include "io/stream_util.h"

namespace morvo::Http {
namespace {

constexpr int32_t kPostMark = 1234567890;  // at the end of every body; not in the checksum

[[noreturn]] void Refuse(std::string_view why) {
    List<std::string> lines = StringUtil::Split(why, "\n");
    int code = HTTP_NG;
    std::string text;
    try {
        code = ParseInt(lines.empty() ? "" : lines[0]);
        if (lines.size() > 1) text = StringUtil::Replace(lines[1], "|", "<br>");
    } catch (const FormatException&) {  // maybe a web page: remove its tags
        text = StringUtil::Replace(StringUtil::Replace(why, "<", "("), ">", ")");
        text = StringUtil::Replace(text, "\n", " ");
    }
    throw ConnectionException(code, fmt::format("the service refuses: {} {}", code, text), text,
                              "NG\n" + std::string(why));
}

thread_local HttpObject* bound = nullptr;
HttpObject& Mine() {
    thread_local HttpObject own;
    return bound ? *bound : own;
}

std::atomic<int> interruptions = 0;  // for all objects

}  // namespace

std::string ConnectionException::DisplayMessage() const {
    std::string text = MorvoException::DisplayMessage();
    if (!text.empty()) return text;
    return Hooks::translate("通信を許可し電波状況<br>を確認して下さい");
}

std::vector<Bytes> ReadReply(std::span<const uint8_t> reply, bool check, bool split) {
    InputStream in(reply);
    if (check) {
        if (reply.size() < 2)
            throw ConnectionException(HTTP_NG, fmt::format("response {} bytes", reply.size()));
        bool isGood = reply[0] == 'O' && reply[1] == 'K';
        in.Skip(3);
        if (!isGood) Refuse(AsText(in.Take(in.Available())));
    }
    if (!split) return {StreamUtil::Read(in)};
    std::vector<Bytes> parts;
    while (in.Available() > 0) {
        auto part = in.Take(in.CheckCount(in.Get<int32_t>()));
        parts.emplace_back(part.begin(), part.end());
    }
    return parts;
}

std::vector<Bytes> Connect(const Question& question) {
    HttpObject& line = Mine();
    if (!bound) line.IsRetryEnable = bool(IsRetryEnable);
    return line.Connect(question);
}
void Interrupt() { interruptions++; }

void SetError(const std::exception* error) { Mine().SetError(error); }
int GetErrorCode() { return Mine().GetErrorCode(); }
std::string GetErrorText() { return Mine().GetErrorText(); }
std::string GetErrorText2() { return Mine().GetErrorText2(); }
std::string GetErrorUrl() { return Mine().GetErrorUrl(); }
int PopErrorCode() { return Mine().PopErrorCode(); }
std::string PopErrorText() { return Mine().PopErrorText(); }
std::string PopErrorUrl() { return Mine().PopErrorUrl(); }

bool AskForRetry(const char* text) {
    std::packaged_task<bool()> ask([text] {
        auto translate = Hooks::translate;
        return Host::Get().Dialog(Host::DIALOG_YESNO, translate("接続確認"), translate(text),
                                  {translate("再接続"), translate("中止")}) == Host::YES;
    });
    std::future<bool> answer = ask.get_future();
    if (Jobs::IsUiThread())
        ask();
    else  // if the program ends first, this throws
        Jobs::Post([ask = std::make_shared<decltype(ask)>(std::move(ask))] { (*ask)(); });
    return answer.get();
}

}  // namespace morvo::Http

namespace morvo {

using namespace Http;

bool IsTrouble(int code) {
    using namespace ErrorCode;
    return code == HTTP_NG || code == ERROR_MAINTENANCE ||
           (code >= ERROR_DB_CONNECT && code <= ERROR_DB_QUERY);
}

std::vector<Bytes> HttpObject::Connect(const Question& question) {
    struct Busy {
        std::atomic<bool>& flag;
        explicit Busy(std::atomic<bool>& flag) : flag(flag) { flag = true; }
        ~Busy() { flag = false; }
    } busy(isConnecting_);
    auto asksAgain = [](int count) {
        constexpr int kPause = 500;
        if (count > 0 && !Jobs::IsUiThread()) Jobs::Sleep(kPause);
        return AskForRetry(
            "ネットワーク接続に失敗しました。\n"
            "電波が無いか、通信が許可されていない可能性があります。");
    };
    for (int count = 0;; count++) {
        try {
            std::vector<Bytes> parts = ConnectOnce(question);
            SetError(nullptr);
            return parts;
        } catch (ConnectionException& error) {
            error.url = question.url;
            SetError(&error);
            if (!hasLineFailed_ || !IsRetryEnable || !asksAgain(count)) throw;
        }
    }
}

std::vector<Bytes> HttpObject::ConnectOnce(const Question& question) {
    hasLineFailed_ = false;
    if (!Config::INTERNET) throw ConnectionException(HTTP_NG, "there is no service");
    std::string url = question.url + (question.url.find('?') == std::string::npos ? '?' : '&') +
                      JCalendar(ClockTime::GetTime()).ToString("_ts=yyyyMMddHHmmss");
    std::string body;
    if (question.body) {
        OutputStream marked;
        marked.Write(*question.body);
        if (Config::POST_MARK) marked.Put(kPostMark);
        body = marked.ToString();
    }
    interrupted_ = false;
    int before = interruptions;
    auto isInterrupted = [&] { return interrupted_ || interruptions != before; };
    HttpReply reply = Fetch(url, {.body = question.body ? &body : nullptr,
                                  .authorization = question.secret,
                                  .isInterrupted = isInterrupted});
    if (isInterrupted()) throw ConnectionException(HTTP_NG, "interrupted");
    hasLineFailed_ = !reply.error.empty();
    if (hasLineFailed_) throw ConnectionException(HTTP_NG, reply.error);
    try {
        return ReadReply(AsBytes(reply.body), question.check, question.split);
    } catch (const EOFException& error) {  // cut off during the transfer
        throw ConnectionException(HTTP_NG, error.what());
    }
}

void HttpObject::SetError(const std::exception* error) {
    auto* refusal = dynamic_cast<const ConnectionException*>(error);
    auto* other = refusal ? nullptr : dynamic_cast<const MorvoException*>(error);
    code_ = refusal ? refusal->code() : error ? int(HTTP_NG) : int(HTTP_OK);
    // Without the standard words, because these can only be translated on the UI thread
    text_ = refusal ? refusal->MorvoException::DisplayMessage() : "";
    if (other && other->DisplayMessage() != other->what())
        text_ = other->DisplayMessage();  // for instance, there was no room for the answer
    reply_ = refusal ? refusal->reply : "";
    url_ = refusal ? refusal->url : "";
}
std::string HttpObject::GetErrorText() const {
    return text_.empty() ? ConnectionException(HTTP_NG, "").DisplayMessage() : text_;
}
std::string HttpObject::PopErrorText() {
    std::string text = GetErrorText();
    text_.clear();
    return text;
}

ConnectObject::ConnectObject() : before_(std::exchange(bound, this)) {}
ConnectObject::~ConnectObject() { bound = before_; }

}  // namespace morvo
