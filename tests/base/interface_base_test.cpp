/*
 * Drives an object that exists once from creation to start and checks when its fields take effect.
 * The constructor registers fields and a property by name. OnCreate then reads "name = value"
 * lines through InterfaceObject::readText, and Start delivers the fields held back until then.
 * readText is shared by all such objects, so the test installs its own and empties it at the end.
 */
#include "base/interface_base.h"

#include <doctest/doctest.h>

#include "base/config.h"
#include "expected_errors.h"

using namespace morvo;

namespace framework {

class MorvoTowerInterface : public InterfaceBase<MorvoTowerInterface> {
  public:
    MorvoTowerInterface() {
        const MorvoFrameworkFieldAttribute atCreation, atStart{.OnCreate = false};
        Field("speed_", &speed_, atCreation);
        Field("name_", &name_, atStart);
        Field("area_", &area_);
        Field("open_", &open_);
        // Shares the storage of speed_, so it is a valid field whose value has nowhere to go.
        Field("lost_", &speed_, atStart);
        // Receives the value of speed_. It writes to a separate member, so the test can tell a
        // delivered value from one that was merely parsed.
        Property("Speed", [this](const std::any& value) { Speed = std::any_cast<int>(value); });
    }
    int Speed = 0;
    std::string Shown;
    RectF area_;
    bool open_ = false;

  private:
    void OnInitFieldAccessor() override {
        Add("name_", {}, [this](const std::any& v) { Shown = std::any_cast<std::string>(v); });
    }
    int speed_ = 3;
    std::string name_ = "Tower";
};
class Bell : public InterfaceBase<Bell> {};

}  // namespace framework

TEST_CASE("an object with a single instance gets its first values from a text") {
    using framework::MorvoTowerInterface;
    CHECK_FALSE(MorvoTowerInterface::Exist());
    MorvoTowerInterface& tower = MorvoTowerInterface::Instantiate();
    CHECK(&MorvoTowerInterface::Instantiate() == &tower);
    CHECK(MorvoTowerInterface::GetInstance() == &tower);
    // "Morvo" and "Interface" are cut from the class name, while a name without them stays as it
    // is.
    CHECK(MorvoTowerInterface::Name() == "Tower");
    CHECK(framework::Bell::Name() == "Bell");
    CHECK(tower.Parent() == "MorvoFramework");

    InterfaceObject::readText = [](const std::string& path) -> std::optional<std::string> {
        if (path != "SerializedObjects/MorvoTowerInterface") return std::nullopt;
        // A line without a sign, a number that cannot be read and an unknown name are skipped, so
        // speed_ stays 12. Spaces around the sign are optional.
        return "speed_ = 12\nno sign\nspeed_ = high\nheight_ = 1\nname_=Big Ben\n"
               "area_ = (x:1, y:2.5, width:3, height:4)\nopen_ = True";
    };
    tower.OnCreate();
    CHECK(tower.Speed == 12);
    CHECK(tower.area_ == RectF{1, 2.5f, 3, 4});
    CHECK(tower.open_);
    CHECK(tower.Shown == "");  // only when it starts
    // A marker: a second OnCreate that delivered again would put 12 back.
    tower.Speed = 1;
    tower.OnCreate();
    CHECK(tower.Speed == 1);

    ExpectedErrors errors;
    tower.Start();
    CHECK(tower.Shown == "Big Ben");
    CHECK(errors.Count() == 1);  // "lost_" has neither property nor accessor
    InterfaceObject::readText = {};
}
