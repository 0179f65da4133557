/*
 * Keeps a queue of things that the player is due and hands them over when they can be taken.
 * UpdateApplyTask walks the queue and locks a task before ExecuteApplyTask tries it; a task that
 * must wait is unlocked again for the next call. One that is ready is given at once or shown in a
 * notice, and Provisioning takes it out of the queue and passes it to Give or Store. What Store
 * cannot place comes back through Keep as a gift marked as kept. Realm tasks and the others are
 * saved and loaded separately.
 */
#include "game/progress/my_billing.h"

#include <algorithm>
#include <charconv>

#include "base/list_util.h"
#include "base/string_util.h"
#include "game/ai/treasure.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/common/system_save.h"
#include "game/data/chara_data.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/script.h"
#include "game/data/treasure_data.h"
#include "game/economy/grant.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/screens/debt.h"
#include "game/screens/menus/open.h"
#include "game/screens/open.h"
#include "game/screens/parties/open.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/town/town_system.h"
#include "game/view/game_view.h"
#include "game/view/toast.h"
#include "io/stream_util.h"
#include "language/language.h"

namespace game {
namespace {

constexpr std::string_view kItem = "item", kMaterial = "material", kTreasure = "treasure",
                           kJob = "job", kDia = "dia", kPlayTime = "PlayTimeAdd";
constexpr int kMostOfAnything = 99'999;  // larger amounts are not valid

// The n-th part of a text. Empty if there are fewer parts.
std::string Piece(const std::string& text, std::string_view separator, size_t n) {
    auto pieces = StringUtil::Split(text, separator);
    return n < size_t(pieces.size()) ? pieces[n] : "";
}

// The whole text must be a number: 20 is read, but 20x, an empty text or a number too large for
// int gives the other value. from_chars can stop early without an error, hence the test of its
// end.
int NumberIn(std::string_view text, int otherwise) {
    int number = otherwise;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? number : otherwise;
}

const ItemData* GoodsOf(const ApplyTask& task) {
    const ItemData* item = Data::itemData.Find(task.ObjectId(kItem));
    return item && (item->IsCoinItem() || item->category == ItemData::CATEGORY_ITEM) ? item
                                                                                     : nullptr;
}
std::optional<int> MaterialOf(const ApplyTask& task) {
    int type = task.ObjectId(kMaterial);
    if (type < Param::Grass || type > Param::MagicStone) return {};
    return type;
}
// Goods that the player got when no store had room for them.
constexpr std::string_view kKept = "kept";
// The mark is the third part: item20_3,,kept has an empty name between the commas, so name() still
// makes one from the item.
bool IsKept(const ApplyTask& task) { return Piece(task.gift_, ",", 2) == kKept; }

bool NeedsRoom(const ApplyTask& task) { return GoodsOf(task) || MaterialOf(task); }

// All goods that wait for a goods yard
bool WaitsForYard(const ApplyTask& task) {
    const ItemData* goods = IsKept(task) ? GoodsOf(task) : nullptr;
    return goods && !goods->IsCoinItem();
}

// An amount that may be too large for every store arrives in parts, each time that a store is half
// empty.
bool HasRoom(const Entity* town, const ApplyTask& task, int num) {
    // With space for 100, 40 held and 500 to come, 60 are free, which is more than 40, so the
    // delivery may start. With 60 held it waits. Store puts the rest back into the queue.
    int room = 0, held = 0;
    if (auto material = MaterialOf(task)) {
        held = AppData::GetPoint(*material, town);
        room = AppData::GetMaxPoint(*material, town) - held;
    } else {
        auto& stores = town->world().system<WarehouseSystem>();
        held = stores.TotalStockInWarehouse(town, Param::Item);
        room = AppData::GetRoom(town, *GoodsOf(task));
    }
    return room >= num || room > held;
}

}  // namespace

// ---- One task

bool ApplyTask::Enable() const {
    if (gift_.Get().find('\t') != std::string::npos) return true;  // a message has no amount
    int value = provisionValue();
    return (IsItem() || IsGift()) && value >= 0 && value <= kMostOfAnything;
}
// Decides in which save a task is stored and whether it waits for a realm. Gifts belong to the
// realm, products when their flag says so.
bool ApplyTask::IsGameApply() const {
    return IsGift() || (item_ && item_->flag & BillingItem::FLAG_GAMEONLY);
}
bool ApplyTask::operator==(const ApplyTask& other) const {
    // The type counts for products, so delivering and cancelling one are different tasks. Gifts
    // with the same text are equal, and lock_ and notice_ play no part.
    return item_ == other.item_ && gift_ == other.gift_ && (!item_ || type_ == other.type_);
}

// A name that came with the task goes first: dia_50,Thanks is called Thanks. Otherwise the name is
// made from the kind, and an unknown kind gives an empty text.
std::string ApplyTask::name() const {
    if (item_) return item_->name;
    if (std::string given = Piece(gift_, ",", 1); !given.empty()) return given;
    int num = provisionValue();
    auto called = [](const std::string& name, std::string_view unit, int count) {
        return Language::LT(name) + " " + Language::LT(unit, count);
    };
    if (const ItemData* item = Data::itemData.Find(ObjectId(kItem)))
        return called(item->name, "<0>個", num);
    if (auto material = MaterialOf(*this)) return called(Param::Names[*material], "<0>個", num);
    if (const TreasureData* chest = Data::treasureData.Find(ObjectId(kTreasure)))
        return Language::LT(chest->name);
    if (const JobData* job = Data::jobData.Find(ObjectId(kJob)))
        return called(job->name, "<0>回", num);
    if (provisionType() == kPlayTime) return called("ﾌﾟﾚｲ時間", "<0>分", num);
    return provisionType() == kDia ? called("ダイヤ", "<0>個", num) : "";
}
std::string ApplyTask::provisionType() const {
    return item_ ? item_->provisionType : Piece(Piece(gift_, ",", 0), "_", 0);
}
int ApplyTask::provisionValue() const {
    std::string value = item_ ? item_->provisionValueS : Piece(Piece(gift_, ",", 0), "_", 1);
    return value == "on" ? 1 : NumberIn(value, 0);
}
// The number must follow the tag directly. For item20 the tag item gives 20, while the tag job is
// not found and gives −1.
int ApplyTask::ObjectId(std::string_view tag) const {
    std::string type = provisionType();
    size_t at = type.find(tag);
    return at == type.npos ? -1 : NumberIn(std::string_view(type).substr(at + tag.size()), -1);
}

// ---- The queue of tasks

MyBilling& MyBilling::GetInstance() {
    static MyBilling billing;
    return billing;
}

// Puts a copy in the queue, so later changes to the argument do not reach it. Force admits a task
// that equals one already there, but not an invalid one.
bool MyBilling::AddApplyTask(const ApplyTask& task, bool force) {
    if (!task.Enable()) return false;
    if (!force && SearchApplyTask(task) != -1) return false;
    tasks_.push_back(std::make_shared<ApplyTask>(task));
    return true;
}

std::vector<MyBilling::Task> MyBilling::GetApplyTaskList(bool game) const {
    std::vector<Task> found;
    std::ranges::copy_if(tasks_, std::back_inserter(found),
                         [=](const Task& task) { return task->IsGameApply() == game; });
    return found;
}

int MyBilling::SearchApplyTask(const ApplyTask& task) const {
    auto found = std::ranges::find_if(tasks_, [&](const Task& other) { return *other == task; });
    return found == tasks_.end() ? -1 : int(found - tasks_.begin());
}

bool MyBilling::RemoveApplyTask(const ApplyTask& task) {
    int place = SearchApplyTask(task);
    // The copy of the pointer matters: Remove still uses its argument after the erase, and a
    // reference into tasks_ would then no longer lead to this task.
    if (place != -1) Remove(Task(tasks_[size_t(place)]));
    return place != -1;
}

std::vector<std::string> MyBilling::AsGifts(const std::vector<Goods>& items) {
    std::vector<std::string> gifts;
    for (const Goods& goods : items)
        gifts.push_back(fmt::format("{}{}_{}", kItem, goods.what->id, goods.num));
    return gifts;
}

// AddItem returns the amount that found no room. This town is filled first, the rest goes round
// the towns, and Keep queues what is left. With 10 to store and room for 4 here and 3 elsewhere, 3
// are kept.
bool MyBilling::Store(Entity* town, ItemData& item, int num) {
    const Entities& towns = Worlds::Instance().Main.system<TownSystem>().towns();
    auto hasBox = [&](const Entity* other) { return AppData::GetRoom(other, item) > 0; };
    if (item.IsCoinItem() && !hasBox(town))  // a box of another town is better
        if (Entity* other = Search(towns, hasBox)) town = other;
    num = AppData::AddItem(town, item, num);
    for (Entity* other : towns)
        if (num > 0) num = AppData::AddItem(other, item, num);
    return Keep(fmt::format("{}{}", kItem, item.id), num);
}

bool MyBilling::Store(Entity* town, int material, int num) {
    num = AppData::AddPoint(material, num, town);
    for (Entity* other : Worlds::Instance().Main.system<TownSystem>().towns())
        if (num > 0) num = AppData::AddPoint(material, num, other);
    return Keep(fmt::format("{}{}", kMaterial, material), num);
}

bool MyBilling::Keep(std::string_view what, int num) {
    if (num < 1) return true;
    auto gift = [&](int count) { return fmt::format("{}_{},,{}", what, count, kKept); };
    for (const Task& waiting : tasks_) {  // adds to a gift of the same kind
        int count = waiting->provisionValue();
        // The text is built again from the amount and compared whole, so the match is a kept gift
        // of the same thing. With item20_3,,kept waiting, 5 more make item20_8,,kept. A locked
        // gift is passed over because its notice may be open.
        if (waiting->lock_ || waiting->gift_.Get() != gift(count)) continue;
        // A larger sum would fail in Enable, and the gift would be dropped on loading.
        if (count + num > kMostOfAnything) continue;
        waiting->gift_ = gift(count + num);
        return false;
    }
    // 250,000 become gifts of 99,999, 99,999 and 50,002. They are forced in, because the first two
    // are equal and one would be refused otherwise.
    for (; num > 0; num -= kMostOfAnything)
        AddApplyTask({.gift_ = gift(std::min(num, kMostOfAnything))}, true);
    return false;
}

static void TellThatItWaits(const std::string& why) {
    constexpr int kAbovePresent = 52;  // above the picture of the present in the middle
    Toast::Add(why, Toast::COLOR_RED, GameView::GetInstance().GetGameWidth() / 2, kAbovePresent);
}

void MyBilling::StoreAndTell(Entity* town, ItemData& item, int num) {
    if (!Store(town, item, num)) TellThatGoodsWait(item.name);
}

void MyBilling::TellThatGoodsWait(std::string_view name) {
    World& world = Worlds::Instance().Main;
    bool hasYard = std::ranges::any_of(world.system<TownSystem>().towns(), [&](Entity* other) {
        return !world.system<WarehouseSystem>().Warehouses(other, Param::Item).empty();
    });
    std::string why = Language::LT(hasYard ? "倉庫が空くまで郵便で預かります"
                                           : "アイテム倉庫ができるまで郵便で預かります");
    TellThatItWaits(name.empty() ? why : fmt::format("{}: {}", name, why));
}

void MyBilling::StoreAndTell(Entity* town, int material, int num) {
    if (!Store(town, material, num))
        TellThatItWaits(Language::LT("倉庫が空くまで郵便で預かります"));
}

bool MyBilling::AddNotifyBonus(std::string_view value) {
    ApplyTask task{.gift_ = value};
    // The order matters: a text that is no diamond gift, or that the queue refuses, is not written
    // to the list of promises. Force lets the same bonus come twice.
    if (task.provisionType() != kDia || task.provisionValue() < 1 || !AddApplyTask(task, true))
        return false;
    std::string& promised = AppData::Saved(AppData::SAVES_NOTIFY_BONUS);
    promised += (promised.empty() ? "" : ",") + std::string(value);
    AppData::ReserveAutoSave();
    return true;
}

bool MyBilling::IsNotifyBonus(const ApplyTask& task) const {
    if (task.provisionType() != kDia || task.gift_.IsEmpty()) return false;
    auto promised = StringUtil::Split(AppData::Saved(AppData::SAVES_NOTIFY_BONUS), ",");
    return Contains(promised, task.gift_.Get());
}

bool MyBilling::CheckPlayingGame() { return AppData::Get().save_ != nullptr; }

// Starts again from the beginning after each finished task, because that may have changed the
// queue.
void MyBilling::UpdateApplyTask() {
    bool playing = CheckPlayingGame();
    for (size_t i = 0; i < tasks_.size();) {
        // Holds the task while it runs, since Remove may drop the queue's own pointer to it.
        Task task = tasks_[i];
        if (!task->lock_ && (playing || !task->IsGameApply())) {
            // The lock stays on when the call succeeds. A task whose notice is open remains in the
            // queue, and without the lock the restart at 0 would open that notice again and again.
            task->lock_ = true;
            if (ExecuteApplyTask(task)) {
                i = 0;
                continue;
            }
            task->lock_ = false;
        }
        i++;
    }
}

bool MyBilling::WaitsForTown(const ApplyTask& task) const {
    const auto& towns = Worlds::Instance().Main.system<TownSystem>().towns();
    if (task.ObjectId(kTreasure) != -1) return towns.empty();
    int num = task.provisionValue();
    if (WaitsForYard(task)) {  // the post does not come for each place that gets free
        constexpr int kWorthTheWay = 10;
        num = 0;
        for (const Task& other : tasks_)
            if (WaitsForYard(*other)) num += other->provisionValue();
        // With 3 and 4 kept goods, 7 free places are asked for; with 200 kept, 10 are enough.
        num = std::min(num, kWorthTheWay);
    }
    // Without a town none_of is true, so goods wait for the first one too.
    return NeedsRoom(task) && std::ranges::none_of(towns, [&](const Entity* town) {
               return HasRoom(town, task, num);
           });
}

// False means that the task must wait and is tried again at a later call. True ends the attempt:
// the task is done, or it stays locked.
bool MyBilling::ExecuteApplyTask(const Task& task) {
    constexpr int TICKET_MAX = 9999;
    if (task->type_ == ApplyTask::TYPE_CANCEL) return Cancel(task), true;
    if (task->type_ != ApplyTask::TYPE_PROVISION) return true;
    if (std::string words = Piece(task->gift_, "\t", 1); !words.empty()) {
        int speaker = NumberIn(Piece(task->gift_, "\t", 0), CharaData::ID_ASSIST);
        AppData::Push(MakeTalkForm(speaker, words, "", CharaData::TYPE_SPECIAL));
        return Remove(task), true;
    }
    if (WaitsForTown(*task)) return false;
    // Only one delivery of goods at a time, because each one leaves less room for the next.
    if (NeedsRoom(*task) && std::ranges::any_of(tasks_, [&](const Task& other) {
            return other != task && other->lock_ && NeedsRoom(*other);
        }))
        return false;
    // Bought diamonds wait while they would pass the limit: 9,980 and 50 more make 10,030. Gifts
    // are not held back here.
    if (task->item_ && task->provisionType() == kDia &&
        AppData::Saved(AppData::SAVEI_TICKET) + task->provisionValue() > TICKET_MAX)
        return false;
    if (!task->notice_) return Provisioning({task}), true;
    std::vector<Task> delivery = DeliveryWith(task);
    // UpdateApplyTask has locked just the first part. Without a lock on the others the same goods
    // could go into a second notice.
    for (const Task& part : delivery) part->lock_ = true;
    AppData::Push(CreateDeliveryNotice(delivery));
    return true;
}

// Goods that have waited for the same store are delivered together.
std::vector<MyBilling::Task> MyBilling::DeliveryWith(const Task& first) const {
    auto isGoods = [](const Task& task) {
        return task->notice_ && !task->item_ &&
               (Data::itemData.Find(task->ObjectId(kItem)) || MaterialOf(*task));
    };
    std::vector<Task> delivery{first};
    if (isGoods(first))
        std::ranges::copy_if(tasks_, std::back_inserter(delivery), [&](const Task& task) {
            // The first task is locked by now, so it is not listed twice.
            return !task->lock_ && isGoods(task) && !WaitsForTown(*task);
        });
    return delivery;
}

void MyBilling::Provisioning(const std::vector<Task>& delivery) {
    World& world = Worlds::Instance().Main;
    std::vector<Goods> toChoose;
    for (const Task& task : delivery) {
        if (!Contains(tasks_, task)) continue;  // another realm was loaded
        // Removed before anything is stored, because Store may queue the rest as a new gift. The
        // delivery list still holds the task, so it can be read below.
        Remove(task);
        if (task->item_) task->item_->provision_ = true;
        // A single fresh task is handed over by Give. Kept goods go to the stores without another
        // present, as do the parts of a joint delivery.
        if (delivery.size() == 1 && !IsKept(*task)) return Give(*task);
        // The notice has shown them, and goods that had no room were a present before.
        Entity* town = world.system<TownSystem>().currentTown();
        int num = task->provisionValue();
        if (auto material = MaterialOf(*task)) {
            Store(town, *material, num);
            continue;
        }
        ItemData& item = Data::itemData.Get(task->ObjectId(kItem));
        if (AppData::IsTownToChoose(world, item))
            toChoose.push_back({&item, num});
        else
            Store(town, item, num);
    }
    if (!toChoose.empty()) AppData::Push(CreateItemAddToTownSelect(toChoose));
}

void MyBilling::Cancel(const Task& task) {
    if (task->item_) task->item_->provision_ = false;
    Remove(task);
}

// Erasing compares pointers, not contents, so an equal gift stays. The save that holds the task is
// then due to be written, or a later load would bring the task back.
void MyBilling::Remove(const Task& task) {
    std::erase(tasks_, task);
    task->IsGameApply() ? AppData::ReserveAutoSave() : AppData::SaveSystemLater();
}

void MyBilling::Give(const ApplyTask& task) {
    int num = task.provisionValue();
    if (task.provisionType() == kDia) {
        int why = task.item_ ? MyCoin::LOGTYPE_SHOP : MyCoin::LOGTYPE_SUPPORT;
        if (IsNotifyBonus(task)) {
            std::string& saved = AppData::Saved(AppData::SAVES_NOTIFY_BONUS);
            auto promised = StringUtil::Split(saved, ",");
            // IsNotifyBonus has found the entry, so find cannot return the end here. One entry
            // goes per gift, and a second equal promise keeps its own.
            promised.erase(std::ranges::find(promised, task.gift_.Get()));
            saved = fmt::format("{}", fmt::join(promised, ","));
            why = MyCoin::LOGTYPE_PUSH_NOTIFY;
        }
        if (!task.item_) return MyCoin::GetInstance().AddCoin(num, why);
        MyCoin::Product product{task.item_->id, task.item_->orderId,
                                (task.item_->flag & BillingItem::FLAG_CONSUME) != 0};
        return MyCoin::GetInstance().AddCoin(num, why, &product);
    }
    if (int id = task.ObjectId(kItem); Data::itemData.Find(id))
        AppData::Push(
            CreateGetEvent({.kind = GetEventType::Item, .id = id, .num = num, .message = 3}));
    if (auto material = MaterialOf(task))
        AppData::Push(CreateGetEvent(
            {.kind = GetEventType::Point, .id = *material, .num = num, .message = 3}));
    if (const TreasureData* chest = Data::treasureData.Find(task.ObjectId(kTreasure)))
        AppData::Push(CreateTreasureBoxOpen(chest->name, std::queue(DrawContents(*chest))));
    if (int id = task.ObjectId(kJob); id != -1) AppData::ExecuteScript(Ints{Script::Job, id, num});
    if (task.provisionType() == kPlayTime) {
        // Minutes become milliseconds: 30 add 1,800,000. The largest amount, 99,999, gives
        // 5,999,940,000, which needs the 64-bit product.
        AppData::Saved(AppData::SYSSAVEL_PLAY_TIME_MILLIS) += int64_t(num) * 60'000;
        AppData::SaveSystemLater();
        AppData::Push(MakeDialog("データが更新されました。"));
    }
}

// ---- In the saves

void MyBilling::Forget(bool game) {
    // Locked tasks go as well. A notice that is still open then holds pointers that are no longer
    // in the queue, and Provisioning skips them.
    std::erase_if(tasks_, [=](const Task& task) { return task->IsGameApply() == game; });
}

void MyBilling::NewGame() { Forget(true); }

// Writes the number of tasks, then id, gift, type and notice for each; Load must read them in the
// same order. The lock is not stored, so a task whose notice was open is tried afresh.
void MyBilling::Write(OutputStream& out, bool game) const {
    std::vector<Task> tasks = GetApplyTaskList(game);
    // The gifts of Debt go into the save but not into the queue itself.
    if (game)
        for (const std::string& gift : Debt::GiftsToSave())
            tasks.push_back(std::make_shared<ApplyTask>(ApplyTask{.gift_ = gift}));
    StreamUtil::WriteShort(out, int(tasks.size()));
    for (const Task& task : tasks) {
        StreamUtil::WriteInt(out, task->item_ ? task->item_->id : -1);
        StreamUtil::WriteString(out, task->gift_.Get());
        StreamUtil::WriteByte(out, task->type_);
        StreamUtil::WriteBoolean(out, task->notice_);
    }
}

void MyBilling::Load(InputStream& in, bool game) {
    Forget(game);
    // A stream without data counts as an empty queue.
    for (int left = in.Available() > 0 ? StreamUtil::ReadShort(in) : 0; left > 0; left--) {
        ApplyTask task;
        task.item_ = Search(items, StreamUtil::ReadInt(in), &BillingItem::id);
        task.gift_ = StreamUtil::ReadString(in);
        task.type_ = StreamUtil::ReadByte(in);
        task.notice_ = StreamUtil::ReadBoolean(in);
        // Forced, so that equal gifts survive. A product that is not found in items and has no
        // gift text is refused by Enable and disappears.
        AddApplyTask(task, true);
    }
}

}  // namespace game
