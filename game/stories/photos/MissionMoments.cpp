#include "framework/wiring/Events.h"
#include "framework/wiring/agents/Agent.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// Says when one more line of a mission has come true: the moments worth a photograph.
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
            return;
        }
        const Mission::List& lines = mission->Missions();
        const auto now = static_cast<int>(mission->Progress() >= 1
                ? std::ssize(lines)
                : std::ranges::count_if(
                      lines, [](const Mission* line) { return line && line->Progress() >= 1; }));
        if (now <= trueLines) {
            trueLines = now;
        } else if (Time::Now() - lastMoment >= interval) {
            trueLines = now;
            lastMoment = Time::Now();
            onMoment.Raise();
        }
    }

private:
    int trueLines = 0;
    float lastMoment = -1;

    DESCRIBE(MissionMoments, AgentBehaviour<StoryMission>, (interval, onMoment))
};

}
