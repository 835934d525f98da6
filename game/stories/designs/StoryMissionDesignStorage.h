#pragma once
#include "game/common/data/DynamicAssetsMerger.h"

namespace game {

class MissionDesign;
class StoryEnding;
class StoryEvent;
class StoryMissionDesign;

/// The deck of a story: its cards, events and endings, and which of them are dealt now.
class StoryMissionDesignStorage : public DataAsset, public IMerge<StoryMissionDesignStorage>
{
public:
    using Designs = std::vector<Ref<StoryMissionDesign>>;

    static constexpr int MaxDesignsCount = 999;

    std::vector<Ref<MissionDesign>> availableChildDesigns; ///< For authors only.
    Designs missionDesigns;
    std::vector<std::shared_ptr<StoryEvent>> events;
    std::vector<std::shared_ptr<StoryEnding>> endings;
    bool logInfo = false;

    /// That of the current story, or none.
    static StoryMissionDesignStorage* OfCurrentStory();

    /// The normal ones, then those of events, then those of endings.
    const Designs& AllStoryMissionDesigns();
    const Designs& NormalStoryMissionDesigns() const { return missionDesigns; }
    const std::vector<std::shared_ptr<StoryEvent>>& Events() const { return events; }
    const std::vector<std::shared_ptr<StoryEnding>>& Endings() const { return endings; }
    std::shared_ptr<StoryEnding> DefaultEnding() const { return endings.empty() ? nullptr : endings.front(); }
    /// Once the ending is due, only one that is unlocked counts.
    bool HasEndingMissionDesign() const;
    StoryMissionDesign* FindStoryMissionDesignByDesignName(std::string_view designName);

    /// The cards on offer in the current story, in their order.
    Designs GetCurrentStoryMissionDesigns();

    /// The card that its author tries out in an editor, where it is dealt first; none in the game. This
    /// computer remembers it.
    StoryMissionDesign* EditorTestDesign();
    void EditorTestDesign(StoryMissionDesign* value);
    /// Whether `StoryMissionDesignEditorTest` begins with it.
    bool EditorTestDesignAutoPlay() const;
    void EditorTestDesignAutoPlay(bool value);

    void MergeWith(const StoryMissionDesignStorage* other) override;

    void LogCurrentDesigns();
    void LogMissionDesignPlayRecords();
    void RemoveMissionDesignLastPlayRecord();

private:
    Designs DueEndings() const;
    Designs DueEvents() const;
    Designs ChooseStoryMissionDesigns(const Designs& choiceDesigns, int maxCount) const;
    void AddSpecialCards(Designs& designs) const;

    std::optional<Designs> allmissionDesigns;

    DESCRIBE(StoryMissionDesignStorage, DataAsset,
        (availableChildDesigns, missionDesigns, events, endings, logInfo),
        ((void(StoryMissionDesign*))EditorTestDesign, (void(bool))EditorTestDesignAutoPlay, LogCurrentDesigns,
            LogMissionDesignPlayRecords, RemoveMissionDesignLastPlayRecord, DefaultEnding,
            HasEndingMissionDesign))
};

/// A story's own deck, together with those of added content.
struct DynamicStoryMissionDesignStorage : DynamicAssetsMerger<StoryMissionDesignStorage>
{
    DESCRIBE(DynamicStoryMissionDesignStorage, DynamicAssetsMerger, ())
};

}
