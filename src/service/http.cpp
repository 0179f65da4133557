#include "service/http.h"

#include "base/calendar.h"
#include "base/clock_time.h"
#include "base/config.h"
#include "base/hooks.h"
#include "base/string_util.h"
#include "base/text.h"
#include "host/http.h"
#include "io/stream_util.h"

namespace morvo::Http {
namespace {

constexpr int32_t kPostMark = 1234567890;  // after every body; no checksum covers it

[[noreturn]] void Refuse(std::string_view why) {
    List<std::string> lines = StringUtil::Split(why, "\n");
    int code = HTTP_NG;
    std::string text;
    try {
        code = ParseInt(lines.empty() ? "" : lines[0]);
        if (lines.size() > 1) text = StringUtil::Replace(lines[1], "|", "<br>");
    } catch (const FormatException&) {  // perhaps a web page: remove its tags
        text = StringUtil::Replace(StringUtil::Replace(why, "<", "("), ">", ")");
        text = StringUtil::Replace(text, "\n", " ");
    }
    throw ConnectionException(code, fmt::format("the service refuses: {} {}", code, text), text);
}

int lastCode = HTTP_OK;
std::string lastText;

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
    HttpReply reply =
        Fetch(url, {.body = question.body ? &body : nullptr, .authorization = question.secret});
    if (!reply.error.empty()) throw ConnectionException(HTTP_NG, reply.error);
    try {
        return ReadReply(AsBytes(reply.body), question.check, question.split);
    } catch (const EOFException& error) {  // cut on its way
        throw ConnectionException(HTTP_NG, error.what());
    }
}

void SetError(const std::exception* error) {
    auto* refusal = dynamic_cast<const ConnectionException*>(error);
    lastCode = refusal ? refusal->code() : error ? int(HTTP_NG) : int(HTTP_OK);
    lastText =
        refusal ? refusal->DisplayMessage() : ConnectionException(HTTP_NG, "").DisplayMessage();
}
int GetErrorCode() { return lastCode; }
std::string GetErrorText() { return lastText; }

}  // namespace morvo::Http
