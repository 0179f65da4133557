#pragma once
#include <string>

// High scores on the service's pages, for everybody with an account.
namespace game::RankingForm {

enum Proc {
    PROC_TYPE_OPEN = 10,  // shows the ranking
    PROC_TYPE_SET = 20,   // registers the score,
    PROC_TYPE_SET_VIEW,   // … and shows the player's place
    PROC_TYPE_SET_OPEN,   // … or the whole ranking
};
// `type` is the ranking's number. Without an account nothing is registered.
void DoProcRanking(int proc, const std::string& type, const std::string& value);

}  // namespace game::RankingForm
