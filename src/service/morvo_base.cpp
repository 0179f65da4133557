#include "service/morvo_base.h"

#include <algorithm>
#include <limits>

#include "base/config.h"
#include "io/stream_util.h"

namespace morvo {
namespace {

using namespace StreamUtil;

constexpr int kRecordVersion = 1;

void WriteCounters(OutputStream& out, const std::vector<MorvoBase::AccessCount>& counters) {
    size_t count = std::min<size_t>(counters.size(), 127);
    WriteByte(out, int(count));
    for (size_t i = 0; i < count; i++) {
        WriteString(out, counters[i].name);
        WriteLong(out, counters[i].value);
    }
}
std::vector<MorvoBase::AccessCount> ReadCounters(InputStream& in) {
    std::vector<MorvoBase::AccessCount> counters(size_t(std::max<int>(ReadByte(in), 0)));
    for (auto& counter : counters) {
        counter.name = ReadString(in);
        counter.value = ReadLong(in);
    }
    return counters;
}

void WriteTask(OutputStream& out, const MorvoBase::ConnectTask& task) {
    WriteString(out, task.url);
    WriteBoolean(out, task.hasBody);
    if (task.hasBody) WriteBytes(out, task.body);
    WriteLong(out, task.time);
    WriteByte(out, task.count);
    WriteByte(out, task.dayMax);
    WriteByte(out, task.countMax);
}
MorvoBase::ConnectTask ReadTask(InputStream& in) {
    MorvoBase::ConnectTask task;
    task.url = ReadString(in);
    task.hasBody = ReadBoolean(in);
    if (task.hasBody) task.body = ReadBytes(in);
    task.time = ReadLong(in);
    task.count = ReadByte(in);
    task.dayMax = ReadByte(in);
    task.countMax = ReadByte(in);
    return task;
}

}  // namespace

bool MorvoBase::IsOffline() { return !Config::INTERNET; }

void MorvoBase::Init(int appliVersion, std::span<const uint8_t> record) {
    if (init_) return;
    appliVersion_ = appliVersion;
    Load(record);
    if (startCount_ < std::numeric_limits<int32_t>::max()) startCount_++;
    init_ = true;
}

void MorvoBase::Start() {
    if (start_) return;
    login_ = true;
    OnStart();
    start_ = true;
}

Bytes MorvoBase::Write() {
    if (!init_) return {};
    OutputStream managers;  // first: it may set device bits
    OnWrite(managers);

    OutputStream out;
    WriteByte(out, kRecordVersion);
    WriteString(out, userId_.Get());
    WriteString(out, friendId_.Get());
    WriteByte(out, accountType_);
    WriteInt(out, startCount_);
    WriteLong(out, reserved_[0]);
    WriteInt(out, flag_ & kDeviceBits);
    WriteLong(out, reserved_[1]);
    WriteCounters(out, accessCounter_);
    WriteCounters(out, userCounter_);
    WriteInt(out, int(connectTasks_.size()));
    for (const ConnectTask& task : connectTasks_) WriteTask(out, task);
    out.Write(managers.ToByteArray());
    return std::move(out).ToByteArray();
}

void MorvoBase::Load(std::span<const uint8_t> record) {
    if (record.empty()) return;
    InputStream in(record);
    int version = ReadByte(in);
    userId_ = ReadString(in);
    friendId_ = ReadString(in);
    accountType_ = ReadByte(in);
    startCount_ = ReadInt(in);
    reserved_[0] = ReadLong(in);
    flag_ = ReadInt(in);
    if (version >= 1) reserved_[1] = ReadLong(in);
    accessCounter_ = ReadCounters(in);
    userCounter_ = ReadCounters(in);
    connectTasks_.clear();
    size_t tasks = in.CheckCount(std::max(ReadInt(in), 0));
    for (size_t i = 0; i < tasks; i++) connectTasks_.push_back(ReadTask(in));
    OnLoad(in);
}

Bytes MorvoBase::WriteGame() {
    OutputStream managers;
    OnWriteGame(managers);
    OutputStream out;
    WriteInt(out, flag_ & ~kDeviceBits);
    out.Write(managers.ToByteArray());
    return std::move(out).ToByteArray();
}

void MorvoBase::LoadGame(std::span<const uint8_t> record) {
    if (record.empty()) return;
    InputStream in(record);
    flag_ = ReadInt(in) | (flag_ & kDeviceBits);
    OnLoadGame(in);
}

void MorvoBase::NewGame() {
    flag_ = flag_ & kDeviceBits;
    OnNewGame();
}

}  // namespace morvo
