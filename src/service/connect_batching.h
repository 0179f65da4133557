#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/list.h"
#include "io/stream.h"

namespace morvo {

// Sends the usual requests of a start of the game together. Between Start and End it notes which
// requests are made; the next run sends those in one, and each answer is used once. To be called by
// jobs in Lane::Service.
class ConnectBatching {
  public:
    struct ConnectCommand {
        std::string url;
        std::string decodeUrl;  // as one can read it: "…/login.php?userid=7&ver=100"
        std::optional<Bytes> send;
        std::optional<Bytes> result = {};  // the whole answer, until it is used

        bool Equals(const std::string& otherUrl, const std::optional<Bytes>& otherSend) const;
    };
    // "1\tlineup\.php": a request with this in its address is noted. With the 1 it stays noted even
    // if this run does not make it.
    using Patterns = List<std::string>;
    using CgiBatch = std::function<std::vector<Bytes>(const Bytes& body)>;

    void Start(const std::string& host, const Patterns& extCgiList, const CgiBatch& ask);
    void End();
    // The answer to this request if it is there already; else the request must be sent.
    std::optional<std::vector<Bytes>> RegistConnectBatching(const std::string& url,
                                                            const std::optional<Bytes>& send,
                                                            bool split);
    static std::string DecodeUrl(const std::string& url);

  private:
    bool isStart_ = false;
    std::vector<ConnectCommand> commands_, new_;
    std::vector<std::pair<bool, std::string>> patterns_;  // whether to keep it
    std::string seen_;                                    // for the log
};

}  // namespace morvo
