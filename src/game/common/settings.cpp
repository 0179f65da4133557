/*
 * Connects the value type of a control with a saved number and, for some, with a function that
 * makes a change visible or audible. Get and Set look up the type in kSettings, and Find turns its
 * key into the address of the number. Set stores the new value before it calls the function, so
 * code that reads the saved number there already sees the new one.
 */
#include "game/common/settings.h"

#include <variant>

#include "app/canvas.h"
#include "base/list_util.h"
#include "game/common/app_data.h"
#include "game/common/form_manager.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/view/touch_kind.h"
#include "graphics/sound.h"

namespace game::Settings {
namespace {

using namespace AppData;

struct Setting {
    int type;
    // The type of the key selects where the number is kept: a SaveInt needs a loaded game, a
    // SysSaveInt does not.
    std::variant<SaveInt, SysSaveInt> key;
    // If this is null, a change is only stored.
    void (*apply)(int value) = nullptr;
};

// The unused parameter lets this function stand in the table as well as be called directly.
// Without a game form only the forms are drawn again.
void RedrawTown(int = 0) {
    if (auto& game = AppData::Get().frmGame_) game->UpdateStaticRender();
    FormManager::GetInstance().DrawAllForms();
}

void ApplyVolume(int type, int level) {
    // Level 5 gives 5 × 51 = 255, and level 3 gives 153.
    constexpr int kStep = 51;  // five steps are the maximum
    SoundPlayer& player = SoundPlayer::GetInstance();
    player.SetVolume(type, level * kStep);
    player.SetMute(type, level == 0);
    player.ReflectVolumeAndMute();
}

const Setting kSettings[] = {
    {VALUE_QUALITY, SAVEI_QUALITY,
     [](int value) {
         // One choice of the player also switches a second saved value, so the two have to be
         // changed together.
         Saved(SYSSAVEI_IMAGE_ATLAS_ENABLE) = value == PRIORITY_DRAW;
         if (auto& game = AppData::Get().frmGame_)
             game->SetScaleMin(value == PRIORITY_DRAW ? GameForm::SCALE_MIN_DRAWING
                                                      : GameForm::SCALE_MIN_PERFORMANCE);
         // The system can be absent from the world, and then the items stay as they are.
         if (auto* stores = Worlds::Instance().Main.findSystem<WarehouseSystem>())
             value == PRIORITY_DRAW ? stores->RemoveInvisibleFromAllItems()
                                    : stores->AddInvisibleToAllItems();
         RedrawTown();
     }},
    {VALUE_GAMESPEED, SYSSAVEI_GAME_SPEED},
    {VALUE_BGM_VOLUME, SYSSAVEI_BGM_LEVEL,
     [](int level) { ApplyVolume(SoundPlayer::TYPE_BGM, level); }},
    {VALUE_SE_VOLUME, SYSSAVEI_SE_LEVEL,
     [](int level) {
         ApplyVolume(SoundPlayer::TYPE_SE, level);
         // Lets the player hear the new level. PlaySe only requests the effect, and PlaySeFinal
         // plays it later in the frame.
         PlaySe(RESSOUND_SND_SE_KIRAN1);
     }},
    {VALUE_CURRENCY, SYSSAVEI_CURRENCY},
    {VALUE_ORIENTATION, SYSSAVEI_SCREEN_ORIENTATION},
    {VALUE_DRAW_WALL, SAVEI_DRAW_WALL},
    {VALUE_DRAW_FUKIDASHI_HUMAN, SAVEI_DRAW_FUKIDASHI_HUMAN},
    {VALUE_DRAW_FUKIDASHI_BUILD, SAVEI_DRAW_FUKIDASHI_BUILD},
    {VALUE_DRAW_INFO, SAVEI_DRAW_INFO},
    {VALUE_RESOLUTION, SAVEI_RESOLUTION, [](int) { ChangeResolution(); }},
    {VALUE_HUMAN_DRAW_CUT_RATE, SYSSAVEI_HUMAN_DRAW_CUT_RATE},
    {VALUE_DRAW, SYSSAVEI_DRAW, RedrawTown},
    {VALUE_AUTO_SAVE, SYSSAVEI_AUTO_SAVE},
    {VALUE_EVENT_CUT, SYSSAVEI_EVENT_CUT},
    {VALUE_DRAW_NIGHT, SYSSAVEI_DRAW_NIGHT, RedrawTown},
    {VALUE_SCREEN, SYSSAVEI_SCREEN},
    {VALUE_ZOOM_OUT, SYSSAVEI_ZOOM_OUT,
     [](int value) {
         // Only 0 selects 20; every other value passes 0.
         if (auto& game = AppData::Get().frmGame_) game->SetZoomOutScale(value == 0 ? 20 : 0);
         RedrawTown();
     }},
};

int32_t* Find(const Setting& setting) {
    // This has to come before the access, because these numbers belong to the loaded game. With
    // null, Get returns 0 and Set does nothing.
    if (std::holds_alternative<SaveInt>(setting.key) && !AppData::Get().save_) return nullptr;
    return std::visit([](auto key) { return &Saved(key); }, setting.key);
}

}  // namespace

int Get(int type) {
    // Get and Set convert the type in the same way, so both reach the same entry.
    const Setting* setting = Search(kSettings, TouchValueTypeOf(type), &Setting::type);
    const int32_t* value = setting ? Find(*setting) : nullptr;
    return value ? *value : 0;
}

void Set(int type, int value) {
    type = TouchValueTypeOf(type);
    // This type presses a key and saves nothing. The value is the number of a bit: 3 gives the
    // mask 8. The & 31 keeps the shift within 32 bits.
    if (type == VALUE_KEY) return Canvas::GetInstance().KeyClick(1 << (value & 31));
    const Setting* setting = Search(kSettings, type, &Setting::type);
    int32_t* kept = setting ? Find(*setting) : nullptr;
    // An unchanged value ends here, so choosing the same volume again neither sets it nor plays
    // the effect.
    if (!kept || *kept == value) return;
    *kept = value;
    if (setting->apply) setting->apply(value);
}

// Goes around Set, which would skip values equal to the saved ones, and so plays no effect either.
void ApplyVolumes() {
    ApplyVolume(SoundPlayer::TYPE_BGM, Saved(SYSSAVEI_BGM_LEVEL));
    ApplyVolume(SoundPlayer::TYPE_SE, Saved(SYSSAVEI_SE_LEVEL));
}

}  // namespace game::Settings
