#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/list.h"
#include "io/stream.h"

namespace morvo {

// Asks the usual questions of a start in one. While it is on, it notes those that the next run will
// ask as well; that run sends them together, and each answer serves once. For workers in
// Lane::Service, and off until one of them starts it.
class ConnectBatching {
  public:
    struct ConnectCommand {
        std::string url;
        std::string decodeUrl;  // as one can read it: "…/login.php?userid=7&ver=100"
        std::optional<Bytes> send;
        std::optional<Bytes> result = {};  // the whole answer, until somebody has asked for it

        bool Equals(const std::string& otherUrl, const std::optional<Bytes>& otherSend) const;
    };
    // "1\tlineup\.php": a question with this in its address is noted; with a 1 before it the next
    // run keeps it even if this one did not ask.
    using Patterns = List<std::string>;
    using CgiBatch = std::function<std::vector<Bytes>(const Bytes& body)>;

    void Start(const std::string& host, const Patterns& extCgiList, const CgiBatch& ask);
    void End();
    // The answer that waits for this question; without one it goes to the service.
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
