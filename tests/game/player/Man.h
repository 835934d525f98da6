// A plain man for tests: four bones in a row, from the head backwards, that hang on a rig behind a walker.
#pragma once
#include "engine/physics/Joint.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/actions/PlayerActionDash.h"
#include "game/player/body/PlayerBody.h"
#include "tests/game/FramesOf.h"
#include "tests/support/TestGame.h"

// The constructor loads one scene made of text, in which a walker leads, a chain of rig joints
// trails behind it and the physical bones are drawn to targets on those joints. The public
// pointers lead into that scene, so use them while it is loaded. Tests act through the walker or
// the player, run frames, and then ask the measuring methods how far body and rig have drifted
// apart.
class Man : public TestGame
{
public:
    /// A man on a surface of 20 by 20 m whose outside faces `up`, in steps of physics.
    explicit Man(engine::Vec3 up = engine::Vec3::Up, const std::string& more = "")
        : TestGame(Yaml() + more, FramesOf(0.02))
    {
        using namespace engine;
        // Turns the whole scene with the surface: a man for Vec3::Down hangs under a ceiling, one
        // for Vec3::Right clings to a wall.
        const Quat rotation = Quat::FromTo(Vec3::Up, up);
        // The ground is 1 m thick, so moving its centre half a metre back puts its surface through
        // the origin.
        Find("Ground")->transform->PositionAndRotation(up * -0.5f, rotation);
        Find("Man")->transform->Rotation(rotation);
        walker = Get<game::StickyWalker>("Walker");
        body = Get<game::PlayerBody>("body physics");
        player = Get<game::Player>("Man");
        // Placed last, once ground and man are turned, and a centimetre off the surface so that
        // the walker starts outside the ground.
        walker->Crawler()->TeleportTo(up * 0.01f, rotation, true);
        bones = body->ChildRigidbodies();
    }

    /// Crawls ahead for ten seconds.
    void Crawl()
    {
        // Sets the charge to full by hand instead of waiting for the chargeTime of a second. The
        // scene's timeRange has 10 as both ends, which fixes how long the dash lasts. The call
        // just starts it; he moves in the frames that the test runs afterwards.
        game::PlayerActionDash* dash = player->DashAction();
        dash->ChargeStart();
        dash->ChargeProgress(1);
        dash->Action();
    }

    // The widest distance between the two anchors of a joint, which coincide while the joint
    // holds. Three joints are measured, since the head hangs on none.
    float LargestGap() const
    {
        float gap = 0;
        for (const engine::Joint* joint : body->GetAllBelow<engine::Joint>())
            gap = std::max(gap, Distance(joint->AnchorWorld(), joint->ConnectedAnchorWorld()));
        return gap;
    }
    // The fastest bone counts, so a low value means that the whole body is at rest. Spinning in
    // place isn't noticed, as this reads linear velocity alone.
    float Speed() const
    {
        float speed = 0;
        for (const engine::Ref<engine::Rigidbody>& bone : bones)
            speed = std::max(speed, bone->Velocity().Length());
        return speed;
    }
    /// From any bone to where the rig wants it.
    float FarthestFromRig() const
    {
        float distance = 0;
        // Pairs bones and targets by index, so ChildRigidbodies has to return the bones from head
        // to legs. A fifth bone in the body would need a fifth name in targets.
        for (size_t i = 0; i < bones.size(); ++i)
            distance = std::max(
                distance, Distance(bones[i]->WorldCentreOfMass(), Find(targets[i])->transform->Position()));
        return distance;
    }

    game::Player* player;
    game::StickyWalker* walker;
    game::PlayerBody* body;
    // Filled at the end of the constructor: 0 is the head, 1 the chest, 2 the hip and 3 the legs.
    std::vector<engine::Ref<engine::Rigidbody>> bones;

private:
    // Joints and bones are gathered in separate strings because they belong in different places:
    // the joints continue the children of the rig, the bones those of the body. The four parts are
    // joined in that order, and their indentation alone decides the parent. Whatever the
    // constructor adds afterwards starts at the left margin and so becomes objects beside the man.
    static std::string Yaml()
    {
        /// What follows the head differs only in this.
        struct Bone
        {
            const char *name, *id, *before;
            // Place is z and height is y, while distance is the way to the joint before: the legs
            // at -0.98 follow the hip at -0.64 by 0.34. Change place and distance together.
            float place, height, distance, mass;
            engine::Vec3 size;
            float anchor;
        };
        std::string joints, bones;
        for (const Bone& b :
            {Bone{"Chest", "chest", "head", -0.32f, 0.16f, 0.32f, 5, {0.34f, 0.2f, 0.26f}, 0.16f},
                Bone{"Hip", "hip", "chest", -0.64f, 0.16f, 0.32f, 5, {0.34f, 0.2f, 0.26f}, 0.16f},
                Bone{"Legs", "legs", "hip", -0.98f, 0.1f, 0.34f, 4, {0.3f, 0.14f, 0.4f}, 0.2f}})
        {
            // Hands the same eleven values to both patterns, which pick theirs by number, such as
            // {5} for the distance and {10} for the anchor. A value inserted in the middle would
            // shift the numbers in both.
            const auto fill = [&b](const char* pattern) {
                return engine::Strings::Format(pattern, b.name, b.id, b.before, b.place, b.height, b.distance,
                    b.mass, b.size.x, b.size.y, b.size.z, b.anchor);
            };
            joints += fill(joint);
            bones += fill(bone);
        }
        return walkerAndRig + joints + bodyAndHead + bones;
    }
    // In the order of the bones, as FarthestFromRig needs them.
    static constexpr const char* targets[] = {"Head target", "Chest target", "Hip target", "Legs target"};
    static constexpr const char* walkerAndRig = R"(
- {name: Ground, components: [BoxCollider: {size: [20, 1, 20]}]}
- name: Man
  id: man
  tag: Player
  components:
  - Player: {inputs: [$input]}
  - PlayerBodyFollowRig:
      headRigidbodyFollow: $head/RigidbodyFollow
      jointAttractorsParents: [$rig]
      turningRigidbodyFollows: [$chest/RigidbodyFollow, $hip/RigidbodyFollow, $legs/RigidbodyFollow]
      notIdleNorDashJointsFollowStrength: 0.8
  - PlayerBodyStickyByPlayerStates: {body: $body/PlayerBody}
  - PlayerRigFollowBody
  children:
  - {name: Input, id: input}
  - {name: Energy, id: energy, components: [FloatBehaviour: {currentValue: 1}, BoolBehaviour, PlayerEnergy: {energy: $energy/FloatBehaviour, isExhausted: $energy/BoolBehaviour}]}
  - name: Walker
    id: walker
    components:
    - RayCrawler: {groundHitMask: [Default]}
    - StickyWalker: {forwardSpeed: 0.7}
    - CrawlerKeepUpWith: {maxDeltaDistance: 0.35, maxDeltaAngle: 110, distanceToTeleport: 0.6}
    - PlayerActionDash: {chargeTime: 1, timeRange: {min: 10, max: 10}}
  - name: Rig
    id: rig
    components:
    - PlayerCaterpillarRig:
        player: $man/Player
        walker: $walker/StickyWalker
        crawlerKeepUpWith: $walker/CrawlerKeepUpWith
        defaultJoint: $head_joint/PlayerCaterpillarJoint
    children:
    - name: Head joint
      id: head_joint
      components:
      - CrawlerSphereCheckTail: {sphereRadius: 0.16}
      - CopyTransformValues: {target: $walker/Transform}
      - PlayerCaterpillarJoint: {crawlerKeepUpSettings: {target: $head/Transform, crawlerOrigin: [0, 0.2, 0]}}
      children: [{name: Head target, id: head_target, position: [0, 0.2, 0]}]
)";
    /// Trails behind the joint before it, and pulls its bone.
    static constexpr const char* joint = R"(    - name: {0} joint
      id: {1}_joint
      position: [0, 0, {3}]
      components:
      - CrawlerSphereCheckTail: {{followTarget: ${2}_joint/Transform, followDistance: {5}, sphereRadius: 0.16, sphereCenter: [0, 0.17, 0], sphereSweepCenter: [0, 0.17, 0], pitchExtents: 112.5, groundHitMask: [Default], crawler: $walker/RayCrawler}}
      - CopyTransformValues: {{target: $walker/Transform}}
      - PlayerCaterpillarJoint
      children: [{{name: {0} target, position: [0, {4}, 0], components: [RigidbodyAttractor: {{targetRigidbody: ${1}/Rigidbody}}]}}]
)";
    // Two spaces of indent make this a sibling of the rig. It ends inside the body's list of
    // children, where the bones go on. Engine gravity is off for the head and the bones, since
    // PlayerBodyStickyGravity pulls them. Their layer is outside the walker's groundHitMask, so it
    // doesn't take its own man for ground.
    static constexpr const char* bodyAndHead = R"(  - name: body physics
    id: body
    components:
    - PlayerBody: {headRigidbody: $head/Rigidbody, groundDetectorGroup: $body/GroundDetectorGroup}
    - PlayerBodyStickyGravity
    - GroundDetectorGroup
    children:
    - name: Head
      id: head
      layer: Ignore Raycast
      position: [0, 0.2, 0]
      components:
      - Rigidbody: {mass: 3, useGravity: false}
      - SphereCollider: {radius: 0.15}
      - RigidbodyFollow: {target: $head_target/Transform, positionMaxSpeed: 3, supplementStrength: 1, maxSupplementAcceleration: 60, maxSupplementTorque: 1000, autoKinematicOnFullStrength: false}
      children: [{name: Detector, components: [GroundDetectorByRayCast, GroundDetectorIgnorePlayerRigidbodies]}]
)";
    // Braces that belong to the YAML are doubled here because Format reads single ones as fields;
    // the text of the head isn't formatted and keeps them single. The follower turns the bone but
    // leaves its position to the joint and the attractor.
    static constexpr const char* bone = R"(    - name: {0}
      id: {1}
      layer: Ignore Raycast
      position: [0, {4}, {3}]
      components:
      - Rigidbody: {{mass: {6}, useGravity: false}}
      - BoxCollider: {{size: [{7}, {8}, {9}]}}
      - RigidbodyFollow: {{target: ${1}_joint/Transform, followPosition: false, supplementStrength: 1, maxSupplementTorque: 1000, autoKinematicOnFullStrength: false}}
      - CharacterJoint: {{connectedBody: ${2}/Rigidbody, anchor: [0, 0, {10}], swing1: {{limit: 40}}, swing2: {{limit: 40}}}}
      children: [{{name: Detector, components: [GroundDetectorByRayCast, GroundDetectorIgnorePlayerRigidbodies]}}]
)";
};
