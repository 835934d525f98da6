/*
 * Follows which surface something is on and tells listeners when it changes. Detectors for
 * crawlers and for rigidbodies feed colliders into a common base, which looks up the surface and
 * raises the events. A group listens to many detectors and recounts how many are on each surface
 * at any change. A number and a switch condition built on a surface complete the set.
 */
#include "game/entities/sensing/SurfaceDetector.h"
#include "engine/physics/Contact.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/switches/SwitchConditionBases.h"
#include "game/locomotion/crawlers/Crawler.h"

namespace game {

void SurfaceDetector::TouchingCollider(Collider* value)
{
    Surface* surface = SurfaceStorage::GetSurfaceFor(value);
    // A collider without a surface leaves both the old collider and the old surface in place. Null
    // passes through and clears both.
    if (value && !surface)
        return;
    // Stored before the surface changes, so that listeners to the events below already see the new
    // collider.
    touchingCollider = value;
    CurrentSurface(surface);
}

void SurfaceDetector::CurrentSurface(Surface* value)
{
    if (currentSurface == value)
        return;
    // The new surface is in place before either event is raised, and the old one is held here to
    // be passed on.
    const Ref<Surface> previous = std::exchange(currentSurface, value);
    SurfaceChanged.Raise(this, value, previous);
    onSurfaceChange.Raise(value);
}

/// Knows the surface on which a crawler is.
class CrawlerSurfaceDetector : public SurfaceDetector
{
public:
    Ref<Crawler> crawler;

    void OnEnable() override
    {
        // The event tells only of later changes, so the ground that the crawler is already on has
        // to be read first.
        TouchingCollider(crawler ? crawler->GroundCollider() : nullptr);
        if (crawler)
            crawler->GroundColliderChanged.Add(this, &CrawlerSurfaceDetector::OnGroundChanged);
    }
    void OnDisable() override
    {
        if (crawler)
            crawler->GroundColliderChanged.Remove(this, &CrawlerSurfaceDetector::OnGroundChanged);
    }

private:
    void OnGroundChanged(Crawler*, Collider* ground, Collider*) { TouchingCollider(ground); }

    DESCRIBE(CrawlerSurfaceDetector, SurfaceDetector, (crawler))
};

/// Toolbox: Knows the surface that the body beside it touched last, while it still does.
class RigidbodySurfaceDetector : public SurfaceDetector
{
public:
    void OnContactEnter(const Contact& contact) override { TouchingCollider(contact.other); }
    void OnContactExit(const Contact& contact) override
    {
        // After touching A and then B, leaving A changes nothing, while leaving B clears the
        // surface. If B has no known surface, A is still the stored collider, and it is leaving A
        // that clears it.
        if (contact.other == TouchingCollider())
            TouchingCollider(nullptr);
    }

    DESCRIBE(RigidbodySurfaceDetector, SurfaceDetector, ())
};

std::vector<Ref<SurfaceDetector>>& SurfaceDetectorsGroup::Detectors()
{
    // The optional tells a list not yet gathered from an empty one, so the search runs once and
    // children added later are not found. With getDetectorsInChildren off, the list starts empty
    // and callers fill it through the returned reference.
    if (!detectors) {
        detectors.emplace();
        if (getDetectorsInChildren)
            object->EachBelow<SurfaceDetector>(
                [&](SurfaceDetector& detector) { detectors->push_back(&detector); });
    }
    return *detectors;
}

float SurfaceDetectorsGroup::GetSurfaceWeight(const Surface* surface)
{
    const std::vector<Ref<Surface>>& surfaces = SurfaceStorage::Surfaces();
    // A surface that isn't found gets the place just past the end, for which there is no count,
    // and so weighs 0. With three of four detectors on a surface, its weight is 0.75.
    const size_t place = std::find(surfaces.begin(), surfaces.end(), surface) - surfaces.begin();
    if (Detectors().empty() || place >= countBySurfaces.size())
        return 0;
    return static_cast<float>(countBySurfaces[place]) / static_cast<float>(Detectors().size());
}

void SurfaceDetectorsGroup::OnEnable()
{
    // Counts first, since detectors may already have a surface and will raise no event for it.
    Recount();
    // Only detectors that are in the list by now are listened to. One added later is included in
    // the next recount but doesn't set one off itself.
    for (const Ref<SurfaceDetector>& detector : Detectors())
        if (detector)
            detector->SurfaceChanged.Add(this, &SurfaceDetectorsGroup::OnSurfaceChanged);
}

void SurfaceDetectorsGroup::OnDisable()
{
    for (const Ref<SurfaceDetector>& detector : Detectors())
        if (detector)
            detector->SurfaceChanged.Remove(this, &SurfaceDetectorsGroup::OnSurfaceChanged);
}

void SurfaceDetectorsGroup::OnSurfaceChanged(SurfaceDetector*, Surface*, Surface*) { Recount(); }

void SurfaceDetectorsGroup::Recount()
{
    // Counts are kept by place in the storage's list, and GetSurfaceWeight finds them by the same
    // place, so the order must match.
    countBySurfaces.clear();
    for (const Ref<Surface>& surface : SurfaceStorage::Surfaces())
        countBySurfaces.push_back(
            static_cast<int>(std::ranges::count_if(Detectors(), [&](const Ref<SurfaceDetector>& detector) {
                return detector && detector->CurrentSurface() == surface;
            })));
    if (!logInfo)
        return;
    std::string line;
    // Needs the finished counts, as GetSurfaceWeight reads them.
    for (const Ref<Surface>& surface : SurfaceStorage::Surfaces())
        line += Strings::Format("{0} weight = {1:0.00}", surface->Name(), GetSurfaceWeight(surface));
    Log::Info(this, line);
}

/// Toolbox: How fast one gets on over a surface, as a number.
class SurfaceFloatSync : public FloatBehaviour
{
public:
    enum class FloatTypes
    {
        SpeedScale = 0
    };

    FloatTypes floatType = FloatTypes::SpeedScale;
    Ref<Surface> targetSurface;

    Surface* TargetSurface() const { return targetSurface; }
    void TargetSurface(Surface* value) { targetSurface = value; }

    void OnFrame() override
    {
        constexpr float fastest = 10;
        MinValue(0);
        MaxValue(fastest);
        // Without a surface the speed is unchanged, at 1, which is also what a new Surface starts
        // with.
        Value(targetSurface ? targetSurface->SpeedScale() : 1);
    }

    DESCRIBE(SurfaceFloatSync, FloatBehaviour, (floatType, targetSurface), ((void(Surface*))TargetSurface))
};
DESCRIBE_ENUM(SurfaceFloatSync::FloatTypes, SpeedScale)

/// Met while the surface that it was told is one of those listed.
class SwitchConditionSurface : public SwitchConditionValueInList<Ref<Surface>>
{
public:
    Ref<Surface> currentSurface;

    Surface* CurrentSurface() const { return currentSurface; }
    void CurrentSurface(Surface* value)
    {
        // The new surface is stored before the condition is told, so that CurrentValue already
        // returns it; setting the same one again tells nothing.
        if (std::exchange(currentSurface, value) != value)
            OnConditionChanged();
    }

private:
    Ref<Surface> CurrentValue() const override { return currentSurface; }
    std::string ValueTypeName() const override { return "表面材质"; }

    DESCRIBE(SwitchConditionSurface, SwitchConditionValueInList, (currentSurface),
        ((void(Surface*))CurrentSurface))
};

}
