/*
 * Shows one level of renderers per group and hides the others. ChooseAll goes through the enabled
 * groups: it measures a group once, picks a level from the share of the picture's height that the
 * group fills, and hands it to Show, which touches the renderers only when the level changes.
 */
#include "engine/rendering/DetailGroup.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Quality.h"
#include "engine/rendering/Renderers.h"

namespace engine {

static std::vector<DetailGroup*> groups;

void DetailGroup::OnEnable() { groups.push_back(this); }

void DetailGroup::OnDisable()
{
    std::erase(groups, this);
    // Without this the renderers hidden by the last choice would stay hidden.
    Show(-1);
}

// In the object's own space, so that it follows the object and its scale.
void DetailGroup::Measure()
{
    std::optional<Bounds> all;
    for (const Level& level : levels)
        for (const Ref<Renderer>& renderer : level.renderers)
            if (renderer)
                Unite(all, renderer->Bounds().Transformed(transform->ToLocal()));
    center = all ? all->center : Vec3{};
    // The longest side of the box. With no renderers a size of 1 about the origin stands in.
    size = all ? std::max({all->extents.x, all->extents.y, all->extents.z}) * 2 : 1;
    isMeasured = true;
}

int DetailGroup::Choose(const Camera* camera) const
{
    const int count = static_cast<int>(levels.size());
    // A forced level past the end becomes the last: 5 of 3 levels gives 2. ChooseAll passes over
    // groups without levels, so count is at least 1.
    if (forced >= 0)
        return std::min(forced, count - 1);
    if (!camera)
        return 0;
    const Vec3 scale = transform->WorldScale();
    const float height = size * std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
    const float distance = (transform->PointToWorld(center) - camera->transform->Position()).Length();
    // A thing 2 high at distance 10 with a field of view of 60 fills 2 / (20 * 0.577), about 0.17
    // of the height.
    const float seen = camera->isOrthographic
        ? height / (2 * camera->orthographicSize)
        : height / (2 * std::max(distance, 0.01f) * std::tan(camera->fieldOfView * Radians / 2));
    for (int level = 0; level < count; ++level)
        if (seen * RenderSettings::Current()->detailBias >= levels[level].height)
            return level;
    return count; // Too small to be seen at all.
}

// -1 shows all again.
void DetailGroup::Show(int level)
{
    if (std::exchange(shown, level) == level)
        return;
    // All are hidden before the chosen level is shown, so a renderer that several levels share
    // stays visible.
    for (const Level& each : levels)
        for (const Ref<Renderer>& renderer : each.renderers)
            if (renderer)
                Renderers::Hide(*renderer, level >= 0);
    if (level >= 0 && level < static_cast<int>(levels.size()))
        for (const Ref<Renderer>& renderer : levels[level].renderers)
            if (renderer)
                Renderers::Hide(*renderer, false);
}

/// What is about to grow can't be measured yet.
static bool IsShrunkAway(const Transform& thing)
{
    const Vec3 scale = thing.WorldScale();
    return std::min({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)}) < 1e-3f;
}

void DetailGroup::ChooseAll()
{
    const Camera* camera = groups.empty() ? nullptr : Camera::Main();
    for (DetailGroup* group : groups) {
        if (!group->isMeasured && !IsShrunkAway(*group->transform))
            group->Measure();
        if (!group->levels.empty())
            group->Show(group->Choose(camera));
    }
}

}
