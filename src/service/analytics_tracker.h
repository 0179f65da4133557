#pragma once

#include <string>

#include "base/config.h"
#include "base/list.h"

// Tells a server which pages players look at. config.h names none, and then nothing is kept and
// nothing is sent. UI thread.
namespace morvo::AnalyticsTracker {

void Setup();             // once, at the start
void DispatchPageView();  // sends what waits, oldest first, until one does not arrive
// Notes a page, whose name is a path. With `packageName` the name of the program stands before it.
void TrackPageView(bool packageName, const std::string& id, const List<std::string>& path);
inline void TrackPageViewId(bool packageName, const std::string& id,
                            const List<std::string>& path) {
    TrackPageView(packageName, id, path);
}
// Where the pages of this game are counted
inline void TrackPageView(bool packageName, const List<std::string>& path) {
    TrackPageView(packageName, Config::ANALYTICS_ID, path);
}

}  // namespace morvo::AnalyticsTracker
