// What the kinds of missions and their designs share.
#pragma once
#include "game/missions/Mission.h"
#include "game/missions/designs/MissionDesign.h"
#include "game/missions/designs/MissionFactory.h"

namespace game {

std::shared_ptr<GameEntityObjectiveDesign> NewObjectiveDesign();
inline std::shared_ptr<GameEntityObjective> NewObjective() { return std::make_shared<GameEntityObjective>(); }

inline GameEntity* AchieverOf(const std::shared_ptr<GameEntityObjective>& objective)
{
    return objective ? objective->AchieverEntity() : nullptr;
}
inline bool NameOneProp(
    const std::shared_ptr<GameEntityObjective>& a, const std::shared_ptr<GameEntityObjective>& b)
{
    return a && a->IsSameAndNotNullAs(b.get());
}
/// As the description of a running mission names it.
std::string TitleOf(const std::shared_ptr<GameEntityObjective>& objective);

/// The first of the missions that is of the class T and passes the test, or none.
template<class T, class Test>
const T* FindMission(const Mission::List& missions, const Test& test)
{
    for (const Mission* mission : missions)
        if (const T* typed = mission ? mission->As<T>() : nullptr; typed && test(*typed))
            return typed;
    return nullptr;
}

/// What the house must offer for all of these; none if there are none.
std::shared_ptr<GameEntityRequirement> RequirementOf(const GameEntityObjectiveDesigns& designs);
/// The plain choice for no design, choices of one objective for one, and of several for more.
MissionDesignChoices ChoicesOf(const GameEntityObjectiveDesigns& designs);
/// None, with a warning, where the choice holds no single objective.
std::shared_ptr<GameEntityObjective> ChosenObjective(
    const Mission& mission, const MissionDesignChoice& choice);
void WarnOfFailedSetup(const Mission& mission, const MissionDesignChoice& choice);

/// Base of the kinds' designs. Each tells it which of its fields hold its text and its objective designs.
template<class T>
class MissionKindDesign : public MissionDesignGeneric<T>
{
public:
    GameEntityObjectiveDesigns ObjectiveDesigns() const override
    {
        GameEntityObjectiveDesigns designs;
        for (const auto* field : objectiveFields)
            designs.push_back(*field);
        return designs;
    }
    void ObjectiveDesigns(const GameEntityObjectiveDesigns& value) override
    {
        for (size_t i = 0; i < std::min(value.size(), objectiveFields.size()); ++i)
            if (value[i])
                *objectiveFields[i] = value[i];
    }
    MissionDesignChoices GetAllDesignChoices() const override { return ChoicesOf(ObjectiveDesigns()); }

    const LocalizedText& DescriptionFormat() const override
    {
        // The template is read rather than a test mission, which would have the text of its last test.
        const auto* kind = formatField->IsValid() ? nullptr : MissionFactory::TemplateOf(TypeOf<T>());
        return kind ? DefaultFormat(static_cast<const T&>(*kind)) : *formatField;
    }
    void DescriptionFormat(const LocalizedText& value) override { *formatField = value; }

protected:
    explicit MissionKindDesign(LocalizedText* formatField,
        std::vector<std::shared_ptr<GameEntityObjectiveDesign>*> objectiveFields = {})
        : formatField(formatField), objectiveFields(std::move(objectiveFields))
    {}

    std::shared_ptr<GameEntityRequirement> GetBasicRequirement() const override
    {
        return RequirementOf(ObjectiveDesigns());
    }
    /// For a design without a text of its own, given the kind's template.
    virtual const LocalizedText& DefaultFormat(const T&) const { return *formatField; }

private:
    LocalizedText* formatField;
    std::vector<std::shared_ptr<GameEntityObjectiveDesign>*> objectiveFields;

    DESCRIBE(MissionKindDesign, MissionDesignGeneric<T>, ())
};

}
