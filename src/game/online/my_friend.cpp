/*
 * Manages the player's friends and turns their playing time into a bonus. Requests are built as
 * jobs that copy what they need and return their answers; RefreshFriendList then takes these over
 * and changes the shared state. It compares each friend with history_, which remembers the minutes
 * counted so far, and adds the difference to the saved totals. History, new friends and totals are
 * saved, while the lists of friends and requests come from the service in each session.
 */
#include "game/online/my_friend.h"

#include <algorithm>

#include "app/main_panel.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/list_util.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "base/url.h"
#include "game/common/system_save.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/owner_player_component.h"
#include "game/ecs/entity.h"
#include "game/online/morvo_service.h"
#include "game/screens/online/open.h"
#include "game/screens/sub_form.h"
#include "graphics/graphics.h"
#include "host/host.h"
#include "io/stream_util.h"
#include "language/language.h"
#include "service/player_name.h"

namespace game {
namespace {

using namespace StreamUtil;

// NumberOf never returns a negative number, so no answer of the service can be mistaken for this
// state.
constexpr int kLeft = -1;  // state of somebody who is no longer a friend
constexpr int kMillisAMinute = 60'000;
// Ten years are 5,256,000 minutes. The limit keeps one absurd value from the service from spoiling
// the sums.
constexpr int kMostMinutes = 10 * 365 * 24 * 60;

// A name that already has the mark stays as it is, so it can pass through here repeatedly.
std::string WithMark(std::string name) {
    if (!name.ends_with(MainPanel::END_MARK)) name += MainPanel::END_MARK;
    return name;
}

// Returns 0 for nobody. A text without a number is also 0, so that one bad row does not hide the
// others.
int NumberOf(const std::string& text) try {
    // "-5" becomes 0 as well, which callers treat as nobody.
    return std::max(ParseInt(text), 0);
} catch (const FormatException&) {
    return 0;
}

// The result is never false: a request that fails throws. The address is copied because the job
// runs after this function has returned.
Fetch<bool> Do(std::string cgi) {
    return [cgi] {
        MorvoService::Connect(cgi);
        return true;
    };
}
template <class Result>
Fetch<Result> ForNamed(Fetch<Result> ask) {
    // The name is checked when the job is built, but the exception is thrown when it runs. It thus
    // arrives where other errors of the request are handled.
    if (MyFriend::GetInstance().CheckRegistFriend()) return ask;
    return []() -> Result { throw MorvoException("the player has no name among others"); };
}
Fetch<bool> AskFor(const char* script, int friendId, const std::string& more = "") {
    return ForNamed(
        Do(fmt::format("friend/friend_{}.php", script) + MakeQuery("friendid", friendId) + more));
}
Fetch<std::optional<Friend>> FindOne(std::string cgi) {
    return [cgi] { return Friend::Read(MorvoService::ConnectText(cgi)); };
}

template <class T>
Bytes Pack(const List<T>& list) {
    OutputStream out;
    out.Put(int32_t(list.size()));
    for (const T& item : list) item.Serialize(out);
    return std::move(out).ToByteArray();
}
template <class T>
List<T> Unpack(const std::optional<Bytes>& data) {
    // A save without this block gives an empty list instead of an error.
    if (!data || data->empty()) return {};
    InputStream in(*data);
    List<T> list(in.CheckCount(in.Get<int32_t>(), 12));
    for (T& item : list) item.Deserialize(in);
    return list;
}

}  // namespace

// ---- Other players

std::optional<Friend> Friend::Read(std::string_view record) {
    // The record "12|Ann|1|30" becomes friend 12 with the name Ann, state 1 and 30 minutes.
    // Missing fields are filled up with empty ones, which leave the defaults of Friend in place;
    // surplus fields are cut off.
    List<std::string> parts = StringUtil::Split(record, "|");
    parts.resize(5);
    Friend other;
    other.friendId = NumberOf(parts[0]);
    if (other.friendId <= 0) return std::nullopt;
    // Decoding comes after the splitting, so a name may contain an encoded '|' or ',' without
    // breaking the record or the list.
    other.name = WithMark(URLDecoder::Decode(parts[1]));
    if (!parts[2].empty()) other.state = NumberOf(parts[2]);
    if (!parts[3].empty()) other.minute = std::min(NumberOf(parts[3]), kMostMinutes);
    if (!parts[4].empty()) other.updated = NumberOf(parts[4]);
    return other;
}
List<Friend> Friend::ReadList(std::string_view records) {
    List<Friend> list;
    for (const std::string& record : StringUtil::Split(records, ","))
        if (auto other = Read(record)) list.push_back(*other);
    return list;
}

void Friend::Serialize(OutputStream& out) const {
    WriteString(out, std::to_string(friendId));
    for (int value : {state, minute, updated}) WriteInt(out, value);
    WriteString(out, name);
}
void Friend::Deserialize(InputStream& in) {
    friendId = NumberOf(ReadString(in));
    for (int* value : {&state, &minute, &updated}) *value = ReadInt(in);
    name = ReadString(in);
}
// Here the minutes come before the state; in Friend it is the other way round. Each reader has to
// match its own writer.
void MyFriend::FriendPlayTimeData::Serialize(OutputStream& out) const {
    WriteString(out, std::to_string(friendId));
    WriteInt(out, minute);
    WriteInt(out, state);
}
void MyFriend::FriendPlayTimeData::Deserialize(InputStream& in) {
    friendId = NumberOf(ReadString(in));
    minute = ReadInt(in);
    state = ReadInt(in);
}

// ---- This player

MyFriend& MyFriend::GetInstance() {
    static MyFriend instance;
    return instance;
}

MyFriend::MyFriend() {
    // Prepares the places that are used by index later, such as the two blocks that Write fills
    // with the history and the new friends.
    save_.pros.Give(0);
    save_.ints.Give(FRISAVEI_END);
    save_.lngs.Give(0);
    save_.strs.Give(1);
    save_.bins.Give(2);
}

std::string MyFriend::GetFriendID() { return MorvoService::GetInstance().GetFriendId(); }

// The mark at the end does not count. The length is measured in characters, not bytes: "ゆう" has 2,
// though it takes 6 bytes in UTF-8. A max of -1 means no limit.
bool MyFriend::IsEffectiveRegistName(std::string_view name, int max) {
    if (name.ends_with(MainPanel::END_MARK)) name.remove_suffix(1);
    return IsPlayerName(name) && (max == -1 || int(ToCodePoints(name).size()) <= max);
}

void MyFriend::UpdatePlayTime() {
    // Whole minutes are counted: 90,000 ms are 1 minute.
    int minutes = int(AppData::GetPlayTimeMillis() / kMillisAMinute);
    if (Saved(FRISAVEI_MINUTE_MY) != minutes) Saved(FRISAVEI_MINUTE_MY) = minutes;
}

int MyFriend::GetPlayBonus() {
    // Incomplete intervals give nothing yet. Their minutes stay in the counter and count together
    // with those that follow.
    return std::min(PLAY_BONUS_MAX, Saved(FRISAVEI_MINUTE_DIFF) / PLAY_BONUS_INTERVAL_MINUTE);
}

void MyFriend::PlayBonus(int value) { AppData::AddTicket(value); }
// Returns true just once for each new friend, since the entry is removed.
bool MyFriend::TakeNewFriend(int friendId) {
    return std::erase_if(newFriends_,
                         [=](const Friend& other) { return other.friendId == friendId; }) > 0;
}

// The pointer leads into friends_. Do not keep it beyond the next RefreshFriendList or Load, which
// replace that list.
const Friend* MyFriend::GetFriendData(int friendId) const {
    return Search(friends_, friendId, &Friend::friendId);
}
int FriendIdOf(const Entity& guest) {
    // A guest without an owner gets 0, a number that Friend::Read does not accept for a friend.
    return guest.hasOwnerPlayer() ? NumberOf(guest.ownerPlayer().friendId) : 0;
}
bool MyFriend::IsFriend(const Entity* guest) const {
    // The guest is checked first because FriendIdOf uses it without a check.
    return IsAlive(guest) && IsFriend(FriendIdOf(*guest));
}

// ---- Requests

// This also sends the player's playing time to friends. Once per session it sends the name, too,
// because the player may be new at this service.
Fetch<MyFriend::Lists> MyFriend::CgiGetFriendList() {
    MyFriend& me = GetInstance();
    // These values are read before the job starts, so that it does not touch the shared object
    // while it runs.
    int minutes = me.Saved(FRISAVEI_MINUTE_MY);
    std::string name = me.toldMinutes_ < 0 ? me.GetFriendName() : "";
    // Nothing is sent for a player without a name, or if the service already knows the present
    // minutes.
    bool isNews = me.CheckRegistFriend() && me.toldMinutes_ != minutes;
    return [=] {
        Lists lists;
        if (isNews) {
            CgiRegistFriend(name, minutes)();
            // Set only after the request has succeeded. If it throws, toldMinutes_ stays as it was
            // and the next call sends the news again.
            lists.toldMinutes = minutes;
        }
        for (Friend& other : Friend::ReadList(MorvoService::ConnectText("friend/friend_get.php"))) {
            // Entries in any other state are left out of both lists.
            if (other.state == Friend::STATE_APPLY)
                lists.requests.push_back(std::move(other));
            else if (other.state == Friend::STATE_FRIEND)
                lists.friends.push_back(std::move(other));
        }
        return lists;
    };
}
Fetch<std::optional<Friend>> MyFriend::CgiSearchFriend(int friendId) {
    return ForNamed(FindOne("friend/friend_search.php" + MakeQuery("friendid", friendId)));
}
Fetch<std::optional<Friend>> MyFriend::CgiRandomFriend() {
    // Having no name is not an error here, unlike in the search: the result is simply nobody.
    if (!GetInstance().CheckRegistFriend()) return [] { return std::nullopt; };
    return FindOne("friend/friend_random.php");
}
Fetch<List<Friend>> MyFriend::CgiTrialFriendList(int max) {
    return [cgi = "friend/friend_trial_list.php" + MakeQuery("max", max)] {
        return Friend::ReadList(MorvoService::ConnectText(cgi));
    };
}
Fetch<bool> MyFriend::CgiRegistFriend(std::string name, int minute) {
    // A negative number of minutes is left out of the request.
    return Do("friend/regist_friend.php" + MakeQuery("name", name) +
              (minute < 0 ? "" : MakeQuery("m", minute)));
}
Fetch<bool> MyFriend::CgiApplyFriend(int friendId) {
    return AskFor("apply", friendId, MakeQuery("max", FRIEND_MAX));
}
Fetch<bool> MyFriend::CgiApproveFriend(int friendId) {
    return AskFor("approve", friendId, MakeQuery("max", FRIEND_MAX));
}
Fetch<bool> MyFriend::CgiRefuseFriend(int friendId) { return AskFor("refuse", friendId); }
Fetch<bool> MyFriend::UpdateRandomFriend() {
    return [ask = CgiRandomFriend()] {
        std::optional<Friend> found;
        try {
            found = ask();
        } catch (const MorvoException& error) {
            // A failed request counts as finding nobody, and it also clears the player who was
            // suggested before.
            Log::Info("random friend", error);
        }
        // The job does not change the shared object itself; the change is posted to be made later.
        Jobs::Post([found] { GetInstance().randomFriend_ = found; });
        return found.has_value();
    };
}

// ---- Answers

// The playing time of this player since the last count.
int MyFriend::Count(const Friend& other) {
    // A friend known with 100 minutes who now has 130 gives 30, and 130 becomes the new base. If
    // the service later says 120, the gain is 0 and the base becomes 120. A friend seen for the
    // first time gives all minutes at once.
    auto known = std::ranges::find(history_, other.friendId, &FriendPlayTimeData::friendId);
    bool isFriend = other.state == Friend::STATE_FRIEND;
    if (known == history_.end()) {
        // A stranger's request sets the flag but is not put into the history. It therefore sets
        // the flag at each refresh until it is answered.
        isUpdated_ = true;
        if (!isFriend) return 0;
        history_.push_back({other.friendId, other.minute, other.state});
        newFriends_.push_back(other);
        return other.minute;
    }
    known->state = other.state;
    // While somebody is not a friend, the base stays unchanged.
    if (!isFriend) return 0;
    return std::max(0, other.minute - std::exchange(known->minute, other.minute));
}

void MyFriend::RefreshFriendList(Lists lists) {
    // Both lists must be replaced before the counting, and IsFriend below relies on the new
    // friends_.
    friends_ = std::move(lists.friends);
    requests_ = std::move(lists.requests);
    isReceived_ = true;
    isUpdated_ = false;
    // A negative value means that nothing was sent this time, so the last known one stays.
    if (lists.toldMinutes >= 0) toldMinutes_ = lists.toldMinutes;
    int gain = 0;
    for (const List<Friend>* list : {&friends_, &requests_})
        for (const Friend& other : *list) gain += Count(other);
    Saved(FRISAVEI_MINUTE_DIFF) += gain;
    Saved(FRISAVEI_MINUTE_TOTAL) += gain;
    // Those who left stay in the history. Somebody who left at 100 minutes and returns with 130
    // gives 30 instead of 130, and is not announced as new again.
    for (FriendPlayTimeData& known : history_)
        if (known.state == Friend::STATE_FRIEND && !IsFriend(known.friendId)) known.state = kLeft;
    AppData::SaveSystemLater();
}

// ---- Messages to others

std::string MyFriend::GetFriendPage() {
    // Without a portal the invitation is sent without a link.
    if (Config::PORTAL_SITE.empty()) return "";
    return fmt::format("{}/friend/?gm={}&dl=store", Config::PORTAL_SITE, Config::PID);
}

bool MyFriend::ActionSendMail(const std::string& subject, const std::string& text) {
    return Host::Get().OpenMail(subject, text);
}
bool MyFriend::SendInvitation() {
    return ActionSendMail(Language::LT("フレンド申請 テサリー港"),
                          Language::LT("テサリー港 をインストールして\nフレンドで\n"
                                       "ID：「<0>」\nを探してね。\n\nDLはこっちだよ\n",
                                       GetFriendID()) +
                              GetFriendPage());
}
bool MyFriend::TellOfRequest() {
    return ActionSendMail(Language::LT("フレンド申請 テサリー港"),
                          Language::LT("テサリー港 で\nフレンド申請したよ!\n承認してね。"));
}

std::shared_ptr<SubForm> MyFriend::GetCurrentForm(const Friend* other) {
    // The friend is copied because the form may open much later, after the player has chosen a
    // nickname. By then the pointer could be invalid.
    auto open = [other = other ? std::optional(*other) : std::nullopt] {
        return other ? CreateFriendApply(*other) : CreateFriendList();
    };
    return GetInstance().CheckRegistFriend() ? open() : CreateNickname(open);
}

// Drawn in bands of four pixels.
void MyFriend::DrawGradation(Graphics& g, int dx, int dy, int /*sx*/, int sy, int w, int h, int sr,
                             int sg, int sb, int dr, int dg, int db) {
    constexpr int kBand = 4;
    if (w < 1 || h < 1) return;
    int from[] = {sr, sg, sb}, to[] = {dr, dg, db};
    float step[3], colour[3];
    for (int i = 0; i < 3; i++) {
        // The added 1 prevents a division by zero below four pixels. From 0 to 60 over 20 pixels
        // the step is 60 / 6 = 10, and from sy 0 the bands have 0, 10, 20, 30 and 40.
        step[i] = float(to[i] - from[i]) / float(h / kBand + 1);
        colour[i] = float(from[i]) + step[i] * float(sy / kBand);
    }
    int height = sy % kBand ? sy % kBand : kBand;
    // The first band may be lower than the others. The exchange moves y by the height just drawn
    // and uses full bands from then on.
    for (int y = 0; y < h; y += std::exchange(height, kBand)) {
        // A large sy can push the colour beyond its end, so each part is limited to 0 to 255.
        for (float& part : colour) part = std::clamp(part, 0.0f, 255.0f);
        g.SetColor(int(colour[0]), int(colour[1]), int(colour[2]));
        g.FillRect(dx, dy + y, w, std::min(height, h - y));
        for (int i = 0; i < 3; i++) colour[i] += step[i];
    }
}

// ---- Saves

Bytes MyFriend::Write() {
    // Both lists live outside save_ while the game runs, so they have to be packed before it is
    // turned into bytes.
    save_.bins[0] = Pack(history_);
    save_.bins[1] = Pack(newFriends_);
    return save_.ToByteArray();
}

// Starting from a new object also clears the lists and toldMinutes_, so nothing of another player
// remains and the name is sent again.
void MyFriend::Load(const Bytes& data) {
    *this = MyFriend();
    if (data.empty()) return;
    save_.Load(data);
    history_ = Unpack<FriendPlayTimeData>(save_.bins[0]);
    newFriends_ = Unpack<Friend>(save_.bins[1]);
    // Keeps the total as it was at loading. The difference to the total later shows what this
    // session has added.
    Saved(FRISAVEI_MINUTE_PREVIOUS) = Saved(FRISAVEI_MINUTE_TOTAL);
}

}  // namespace game
