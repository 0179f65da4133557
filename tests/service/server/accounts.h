#pragma once

#include "service/server/service.h"

namespace service {

// Somebody at the pages for accounts: a game that posts a form, or a player in his browser.
struct Visit {
    std::string path;  // "/ncmb/html/login.html"
    Pairs fields;
    std::string secret;   // of the player whose game asks; browsers have none
    std::string address;  // whence it comes
    bool isPost = false, isJapanese = false;

    const std::string& operator[](const std::string& name) const;  // empty if there is none
};
// A page, or a few words for a game; nothing where it has nothing to say.
std::string AnswerVisit(Service& service, const Visit& visit);

}  // namespace service
