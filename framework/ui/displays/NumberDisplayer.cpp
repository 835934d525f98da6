/*
 * Stores a number and shows it at once through the subclass's Display, as text or as spawned
 * copies. A tween is a routine that sets Value frame by frame, so its steps are shown in the same
 * way.
 */
#include "framework/ui/displays/NumberDisplayer.h"
#include "framework/motion/spawning/TemplateSpawner.h"

namespace framework {

void NumberDisplayer::Value(float newValue)
{
    value = newValue;
    Display(newValue);
}

void NumberTextDisplayer::TweenValueTo(float targetValue, float time)
{
    StopRoutines();
    StartRoutine("Tween", Tween(targetValue, time));
}

Routine NumberTextDisplayer::Tween(float target, float time)
{
    const float start = value;
    for (float elapsed = 0; elapsed < time;) {
        co_await NextFrame();
        elapsed += Time::Delta();
        Value(Lerp(start, target, elapsed / time));
    }
}

std::string TimeDisplayer::FormatNumberValueToString(float shown)
{
    std::string text = timeFormat;
    auto fill = [&text](std::string_view token, std::string_view format, float number) {
        if (text.find(token) != std::string::npos)
            text = Strings::Replace(text, token, Strings::Format(format, FloorToInt(number)));
    };
    // 125.5 fills in 02, 05 and 500. Minutes don't wrap at the hour, so 3725 gives 62.
    fill("[m]", "{0:00}", shown / 60);
    fill("[s]", "{0:00}", std::fmod(shown, 60.0f));
    fill("[ms]", "{0:000}", (shown - Floor(shown)) * 1000);
    return text;
}

void TemplateSpawnsNumberDisplayer::Display(float shown)
{
    // Fractions are cut and negatives count as 0; 2.9 gives two copies. The newest go first.
    const size_t count = std::max(0, TruncateToInt(shown));
    for (; instances.size() > count; instances.pop_back())
        Destroy(instances.back());
    while (instances.size() < count)
        instances.push_back(Get<TemplateSpawner>()->Spawn());
}

}
