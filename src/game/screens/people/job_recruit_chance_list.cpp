/*
 * Lists the resident jobs already found, with rank, name and remaining stock. OnInit collects and
 * sorts them into rows, and OnDraw only paints these, so a change of stock while the screen is
 * open does not alter the rows.
 */
#include <algorithm>
#include <tuple>

#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/rank_list.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// How many people of each job can still be invited.
class JobRecruitChanceList final : public SubForm {
  public:
    JobRecruitChanceList() : SubForm({.type = TYPE_JOB_RECRUIT_CHANCE_LIST}) {}

  private:
    void OnInit() override {
        // Pointers are sorted instead of the jobs, so the shared job table keeps its own order.
        std::vector<const JobData*> jobs;
        for (const JobData& job : Data::jobData)
            if (job.type == JobData::TYPE_RESIDENT && job.isFound()) jobs.push_back(&job);
        // Lower ranks come first, and the negated stock puts larger stocks first within a rank.
        // Stocks 2 and 5 at rank 1 and 9 at rank 2 give the order 5, 2, 9. The id settles ties, so
        // equal jobs have a fixed order.
        std::ranges::sort(jobs, {}, [](const JobData* job) {
            return std::tuple(job->jobRank(), -job->stock(), job->id);
        });
        std::vector<RankList::Row> rows;
        for (const JobData* job : jobs) rows.push_back({job->jobRank(), job->name, job->stock()});
        list_.Show(rows);
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "職業権利数");
        g.DrawString("街の住民が呼べる時に使用できます", winW_ / 2, 31, Graphics::ANCHOR_CENTER,
                     AppData::ColorBrown);
        list_.Draw(g, 11, 47);
    }

    RankList list_{*this};
};

}  // namespace

SubFormRef CreateJobRecruitChanceList() { return std::make_shared<JobRecruitChanceList>(); }

}  // namespace game
