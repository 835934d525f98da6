/*
 * Sample measures how far the object moved in each interval, and Record keeps these moves in
 * motions, drops the slow ones and clears all after a jump. The getters derive the sum, the
 * average velocity and a strength from that list when asked. Restart empties it and begins the
 * routine anew.
 */
#include "game/common/physics/TransformMotionVector.h"

namespace game {

Vec3 TransformMotionVector::TotalMotion() const
{
    Vec3 total;
    for (const Vec3 motion : motions)
        total += motion;
    return total;
}

Vec3 TransformMotionVector::AverageVelocity() const
{
    if (motions.empty() || MaxSampleCount() == 0)
        return {};
    // Divides by the whole window even before it is full: 10 moves of 0.05 at 0.1 seconds, with
    // room for 30, give 0.5 / 3 = 0.17 and not 0.5. The size counts instead when buffTime was just
    // shortened.
    return TotalMotion() / (Interval() * float(std::max(int(motions.size()), MaxSampleCount())));
}

Vec3 TransformMotionVector::StrengthVector() const
{
    return speedForMaxStrength > 0 ? ClampLength(AverageVelocity() / speedForMaxStrength, 1) : Vec3();
}

void TransformMotionVector::Restart()
{
    motions.clear();
    // One more than the limit, since Record adds before it trims.
    motions.reserve(MaxSampleCount() + 1);
    RestartRoutine("Sample", Sample());
}

Routine TransformMotionVector::Sample()
{
    for (;;) {
        // Also passed after each jump, so that a fresh starting position is taken one interval
        // later.
        co_await Seconds(Interval());
        Vec3 last;
        do {
            last = transform->Position();
            co_await Seconds(Interval());
        } while (Record(transform->Position() - last));
    }
}

bool TransformMotionVector::Record(Vec3 motion)
{
    const float speed = motion.Length() / Interval();
    const bool isJump = speed >= speedInSampleToReset;
    if (isJump) {
        if (logInfo)
            Log::Info(object, "Reset, speedInSample = {0:f3}", speed);
        motions.clear();
    } else if (speed >= speedInSampleToIgnore) {
        motions.push_back(motion);
    } else if (logInfo) {
        Log::Info(object, "Ignore sample, speedInSample = {0:f3}", speed);
    }
    if (std::ssize(motions) > MaxSampleCount())
        motions.erase(motions.begin(), motions.end() - MaxSampleCount());
    if (logInfo)
        LogSamples();
    return !isJump;
}

void TransformMotionVector::LogSamples() const
{
    Log::Info(object,
        "{0}/{1} samples: Strength = {2}, AverageVelocity = {3:f2}, TotalMotion = {4:f2}, "
        "TotalMotion.mag = {5:f2}",
        motions.size(), MaxSampleCount(), StrengthVector().Length(), AverageVelocity(), TotalMotion(),
        TotalMotion().Length());
}

}
