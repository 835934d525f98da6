#pragma once
#include "game/entities/identity/EnumIdObjectDict.h"

namespace game {

class Mission;
class MissionDesign;

/// Holds the template of each kind of mission.
class MissionFactory : public DataAsset
{
public:
    std::vector<Ref<Mission>> missionTemplates;

    /// That of the scene's resources, or none.
    static MissionFactory* Instance();

    const Table<const TypeInfo*, Ref<Mission>>& MissionByTypes() const;
    /// The template of exactly that class, or none.
    static Mission* TemplateOf(const TypeInfo& missionType);
    static Mission* InstantiateMission(const TypeInfo& missionType);
    template<class T>
    static T* InstantiateMission()
    {
        return static_cast<T*>(InstantiateMission(TypeOf<T>()));
    }

private:
    mutable std::optional<Table<const TypeInfo*, Ref<Mission>>> missionTemplateByTypes;

    DESCRIBE(MissionFactory, DataAsset, (missionTemplates))
};

enum class TemplateMissionDesignId
{
    None = 0,
    PickObject = 10,
    PickObjectTimes = 11,
    PlaceObject = 20,
    PlaceObjectAtBigDest = 21,
    PlaceObjectAtPrevDest = 22,
    OffsetNear = 30,
    OffsetNearTouch = 31,
    OffsetFar = 32,
    OffsetFarLot = 33
};
DESCRIBE_ENUM(TemplateMissionDesignId, None, PickObject, PickObjectTimes, PlaceObject, PlaceObjectAtBigDest,
    PlaceObjectAtPrevDest, OffsetNear, OffsetNearTouch, OffsetFar, OffsetFarLot)

/// The child designs that cards may name by an id.
class EnumIdTemplateMissionDesignDict : public EnumIdObjectDict<TemplateMissionDesignId, Ref<MissionDesign>>
{
public:
    using Id = TemplateMissionDesignId;

    /// That of the scene's resources, or none.
    static EnumIdTemplateMissionDesignDict* Instance();

    DESCRIBE(EnumIdTemplateMissionDesignDict, EnumIdObjectDict, ())
};

}
