#pragma once

#include <string>

#include "base/list.h"

// Tells a collector which pages players look at. The settings name none, and then nothing is kept
// and nothing leaves the device. UI thread.
namespace morvo::AnalyticsTracker {

void Setup();             // once, at the start
void DispatchPageView();  // sends what waits, oldest first, until one does not arrive
// The pages of a tracker are paths; with the name of the program in front if asked.
void TrackPageView(bool packageName, const std::string& id, const List<std::string>& path);

}  // namespace morvo::AnalyticsTracker
