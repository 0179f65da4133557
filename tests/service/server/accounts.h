#pragma once

#include "service/server/service.h"

namespace service {

// A request for the pages of accounts: from a game that posts a form, or from a player's browser.
struct Visit {
    std::string path;  // "/ncmb/html/login.html"
    Pairs fields;
    std::string secret;   // of the player, if a game asks; empty for browsers
    std::string address;  // of the sender
    bool isPost = false, isJapanese = false;

    const std::string& operator[](const std::string& name) const;  // empty if there is none
};
// Returns a page, or a short text for a game; empty if there is no such page.
std::string AnswerVisit(Service& service, const Visit& visit);

}  // namespace service
