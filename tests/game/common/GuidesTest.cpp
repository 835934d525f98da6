/*
 * Checks that the guides which components draw for the editor enclose the space that the
 * components work with. It is a table of component texts and expected corners, and a helper builds
 * and measures one entry after the other.
 */
#include "tests/support/Guides.h"
#include "game/Game.h"

using namespace game;

TEST(GameGuides, StandWhereTheirThingsAre)
{
    // The vectors are the lowest and the highest corner, for a thing that stands at x 10.
    // SensePlayer, for example, reaches 3 + 1 = 4 to every side, hence x from 6 to 14. The size
    // limit of 1, 2, 3 stands on its object rather than round it: y runs from 0 to 2, x from 9.5
    // to 10.5.
    const GuidesOfThing things[] = {
        {"SphereCollider: {radius: 2}, ForceFieldSphere: {fallOffEnd: 0.5}", {8, -2, -2}, {12, 2, 2}},
        {"GameEntityScaleModifier: {isLimitScaleByBoundSizeInAxis: true, boundSizeLimitByAxis: [1, 2, 3]}",
            {9.5f, 0, -1.5f}, {10.5f, 2, 1.5f}},
        {"TemplateSpawnerPlacerAroundGameEntity: {randomBoundsPointPitchRange: {min: -90, max: 0}, "
         "checkSphereRadius: 0.25, checkSphereOffsetAlongNormal: 1}",
            {8.27f, -1, -1.73f}, {11.73f, 3.5f, 1.73f}},
        {"StickyWalkerLookAtTurner", {10, -1.73f, 0}, {10, 1.73f, 1}},
        {"StickyWalkerBillboardGround", {10, 0, 0}, {10, 2, 0}},
        {"GroundDetectorBySphereCast", {9, -1, -1}, {11, 1, 1}},
        {"PlayerBounds: {drawGizmos: true}", {9.4f, 0, -4}, {10.6f, 0.6f, 0}},
        {"BoxCollider: {size: [1, 2, 3]}, PlayerTrigger: {drawGizmos: true}", {9, -2, -3}, {11, 2.3f, 3},
            false},
        {"BoundaryOfShape", {8, -2, 0}, {12, 2, 12}, false},
        {"SensePlayer: {radius: 3, exitBonusRadius: 1}", {6, -4, -4}, {14, 4, 4}, false},
        {"RoomDoorHoleCollision: {holeCenter: [1, 0, 0], holeHalfExtents: [1, 2, 3]}", {11, -2, -3},
            {13, 2, 3}},
        {"BossReadCanvas: {rectSize: [2, 3]}", {10, 0, -6}, {14, 0, 0}},
        {"BossReadCharGridLayout: {maxWidth: 2, maxHeight: 3}", {10, 0, -3}, {12, 0, 0}},
        {"SwitchConditionAngleInSamePlane, Switch", {9.13f, 0, -0.5f}, {10.87f, 0, 1}},
    };
    for (const GuidesOfThing& thing : things)
        thing.Check();
}
