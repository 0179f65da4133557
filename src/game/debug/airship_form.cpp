#include "game/debug/airship_form.h"

#include <algorithm>

#include "game/common/app_data.h"
#include "game/common/form_ids.h"
#include "game/common/resource_sets.h"
#include "game/common/soft_labels.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "io/record_store.h"

namespace game {

AirshipForm::AirshipForm() : MyFormBase(AppData::FORMID_AIRSHIP) {}

bool AirshipForm::Init() {
    MyFormBase::Init();
    SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_MODORU);
    sky_.Load(RecordStore::ReadRecord(1, AppData::RSRES_AIRSHIP));
    return true;
}

bool AirshipForm::Update() {
    MyFormBase::Update();
    if (AppData::IsPushSoftLabel(AppData::SOFT_MODORU)) Pop();
    return true;
}

bool AirshipForm::OnTouchEvent(const TouchEvent& e) {
    constexpr int kReach = 1440;
    if (e.component->id != ID_CAMERA || e.type != TouchEvent::TYPE_GRID_DRAG) return true;
    camX_ = std::clamp(camX_ - e.dx, -kReach, kReach);
    camY_ = std::clamp(camY_ - e.dy, -kReach, kReach);
    return false;
}

void AirshipForm::Draw(Graphics& g) {
    constexpr int kSky = 240;
    MyFormBase::Draw(g);
    int width = view_->GetGameWidth(), height = view_->GetGameHeight();
    auto first = [](int camera) { return -((camera % kSky + kSky) % kSky); };
    for (int y = first(camY_); y < height; y += kSky)
        for (int x = first(camX_); x < width; x += kSky) DrawSprite(g, sky_, 0, x, y);
    DrawSprite(g, Sprites(AppData::RSRES_VEHICLE), RESVEHICLE_SEB_AIRSHIP, width / 2 - camX_,
               height / 2 - camY_, {.frame = update_ / 20 % 4});
    GameView::AddTouch(g, ID_CAMERA, 0, 0, width, height, 0, TouchOption::Drag(1, 1));
}

}  // namespace game
