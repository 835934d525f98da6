/*
 * Checks that the scales asked for by different owners are multiplied into the time scale and the
 * physics step, and that they can be taken back singly or by owner.
 */
#include "framework/wiring/time/TimeScaler.h"

using namespace framework;

TEST(TimeScale, IsTheProductOfWhatEverybodyAsksFor)
{
    TestGame game("- {name: menu}\n- {name: shake}");
    const Ref<SceneObject> menu = game.Find("menu");
    SceneObject* shake = game.Find("shake");
    KeepAcrossLoads(shake);
    const float step = Time::PhysicsStep();
    auto expect = [&](float scale, float physicsStep) {
        game.Frames();
        EXPECT_FLOAT_EQ(Time::Scale(), scale);
        EXPECT_FLOAT_EQ(Time::PhysicsStep(), physicsStep);
    };
    const auto half = TimeScaler::AddScale(0.5f, menu);
    TimeScaler::AddScale(half);
    TimeScaler::AddScale(0.2f, shake);
    TimeScaler::AddScale(0, nullptr);
    // 0.5 times 0.2 gives 0.1: adding the same scale twice counts once, and the 0 without an owner
    // is ignored.
    expect(0.1f, 0.1f * step);
    TimeScaler::RemoveScale(half);
    expect(0.2f, 0.2f * step);
    TimeScaler::AddScale(0, menu);
    // The physics step stops at 0.001 and doesn't follow the scale down to 0.
    expect(0, 0.001f);

    DestroyNow(menu);
    Scenes::Load(TestGame::Write("next", ""));
    // Neither the end of its owner nor a scene load takes a scale back; it has to be removed.
    expect(0, 0.001f);
    TimeScaler::RemoveScaleFrom(menu);
    expect(0.2f, 0.2f * step);
    TimeScaler::RemoveScaleFrom(shake);
    expect(1, step);
}
