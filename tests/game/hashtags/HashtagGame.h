/*
 * Gives hashtag tests a walled room with a director, and short ways to give, take and count
 * hashtags on real props. The constructor loads the room together with any extra objects and runs
 * a frame, so the director is in a phase before a test begins. The helpers act on the container or
 * the director at once, and their effects on a prop appear as the test lets frames pass.
 */
#pragma once
#include "game/flow/GameDirector.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/hashtags/HashtagStates.h"
#include "tests/support/PropGame.h"

namespace game {

/// Real props in a bare room of 8 x 4 x 6 m, with a director who begins in the middle of a card.
class HashtagGame : public PropGame
{
public:
    // The extra objects are appended to the list of the room, so they must be written as further
    // entries of it.
    explicit HashtagGame(const std::string& objects = "") : PropGame(room + objects) { Frames(); }

    static Hashtag* Tag(const std::string& name) { return Load<Hashtag>("hashtags/" + name); }
    // Keeps the order of the names, and a repeated name is added again and adds to the amount.
    static void Give(GameEntity* prop, std::initializer_list<const char*> names)
    {
        for (const char* name : names)
            prop->HashtagContainer()->AddHashtag(Tag(name));
    }
    // Takes one away, so two of three buttons are gone after two calls.
    static void Take(GameEntity* prop, const char* name)
    {
        prop->HashtagContainer()->RemoveHashtag(Tag(name));
    }
    static int Amount(GameEntity* prop, const char* name)
    {
        return prop->HashtagContainer()->GetTagAmount(Tag(name));
    }
    static Vec3 Middle(GameEntity* prop) { return prop->GetBoundsSafely().center; }
    static Rigidbody* Body(GameEntity* prop) { return prop->PhysicsInfo().GetRigidbodyWithMaxMass(); }
    static void Phase(GameDirectorStateType phase) { GameDirector::Instance()->GotoState(phase); }

    // The hashtags are given before any frame has passed, so functions treat them as having come
    // with the prop.
    static GameEntity* With(std::string_view name, Vec3 bottom, std::initializer_list<const char*> hashtags)
    {
        GameEntity* prop = Prop(name, bottom);
        Give(prop, hashtags);
        return prop;
    }

private:
    // Static, because it is needed to build the base class. The walls are 1 m thick and their
    // inner faces are at x = ±4, z = ±3 and y = 4. The lists of states and types belong together
    // by position: card with DoMission, shop with Deco and choice with MissionSelect.
    static inline const std::string room = R"(
- {name: Back, position: [0, 2, 3.5], components: [BoxCollider: {size: [10, 4, 1]}]}
- {name: Front, position: [0, 2, -3.5], components: [BoxCollider: {size: [10, 4, 1]}]}
- {name: Left, position: [-4.5, 2, 0], components: [BoxCollider: {size: [1, 4, 8]}]}
- {name: Right, position: [4.5, 2, 0], components: [BoxCollider: {size: [1, 4, 8]}]}
- {name: Top, position: [0, 4.5, 0], components: [BoxCollider: {size: [10, 1, 8]}]}
- name: Picture
  tag: CameraFocusBounds
  position: [0, 2, 0]
  scale: [8, 4, 6]
  components: [MeshHolder: {mesh: common/shapes/cube}, MeshRenderer]
- name: Director
  components: [GoFsmController, GameDirector: {states: [$card, $shop, $choice], types: [DoMission, Deco, MissionSelect]}]
  children:
  - {name: Card, id: card, components: [GoFsmState]}
  - {name: Shop, id: shop, components: [GoFsmState]}
  - {name: Choice, id: choice, components: [GoFsmState]}
)";
};

}
