#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace morvo {

struct HttpReply {
    std::string body;
    int status = 0;     // 0: no answer
    std::string error;  // why there is no answer, or what the status means; empty: success
};

// Whether an address has https, or http on this machine: nobody on the way can read along.
bool IsPrivateLine(const std::string& url);

// Both wait for the answer, or until their job is cancelled, so they may only be called on a
// worker. An address that is no private line is refused; a redirection is an error.

struct HttpOptions {
    const std::string* body = nullptr;  // without one it is a GET
    std::string authorization = {};     // sent as a header, which no proxy writes into its log
    int timeoutMs = 60000;
    bool isForm = false;                       // the body is a form, not just bytes
    std::function<bool()> isInterrupted = {};  // asked all the time; gives up when it is true
};
HttpReply Fetch(const std::string& url, const HttpOptions& options = {});
HttpReply PostForm(const std::string& url,
                   const std::vector<std::pair<std::string, std::string>>& fields,
                   int timeoutMs = 10000, const std::string& authorization = {});

}  // namespace morvo
