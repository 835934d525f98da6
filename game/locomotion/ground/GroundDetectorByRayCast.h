#pragma once
#include "framework/RunOrder.h"
#include "game/locomotion/ground/GroundDetector.h"

namespace game {

/// Feels for ground with rays, normally together with all others of its kind.
class GroundDetectorByRayCast : public GroundDetector
{
public:
    int hitBufferSize = 10; ///< How many things a ray may meet; those behind don't count.

    static inline bool useRaycastCommand = true;
    static inline int minCommandsPerJob = 0;

    int HitBufferSize() const { return std::max(hitBufferSize, 1); }

    bool IsAsyncDetect() const override { return useRaycastCommand; }
    Detection DetectGround() override;
    /// What the rays in all directions tell together; each has so many slots, and the first one without a
    /// collider ends them.
    Detection Detect(std::span<const Hit> hits, int hitsPerRay) const;

private:
    void Add(std::span<const Hit> ray, Sum& sum) const;

    std::vector<Hit> hitBuffer;

    DESCRIBE(GroundDetectorByRayCast, GroundDetector, (hitBufferSize))
};

/// Casts the rays of all detectors of a step at once.
class GroundDetectorByRayCastBatchCommander : public Component
{
public:
    static constexpr int runOrder = RunOrder::groundBatch;

    bool logInfo = false;

    /// Made when it is first needed, and kept.
    static GroundDetectorByRayCastBatchCommander* Instance();

    void AddDetector(GroundDetectorByRayCast* detector);
    void BatchDetect();

    void OnPhysicsStep() override { BatchDetect(); }

private:
    static inline Ref<GroundDetectorByRayCastBatchCommander> instance;

    std::vector<Ref<GroundDetectorByRayCast>> batchDetectors;
    std::vector<RayCommand> commands;
    std::vector<Hit> hits;

    DESCRIBE(GroundDetectorByRayCastBatchCommander, Component, (logInfo), (BatchDetect))
};

/// How many of so many commands a worker gets at a time; the least may be none.
int CommandsPerJob(int commands, int least);

}
