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

// These wait for the answer, or until the job in which they run is cancelled: call them from a
// worker only. They speak https, and http with this machine alone; a redirection is an error.

// Without a body it is a GET.
HttpReply Http(const std::string& url, const std::string* body = nullptr, int timeoutMs = 60000);
HttpReply PostForm(const std::string& url,
                   const std::vector<std::pair<std::string, std::string>>& fields,
                   int timeoutMs = 10000);

}  // namespace morvo
