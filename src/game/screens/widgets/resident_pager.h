#pragma once
#include <string>
#include <string_view>

#include "game/screens/screen_ref.h"
#include "game/screens/widgets/widget.h"

namespace morvo {
class Graphics;
}
namespace game {

EntityList OurPeople();  // all residents of the realm

// The current person of a screen. The arrows beside the title and the keys left and right turn to
// the next person of the list. A button hides everybody except fighters. Each change calls
// OnPerson.
class ResidentPager final : public Widget {
  public:
    enum Order { AS_GIVEN, FAVORITES_FIRST };  // … then by strength
    ResidentPager(SubForm& screen, Entity* resident, EntityList all, Order order = AS_GIVEN);

    Entity* current() const { return current_; }  // null: the list is empty
    const EntityList& all() const { return all_; }
    void Show(Entity* resident);  // does not call OnPerson
    bool turns = true;            // false: the keys do nothing

    std::string Page() const;                         // "2/14"
    std::string Title(std::string_view title) const;  // "Equip 2/14"
    void DrawArrows(morvo::Graphics& g);
    void DrawFilter(morvo::Graphics& g, int place = 0);  // call before DrawWindow (side_button.h)
    void Draw(morvo::Graphics& g) { DrawArrows(g), DrawFilter(g); }

    void Update() override;
    bool OnTouch(const morvo::TouchEvent& e) override;

  private:
    bool HasFighters() const;
    void Arrange();
    void FindPage();
    void Turn(int step);
    void ToggleFilter();

    EntityList all_;
    Order order_;
    std::vector<Entity*> pages_;
    Entity* current_;
    int page_ = 0, frame_ = 0;
    bool fightersOnly_ = false;
};

}  // namespace game
