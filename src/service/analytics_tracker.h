#pragma once

#include <string>

#include "base/config.h"
#include "base/list.h"

// Tells a server which pages players visit. config.h contains no such server, so nothing is stored
// or sent. For the UI thread.
namespace morvo::AnalyticsTracker {

void Setup();             // once, at the start
void DispatchPageView();  // sends waiting ones, oldest first, until one fails
// Adds a page; its name is a path. With `packageName` it starts with the name of the program.
void TrackPageView(bool packageName, const std::string& id, const List<std::string>& path);
inline void TrackPageViewId(bool packageName, const std::string& id,
                            const List<std::string>& path) {
    TrackPageView(packageName, id, path);
}
// For the pages of this game
inline void TrackPageView(bool packageName, const List<std::string>& path) {
    TrackPageView(packageName, Config::ANALYTICS_ID, path);
}

}  // namespace morvo::AnalyticsTracker
