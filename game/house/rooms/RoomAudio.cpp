/*
 * Chooses what a room should sound like at the present point of the story and passes the choice
 * on. Music and ambience each have a list of clips bound to stretches of story progress, and the
 * choice is worked out afresh whenever it is asked for, so nothing has to be stored when the story
 * moves on. RoomMusicPlayer hands a RoomAudio to the current room, while RoomInfoSync listens to
 * one room and raises its title and both sounds as events.
 */
#include "game/house/rooms/RoomAudio.h"

#include "framework/wiring/agents/Agent.h"
#include "game/flow/TempGameData.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/stories/Story.h"
#include "game/stories/StoryPoints.h"

namespace game {

// Needs a current story, since what CurrentStory returns is used without a test.
bool RoomAudio::AudioByCondition::HasMetCondition() const
{
    return clockTimeProgress.Contains(TempGameData::CurrentStory()->Points().TimeProgress());
}

std::string RoomAudio::AudioByCondition::ToString() const
{
    return Strings::Format("{0}: {1}, TimeProgress = {2}", name, audioClipSetting.Asset(),
        Vec2{clockTimeProgress.min, clockTimeProgress.max});
}

// The order of the list decides where ranges overlap: with 0 to 0.5 before 0.4 to 1, a progress of
// 0.45 gives the first clip.
const AudioClipSetting& RoomAudio::AudioByConditions::CurrentAudio() const
{
    // The result is a reference, so the fallback has to be static to outlive the call.
    static const AudioClipSetting sharedEmptyAudio(nullptr, 0, 1);
    const auto found = std::ranges::find_if(audioByConditions, &AudioByCondition::HasMetCondition);
    return found == audioByConditions.end() ? sharedEmptyAudio : found->audioClipSetting;
}

void RoomAudio::AudioByConditions::Add(AudioClipSettingAsset* asset)
{
    // The new entry keeps its default range, so entries that are added behind it don't get their
    // turn.
    audioByConditions.emplace_back().audioClipSetting = asset;
}

RoomAudio* RoomAudio::Create(AudioClipSettingAsset* musicAudioAsset)
{
    // Without an asset both lists stay empty, and Music and Ambient then fall back to the shared
    // empty setting.
    if (!musicAudioAsset)
        return engine::Create<RoomAudio>("silent");
    return engine::Create<RoomAudio>(
        musicAudioAsset->Name(), [&](RoomAudio& audio) { audio.AddMusic(musicAudioAsset); });
}

/// Toolbox: Gives the room that he is in something else to be heard.
class RoomMusicPlayer : public Component
{
public:
    Ref<RoomAudio> roomAudio;
    bool playOnAwake = true;

    void Play()
    {
        if (Room* room = RoomStorage::CurrentRoomInScene())
            room->Audio(roomAudio);
    }

    void OnEnable() override
    {
        if (playOnAwake)
            Play();
    }

    DESCRIBE(RoomMusicPlayer, Component, (roomAudio, playOnAwake), (Play))
};

/// Tells scenes what their room is called, and what is to be heard there.
class RoomInfoSync : public AgentInfoSyncBase<Room>
{
public:
    LocalizedTextEvent title;
    AudioClipSettingEvent music, ambient;

    void SyncInfo() override
    {
        // Without a room empty values are raised, so that listeners let go of the title and sounds
        // of the room before.
        title.Raise(actor ? actor->title : LocalizedText());
        const RoomAudio* audio = actor ? actor->Audio() : nullptr;
        music.Raise(audio ? audio->Music() : AudioClipSetting());
        ambient.Raise(audio ? audio->Ambient() : AudioClipSetting());
    }

    void OnEnable() override
    {
        // What changed while this was disabled went unheard, so the values are raised once before
        // listening again.
        SyncInfo();
        Listen();
    }

    void OnDisable() override { infoChanges.reset(); }

private:
    void OnActorChanged(Ref<Room> previous) override
    {
        AgentInfoSyncBase::OnActorChanged(previous);
        // Moves the subscription from the previous room to the new one.
        Listen();
    }

    void Listen()
    {
        // A room that is assigned while this is disabled gets no listener here; OnEnable makes up
        // for it.
        infoChanges =
            actor && EnabledAndActive() ? actor->InfoChanged.Add([this](Room*) { SyncInfo(); }) : nullptr;
    }

    EventToken infoChanges;

    DESCRIBE(RoomInfoSync, AgentInfoSyncBase<Room>, (title, music, ambient))
};

}
