/*
 * Finds an audio source by name in a map and, where the entry is empty, makes one on an object
 * that is kept across scene loads. The map is cleared by ResetAtStart.
 */
#include "framework/scene/GlobalAudioPlayer.h"
#include "engine/system/Reset.h"

namespace framework {

namespace {

std::map<std::string, Ref<AudioSource>> channels;
ResetAtStart reset{[] { channels.clear(); }};

}

AudioSource* GlobalAudioPlayer::GetAudioByName(const std::string& name)
{
    Ref<AudioSource>& channel = channels[name];
    if (channel)
        return channel;
    SceneObject* object = SceneObject::Make(Strings::Format("Global Audio Player: {0}", name));
    KeepAcrossLoads(object);
    channel = object->Add<AudioSource>();
    channel->playOnEnable = false;
    channel->bypassReverbZones = true;
    channel->reverbZoneMix = 0;
    return channel;
}

}
