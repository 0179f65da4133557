#pragma once

#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/list.h"
#include "io/stream.h"

namespace morvo {

// Sends the usual requests at the start of the game together. Between Start and End it stores which
// requests are made. The next run sends all of these in one request, and each answer is used once.
// Every thread can call it.
class ConnectBatching {
  public:
    struct ConnectCommand {
        std::string url;
        std::string decodeUrl;  // readable form: "…/login.php?userid=7&ver=100"
        std::optional<Bytes> send;
        std::optional<Bytes> result = {};  // the whole answer, until it is used

        bool Equals(const std::string& otherUrl, const std::optional<Bytes>& otherSend) const;
    };
    // "1\tlineup\.php": requests whose address matches this are stored. With the 1 a request stays
    // in the list even if this run does not make it.
    using Patterns = List<std::string>;
    using CgiBatch = std::function<std::vector<Bytes>(const Bytes& body)>;

    void Start(const std::string& host, const Patterns& extCgiList, const CgiBatch& ask);
    void End();
    // The answer to this request if it has already arrived. Otherwise the request must be sent.
    std::optional<std::vector<Bytes>> RegistConnectBatching(const std::string& url,
                                                            const std::optional<Bytes>& send,
                                                            bool split);
    static std::string DecodeUrl(const std::string& url);

  private:
    std::mutex mutex_;  // for all below
    bool isStart_ = false;
    std::vector<ConnectCommand> commands_, new_;
    std::vector<std::pair<bool, std::string>> patterns_;  // the flag tells whether to keep it
    std::string seen_;                                    // for the log
};

}  // namespace morvo
