#pragma once

#include <atomic>
#include <string>
#include <utility>
#include <vector>

namespace morvo {

struct HttpReply {
    std::string body;
    int status = 0;     // 0: nobody answered
    std::string error;  // why there is no answer, or what the status means; empty: all is well
};

// These wait for the answer: call them from a worker only.
// Without a body it is a GET. `cancel` may be set by another thread.
HttpReply Http(const std::string& url, const std::string* body = nullptr, int timeoutMs = 60000,
               const std::atomic<bool>* cancel = nullptr);
HttpReply PostForm(const std::string& url,
                   const std::vector<std::pair<std::string, std::string>>& fields,
                   int timeoutMs = 10000);

}  // namespace morvo
