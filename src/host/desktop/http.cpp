#include "host/http.h"

#include <curl/curl.h>

namespace morvo {

namespace {

constexpr size_t largestReply = 64u << 20;

size_t Receive(char* data, size_t size, size_t count, void* body) {
    auto& text = *static_cast<std::string*>(body);
    if (text.size() + size * count > largestReply) return 0;
    text.append(data, size * count);
    return size * count;
}

int Progress(void* cancel, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    auto* flag = static_cast<const std::atomic<bool>*>(cancel);
    return flag && flag->load();
}

}  // namespace

HttpReply Http(const std::string& url, const std::string* body, int timeoutMs,
               const std::atomic<bool>* cancel) {
    static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
    (void)started;
    HttpReply reply;
    CURL* curl = curl_easy_init();
    if (!curl) return {"", 0, "no memory"};
    char error[CURL_ERROR_SIZE] = "";
    auto set = [curl](CURLoption option, auto value) { curl_easy_setopt(curl, option, value); };
    set(CURLOPT_URL, url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 5L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_TIMEOUT_MS, long(timeoutMs));
    set(CURLOPT_ERRORBUFFER, error);
    set(CURLOPT_WRITEFUNCTION, Receive);
    set(CURLOPT_WRITEDATA, &reply.body);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFOFUNCTION, Progress);
    set(CURLOPT_XFERINFODATA, const_cast<std::atomic<bool>*>(cancel));
    if (body) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body->size()));
        set(CURLOPT_POSTFIELDS, body->data());
    }
    CURLcode result = curl_easy_perform(curl);
    long status = 0;
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_cleanup(curl);
    reply.status = result == CURLE_OK ? int(status) : 0;
    if (result != CURLE_OK)
        reply.error = *error ? error : curl_easy_strerror(result);
    else if (status >= 400)
        reply.error = std::to_string(status);
    return reply;
}

HttpReply PostForm(const std::string& url,
                   const std::vector<std::pair<std::string, std::string>>& fields, int timeoutMs) {
    auto encode = [](const std::string& text) {
        std::string encoded;
        for (unsigned char c : text)
            encoded += std::isalnum(c) ? std::string(1, char(c)) : fmt::format("%{:02X}", c);
        return encoded;
    };
    std::string body;
    for (const auto& [name, value] : fields)
        body += (body.empty() ? "" : "&") + encode(name) + "=" + encode(value);
    return Http(url, &body, timeoutMs);
}

}  // namespace morvo
