/*
 * Measures on finished frames how much of the wanted things is seen, by drawing them once white
 * and once black and counting the pixels that change; where something covers them, the pixels stay
 * the same. Tell sets this against the count with nothing in the way, and against one with the man
 * taken out, then adds where the tails of the labels end and how his own face and body stand.
 * Materials, layers and shadow modes are changed on the live scene, so each must be put back
 * before the next measurement.
 */
#include "tests/pilots/SubjectProbe.h"
#include "engine/core/RectTransform.h"
#include "engine/frame/Standstill.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderers.h"
#include "engine/rendering/Rendering.h"
#include "engine/rendering/Texture.h"
#include "engine/system/Screen.h"
#include "game/camera/rigs/ClearView.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/GameEntity.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"
#include "tests/pilots/Hovering.h"
#include "tests/pilots/StuckInHim.h"
#include "tests/pilots/Tangles.h"

namespace game {

namespace {

using Parts = std::vector<Renderer*>;

/// Draws some parts in one colour that no light falls on.
class Painted
{
public:
    explicit Painted(const Parts& parts) : parts(parts), paint(Material::Make("Unlit"))
    {
        for (Renderer* part : parts) {
            // Kept in the order of parts, as the destructor puts them back by index.
            usual.push_back(part->materials);
            for (auto& material : part->materials)
                material = paint;
        }
    }
    ~Painted()
    {
        for (size_t i = 0; i < parts.size(); ++i)
            parts[i]->materials = usual[i];
        // Only after the loop, when no part uses the paint any more.
        DestroyNow(paint);
    }
    // Two pictures can be compared only if nothing but the colour differs between them, hence the
    // standstill and a frame of no time. Afterwards both flags are off, whatever they were before.
    Image Draw(Color color)
    {
        paint->Color(color);
        Standstill::isOn = Rendering::isScreenWatched = true;
        FrameLoop::Run(0);
        Standstill::isOn = Rendering::isScreenWatched = false;
        return Rendering::Read(nullptr, 0, 0, Screen::Width(), Screen::Height());
    }
    /// How far from a point of the screen the nearest pixel is where they are seen.
    float DistanceFrom(Vec2 point)
    {
        const Image white = Draw(Color::White), black = Draw(Color::Black);
        // Stays Unlimited if no pixel of the parts is seen.
        float least = Unlimited;
        for (int y = 0; y < white.height; ++y)
            for (int x = 0; x < white.width; ++x)
                if (std::abs(white.Pixel(x, y)[1] - black.Pixel(x, y)[1]) > 100)
                    least = std::min(least, Distance(point, {static_cast<float>(x), static_cast<float>(y)}));
        return least;
    }
    float Pixels()
    {
        const Image white = Draw(Color::White), black = Draw(Color::Black);
        float sum = 0;
        // Reads one channel of each pixel, as four values make a pixel. A difference of 200 or
        // more counts as a whole pixel and a smaller one as a share of it: 100 adds 0.5, as on a
        // soft edge or under something half transparent.
        for (size_t i = 1; i < white.pixels.size(); i += 4)
            sum += std::min(std::abs(white.pixels[i] - black.pixels[i]) / 200.0f, 1.0f);
        return sum;
    }

private:
    // The caller's own list, which must outlive this object. A temporary list will do only within
    // a single expression, as in Tell.
    const Parts& parts;
    Material* paint;
    std::vector<std::decay_t<decltype(Renderer::materials)>> usual;
};

/// With nothing in the way, also beyond the edges.
float PixelsAlone(const Parts& parts)
{
    constexpr int layer = 30, wider = 2;
    std::vector<int> layers;
    for (Renderer* part : parts) {
        layers.push_back(part->object->Layer());
        part->object->Layer(layer);
    }
    const Camera& main = *Camera::Main();
    Camera* eye = SceneObject::Make("Probe")->Add<Camera>();
    eye->Enabled(false);
    eye->transform->PositionAndRotation(main.transform->Position(), main.transform->Rotation());
    // The tangent of half the angle is doubled, not the angle itself: 60 degrees become about 98,
    // since the arctangent of 2 * 0.577 is 49.1 degrees. So the picture shows exactly twice the
    // width and height.
    eye->FieldOfView(std::atan(std::tan(main.FieldOfView() / 2 * Radians) * wider) * 2 * Degrees);
    eye->CullingMask(LayerMask{1u << layer});
    eye->Clear(CameraClear::Color);
    RenderTexture* target = RenderTexture::Make(Screen::Width(), Screen::Height());
    eye->Target(target);
    const auto draw = [&](Color color) {
        eye->Background(color);
        eye->Render();
        return Rendering::Read(target, 0, 0, Screen::Width(), Screen::Height());
    };
    const Image white = draw(Color::White), black = draw(Color::Black);
    float sum = 0;
    // Here the background changes colour and the parts don't, so the pixels that stay the same are
    // theirs. That is why the share is taken from 1, unlike in Pixels.
    for (size_t i = 1; i < white.pixels.size(); i += 4)
        sum += 1 - std::min(std::abs(white.pixels[i] - black.pixels[i]) / 200.0f, 1.0f);
    DestroyNow(eye->object);
    DestroyNow(target);
    for (size_t i = 0; i < parts.size(); ++i)
        parts[i]->object->Layer(layers[i]);
    // At twice the width and height a thing covers a quarter of the pixels, so the sum times 4 can
    // be compared with Pixels.
    return sum * wider * wider;
}

Parts PartsOf(SceneObject& thing)
{
    Parts parts;
    thing.EachBelow<Renderer>([&](Renderer& part) {
        // What only casts a shadow, or has no material, has no pixels of its own to count.
        if (part.shadowCasting != ShadowCasting::ShadowsOnly && !part.materials.empty())
            parts.push_back(&part);
    });
    return parts;
}

/// How high the lowest part of him is above what lies below.
float HeightAboveGround()
{
    // Remains the answer if no ray meets anything but himself within 5 below. A box with its
    // bottom at 0.1 over ground at 0 gives 0.1; ground higher than the bottom gives a negative
    // height.
    float least = 9;
    for (const Rigidbody* part : Player::Instance()->Body()->ChildRigidbodies())
        part->object->EachBelow<Collider>([&](const Collider& collider) {
            const Bounds box = collider.Bounds();
            for (const Hit& hit : Physics::RaycastAll(box.center, Vec3::Down, 5))
                if (!hit.collider->GetAbove<Player>())
                    least = std::min(least, box.Min().y - hit.point.y);
        });
    return least;
}

}

std::string SubjectProbe::Tell()
{
    std::string told;
    const Player* man = Player::Instance();
    const bool isLeftOut = std::ranges::any_of(Scenes::FindAll<ClearView>(), &ClearView::IsWithoutHim);
    // Taken before any shadow mode is changed, as PartsOf leaves out whatever is set to
    // ShadowsOnly.
    const Parts his = PartsOf(*man->object);
    for (const MustSee& one : MustSee::Of(MustSee::Wanted)) {
        const Parts parts = PartsOf(*one.whose->object);
        const float whole = PixelsAlone(parts);
        const float seen = Painted(parts).Pixels();
        std::vector<ShadowCasting> usual;
        for (Renderer* part : his)
            usual.push_back(std::exchange(part->shadowCasting, ShadowCasting::ShadowsOnly));
        // What is still missing now is hidden by something other than him: 60 % seen and 90 %
        // without him means that he hides 30 %.
        const float withoutHim = Painted(parts).Pixels();
        for (size_t i = 0; i < his.size(); ++i)
            his[i]->shadowCasting = usual[i];
        told += Strings::Format("; {0} {1:p0} seen, {2:p0} without him, {3:f0} px", one.whose->Name(),
            seen / std::max(whole, 1.0f), withoutHim / std::max(whole, 1.0f), seen);
    }
    for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
        if (SceneObject* tail =
                label->IsVisible() ? label->coreUiRectTransform->object->Child("Tail") : nullptr) {
            const std::array<Vec3, 4> corners = tail->Get<RectTransform>()->WorldCorners();
            const Vec2 tip = ((corners[0] + corners[3]) / 2).XY();
            told += Strings::Format("; what {0} says is {1:f0} px off it, at {2:f0}",
                label->TargetGameEntity()->Name(),
                Painted(PartsOf(*label->TargetGameEntity()->object)).DistanceFrom(tip), tip);
        }
    Camera& camera = *Camera::Main();
    // Hovering has to find the camera as it is while drawing, so it stands between the two events.
    // This pair is closed before the early return below, and a second one is opened for the rest.
    Camera::BeforeDrawing.Raise(&camera);
    told += Hovering(camera, camera.Aspect());
    Camera::AfterDrawing.Raise(&camera);
    constexpr Rect open{0, 0, 0.62f, 0.87f}; // Beside the photograph and below the gauges.
    // The limits are shares of the viewport, so a face at 0.7 across counts as out of the picture.
    if (isLeftOut ||
        !open.Contains(camera.WorldToViewport(MustSee::Of(MustSee::HisFace).front().box.center).XY()))
        return told + "; he isn't in the picture";
    Camera::BeforeDrawing.Raise(&camera);
    const GameEntity& head = *PlayerEntities::HisHead();
    const Vec3 lens = camera.transform->Position();
    const float covered = Scenery::ShareOfFaceCovered(head, lens, [&](Vec3 way) {
        const Vec3 at = camera.WorldToViewport(lens + way);
        // A point behind the camera is projected into the viewport as well, so its depth has to be
        // asked too.
        return at.z > 0 && open.Contains(at.XY());
    });
    told += StuckInHim(*man) + Tangles(*man);
    Camera::AfterDrawing.Raise(&camera);
    return told +
        Strings::Format("; his face {0:p0} covered; {1:f2} above ground", covered, HeightAboveGround());
}

}
