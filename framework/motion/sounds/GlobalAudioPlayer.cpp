/*
 * Keeps one audio source per channel name and makes it on first request, on an object that
 * outlives scene loads. Priority and output come from the settings asset if it can be loaded. The
 * map of channels is static, so it is cleared at each start.
 */
#include "framework/motion/sounds/GlobalAudioPlayer.h"
#include "engine/system/Reset.h"
#include "framework/wiring/Loaders.h"

namespace framework {

namespace {

std::map<std::string, Ref<AudioSource>> channels;
ResetAtStart reset{[] { channels.clear(); }};

}

GlobalAudioPlayerSettings* GlobalAudioPlayerSettings::Instance()
{
    static ObjectResourcesLoader<GlobalAudioPlayerSettings> loader("global_audio_player_settings");
    return loader.Object();
}

GlobalAudioPlayerSettings::AudioPlayerSetting GlobalAudioPlayerSettings::GetSetting(
    std::string_view name) const
{
    for (const AudioPlayerSetting& setting : settings)
        if (setting.name == name)
            return setting;
    // An unlisted name still gets a usable entry, with priority 128 and no output group.
    return {std::string(name), 128, {}};
}

AudioSource* GlobalAudioPlayer::GetAudioByName(const std::string& name)
{
    // For a new name this adds an empty entry. It is a reference into the map, so assigning it
    // below is what lets the next call find the source.
    Ref<AudioSource>& channel = channels[name];
    if (channel)
        return channel;
    SceneObject* object = SceneObject::Make(Strings::Format("Global Audio Player: {0}", name));
    KeepAcrossLoads(object);
    channel = object->Add<AudioSource>();
    channel->playOnEnable = false;
    channel->bypassReverbZones = true;
    channel->reverbZoneMix = 0;
    if (const GlobalAudioPlayerSettings* settings = GlobalAudioPlayerSettings::Instance()) {
        const auto setting = settings->GetSetting(name);
        channel->priority = setting.priority;
        channel->output = setting.output;
    }
    return channel;
}

}
