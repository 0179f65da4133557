/*
 * Hands the player over to the companion app with a packed block of data, or to the website if the
 * app does not open. The data contains scores only when the ranking is wanted.
 */
#include "game/online/my_divo.h"

#include "app/canvas.h"
#include "base/compat_plugin.h"
#include "base/config.h"
#include "game/common/system_save.h"
#include "game/program/save_recorder.h"
#include "host/host.h"
#include "io/intent_util.h"
#include "io/stream_util.h"
#include "service/morvo_club.h"

namespace game {

constexpr int RANKING_NUMBER_PLAY_POINT = 0;

bool MyDivo::IsGlobal() { return false; }
// The country of the device decides, not the language of the game.
bool MyDivo::IsEnabled() { return IsGlobal() || JLocale::GetDefault().country == "JP"; }

std::vector<std::vector<int64_t>> MyDivo::GetScoreList() {
    return {{RANKING_NUMBER_PLAY_POINT, AppData::GetHighScore()}};
}

// For the ranking with a score of 500, the block holds the game's number, `number`, 1 for one row,
// 2 for its length, then 0 and 500.
Bytes MyDivo::WriteSendData(int type, int number) {
    OutputStream out;
    StreamUtil::WriteInt(out, Config::PID);
    StreamUtil::WriteLong(out, number);
    if (type == TYPE_RANKING) {
        auto scores = GetScoreList();
        StreamUtil::WriteInt(out, int(scores.size()));
        for (const std::vector<int64_t>& score : scores) {
            StreamUtil::WriteInt(out, int(score.size()));
            for (int64_t value : score) StreamUtil::WriteLong(out, value);
        }
    }
    return std::move(out).ToByteArray();
}

void MyDivo::Open(int type, int number) {
    if (!IsEnabled()) return;
    // Saving comes first because the player leaves the game for another app or the browser.
    SaveRecorder::SaveGameOrTell();
    if (!Host::Get().Companion(IntentUtil::PackSendData(WriteSendData(type, number)), type))
        Canvas::OpenBrowser(MorvoClub::SITE_URL());
}

}  // namespace game
