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

// The people that the player chooses for a party. Each town has a list of its own; the screen with
// its residents edits this list. If the player has sent a character to help others, a friend can be
// called, too.
class PartyChoice {
  public:
    PartyChoice(std::shared_ptr<Conquest> conquest, bool canCallFriends);

    std::vector<Entity*>& members();                        // of the current town
    int CalcTotalConquestCost();                            // in energy, for all of them
    void Enlist(Conquest& party, Entity* extra = nullptr);  // adds them to the party
    SubFormRef OpenList(bool townSwitch);
    SubFormRef OpenFriends();

    void DrawMemberBox(morvo::Graphics& g, int x, int y, int button);     // a tap opens the list
    void DrawBoxes(morvo::Graphics& g, int y, int members, int friends);  // two buttons, or one
    // In rows of six, centred at `x`. Each person stands on a ring.
    void DrawFigures(morvo::Graphics& g, int x, int y, int frame, int memberButton,
                     int friendButton = -1);

  private:
    void DrawFriend(morvo::Graphics& g, int x, int y, int frame) const;

    std::shared_ptr<Conquest> conquest_;
    bool canCallFriends_;
    std::shared_ptr<std::vector<int>> friends_ = std::make_shared<std::vector<int>>();
    bool fromAnyTown_ = false;  // the list shows all towns, with one party for all of them
    std::map<const Entity*, EntityList> parties_;
};

// Like DrawBackdrop, but the scene is under the ground.
void DrawInsideCave(morvo::Graphics& g, bool endless, const std::function<void()>& drawScene);
// The energy of the realm, beside the panel of the town.
void DrawEnergyBar(morvo::Graphics& g);
// A button in the lower left corner of the view.
void DrawCornerButton(morvo::Graphics& g, std::string_view text, int button);
// The button "Challenge!" with its price. The price is red if the realm does not have enough.
void DrawChallenge(morvo::Graphics& g, int x, int y, int cost, int button, bool enabled = true);

}  // namespace game
