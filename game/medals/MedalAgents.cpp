// What scenes show medals with, and try them out with.
#include "framework/languages/TextDisplayer.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/Events.h"
#include "game/medals/Medal.h"

namespace game {

/// Hands a medal's texts and picture to whatever shows them.
class MedalInfoSync : public AgentInfoSyncBase<Medal>
{
public:
    LocalizedTextEvent title, detail;
    SpriteEvent picture;

    void SyncInfo() override
    {
        // Without a medal, empty values are raised rather than nothing, so displays don't go on
        // showing the former medal.
        title.Raise(Actor() ? Actor()->title : LocalizedText());
        detail.Raise(Actor() ? Actor()->detail : LocalizedText());
        picture.Raise(Actor() ? Actor()->picture.Get() : nullptr);
    }

private:
    DESCRIBE(MedalInfoSync, AgentInfoSyncBase<Medal>, (title, detail, picture))
};

/// A medal's points as a number.
class MedalNumberSync : public AgentNumberSyncBase<Medal>
{
public:
    enum class NumberType
    {
        ProgressPoints = 0
    };
    NumberType numberType = NumberType::ProgressPoints;

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    // An override hides the base's other overloads of its name; the using line above brings them
    // back. Without a medal the value is 0 and the maximum 1, the same pair that MedalTester falls
    // back on.
    float MaxValueAsFloat() const override
    {
        return Actor() ? static_cast<float>(Actor()->MaxProgressPoints()) : 1;
    }

protected:
    float SyncValue() const override { return Actor() ? static_cast<float>(Actor()->ProgressPoints()) : 0; }

private:
    DESCRIBE(MedalNumberSync, AgentNumberSyncBase<Medal>, (numberType))
};
DESCRIBE_ENUM(MedalNumberSync::NumberType, ProgressPoints)

/// Toolbox: Shows a medal to a developer, and lets him change its points.
class MedalTester : public AgentBehaviour<Medal>
{
public:
    Ref<TextDisplayer> titleDisplayer, detailDisplayer;
    Ref<NumberBehaviour> syncProgressPoints;

    // A negative amount takes points away. The medal clamps the result and raises its events just
    // as in play.
    void ChangeProgressPointsBy(int amount)
    {
        if (Actor())
            Actor()->ChangeProgressPointsBy(amount);
    }
    void Clear()
    {
        // Drops the saved ids along with the points, so things that have already earned a point
        // can earn one again.
        if (Actor())
            Actor()->Clear();
    }
    void RenameSceneObjectByMedal()
    {
        if (Actor())
            object->Name(Actor()->Name());
    }

    void OnEnable() override
    {
        // The texts are written only on enabling, unlike the points, which are refreshed each
        // frame.
        if (titleDisplayer)
            titleDisplayer->Text(Actor() ? Actor()->title.ToString() : "");
        if (detailDisplayer)
            detailDisplayer->Text(Actor() ? Actor()->detail.ToString() : "");
        // Fills in the number at once instead of leaving the old one until the next frame.
        OnFrame();
    }
    void OnFrame() override
    {
        if (!syncProgressPoints)
            return;
        // The range is set before the value, so the value never meets the range of another medal.
        // Asking each frame shows a change of points whoever made it.
        syncProgressPoints->MinValueAsFloat(0);
        syncProgressPoints->MaxValueAsFloat(Actor() ? static_cast<float>(Actor()->MaxProgressPoints()) : 1);
        syncProgressPoints->ValueAsFloat(Actor() ? static_cast<float>(Actor()->ProgressPoints()) : 0);
    }

private:
    DESCRIBE(MedalTester, AgentBehaviour<Medal>, (titleDisplayer, detailDisplayer, syncProgressPoints),
        (ChangeProgressPointsBy, Clear, RenameSceneObjectByMedal))
};

}
