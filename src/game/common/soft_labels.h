#pragma once
#include <string_view>

#include "game/game.h"

// The labels of the keys in the corners of the screen.
namespace game::AppData {

enum SoftLabel {
    SOFT_NONE = 0,
    SOFT_KETTEI,
    SOFT_SYURYOU,
    SOFT_MODORU,
    SOFT_HAI,
    SOFT_IIE,
    SOFT_KAKUNIN,
    SOFT_SAVE,
    SOFT_MENU,
    SOFT_MY,
    SOFT_HIGH_RANK,
    SOFT_SITE,
    SOFT_REKIDAI,
    SOFT_WEEK,
    SOFT_FLOOR,
    SOFT_PASSWORD,
    SOFT_RENAME,
    SOFT_ROTATE,
    SOFT_REMOVE,
    SOFT_SWITCH,
    SOFT_CANCEL,
    SOFT_NEXT,
    SOFT_CLOSE,
    SOFT_SUPPORT,
    SOFT_OMAKASE,
    SOFT_ZENBU,
    SOFT_NAKAMI,
    SOFT_RIREKI,
    SOFT_YOSOU,
    SOFT_FOCUS,
    SOFT_ALL_RETURN,
    SOFT_ORDER,
    SOFT_RESTORE,
    SOFT_END,
};
inline constexpr std::string_view kSoftLabels[SOFT_END] = {
    "",     "決定", "終了", "戻る",     "はい",   "いいえ", "確認",     "セーブ", "メニュー",
    "自分", "上位", "ｻｲﾄ",  "歴代",     "週間",   "階層",   "ﾊﾟｽﾜｰﾄﾞ",  "改名",   "回転",
    "外す", "切替", "中止", "次へ",     "閉じる", "ｻﾎﾟｰﾄ",  "おまかせ", "全部",   "中身",
    "履歴", "予想", "追跡", "全員帰還", "並び順", "復元"};

// Returns whether the key with this label was pressed, and clears the key press. The second form
// also checks the keys `key` of the canvas, and plays no sound.
bool IsPushSoftLabel(int label);
bool IsPushSoftLabel(int label, int key);

}  // namespace game::AppData
