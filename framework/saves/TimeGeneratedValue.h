#pragma once
#include "engine/text/DateTime.h"
#include "framework/Framework.h"

namespace framework {

/// Something that grows by one in each interval of real time, also while the game isn't running, until it is
/// harvested.
class TimeGeneratedValue
{
public:
    TimeGeneratedValue(float generationInterval, std::string key)
        : generationInterval(std::max(1.0f, generationInterval)), key(std::move(key))
    {}

    float GenerationInterval() const { return generationInterval; }
    void GenerationInterval(float seconds) { generationInterval = std::max(0.01f, seconds); }

    bool IsGenerating() const;
    void StartGenerating();
    void StopGenerating();

    /// With its fraction: 2.5 are two and a half.
    float GeneratedValue() const;
    TimeSpan TimeSpanToNextIntegerValue() const;
    float ProgressToNextIntegerValue() const;
    /// Takes off at most what has grown; the fraction goes on growing.
    void HarvestGeneratedValue(float amount);

private:
    double SecondsSinceStart() const;

    float generationInterval;
    std::string key;
};

}
