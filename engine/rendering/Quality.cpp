/*
 * Keeps a quality level whose cheap part, lamps and shadows on or off, applies at once, while the
 * expensive part, such as shadow maps and samples, may wait for a scene to load. Level always sets
 * the first; the second follows directly or through ApplyExpensive, which listens for SceneLoaded.
 */
#include "engine/rendering/Quality.h"
#include "engine/core/Scene.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

struct Setting
{
    int lampsPerRenderer, shadowMapSize, shadowLamps, samples;
};
// One row for each of Names(), in the same order: Level clamps by the number of names, so a name
// without a row would be read past the end.
constexpr Setting settings[] = {{4, 0, 0, 1}, {8, 1024, 1, 1}, {8, 2048, 4, 4}};
constexpr int start = 2;

int level = start, expensiveLevel = start;
int lampsPerRenderer = settings[start].lampsPerRenderer;
bool hasShadows = true;
Ref<RenderSettings> current;
ResetAtStart reset{[] {
    level = expensiveLevel = start;
    lampsPerRenderer = settings[start].lampsPerRenderer;
    hasShadows = true;
    current = nullptr;
    Scenes::SceneLoaded.Remove(Quality::ApplyExpensive);
}};

}

RenderSettings* RenderSettings::Current()
{
    if (!current)
        if (EngineObject* stored = Assets::Find("settings/rendering", TypeOf<RenderSettings>()))
            current = static_cast<RenderSettings*>(stored);
    if (!current)
        current = Create<RenderSettings>("rendering");
    return current;
}

const std::vector<std::string>& Quality::Names()
{
    static const std::vector<std::string> names{"Low", "Medium", "High"};
    return names;
}

int Quality::Count() { return static_cast<int>(Names().size()); }
int Quality::Level() { return level; }

void Quality::Level(int value, bool applyExpensive)
{
    value = Clamp(value, 0, Count() - 1);
    const int previous = std::exchange(level, value);
    // Choosing a level, even the same again, overrules what LampsPerRenderer and Shadows were set
    // to.
    lampsPerRenderer = settings[level].lampsPerRenderer;
    hasShadows = true;
    if (applyExpensive) {
        expensiveLevel = level;
    } else {
        // Removed first so that repeated changes leave one listener. It copies the level at
        // loading time: after 0 and then 1, only 1 takes effect.
        Scenes::SceneLoaded.Remove(ApplyExpensive);
        Scenes::SceneLoaded.Add(ApplyExpensive);
    }
    // Raised last, so that listeners already read the new state.
    if (previous != level)
        Changed.Raise(previous, level);
}

void Quality::ApplyExpensive(Scene, LoadMode) { expensiveLevel = level; }

int Quality::LampsPerRenderer() { return lampsPerRenderer; }
void Quality::LampsPerRenderer(int value) { lampsPerRenderer = std::max(value, 0); }
bool Quality::Shadows() { return hasShadows; }
void Quality::Shadows(bool value) { hasShadows = value; }
int Quality::ShadowMapSize() { return settings[expensiveLevel].shadowMapSize; }
int Quality::ShadowLamps() { return settings[expensiveLevel].shadowLamps; }
int Quality::Samples() { return settings[expensiveLevel].samples; }
bool Quality::IsHdr() { return expensiveLevel > 0 && RenderSettings::Current()->hdr; }

}
