#include <algorithm>
#include <tuple>

#include "game/data/data.h"
#include "game/data/gacha_prize.h"
#include "game/data/job_data.h"
#include "game/main/colors.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// How many people of each trade may still be invited.
class JobRecruitChanceList final : public SubForm {
  public:
    JobRecruitChanceList() : SubForm(TYPE_JOB_RECRUIT_CHANCE_LIST) {}

  private:
    struct Row {
        const JobData* job;  // null: a heading
        int rank;
    };

    void OnInit() override {
        std::vector<const JobData*> jobs;
        for (const JobData& job : Data::jobData)
            if (job.type == JobData::TYPE_RESIDENT && job.isFound()) jobs.push_back(&job);
        std::ranges::sort(jobs, {}, [](const JobData* job) {
            return std::tuple(job->jobRank(), -job->stock(), job->id);
        });
        for (const JobData* job : jobs) {
            if (rows_.empty() || rows_.back().rank != job->jobRank())
                rows_.push_back({nullptr, job->jobRank()});
            rows_.push_back({job, job->jobRank()});
        }
        list_.Show(int(rows_.size()));
    }

    void OnDraw(Graphics& g) override {
        using AppData::Rgb;
        DrawWindow(g, "職業権利数");
        g.DrawString("街の住民が呼べる時に使用できます", float(winW_ / 2), 31,
                     Graphics::ANCHOR_CENTER, AppData::ColorBrown);
        DrawBox(g, 11, 47, 213, 166, {Rgb(0xD5, 0x97, 0x56), Rgb(0xFF, 0xF7, 0xE8)});
        list_.Draw(g, 12, 48, [&](int i, int x, int y) { DrawRow(g, rows_[size_t(i)], x, y); });
    }
    static void DrawRow(Graphics& g, const Row& row, int x, int y) {
        using AppData::Rgb;
        auto draw = [&](std::string_view text, int at, int anchor, int color) {
            g.DrawString(text, float(x + at), float(y + 9), anchor | Graphics::ANCHOR_MIDDLE,
                         color);
        };
        if (!row.job) {
            DrawBox(g, x + 1, y + 1, 209, 15, {Rgb(0x99, 0x60, 0x35), Rgb(0x4D, 0x31, 0x1B)});
            return draw(Language::LT("<0> ランク", GachaPrize::RANK_ALPHABETS[row.rank]), 105,
                        Graphics::ANCHOR_CENTER, AppData::ColorWhite);
        }
        draw(row.job->name, 9, 0, AppData::ColorBlack);
        draw("所持x", 186, Graphics::ANCHOR_RIGHT, AppData::ColorBlue);
        draw(std::to_string(row.job->stock()), 206, Graphics::ANCHOR_RIGHT, AppData::ColorBlack);
    }

    std::vector<Row> rows_;
    ScreenList list_{*this, {.cellW = 211, .cellH = 17, .height = 164}};
};

}  // namespace

SubFormRef CreateJobRecruitChanceList() { return std::make_shared<JobRecruitChanceList>(); }

}  // namespace game
