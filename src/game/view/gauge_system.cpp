/*
 * Moves gauges along with their parents, fills their pictures and draws the icons and numbers
 * beside them. Init() must run first, because it finds the entities that Update() and
 * DrawDynamic() go through. Update() counts the frames, removes gauges that are over or have lost
 * their parent, and hands the others to updateDispInfo(), which writes the place and the picture
 * parts into the components. The static drawing functions need no entities. Both ways use
 * GetImageOffsetX() to find where a filling starts.
 */
#include "game/view/gauge_system.h"

#include <algorithm>
#include <map>

#include "base/deref.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/gauge_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/view/icons.h"
#include "game/view/meters.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
using namespace AppData;
namespace {

// A maximum of 0 or less counts as empty. The result can be above 1, so FillingWidth() limits it.
float PartOf(int value, int maximum) { return maximum > 0 ? float(value) / float(maximum) : 0; }

// The current filling: that of the linked parameter, or the current point of the way between two
// values.
float Filling(const GaugeComponent& gauge) {
    if (!gauge.Check(GaugeComponent::FLAG_LINKAGE)) {
        // The last frame of the way is frameMax - 1. With a frameMax of 1 or -1 there is no way,
        // and the end value is shown at once.
        float part = gauge.frameMax > 1 ? float(gauge.frame) / float(gauge.frameMax - 1) : 1;
        // For example, from 10 to 30 with a frameMax of 21, frame 5 is a quarter of the way and
        // shows 15.
        int shown = gauge.fromPt + int(part * float(gauge.toPt - gauge.fromPt));
        // The frame counter runs on after the way has ended, so the value must be held at its end.
        // The end is never below fromPt, because std::clamp needs its limits in order.
        int last = std::max(gauge.fromPt, std::min(gauge.toPt, gauge.maxPt));
        return PartOf(std::clamp(shown, gauge.fromPt, last), gauge.maxPt);
    }
    if (gauge.gaugeType == GaugeComponent::TYPE_EQUIP_EXP) {
        const EquipData* equip = Data::equipData.Find(gauge.option);
        return equip ? PartOf(equip->exp(), equip->maxExp()) : 0;
    }
    // A linked gauge without a parameter stays empty.
    if (!gauge.Check(GaugeComponent::FLAG_PARAMETER)) return 0;
    const Parameter* parameter = Param::Get(gauge.parent, gauge.option);
    if (!parameter) return 0;
    return gauge.gaugeType == GaugeComponent::TYPE_EXP
               ? PartOf(parameter->exp(), parameter->maxExp())
               : PartOf(Param::GetValue(gauge.parent, gauge.option),
                        Param::GetMaxValue(gauge.parent, gauge.option));
}

// A value above 0 shows at least one pixel, and only a full gauge looks full.
int FillingWidth(float filling, int width) {
    // With a width of 40, a filling of 0.01 gives 0 and is raised to 1, while 0.99 gives 39.
    int n = int(std::clamp(filling, 0.0f, 1.0f) * float(width));
    if (filling > 0 && n == 0) return 1;
    // Rounding of floats can bring a filling just below 1 to the full width, so one pixel is taken
    // away again.
    return filling < 1 && n == width ? std::max(width - 1, 0) : n;
}

const Ref<Image>& Picture(int imgId) { return Sprites(RSRES_GAUGE).GetImage(imgId); }

}  // namespace

void GaugeSystem::Init(World& world) {
    subset_ =
        &world.GetSubSet(Filter::And(ComponentType::Gauge, ComponentType::Image, ComponentType::Seb,
                                     ComponentType::Position, ComponentType::Cell));
}

void GaugeSystem::Update(int) {
    // The entities are collected first and destroyed after the loop, so that the subset does not
    // change while it is read.
    Entities gone;
    for (Entity& entity : *subset_) {
        GaugeComponent& gauge = entity.gauge();
        // A frameMax of -1 means no time limit, and the frame is then not counted at all. Other
        // gauges stay for DISP_TIME_BUFF frames after their way has ended.
        if (!IsAlive(gauge.parent) ||
            (gauge.frameMax != -1 &&
             ++gauge.frame > gauge.frameMax + GaugeComponent::DISP_TIME_BUFF))
            gone.push_back(&entity);
        else
            updateDispInfo(entity);
    }
    for (Entity* entity : gone) entity->Destroy();
}

void GaugeSystem::updateDispInfo(Entity& entity) {
    const GaugeComponent& gauge = entity.gauge();
    // This function is public and static, so it cannot rely on the check in Update().
    if (!IsAlive(gauge.parent)) return;
    const PositionComponent& parent = gauge.parent->position();
    entity.position().Set(int(parent.x) + gauge.offX, int(parent.y) + gauge.offY,
                          int(parent.z) + gauge.offZ);
    if (entity.hasCell() && gauge.parent->hasCell())
        entity.ChangeCell(gauge.parent->cell().xi, gauge.parent->cell().yi);
    // The place and the cell are already set here, so the gauge follows its parent even if no
    // picture can be read.
    if (!GetResourceManager(RSRES_GAUGE)) return;  // without a screen

    ImageComponent& image = entity.image();
    const Ref<Image>& picture = Picture(image.texIds[0]);
    if (!picture) return;
    int width = picture->GetWidth(), height = picture->GetHeight() / 2;
    int inset = GetImageOffsetX(image.texIds[0]);
    // The inset is taken off on both sides: a picture 60 wide with an inset of 3 leaves 54 for the
    // filling.
    int filled = FillingWidth(Filling(gauge), width - 2 * inset);
    // The picture is shown in two parts on top of each other: the empty bar from the upper half,
    // then the filling from the lower half.
    image.texUList = {0, 0};
    image.texVList = {0, height};
    // The filling is cut from the left edge of the picture, so its width includes the inset. A
    // width of 0 hides it.
    image.texWList = {width, filled > 0 ? inset + filled : 0};
    image.texHList = {height, height};
}

void GaugeSystem::DrawDynamic(Graphics& g) {
    for (Entity& entity : *subset_) {
        const GaugeComponent& gauge = entity.gauge();
        Pos at = ToScreenPos(&entity, true);
        if (gauge.Check(GaugeComponent::FLAG_PARAMETER))
            DrawParamGaugeInfo(g, at.x, at.y, gauge.gaugeType, gauge.option, gauge.option2);
        if (gauge.gaugeType == GaugeComponent::TYPE_EQUIP_EXP)
            DrawEquipExpGaugeInfo(g, at.x, at.y, gauge.option);
    }
}

// ---- Drawing

// Pictures never change, so each one is examined only once.
int GaugeSystem::GetImageOffsetX(int imgId) {
    // The search ends after this many columns. It looks for the first column of the lower half
    // with a pixel that is not fully transparent.
    constexpr int kColumns = 30;
    static std::map<int, int> insets;
    if (auto known = insets.find(imgId); known != insets.end()) return known->second;
    const Ref<Image>& picture = Picture(imgId);
    // This returns before anything is stored, so a picture that is not there yet will be examined
    // again.
    if (!picture) return 0;
    int height = picture->GetHeight() / 2;
    // The new entry starts at 0, so a picture in which nothing is found is remembered too.
    int& inset = insets[imgId];
    for (int x = 0; x < std::min(kColumns, picture->GetWidth()); x++) {
        auto column = picture->GetARGBPixels(x, height, 1, height);
        if (std::ranges::any_of(column, [](int32_t pixel) { return uint32_t(pixel) >> 24; }))
            return inset = x;
    }
    return inset;
}

void GaugeSystem::DrawGauge(Graphics& g, int x, int y, int imgId, int percent) {
    percent = std::clamp(percent, 0, 100);
    const Ref<Image>& picture = Picture(imgId);
    int width = Deref(picture.get()).GetWidth(), height = picture->GetHeight() / 2;
    g.DrawImage(picture, x, y, 0, 0, width, height);
    // At 50 percent, a width of 60 and an inset of 3 give 27 filled pixels, so 30 columns are
    // drawn. Any percentage above 0 fills at least one.
    int inset = GetImageOffsetX(imgId), filled = (width - 2 * inset) * percent / 100;
    if (percent > 0) g.DrawImage(picture, x, y, 0, height, inset + std::max(filled, 1), height);
}

void GaugeSystem::DrawBothGauge(Graphics& g, int x, int y, int plusImgId, int minusImgId,
                                int percent) {
    int imgId = percent < 0 ? minusImgId : plusImgId;
    const Ref<Image>& picture = Picture(imgId);
    int width = Deref(picture.get()).GetWidth(), height = picture->GetHeight() / 2;
    int inset = GetImageOffsetX(imgId);
    g.DrawImage(picture, x, y, 0, 0, width, height);
    // The filling covers half of the bar at most. At -50 percent, a width of 60 and an inset of 3
    // give 27, halved to 13, so it starts at x + 17 and ends in the middle.
    int filled = (width - 2 * inset) * std::abs(percent) / 100;
    int half = filled < 2 && percent != 0 ? 1 : filled / 2;
    if (half == 0) return;
    int left = x + width / 2 - (percent < 0 ? half : 0);
    // The source starts at the inset in both directions, so the filling is always cut from its
    // left end.
    g.DrawImage(picture, left, y, inset, height, half, height);
}

void GaugeSystem::DrawHorizontalGauge(Graphics& g, int resId, int sebId, int x, int y, int rate,
                                      int frame) {
    DrawHorizontalMeter(g, Deref(GetResourceManager(resId)), sebId, x, y, rate, frame);
}

// The amount is shown only for TYPE_EXP. For the others, an extra sprite appears if the parameter
// lies between HP and Energy.
void GaugeSystem::DrawParamGaugeInfo(Graphics& g, int x, int y, int gaugeType, int paramId,
                                     int value) {
    constexpr int kRecovery = 78;  // in the set game
    bool learns = gaugeType == GaugeComponent::TYPE_EXP;
    int left = x + (!learns ? 14 : paramId == Param::Energy ? 6 : 12);
    DrawParameterIcon(g, left, y - 13, paramId);
    if (learns) {
        Sprites(RSRES_GAME).DrawSeb(g, left + 14, y - 12, RESGAME_SEB_EXP_MINI);
        DrawNumImage(g, fmt::format("+{}", value), RESCOM_SEB_NUM_BLUE, x + 25, y,
                     {.anchor = Graphics::ANCHOR_CENTER});
    } else if (paramId >= Param::HP && paramId <= Param::Energy) {
        Sprites(RSRES_GAME).DrawSeb(g, left + 13, y - 13, kRecovery);
    }
}

void GaugeSystem::DrawEquipExpGaugeInfo(Graphics& g, int x, int y, int equipDataId) {
    const EquipData* equip = Data::equipData.Find(equipDataId);
    // Equipment that is not found draws nothing, just as its gauge stays empty in Filling().
    if (!equip) return;
    DrawEquipIcon(g, x, y, *equip);
    DrawNumImage(g, equip->level(), RESCOM_SEB_NUM_S_01, x + 50, y + 3,
                 {.anchor = Graphics::ANCHOR_RIGHT});
}

}  // namespace game
