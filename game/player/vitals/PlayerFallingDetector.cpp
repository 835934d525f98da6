/*
 * Samples a body's velocity at intervals during physics steps, averages the latest samples and
 * reports when the average speed crosses a threshold. The number of samples kept depends on the
 * present state, so that starting and stopping can react at different speeds. While the player is
 * busy or out of control, as the options have it, sampling stops, the history is emptied and he
 * counts as not falling. Events are raised only when the state changes.
 */
#include "engine/physics/Rigidbody.h"
#include "framework/wiring/Events.h"
#include "game/player/Player.h"
#include <numeric>

namespace game {

/// Tells scenes when the man falls, by a moving average of the velocity of one of his bones.
class PlayerFallingDetector : public Component
{
public:
    Ref<Player> player;
    Ref<Rigidbody> targetRigidbody;
    // The seconds that the average spans.
    float fallStartCheckTime = 0.5f;
    float fallStopCheckTime = 0.1f;
    float speedCheckInterval = 0.05f;
    float minFallingSpeed = 3;
    // While off, speed in any direction counts, sideways and upwards too.
    bool restrictVelocityInDir = false;
    Vec3 restrictDir = Vec3::Down;
    bool onlyCheckWhileIdle = true;
    bool onlyCheckWhileControllable = true;
    bool logInfo = false;
    BoolEvent onIsFallingChange;
    BoundEvent<> onFallingStart, onFallingStop;

    bool IsFalling() const { return isFalling; }
    float MinFallingSpeed() const { return minFallingSpeed; }
    void MinFallingSpeed(float value) { minFallingSpeed = value; }

    void OnAuthored() override
    {
        player = GetAbove<Player>();
        targetRigidbody = Get<Rigidbody>();
    }
    void OnPhysicsStep() override
    {
        if (!targetRigidbody)
            return;
        if (player &&
            ((onlyCheckWhileIdle && !player->IsIdle()) ||
                (onlyCheckWhileControllable && !player->Controllable())))
        {
            // Velocities from before the pause must not weigh on the first average after it.
            historyVelocities.clear();
            SetFalling(false);
        } else if (Time::Now() - lastSpeedCheckTime >= speedCheckInterval) {
            lastSpeedCheckTime = Time::Now();
            SetFalling(SampleSpeed() >= minFallingSpeed);
        }
    }
    void OnDisable() override { historyVelocities.clear(); }

private:
    // At the defaults 0.5 / 0.05 keeps 10 samples before a fall and 0.1 / 0.05 keeps 2 during one,
    // so an end is noticed sooner than a start. The lower bounds prevent division by 0 and keep at
    // least one sample.
    size_t MaxHistoryVelocitiesCount() const
    {
        const float span = isFalling ? fallStopCheckTime : fallStartCheckTime;
        return static_cast<size_t>(std::ceil(std::max(1.0f, span / std::max(speedCheckInterval, 0.001f))));
    }
    float SampleSpeed()
    {
        Vec3 velocity = targetRigidbody->Velocity();
        // Motion against the direction counts as standing still, not as negative speed.
        if (restrictVelocityInDir)
            velocity = Dot(velocity, restrictDir) > 0 ? Project(velocity, restrictDir) : Vec3::Zero;
        historyVelocities.push_back(velocity);
        // A loop, because the limit shrinks when a fall begins and several old samples then go at
        // once.
        while (historyVelocities.size() > MaxHistoryVelocitiesCount())
            historyVelocities.erase(historyVelocities.begin());
        // Averages the vectors before taking the length, so shaking cancels out: 4 up and 4 down
        // give 0, not 4. It divides by the samples at hand, so just after a clearing a single one
        // decides.
        const float speed =
            std::accumulate(historyVelocities.begin(), historyVelocities.end(), Vec3()).Length() /
            static_cast<float>(historyVelocities.size());
        if (logInfo)
            Log::Info(this, "Average speed = {0:0.0}", speed);
        return speed;
    }
    void SetFalling(bool value)
    {
        // The state is stored before the events go out, so listeners that ask IsFalling get the
        // new answer.
        if (std::exchange(isFalling, value) == value)
            return;
        onIsFallingChange.Raise(value);
        (value ? onFallingStart : onFallingStop).Raise();
    }

    std::vector<Vec3> historyVelocities;
    float lastSpeedCheckTime = 0;
    bool isFalling = false;

    DESCRIBE(PlayerFallingDetector, Component,
        (player, targetRigidbody, fallStartCheckTime, fallStopCheckTime, speedCheckInterval, minFallingSpeed,
            restrictVelocityInDir, restrictDir, onlyCheckWhileIdle, onlyCheckWhileControllable, logInfo,
            onIsFallingChange, onFallingStart, onFallingStop),
        (IsFalling, (void(float))MinFallingSpeed))
};

}
