#pragma once

#include <functional>
#include <string>
#include <vector>

// Tells a server which link has led to the installation. If that fails, it is sent at the next
// start. config.h contains no such server, so nothing is sent.
namespace morvo::AnalyticsSender {

enum class HitType { PageView, ScreenView, Event, Transaction, Item, Social, Exception, Timing };
constexpr const char* HIT_TYPES[] = {"pageview", "screenview", "event",     "transaction",
                                     "item",     "social",     "exception", "timing"};

// The full address of a hit. `param` contains more pairs, "&key=value".
std::string MakeUrl(HitType type, const std::string& id, const std::vector<std::string>& param);
std::string Encode(const std::string& text);
std::string GetApplicationName();  // the last word of the package

// ---- For worker threads. False: sending has failed.
bool SendData(HitType type, const std::string& id, const std::vector<std::string>& param);
bool SendReferrer(const std::string& referrer);
bool RetrySendInstallReferrer();  // true also if there is nothing to send

// ---- For any thread
void OnReceiveReferrer(const std::string& referrer);  // the link that led to the installation
using OnSendInstallReferrerCompleted = std::function<void(bool successful)>;
void RetrySendInstallReferrerAsync(OnSendInstallReferrerCompleted method = {});

}  // namespace morvo::AnalyticsSender
