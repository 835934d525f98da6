/*
 * Makes the state of a screen direction turner visible without changing it. One component passes
 * on the angle that is left to turn as a plain number, the other draws a dotted line over the
 * picture from the walker's place toward where the input points. Both read the turner anew at each
 * call, so neither stores what it read.
 */
#include "engine/system/Screen.h"
#include "engine/ui/Gui.h"
#include "framework/values/NumberSync.h"
#include "game/locomotion/walker/StickyWalkerScreenDirTurner.h"

namespace game {

/// Toolbox: How far the walker still has to turn.
class StickyWalkerScreenDirTurnerNumberSync : public AgentNumberSyncBase<StickyWalkerScreenDirTurner>
{
public:
    enum class NumberType
    {
        WalkerDirAngleToScreenDir = 0
    };
    NumberType numberType = NumberType::WalkerDirAngleToScreenDir;

    float MaxValueAsFloat() const override { return 180; }

protected:
    float SyncValue() const override
    {
        const Held<StickyWalkerScreenDirTurner> turner = Actor();
        // Without a turner it gives 0, the same as for a walker that has finished its turn.
        return turner ? turner->WalkerDirAngleToScreenDir() : 0;
    }

private:
    DESCRIBE(
        StickyWalkerScreenDirTurnerNumberSync, AgentNumberSyncBase<StickyWalkerScreenDirTurner>, (numberType))
};
DESCRIBE_ENUM(StickyWalkerScreenDirTurnerNumberSync::NumberType, WalkerDirAngleToScreenDir)

/// Toolbox: Shows developers on the screen where the player points.
class StickyWalkerScreenDirTurnerGuiGizmos : public Component
{
public:
    void OnCreate() override { turner = Get<StickyWalkerScreenDirTurner>(); }
    void OnGui() override
    {
        const Camera* const camera = Camera::Main();
        const Vec2 input = turner->ScreenDirInput();
        if (input == Vec2::Zero || !camera)
            return;
        const Vec3 origin = transform->Position();
        // The input lies in the camera's own plane, so {1, 0} becomes the camera's right and the
        // line has no depth.
        const Vec3 way = camera->transform->Rotation() * Vec3{input.x, input.y, 0};
        // A full push of length 1 draws a line half a unit long, a push of 0.5 only a quarter.
        const Vec2 from = OnScreen(*camera, origin), to = OnScreen(*camera, origin + way * 0.5f);
        Draw(from, 6);
        for (int dot = 1; dot < 10; ++dot)
            Draw(LerpUnclamped(from, to, static_cast<float>(dot) / 10), 2);
        Draw(to, 10);
    }

private:
    static Vec2 OnScreen(const Camera& camera, Vec3 point)
    {
        const Vec3 place = camera.WorldToScreen(point);
        // The camera counts y from the bottom and the Gui from the top: at a height of 1080, 1000
        // becomes 80.
        return {place.x, static_cast<float>(Screen::Height()) - place.y};
    }
    static void Draw(Vec2 centre, float size)
    {
        Gui::DrawTexture({centre.x - size / 2, centre.y - size / 2, size, size});
    }

    Ref<StickyWalkerScreenDirTurner> turner;

    DESCRIBE(StickyWalkerScreenDirTurnerGuiGizmos, Component, ())
};

}
