#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/game.h"

namespace morvo {
struct Property;
}  // namespace morvo

// The state and the general rules of the whole game. Other folders add functions to this namespace
// in their own headers. This header has the state, the saved values, and functions for the stack of
// forms.
namespace game {
class BootForm;
class GameForm;
class MyFormBase;
struct DelayEvent;
}  // namespace game

namespace game::AppData {

inline constexpr int APPLI_VERSION = 164;
inline constexpr int REGIST_WAIT = 8;
inline constexpr int ERR_NUM = INT32_MIN;

enum { YES = 0, NO = 1, CANCEL = 2 };
enum { START = 0, END = 1 };
enum Comparison { COMP_OVER_UP = 0, COMP_OVER, COMP_UNDER, COMP_LESS, COMP_EQUAL, COMP_NOT_EQUAL };

struct State {
    std::shared_ptr<BootForm> frmBoot_;
    std::shared_ptr<GameForm> frmGame_;
    std::unique_ptr<Property> sysSave_;  // settings and counters of this installation
    std::unique_ptr<Property> save_;     // the current realm; null before one begins
    std::vector<DelayEvent> delayEvents_;

    int mapSize = 160;
    bool autoSave_ = false;  // an automatic save is needed
    bool timezoneColorEnable_ = true;
    int depthRate_ = 100;
    int saveLine_ = 0;  // number of saves since the program started
    int64_t updateTime_ = 0, drawTime_ = 0;

    // Developer menu.
    int debugRealTimeChangeYears = 0, debugRealTimeChangeDays = 0;
    int debugRealTimeChangeHours = 0, debugRealTimeChangeMinutes = 0;
    bool debugAutoSaveOff = false;

    State();
    ~State();
};
State& Get();

enum SaveInt : int;
enum SaveLong : int;
enum SaveString : int;
enum SysSaveInt : int;
enum SysSaveLong : int;
enum SysSaveString : int;

// A saved value. The type of the key (save_keys.h) decides which of the two saves has it. Throws if
// no game is loaded.
int32_t& Saved(SaveInt key);
int64_t& Saved(SaveLong key);
std::string& Saved(SaveString key);
int32_t& Saved(SysSaveInt key);
int64_t& Saved(SysSaveLong key);
std::string& Saved(SysSaveString key);

// The form stack.
using FormTest = std::function<bool(MyFormBase&)>;
MyFormBase* GetTopForm();
bool IsTopForm(const MyFormBase* form);
bool IsTopForm(int formId);
bool IsTopFormGame();
bool IsTopFormWorld();  // the island or a fight
bool IsTopSubForm(int subFormType);
bool Push(const std::shared_ptr<MyFormBase>& form);  // above the form whose function is running now
bool PopForms(int num);
void RemoveSubForm(int subFormType, const MyFormBase* notRemoveSubForm = nullptr);
bool PopAllSubForms();
int CountSubFormNum();
bool ExistsFormInFront(const MyFormBase* form, const FormTest& test);
bool ExistsFormInBack(const MyFormBase* form, const FormTest& test);
bool IsWindowTypeOf(const MyFormBase* form, int windowType);
bool IsFullScreenForm(const MyFormBase* form);

std::string GetCountry();
bool IsJp();
bool IsPortrait();

}  // namespace game::AppData
