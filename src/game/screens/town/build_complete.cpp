/*
 * Announces a finished building in a band with its model, its name and the storage it adds.
 * CreateBuildComplete looks the chip up by its id, OnDraw fades the band in and computes the
 * number through Capacity, and a select reserves an autosave and closes the form.
 */
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/warehouse_data.h"
#include "game/program/game_save.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/chip_model.h"
#include "game/screens/widgets/tap_to_go_on.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// A band across the screen: the first store of its kind is finished, and the town can store more.
class BuildComplete final : public SubForm {
  public:
    explicit BuildComplete(const MapChipData& chip)
        : SubForm({.type = TYPE_BUILD_COMPLETE, .right = SOFT_NONE, .window = WINDOW_NONE}),
          chip_(chip) {}

  private:
    int Capacity() const {
        const FacilityData& facility = chip_.facilityData();
        // dataId is looked up among the warehouses only if the facility is one; for other types
        // the added storage counts as 0.
        if (facility.type != MapChipData::CATEGORY_WAREHOUSE) return 0;
        // The table holds the capacity of one unit, so a store with 50 and a size of 2 by 3 units
        // adds 300.
        return Data::warehouseData.Get(facility.dataId).capacity * chip_.unitWidth *
               chip_.unitHeight;
    }
    void OnInit() override { jingle_ = AppData::RESSOUND_SND_SE_KIRAN2; }
    void OnSelect() override {
        AppData::ReserveAutoSave();
        Pop();
    }
    void OnDraw(Graphics& g) override {
        int alpha = Graph::Easing(0, 255, 5, loopCounter_, 80);
        SetOffsetPosCenter(g, 240, 64);
        // The weights of band and background add up to 255 at each step of the fade.
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        Sprites().DrawSeb(g, 0, 0, RESCOM_SEB_FRAME_02);
        DrawScaledChipModel(g, chip_, 46, 43, 100, chip_.FrontDirection());
        // The name is translated by itself before it is put in for <0>; the capacity goes in for
        // <1>.
        TextLayout::Draw(
            g, Language::LT("<0>完成!!\n収納上限が<1>UP!", Language::LT(chip_.name), Capacity()),
            77, 0, 156, 64, AppData::ColorWhite, 8, kMiddle);
        // Ends the fade here, so the hint to tap is not drawn through it.
        g.PopRenderMode();
        DrawTapToGoOn(g, loopCounter_);
    }

    // Refers to the entry in Data::mapChipData, which must outlive the form.
    const MapChipData& chip_;
};

}  // namespace

SubFormRef CreateBuildComplete(int chipId) {
    return std::make_shared<BuildComplete>(Data::mapChipData.Get(chipId));
}

}  // namespace game
