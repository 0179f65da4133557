#pragma once
#include <string_view>

#include "base/ref.h"
#include "game/game.h"

namespace morvo {
class ResourceManager;
}

// Pictures, animations and sounds of the game, in resource sets. The number of a set is also its
// record in the resource archive, and the tables use it in the column `res`.
namespace game::AppData {

enum ResourceSet {
    RSRES_FRAMEWORK = -1,
    RSRES_XLS = 0,
    RSRES_EVENT,
    RSRES_SOUND,
    RSRES_TITLE,
    RSRES_COM,
    RSRES_COM2,
    RSRES_GAME,
    RSRES_GAME2,
    RSRES_FUKIDASHI,
    RSRES_CHIP,
    RSRES_FURNITURE,
    RSRES_CHARA,
    RSRES_BODY,
    RSRES_EYE,
    RSRES_FACE,
    RSRES_FOOT,
    RSRES_HAND,
    RSRES_MOUTH,
    RSRES_SHADOW,
    RSRES_SHOES,
    RSRES_NATURE,
    RSRES_WALL,
    RSRES_MONSTER,
    RSRES_BUILDING,
    RSRES_NUM,
    RSRES_WEAPON,
    RSRES_GAUGE,
    RSRES_MATERIAL,
    RSRES_EFFECT,
    RSRES_VEHICLE,
    RSRES_GADGET,
    RSRES_BODY_EX,
    RSRES_AIRSHIP,
    RSRES_GACHA,
    RSRES_MAP,
    RSRES_BATTLE,
    RSRES_EXPEDITION,
    RSRES_END,
};
inline constexpr std::string_view RSFILENAMES[RSRES_END] = {
    "xls",       "event",  "sound",     "title",    "com",       "com_2",   "game",    "game_2",
    "fukidashi", "chip",   "furniture", "chara",    "body",      "eye",     "face",    "foot",
    "hand",      "mouth",  "shadow",    "shoes",    "nature",    "wall",    "monster", "building",
    "num",       "weapon", "gauge",     "material", "effect",    "vehicle", "gadget",  "body_ex",
    "airship",   "gacha",  "map",       "battle",   "expedition"};

// The loaded set with this id, or null. The sets of the airship and the expedition belong to the
// forms that show them, so for these the result is null.
ResourceManager* GetResourceManager(int rsId);
ResourceManager* GetResourceManager(std::string_view name);
void SetRecourceManager(int rsId, morvo::Ref<ResourceManager> res);
void LoadResource(int rsId);
void ReleaseResources();                         // all of them
void LoadSoundResource(bool onlyFirst = false);  // first: only music and click of the title

}  // namespace game::AppData
