#pragma once

#include <string>
#include <utility>
#include <vector>

namespace morvo {

struct HttpReply {
    std::string body;
    int status = 0;     // 0: nobody answered
    std::string error;  // why there is no answer, or what the status means; empty: all is well
};

// Https, or http with this machine: nobody on the way can read along.
bool IsPrivateLine(const std::string& url);

// These wait for the answer, or until the job in which they run is cancelled: call them from a
// worker only. They use private lines alone; a redirection is an error.

struct HttpOptions {
    const std::string* body = nullptr;  // without one it is a GET
    std::string authorization = {};     // a header that no proxy writes into its log
    int timeoutMs = 60000;
    bool isForm = false;  // the body is one, not just bytes
};
HttpReply Fetch(const std::string& url, const HttpOptions& options = {});
HttpReply PostForm(const std::string& url,
                   const std::vector<std::pair<std::string, std::string>>& fields,
                   int timeoutMs = 10000, const std::string& authorization = {});

}  // namespace morvo
