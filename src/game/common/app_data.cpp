/*
 * Holds the one State of the program and gives access to the saved values in it, where the enum
 * type of the key selects both the save and the list for its kind of value.
 */
#include "game/common/app_data.h"

#include "base/compat_plugin.h"
#include "base/deref.h"
#include "game/data/delay_event.h"
#include "io/property.h"

namespace game::AppData {

// Both are defined here because destroying the members needs the complete types Property and
// DelayEvent, which the header only declares.
State::State() = default;
State::~State() = default;

State& Get() {
    static State state;
    return state;
}

// The reference leads into the save itself, so it must not be kept after `save_` is replaced.
int32_t& Saved(SaveInt key) { return Deref(Get().save_.get()).ints[key]; }
int64_t& Saved(SaveLong key) { return Deref(Get().save_.get()).lngs[key]; }
std::string& Saved(SaveString key) { return Deref(Get().save_.get()).strs[key]; }
int32_t& Saved(SysSaveInt key) { return Deref(Get().sysSave_.get()).ints[key]; }
int64_t& Saved(SysSaveLong key) { return Deref(Get().sysSave_.get()).lngs[key]; }
std::string& Saved(SysSaveString key) { return Deref(Get().sysSave_.get()).strs[key]; }

std::string GetCountry() { return JLocale::GetDefault().country; }
bool IsJp() { return GetCountry() == "JP"; }

}  // namespace game::AppData
