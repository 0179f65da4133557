/*
 * Finds out whether the key that currently shows a certain label was pressed, by comparing the
 * label's text with all four corners.
 */
#include "game/common/soft_labels.h"

#include "app/canvas.h"
#include "game/common/sound.h"

namespace game::AppData {

bool IsPushSoftLabel(int label, int key) {
    if (label < 0 || label >= SOFT_END) return false;
    Canvas& canvas = Canvas::GetInstance();
    constexpr int kKeys[] = {KEY_SOFT1, KEY_SOFT2, KEY_SOFT3, KEY_SOFT4};
    // The key is checked only where the text matches, so presses of the other corner keys are not
    // used up.
    for (int i = 0; i < 4; i++)
        if (canvas.GetSoftLabel(i) == kSoftLabels[label] && canvas.CheckKeyPulse(kKeys[i]))
            return true;
    // With key 0 only the labels count.
    return key && canvas.CheckKeyPulse(key);
}

bool IsPushSoftLabel(int label) {
    if (!IsPushSoftLabel(label, 0)) return false;
    PlaySe(label == SOFT_MODORU ? RESSOUND_SND_SE_CLICK_HIGH : RESSOUND_SND_SE_CLICK_LOW);
    return true;
}

}  // namespace game::AppData
