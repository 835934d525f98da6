#pragma once
#include "game/Game.h"

namespace game {

/// Toolbox: One side of a build for some store or console. The running game only asks which root is active.
class PublishProfile : public DataAsset
{
    DESCRIBE(PublishProfile, DataAsset, ())
};

/// Toolbox.
class PublishProfileList : public PublishProfile
{
    DESCRIBE(PublishProfileList, PublishProfile, ())
};

/// Toolbox: Stands for one whole build.
class PublishProfileRoot : public PublishProfileList
{
public:
    /// Makes it the active one.
    void Apply();

    DESCRIBE(PublishProfileRoot, PublishProfileList, (), (Apply))
};

/// Toolbox: Says which build this is.
class ActivePublishProfileInfo : public DataAsset
{
public:
    Ref<PublishProfileRoot> activeProfile;

    Event<> ActiveProfileChanged;

    /// An empty one where the resources have none.
    static ActivePublishProfileInfo& Instance();

    PublishProfileRoot* ActiveProfile() const { return activeProfile; }
    void ActiveProfile(PublishProfileRoot* value);

    DESCRIBE(ActivePublishProfileInfo, DataAsset, (activeProfile))
};

}
