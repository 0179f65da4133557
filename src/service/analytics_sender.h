#pragma once

#include <functional>
#include <string>
#include <vector>

// Tells a server through which link the game was found. What did not arrive waits for the next
// start. config.h names no such server, and then nothing is sent.
namespace morvo::AnalyticsSender {

enum class HitType { PageView, ScreenView, Event, Transaction, Item, Social, Exception, Timing };
constexpr const char* HIT_TYPES[] = {"pageview", "screenview", "event",     "transaction",
                                     "item",     "social",     "exception", "timing"};

// The whole address of a hit; `param` are further pairs, "&key=value".
std::string MakeUrl(HitType type, const std::string& id, const std::vector<std::string>& param);
std::string Encode(const std::string& text);
std::string GetApplicationName();  // the last word of the package

// ---- For workers. False: it did not arrive.
bool SendData(HitType type, const std::string& id, const std::vector<std::string>& param);
bool SendReferrer(const std::string& referrer);
bool RetrySendInstallReferrer();  // true also if nothing waits

// ---- For any thread
void OnReceiveReferrer(const std::string& referrer);  // the game was installed through it
using OnSendInstallReferrerCompleted = std::function<void(bool successful)>;
void RetrySendInstallReferrerAsync(OnSendInstallReferrerCompleted method = {});

}  // namespace morvo::AnalyticsSender
