#include "framework/wiring/Events.h"
#include "framework/wiring/agents/Agent.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/HashtagStates.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// Says when one more line of a mission has come true, or something that it names was bitten or hit and is
/// still there: the moments worth a photograph. What the card before has left to do doesn't count.
class MissionMoments : public AgentBehaviour<StoryMission>
{
public:
    float interval = 1; ///< Seconds at least between two, as some lines come and go.
    BoundEvent<> onMoment;

    void OnFrame() override
    {
        const StoryMission* mission = Actor();
        if (!mission || !mission->Enabled()) {
            trueLines = 0;
            leastLife = 1;
            return;
        }
        const auto now = std::ranges::count_if(mission->Missions(), [&](const Mission* line) {
            return IsOwn(line) && std::max(line->Progress(), mission->Progress()) >= 1;
        });
        const float life = LeastLife(*mission);
        const bool isHurt = life > 0 && life < leastLife;
        if (now <= trueLines && !isHurt) {
            trueLines = now;
            leastLife = life;
        } else if (Time::Now() - lastMoment >= interval) {
            trueLines = now;
            leastLife = life;
            lastMoment = Time::Now();
            onMoment.Raise();
        }
    }

private:
    void OnActorChanged(Ref<StoryMission> previous) override
    {
        AgentBehaviour::OnActorChanged(std::move(previous));
        leftOver = Actor() ? Actor()->LowPriorityObjectives() : GameEntityObjectives();
        std::erase(leftOver, nullptr);
    }

    bool IsOwn(const Mission* line) const
    {
        return line && std::ranges::find_first_of(line->Objectives(), leftOver) == line->Objectives().end();
    }
    /// A share, of whatever the lines name.
    float LeastLife(const StoryMission& mission) const
    {
        float least = 1;
        for (const Mission* line : mission.Missions())
            if (IsOwn(line))
                for (const auto& objective : line->Objectives())
                    if (GameEntity* thing = objective ? objective->AchieverEntity() : nullptr;
                        thing && thing->HashtagStates().HasLife())
                        least = std::min(least, thing->HashtagStates().LifeProgress());
        return least;
    }

    GameEntityObjectives leftOver; ///< Of the card before.
    ptrdiff_t trueLines = 0;
    float leastLife = 1, lastMoment = -1;

    DESCRIBE(MissionMoments, AgentBehaviour<StoryMission>, (interval, onMoment))
};

}
