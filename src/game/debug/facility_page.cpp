/*
 * Lets a developer shift the spot where a person stands when using a building, and shows the
 * result for every direction the building can face. The constructor gathers the usable chips,
 * Update picks one and changes its facility data in place, and Draw reads the same data again, so
 * a step is visible at the next drawing. Draw and Update share a key layout: the arrow with id
 * KEYID_USER1 + n is read as KEY_USER1 << n, two keys for each axis. Change both together.
 */
#include <vector>

#include "base/list_util.h"
#include "base/log.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/debug/cell_markers.h"
#include "game/debug/debug_form.h"
#include "game/economy/facility_system.h"
#include "game/screens/widgets/chip_model.h"
#include "game/view/animation_set.h"
#include "game/view/figures.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// Three categories count regardless of their facility data. Other chips need the use flag or an
// available recovery rate.
bool IsUsed(const MapChipData& chip) {
    constexpr int kAlways[] = {MapChipData::CATEGORY_STUDIO, MapChipData::CATEGORY_INSECT_SPOT,
                               MapChipData::CATEGORY_FISHING_SPOT};
    const FacilityData& facility = chip.facilityData();
    return Contains(kAlways, chip.category) || facility.Check(FacilityData::FLAG_USE) ||
           facility.HasAvailableRecoveryRate();
}

// The positions of people who use a building. Changes are lost when the game ends; the log shows
// the values for the table.
class FacilityPage final : public DebugPage {
  public:
    // The list holds pointers into Data::mapChipData, so that table must stay where it is as long
    // as the page exists.
    FacilityPage() {
        for (const MapChipData& chip : Data::mapChipData)
            if (IsUsed(chip)) chips_.push_back(&chip);
    }

    void Update(DebugForm&) override {
        const Canvas& canvas = Canvas::GetInstance();
        // Without a chip there is nothing at index_, so this check must come before the lookup;
        // Draw has the same one.
        if (chips_.empty()) return;
        index_ = Cycle(
            index_, int(chips_.size()),
            {.left = canvas.CheckKeyRepeat(KEY_LEFT), .right = canvas.CheckKeyRepeat(KEY_RIGHT)});
        const MapChipData& chip = *chips_[index_];
        // A reference into the shared data, not a copy: whatever else reads this facility sees the
        // change too.
        FacilityData& facility = chip.facilityData();
        // Moves one offset by one unit. The bit at key raises it and the next bit lowers it; if
        // both are pressed, raising wins. For Z, key is 4, so bit 4 adds and bit 5 subtracts.
        auto change = [&](const char* column, int value, int most, void (FacilityData::*set)(int),
                          int key) {
            int step = canvas.CheckKeyRepeat(KEY_USER1 << key)         ? 1
                       : canvas.CheckKeyRepeat(KEY_USER1 << (key + 1)) ? -1
                                                                       : 0;
            // A step past the limit is dropped, not clamped. A chip of width 2 has a limit of 22
            // for X, so from 22 a plus does nothing and a minus gives 21.
            if (!step || std::abs(value + step) > most) return;
            (facility.*set)(value + step);
            Log::Print(fmt::format("{} {}: {} {}", chip.name, facility.id, column, value + step));
        };
        // Height doesn't depend on the size of the chip, so it gets a limit wide enough not to
        // matter in practice.
        constexpr int kAnywhere = 999;
        change("offsetX", facility.offsetX, 11 * chip.sizeWidth, &FacilityData::SetOffsetX, 0);
        change("offsetY", facility.offsetY, kAnywhere, &FacilityData::SetOffsetY, 2);
        change("offsetZ", facility.offsetZ, 11 * chip.sizeHeight, &FacilityData::SetOffsetZ, 4);
    }

    void Draw(DebugForm& menu, Graphics& g) override {
        if (chips_.empty()) return;
        const MapChipData& chip = *chips_[index_];
        const FacilityData& facility = chip.facilityData();
        int w = menu.GetGameWidth(), h = menu.GetGameHeight();
        // Indexed by direction: above, right, below, left. On a screen of 240 by 320 these are
        // (120, 53), (180, 106), (120, 160) and (60, 106). Directions that the chip can't face
        // leave their place empty.
        const Pos places[] = {{w / 2, h / 6}, {w * 3 / 4, h / 3}, {w / 2, h / 2}, {w / 4, h / 3}};
        for (int dir = 0; dir < 4; dir++)
            if (Shows(chip, dir)) DrawUser(menu, g, chip, dir, places[dir]);

        // The last number is the key id of the plus arrow, and the minus arrow takes the next one.
        // These must agree with the 0, 2 and 4 that Update passes to change.
        const struct {
            char axis;
            int value, color, more;
        } kAxes[] = {{'X', facility.offsetX, AppData::ColorRed, KEYID_USER1},
                     {'Y', facility.offsetY, AppData::ColorGreen, KEYID_USER1 + 2},
                     {'Z', facility.offsetZ, AppData::ColorBlue, KEYID_USER1 + 4}};
        // Builds a new option for each arrow, with a touch area larger than the small sign.
        auto margins = [] { return TouchOption::Create().Margin(10, 20, 10, 20); };
        int y = h * 3 / 4;
        for (const auto& [axis, value, color, more] : kAxes) {
            g.SetColor(color);
            g.DrawStringBold(fmt::format("{} {:+}", axis, value), w / 2 - 50, y,
                             AppData::ColorWhite);
            menu.DrawTouchArrow(g, "+", w / 2, y, more, margins());
            menu.DrawTouchArrow(g, "-", w / 2 + 30, y, more + 1, margins());
            y += 20;
        }
        g.SetColor(AppData::ColorWhite);
        g.DrawString(fmt::format("{} / {} #{} {}", index_ + 1, chips_.size(), facility.id,
                                 AppData::LT(chip.name)),
                     w / 2, h * 3 / 4 - 20, Graphics::ANCHOR_CENTER);
        menu.DrawArrowRow(g, h - 20, 10);
    }

  private:
    // Two-way chips show directions 1 and 2, four-way chips show all four, and any other chip
    // shows only direction 0.
    static bool Shows(const MapChipData& chip, int dir) {
        if (chip.rotation == MapChipData::ROTATION_2_WAY) return dir == 1 || dir == 2;
        return chip.rotation == MapChipData::ROTATION_4_WAY || dir == 0;
    }

    static void DrawUser(const DebugForm& menu, Graphics& g, const MapChipData& chip, int dir,
                         Pos at) {
        const FacilityData& facility = chip.facilityData();
        DrawScaledChipModel(g, chip, at.x, at.y, 100, dir, false);
        g.SetColor(255, 255, 255, 192);
        DrawIsometricRect(g, at.x, at.y, 48, 24);
        // Moves the origin by half a cell for each cell beyond the first. A width of 1 adds 0 and
        // a width of 2 adds -12.
        int x = facility.GetOffsetX(dir, chip.rotation) + 12 - 12 * chip.sizeWidth;
        int z = facility.GetOffsetZ(dir, chip.rotation) + 12 - 12 * chip.sizeHeight;
        // Turns ground coordinates into screen ones: x runs down to the right, z down to the left,
        // each at half the height. With x = -12 and z = 0 the spot lies 12 to the left and 6 up.
        Pos ground{at.x + x - z, at.y + (x + z) / 2};
        int up = facility.GetOffsetY(dir, chip.rotation);
        // The first job serves as the model. Sprite and resource set both have to come from the
        // facility's motion, or the animation would be looked up in the wrong set.
        DrawHuman(g, *Data::jobData.begin(), 0, ground.x, ground.y - up,
                  {.seb = AnimationSet::GetSebId(AnimationSet::TYPE_HUMAN, facility.motion),
                   .dir = FacilitySystem::GetUserDirection(chip, dir),
                   .frame = menu.frame(),
                   .animType = AnimationSet::GetHumanResourceSetType(facility.motion)});
        // Joins the figure to the ground below it, because height and depth look alike in this
        // projection. It is green like the Y value.
        g.DrawLine(ground.x, ground.y - up, ground.x, ground.y, 1, AppData::ColorGreen);
    }

    std::vector<const MapChipData*> chips_;
    // Indexes chips_, so it means something only while that list isn't empty.
    int index_ = 0;
};

}  // namespace

std::unique_ptr<DebugPage> MakeFacilityPage() { return std::make_unique<FacilityPage>(); }

}  // namespace game
