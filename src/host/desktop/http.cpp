/*
 * Sends one HTTP request with libcurl and waits for the reply, while a cancelled job or the
 * caller's own check can end the wait. Fetch first refuses addresses that IsPrivateLine rejects,
 * then sets up the transfer and lets Perform run it, with Receive collecting the body. PostForm
 * builds a form body and passes it to Fetch. Failures come back in the reply's error, with status
 * 0 if the transfer did not complete.
 */
#include "host/http.h"

#include <curl/curl.h>

#include "base/job.h"
#include "base/url.h"

namespace morvo {

namespace {

// 64 MiB, or 67,108,864 bytes.
constexpr size_t largestReply = 64u << 20;

size_t Receive(char* data, size_t size, size_t count, void* body) {
    auto& text = *static_cast<std::string*>(body);
    // Returning fewer bytes than were offered makes curl abort with a write error. The text
    // received until then stays in the body.
    if (text.size() + size * count > largestReply) return 0;
    text.append(data, size * count);
    return size * count;
}

// Gives an empty string if the address cannot be parsed or lacks the part. An address without a
// scheme is not parsed, so IsPrivateLine rejects it.
std::string PartOf(const std::string& url, CURLUPart part) {
    std::unique_ptr<CURLU, void (*)(CURLU*)> address(curl_url(), curl_url_cleanup);
    curl_url_set(address.get(), CURLUPART_URL, url.c_str(), 0);
    char* text = nullptr;
    curl_url_get(address.get(), part, &text, 0);
    std::string copy = text ? text : "";
    curl_free(text);
    return copy;
}

CURLcode Perform(CURL* curl, const std::function<bool()>& isInterrupted) {
    std::unique_ptr<CURLM, CURLMcode (*)(CURLM*)> transfers(curl_multi_init(), curl_multi_cleanup);
    curl_multi_add_handle(transfers.get(), curl);
    // Stands if the loop ends before the transfer does, as no message is waiting then.
    CURLcode result = CURLE_ABORTED_BY_CALLBACK;
    auto isInVain = [&] { return Jobs::IsCancelled() || (isInterrupted && isInterrupted()); };
    for (int running = 1; running && !isInVain();) {
        // Waits at most 50 ms, so an interruption is noticed soon even when no data comes.
        curl_multi_poll(transfers.get(), nullptr, 0, 50, nullptr);
        if (curl_multi_perform(transfers.get(), &running) != CURLM_OK) break;
    }
    int left = 0;
    if (CURLMsg* message = curl_multi_info_read(transfers.get(), &left))
        result = message->data.result;
    // The result is copied before this, because removing the handle invalidates the message. Fetch
    // may free the handle only afterwards.
    curl_multi_remove_handle(transfers.get(), curl);
    return result;
}

}  // namespace

static bool IsHome(const std::string& url) {
    std::string host = PartOf(url, CURLUPART_HOST);
    return host == "localhost" || host == "127.0.0.1" || host == "[::1]";
}
bool IsPrivateLine(const std::string& url) {
    std::string scheme = PartOf(url, CURLUPART_SCHEME);
    return scheme == "https" || (scheme == "http" && IsHome(url));
}

HttpReply Fetch(const std::string& url, const HttpOptions& options) {
    // Runs once, even if several threads fetch at the same time.
    static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
    (void)started;
    if (!IsPrivateLine(url)) return {"", 0, "only https leaves this machine"};
    HttpReply reply;
    CURL* curl = curl_easy_init();
    if (!curl) return {"", 0, "no memory"};
    char error[CURL_ERROR_SIZE] = "";
    auto set = [curl](CURLoption option, auto value) { curl_easy_setopt(curl, option, value); };
    set(CURLOPT_URL, url.c_str());
    if (IsHome(url)) set(CURLOPT_PROXY, "");
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // a cancelled job does not wait for the name server
    set(CURLOPT_TIMEOUT_MS, long(options.timeoutMs));
    set(CURLOPT_ERRORBUFFER, error);
    set(CURLOPT_WRITEFUNCTION, Receive);
    set(CURLOPT_WRITEDATA, &reply.body);
    // curl does not copy the list, so it has to outlive Perform.
    std::unique_ptr<curl_slist, void (*)(curl_slist*)> headers(nullptr, curl_slist_free_all);
    auto add = [&](const std::string& header) {
        headers.reset(curl_slist_append(headers.release(), header.c_str()));
    };
    if (!options.authorization.empty()) add("Authorization: " + options.authorization);
    // For a form, curl adds its own content type.
    if (!options.isForm) add("Content-Type: application/octet-stream");
    set(CURLOPT_HTTPHEADER, headers.get());
    // A body turns the request into a POST. curl keeps only the pointer, and the explicit size
    // allows zero bytes in the data.
    if (options.body) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(options.body->size()));
        set(CURLOPT_POSTFIELDS, options.body->data());
    }
    CURLcode result = Perform(curl, options.isInterrupted);
    long status = 0;
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_cleanup(curl);
    // A reply that grows too large after a status of 200 still reports 0. Redirects are not
    // followed, so 302 ends up as the error "302".
    reply.status = result == CURLE_OK ? int(status) : 0;
    if (result != CURLE_OK)
        reply.error = *error ? error : curl_easy_strerror(result);
    else if (status >= 300)
        reply.error = std::to_string(status);
    return reply;
}

HttpReply PostForm(const std::string& url,
                   const std::vector<std::pair<std::string, std::string>>& fields, int timeoutMs,
                   const std::string& authorization) {
    std::string body;
    // The fields a = 1 and b = 2 give a=1&b=2. Without fields the body is empty, but the request
    // is still a POST.
    for (const auto& [name, value] : fields)
        body += (body.empty() ? "" : "&") + PercentEncode(name) + "=" + PercentEncode(value);
    return Fetch(
        url,
        {.body = &body, .authorization = authorization, .timeoutMs = timeoutMs, .isForm = true});
}

}  // namespace morvo
