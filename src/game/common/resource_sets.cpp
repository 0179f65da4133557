/*
 * Owns the shared resource sets in one array, indexed by the number of the set. LoadResource reads
 * the record with that number and hands the set to SetRecourceManager; the framework and the
 * sounds take paths of their own. Storing and looking up both ask IsShared, so a set that it
 * refuses is neither kept nor found here.
 */
#include "game/common/resource_sets.h"

#include <algorithm>
#include <array>

#include "app/rodazivo.h"
#include "game/common/app_data.h"
#include "game/common/records.h"
#include "game/common/sound.h"
#include "graphics/balloon.h"
#include "graphics/resource_manager.h"
#include "graphics/sound.h"
#include "io/asset_reader.h"
#include "io/record_store.h"

namespace game::AppData {
namespace {

std::array<Ref<ResourceManager>, RSRES_END> sets;

// Tables, the map, and sets that only one form uses are not available here.
bool IsShared(int rsId) {
    // This also protects the array index: −1 for the framework and RSRES_END are both refused.
    return rsId > RSRES_XLS && rsId < RSRES_END && rsId != RSRES_TITLE && rsId != RSRES_AIRSHIP &&
           rsId != RSRES_MAP && rsId != RSRES_EXPEDITION;
}

}  // namespace

ResourceManager* GetResourceManager(int rsId) {
    if (rsId == RSRES_FRAMEWORK) return Rodazivo::resource.get();
    return IsShared(rsId) ? sets[rsId].get() : nullptr;
}

ResourceManager* GetResourceManager(std::string_view name) {
    // For an unknown name the search ends at RSRES_END, which is not shared, so the result is
    // null.
    return GetResourceManager(int(std::ranges::find(RSFILENAMES, name) - RSFILENAMES));
}

void SetRecourceManager(int rsId, Ref<ResourceManager> res) {
    if (IsShared(rsId)) sets[rsId] = std::move(res);
}

void LoadResource(int rsId) {
    if (rsId == RSRES_SOUND) return LoadSoundResource();
    auto set = std::make_shared<ResourceManager>();
    if (rsId == RSRES_FRAMEWORK) {
        // If the asset cannot be read, Load receives empty data.
        set->Load(AssetReader::GetData("rodazivo").value_or(Bytes()));
        Balloon::defaultSeb = set->seb[Rodazivo::BALLOON];
        Rodazivo::resource = set;
        return;
    }
    set->Load(RecordStore::ReadRecord(RS_RESOURCE, rsId));
    SetRecourceManager(rsId, std::move(set));
}

void ReleaseResources() {
    // GetResourceManager returns plain pointers. After this they are valid only if something else
    // still holds the set.
    sets.fill(nullptr);
    Rodazivo::resource = nullptr;
}

void LoadSoundResource(bool onlyFirst) {
    ResourceManager::ListNames lists{};
    // Only the list of sounds gets another name; the entries for the other lists stay as they were
    // initialized.
    if (onlyFirst) lists[ResourceManager::RES_SOUND] = "snd_first.inf";
    auto set = std::make_shared<ResourceManager>(lists);
    set->Load(RSFILENAMES[RSRES_SOUND]);
    for (int i = 0; i < int(set->sound.size()); i++) {
        if (!set->sound[i]) continue;
        // Relies on the order of the enum: the four pieces of music, 0 to 3, repeat without end.
        // Jingles start at 4 and are treated like effects, which play once.
        bool music = i <= RESSOUND_SND_BGM_MELANCHOLIC;
        set->sound[i]->SetSoundType(music ? SoundPlayer::TYPE_BGM : SoundPlayer::TYPE_SE);
        set->sound[i]->SetLoop(music ? SoundPlayer::LOOP_INFINITY : SoundPlayer::LOOP_NONE);
    }
    SetRecourceManager(RSRES_SOUND, std::move(set));
}

}  // namespace game::AppData
