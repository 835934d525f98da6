/*
 * Decides whether, what and how loudly a sound plays. A play first passes the source and limiter
 * checks, then a clip is picked, and volume and pitch are read from the shared asset or from the
 * setting itself. The limiter remembers the start times of recent plays, so a check that succeeds
 * changes its state. Single shots at a pitch other than 1 get a temporary source that removes
 * itself.
 */
#include "framework/motion/sounds/AudioClipSetting.h"
#include "framework/wiring/Lists.h"

namespace framework {

bool AudioClipLimiter::CheckCanPlay()
{
    const float now = Time::UnscaledNow();
    // Starts are appended in order of time, so the last entry is the newest. Old ones go first, or
    // they would still fill the count below.
    std::erase_if(instancePlayTimes, [&](float start) { return now - start >= instanceLifeTime; });
    const int count = static_cast<int>(instancePlayTimes.size());
    if (count >= maxInstanceCount) {
        if (logInfo)
            Log::Info({}, "Can't play: playing instance count {0} > {1} (max)", count, maxInstanceCount);
        return false;
    }
    // The count is tested first because back() must not be called on an empty list. With the
    // default 0.1, a play 0.05 seconds after the last one is refused, and since it isn't recorded
    // it doesn't push the next chance further away.
    if (count > 0 && now - instancePlayTimes.back() < minInstanceInterval) {
        if (logInfo)
            Log::Info({}, "Can't play: interval {0} < {1} (min)", now - instancePlayTimes.back(),
                minInstanceInterval);
        return false;
    }
    instancePlayTimes.push_back(now);
    return true;
}

AudioClip* AudioClipSettingAsset::Clip() const { return GetRandomElement(audioClips); }

bool AudioClipSettingAsset::ContainsClip(const AudioClip* clip) const
{
    return std::find(audioClips.begin(), audioClips.end(), clip) != audioClips.end();
}

AudioClip* AudioClipSetting::Clip() const
{
    if (asset)
        return asset->Clip();
    // Choice 0 stands for the default clip and the others are shifted by one: with two bonus
    // clips, 0, 1 and 2 are possible, and 2 gives bonusClips[1].
    const int choice = bonusClips.empty() ? 0 : Random::Range(0, static_cast<int>(bonusClips.size()) + 1);
    return choice == 0 ? defaultClip : bonusClips[choice - 1];
}

void Play(AudioSource* source, const AudioClipSetting& setting, float volumeScale)
{
    // The source is tested first, so that a missing one doesn't use up a play in the limiter.
    if (!source || !setting.CheckCanPlay())
        return;
    AudioClip* clip = setting.Clip();
    source->Clip(clip);
    source->Volume(setting.Volume() * volumeScale);
    source->Pitch(setting.Pitch());
    if (clip)
        source->Play();
}

void PlayOneShot(AudioSource* source, const AudioClipSetting& setting, float volumeScale)
{
    if (source && setting.CheckCanPlay())
        PlayOneShot(source, setting.Clip(), setting.Volume() * volumeScale, setting.Pitch());
}

void PlayOneShot(AudioSource* source, AudioClip* clip, float volume, float pitch)
{
    if (!source || !clip)
        return;
    if (pitch == 1) {
        source->PlayOneShot(clip, volume);
        return;
    }
    // A single shot has the pitch of its source, so this one needs a source of its own.
    SceneObject* object = SceneObject::Make("temp audio", source->object);
    auto* shot = object->Add<AudioSource>();
    shot->pitch = pitch;
    shot->priority = source->priority;
    shot->spread = source->spread;
    shot->spatialBlend = source->spatialBlend;
    shot->rolloff = source->rolloff;
    shot->maxDistance = source->maxDistance;
    shot->minDistance = source->minDistance;
    shot->dopplerLevel = source->dopplerLevel;
    shot->output = source->output;
    shot->mute = source->mute;
    // The object is kept for the clip's length divided by a pitch held between 0.1 and 1: two
    // seconds at pitch 0.5 make four, at pitch 2 they stay two, and pitch 0 can't divide by zero.
    shot->PlayOneShot(clip, volume);
    // A slow sound lasts longer than its clip.
    Destroy(object, clip->Length() / Clamp(std::abs(pitch), 0.1f, 1));
}

}
