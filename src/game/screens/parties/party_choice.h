#pragma once
#include <functional>
#include <map>
#include <memory>

#include "game/screens/screen_ref.h"

namespace morvo {
class Graphics;
}
namespace game {
class Conquest;
class TownSystem;

// The people whom the player sends. Each town has a party of its own, which the list of its
// residents edits in place. A player who has sent somebody to help others may call a friend as
// well.
class PartyChoice {
  public:
    PartyChoice(std::shared_ptr<Conquest> conquest, bool canCallFriends);

    std::vector<Entity*>& members();                        // from the current town
    int CalcTotalConquestCost();                            // in energy, for all of them
    void Enlist(Conquest& party, Entity* extra = nullptr);  // they are its members now
    SubFormRef OpenList(bool townSwitch);
    SubFormRef OpenFriends();

    void DrawMemberBox(morvo::Graphics& g, int x, int y, int button);     // opens the list
    void DrawBoxes(morvo::Graphics& g, int y, int members, int friends);  // two buttons, or one
    // In rows of six, each on his ring, about the middle `x`.
    void DrawFigures(morvo::Graphics& g, int x, int y, int frame, int button);

  private:
    void DrawFriend(morvo::Graphics& g, int x, int y, int frame) const;

    std::shared_ptr<Conquest> conquest_;
    bool canCallFriends_;
    std::shared_ptr<std::vector<int>> friends_ = std::make_shared<std::vector<int>>();
    bool fromAnyTown_ = false;  // the list turns from town to town, and has one party for all
    std::map<const Entity*, EntityList> parties_;
};

// A landscape as DrawBackdrop has it, below the ground.
void DrawInsideCave(morvo::Graphics& g, bool endless, const std::function<void()>& drawScene);
// What the realm has, beside the town's panel.
void DrawEnergyBar(morvo::Graphics& g);
// In the lower left corner of the view.
void DrawCornerButton(morvo::Graphics& g, std::string_view text, int button);
// "Challenge!" and what it costs, in red while the realm has less.
void DrawChallenge(morvo::Graphics& g, int x, int y, int cost, int button, bool enabled = true);

}  // namespace game
