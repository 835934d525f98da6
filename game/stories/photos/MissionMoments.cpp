#include "framework/wiring/Events.h"
#include "framework/wiring/agents/Agent.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/HashtagStates.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// Says when one more line of a mission has come true, or something that it names was bitten or hit and is
/// still there: the moments worth a photograph.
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
        const Mission::List& lines = mission->Missions();
        const auto now = static_cast<int>(mission->Progress() >= 1
                ? std::ssize(lines)
                : std::ranges::count_if(
                      lines, [](const Mission* line) { return line && line->Progress() >= 1; }));
        const float life = LeastLife(lines);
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
    /// A share, of whatever the lines name.
    static float LeastLife(const Mission::List& lines)
    {
        float least = 1;
        for (const Mission* line : lines)
            if (line)
                for (const auto& objective : line->Objectives())
                    if (GameEntity* thing = objective ? objective->AchieverEntity() : nullptr;
                        thing && thing->HashtagStates().HasLife())
                        least = std::min(least, thing->HashtagStates().LifeProgress());
        return least;
    }

    int trueLines = 0;
    float leastLife = 1, lastMoment = -1;

    DESCRIBE(MissionMoments, AgentBehaviour<StoryMission>, (interval, onMoment))
};

}
