#include "game/online/my_divo.h"

#include "app/canvas.h"
#include "base/compat_plugin.h"
#include "base/config.h"
#include "game/common/system_save.h"
#include "game/program/save_recorder.h"
#include "host/host.h"
#include "io/intent_util.h"
#include "io/stream_util.h"

namespace game {

constexpr int RANKING_NUMBER_PLAY_POINT = 0;

bool MyDivo::IsEnabled() { return JLocale::GetDefault().country == "JP"; }

Bytes MyDivo::WriteSendData(int type, int number) {
    OutputStream out;
    StreamUtil::WriteInt(out, Config::PID);
    StreamUtil::WriteLong(out, number);
    if (type == TYPE_RANKING) {
        StreamUtil::WriteInt(out, 1);  // lists of scores
        StreamUtil::WriteInt(out, 2);
        StreamUtil::WriteLong(out, RANKING_NUMBER_PLAY_POINT);
        StreamUtil::WriteLong(out, AppData::GetHighScore());
    }
    return std::move(out).ToByteArray();
}

void MyDivo::Open(int type, int number) {
    if (!IsEnabled()) return;
    SaveRecorder::SaveGameOrTell();
    if (!Host::Get().Companion(IntentUtil::PackSendData(WriteSendData(type, number)), type))
        Canvas::OpenBrowser(Config::URL_SITE);
}

}  // namespace game
