#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace morvo {

struct HttpReply {
    std::string body;
    int status = 0;     // 0: no answer
    std::string error;  // why there is no answer, or the meaning of the status; empty: success
};

// Whether nobody else can read the connection: the address uses https, or http on this machine.
bool IsPrivateLine(const std::string& url);

// Both functions wait for the answer, or until their job is cancelled. So call them only on a
// worker thread. An address that others could read is refused. A redirection is an error.

struct HttpOptions {
    const std::string* body = nullptr;  // without a body it is a GET request
    std::string authorization = {};     // sent as a header, so that proxies do not log it
    int timeoutMs = 60000;
    bool isForm = false;                       // the body is a form, not just bytes
    std::function<bool()> isInterrupted = {};  // called repeatedly; true cancels the request
};
HttpReply Fetch(const std::string& url, const HttpOptions& options = {});
HttpReply PostForm(const std::string& url,
                   const std::vector<std::pair<std::string, std::string>>& fields,
                   int timeoutMs = 10000, const std::string& authorization = {});

}  // namespace morvo
