#include "game/program/realm.h"

#include <vector>

#include "base/errors.h"
#include "game/common/app_data.h"
#include "game/common/form_manager.h"
#include "game/common/save_keys.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/world.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/program/systems.h"
#include "game/view/return_notice.h"

namespace game {
namespace {

constexpr int kCell = 24, kArea = 16;

// Other code divides by these sizes and creates lists with them, so they must be valid.
void CheckMap(const MapComponent& map) {
    bool ours = map.sizeW == 2 * kCell && map.sizeH == kCell && map.stepX == kCell &&
                map.stepZ == kCell && map.areaWidth == kArea && map.areaHeight == kArea;
    if (!ours || map.width < 1 || map.width > AppData::Get().mapSize || map.height != map.width)
        throw IllegalFileException("the saved island has another shape than ours");
}

// Removes the screens above the first `count` from the stack and returns them, lowest first.
std::vector<Ref<FormBase>> TakeScreens(int count) {
    FormManager& forms = FormManager::GetInstance();
    std::vector<Ref<FormBase>> taken;
    while (forms.GetFormsNum() > count) {
        taken.push_back(forms.GetForm(count)->shared_from_this());
        forms.RemoveForm(taken.back().get());
    }
    return taken;
}

}  // namespace

void CreateRealm(World& world, int size) {
    constexpr int kFirstTerritory = 40;  // cells from the southern corner
    world.CreateOstrel();
    world.CreateMap({.width = size,
                     .height = size,
                     .sizeW = 2 * kCell,
                     .sizeH = kCell,
                     .stepX = kCell,
                     .stepZ = kCell,
                     .areaWidth = kArea,
                     .areaHeight = kArea});
    Systems::CreateSystems(world);
    AppData::Saved(AppData::SAVEI_CURSOR_X) = 0;
    AppData::Saved(AppData::SAVEI_CURSOR_Y) = kCell * (size - kFirstTerritory);
}

void ReadRealm(World& world, std::span<const uint8_t> saved, int version) {
    InputStream in(saved);
    in.version = version;
    world.Deserialize(in);
    // The parts of a saved world have no lengths. If data is left over, one of the parts was read
    // wrongly.
    if (in.Available() > 0)
        throw IllegalFileException(fmt::format("{} bytes of the world are left", in.Available()));
    CheckMap(world.map());
}

void AppData::AllInit() {
    ClearReturnTownPopups();
    Get().frmGame_ = std::make_shared<GameForm>();
}

void EnterRealm(const std::function<void()>& prepare) {
    FormManager& forms = FormManager::GetInstance();
    Ref<GameForm>& town = AppData::Get().frmGame_;
    int before = forms.GetFormsNum();
    try {
        AppData::AllInit();
        prepare();
        town->Begin();
    } catch (...) {
        TakeScreens(before);
        AppData::ClearGame();
        AppData::AllInit();
        throw;
    }
    // Screens that were opened while the realm started are shown above the town.
    std::vector<Ref<FormBase>> opened = TakeScreens(before);
    forms.ChangeCurrentForm(town);
    for (const Ref<FormBase>& screen : opened) forms.Push(screen);
}

}  // namespace game
