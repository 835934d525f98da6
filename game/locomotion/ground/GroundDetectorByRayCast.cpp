/*
 * Boils the hits of many rays down to one reading of the ground, at once or in a shared batch.
 * While useRaycastCommand is set, DetectGround only queues its detector with the commander and
 * returns an empty detection. The commander's next physics step casts the rays of the queued
 * detectors together, waits, and hands each its own reading through OnAsyncDetectCompleted.
 * Otherwise the detector casts its rays one after another. Either way Add folds the hits of one
 * ray into a Sum.
 */
#include "game/locomotion/ground/GroundDetectorByRayCast.h"
#include "engine/rendering/DebugLines.h"

namespace game {

GroundDetector::Detection GroundDetectorByRayCast::DetectGround()
{
    if (useRaycastCommand) {
        GroundDetectorByRayCastBatchCommander::Instance()->AddDetector(this);
        return {};
    }
    hitBuffer.resize(static_cast<std::size_t>(HitBufferSize()));
    Sum sum;
    for (Vec3 direction : CastDirections()) {
        const int count =
            Physics::RaycastInto(hitBuffer, transform->Position(), direction, distanceRange.max, {layerMask});
        // The buffer is used again for each direction, so slots from count on may still hold hits
        // of an earlier ray.
        Add({hitBuffer.data(), static_cast<std::size_t>(count)}, sum);
    }
    if (logInfo)
        Log::Info(this, "validHits = {0}, bestDirWeight = {1}", sum.validHits, sum.bestWeight);
    return sum.Result();
}

GroundDetector::Detection GroundDetectorByRayCast::Detect(std::span<const Hit> hits, int hitsPerRay) const
{
    Sum sum;
    // Without any width to its range it sees nothing here, though it does when it casts its rays alone.
    if (distanceRange.min != distanceRange.max)
        for (std::size_t ray = 0; ray < hits.size(); ray += static_cast<std::size_t>(hitsPerRay))
            Add(hits.subspan(ray, static_cast<std::size_t>(hitsPerRay)), sum);
    if (logInfo)
        Log::Info(
            this, "Detector {0} validHits = {1}, bestDirWeight = {2}", Name(), sum.validHits, sum.bestWeight);
    return sum.Result();
}

// A ray adds at most one normal, that of its heaviest hit, and one closest point, that of its
// nearest hit. These can be different hits, since Weigh looks at the whole hit and not just at its
// distance.
void GroundDetectorByRayCast::Add(std::span<const Hit> ray, Sum& sum) const
{
    const Hit* closest = nullptr;
    Vec3 bestNormal;
    float bestWeight = 0;
    for (const Hit& hit : ray) {
        // It has to stop here, not skip: in a batch the slots behind may be left over from an
        // earlier step.
        if (!hit)
            break;
        if (IsIgnored(hit))
            continue;
        // Nearer counts more: with a range from 0 to 2, a hit at 0.5 goes in with 0.75.
        const float weight = Weigh(hit, 1 - distanceRange.InverseLerp(hit.distance));
        if (weight > bestWeight) {
            bestWeight = weight;
            bestNormal = hit.normal;
        }
        if (!closest || hit.distance < closest->distance)
            closest = &hit;
    }
    // Past this point closest is set, as the hit that brought a weight above 0 was also compared
    // for distance.
    if (bestWeight <= 0)
        return;
    ++sum.validHits;
    sum.Add(bestNormal, bestWeight);
    sum.AddClosest(*closest, closest->distance);
    if (logInfo)
        DebugLines::Line(transform->Position(), closest->point, Color::Gray);
    if (bestWeight > sum.bestWeight) {
        sum.bestWeight = bestWeight;
        sum.detection.bestGroundNormal = bestNormal;
    }
}

using Commander = GroundDetectorByRayCastBatchCommander;

Commander* Commander::Instance()
{
    if (!instance) {
        SceneObject* const made = SceneObject::Make("GroundDetectorByRayCastBatchCommander");
        KeepAcrossLoads(made);
        instance = made->Add<Commander>();
    }
    return instance;
}

void Commander::AddDetector(GroundDetectorByRayCast* detector)
{
    // A detector that asks twice before the batch runs is still cast, and told its result, once.
    if (detector && std::find(batchDetectors.begin(), batchDetectors.end(), detector) == batchDetectors.end())
        batchDetectors.push_back(detector);
}

void Commander::BatchDetect()
{
    // The loops below use each entry unchecked, so empty ones must go first.
    std::erase(batchDetectors, nullptr);
    if (batchDetectors.empty())
        return;
    commands.clear();
    // All rays get as many slots as the largest buffer asks for, so a detector with a smaller one
    // may be given more hits than it asked for.
    int hitsPerRay = 1;
    for (GroundDetectorByRayCast* detector : batchDetectors) {
        hitsPerRay = std::max(hitsPerRay, detector->HitBufferSize());
        for (Vec3 direction : detector->CastDirections())
            commands.push_back({detector->transform->Position(), direction, detector->distanceRange.max,
                {detector->layerMask}});
    }
    const int casts = static_cast<int>(commands.size());
    const int perJob = CommandsPerJob(casts, GroundDetectorByRayCast::minCommandsPerJob);
    // Slots behind the first empty one are never read, so they need no clearing.
    hits.resize(commands.size() * static_cast<std::size_t>(hitsPerRay));
    if (logInfo) {
        Log::Info(this, "{0} {1} detectors. Casts = {2}, hits = {3}, maxBuffer = {4}", "BatchDetect",
            batchDetectors.size(), casts, hits.size(), hitsPerRay);
        Log::Info(
            this, "Commands: total = {0}, perJob = {1}. Results count = {2}", casts, perJob, hits.size());
    }
    Physics::RaycastBatch(commands, hitsPerRay, hits, perJob).Wait();

    // Results lie in the order of the commands, so this loop must walk the detectors as the one
    // above did. With 6 and 2 directions and 10 slots per ray, the first detector takes slots 0 to
    // 59 and the second 60 to 79.
    std::span<const Hit> left = hits;
    for (GroundDetectorByRayCast* detector : batchDetectors) {
        const std::size_t own = detector->CastDirections().size() * static_cast<std::size_t>(hitsPerRay);
        detector->OnAsyncDetectCompleted(detector->Detect(left.first(own), hitsPerRay));
        left = left.subspan(own);
    }
    batchDetectors.clear();
}

// Shares the commands out evenly, rounded up: 100 commands among 8 workers make 13 each, or 20 if
// that is the least. Without workers the least decides, and the result is never below 1.
int CommandsPerJob(int commands, int least)
{
    const int workers = Physics::WorkerCount();
    const int even = workers > 0 ? (commands + workers - 1) / workers : 1;
    return std::max({even, least, 1});
}

}
