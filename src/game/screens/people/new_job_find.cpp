#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/screens/debt.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/tap_to_go_on.h"
#include "game/view/windows.h"

namespace game {
namespace {

// Tells the player that people of a new job can be invited. The player gets the job and the
// invitations exactly once, also if the banner is closed early.
class NewJobFind final : public SubForm {
  public:
    NewJobFind(JobData& job, int rights)
        : SubForm({.type = TYPE_NEW_JOB_FIND, .right = SOFT_NONE, .window = WINDOW_NONE}),
          job_(job),
          isNew_(job.isUnfound()),
          rights_(rights) {}

  private:
    void OnUpdate() override {
        if (loopCounter_ == 1) AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2);
    }
    void OnSelect() override { Pop(); }
    void OnDraw(Graphics& g) override {
        SetOffsetPosCenter(g, 240, 64);
        DrawFindingJob(g, job_, 0, 0, loopCounter_, isNew_);
        DrawTapToGoOn(g, loopCounter_);
    }

    JobData& job_;
    bool isNew_;
    int rights_;
    Debt owed_{*this, [this] {
                   if (job_.isUnfound()) job_.Find(true);
                   job_.AddRecruitChance(rights_);
               }};
};

}  // namespace

SubFormRef CreateNewJobFind(int jobId, int extraRecruitChance) {
    return std::make_shared<NewJobFind>(Data::jobData.Get(jobId), extraRecruitChance);
}

}  // namespace game
