/*
 * Works out once a frame how each sound is heard and shares out the limited number of voices among
 * them. BeginFrame sets the clock right after pauses and long loads. Update drops what has ended,
 * turns each remaining sound of the sources and loose shots into a wish through Hear or HearLoose
 * and Want, and GiveVoices starts, changes or releases voices accordingly. A sound without a voice
 * stays in its list and can get one later.
 */
#include "engine/audio/Audio.h"
#include "engine/core/Transform.h"
#include "engine/frame/Frame.h"
#include "engine/rendering/Camera.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"
#include "engine/system/Reset.h"
#include "engine/system/StartUp.h"

namespace engine {

namespace {

constexpr size_t longestHistory = 100000;

const ResetAtStart reset{[] { Audio::Reset(); }};
const StartUpWork openDevice{StartUpWork::BeforeFirstScene, [] {
                                 if (!StartUp::Current().headless)
                                     Voices::OpenDevice();
                             }};
const FrameWork begin{Moment::Input, [] { Audio::BeginFrame(); }, -1000};
const FrameWork update{Moment::Draw, [] { Audio::Update(); }, 1000};

// The limits keep min above 0 and max above min, as both are used in divisors. From 1 to 11, a
// distance of 6 gives 0.5 when linear. The other curve gives 0.1 at a distance of 10 with a min of
// 1; past max it stays at min / max and doesn't fall to 0.
float DistanceGain(AudioRolloff rolloff, float distance, float min, float max)
{
    constexpr float nearest = 0.001f;
    min = std::max(min, nearest);
    max = std::max(max, min + nearest);
    distance = Clamp(distance, min, max);
    return rolloff == AudioRolloff::Linear ? (max - distance) / (max - min) : min / distance;
}

/// Of a sphere at a distance of 1 that is seen under the angle; from half round on, the listener is in it.
float RadiusOf(float spread)
{
    const float angle = Clamp(spread, 0, 359) * Radians;
    // Both halves give 1 at 180 degrees, so the radius grows without a jump: 60 degrees give 0.5
    // and 270 give 2. The limit of 359 keeps the divisor above 0.
    return angle <= Pi ? std::sin(angle / 2) : Pi / (2 * Pi - angle);
}

}

// A snapshot of the main camera, made once and used for all sounds of an update, so they are heard
// from the same place.
struct Audio::Listener
{
    Vec3 position;
    Quat fromWorld;

    Listener()
    {
        if (const Camera* camera = Camera::Main()) {
            position = camera->transform->Position();
            fromWorld = camera->transform->Rotation().Inverse();
        }
    }
};

void Audio::ListenerVolume(float value)
{
    if (std::isfinite(value))
        listenerVolume = Clamp01(value);
}

// Stands still while frozen and afterwards leaves out the time away. Frozen at 10 and thawed at a
// real time of 25, timeAway is 15 and the clock goes on from 10.
double Audio::Clock() { return isFrozen ? frozenAt : Time::ExactRealTime() - timeAway; }

void Audio::Pause(bool value)
{
    if (value && !isFrozen) {
        frozenAt = Clock();
        isFrozen = true;
        Voices::Pause(true);
    }
    // Going on is only noted here and done by BeginFrame. Another pause before that takes the note
    // back, and the clock stays at its first frozen time.
    isThawing = isFrozen && !value;
}

void Audio::BeginFrame()
{
    const double now = Time::ExactRealTime();
    const double length = now - std::exchange(lastFrame, now);
    if (std::exchange(isThawing, false)) {
        // Only now the real time has counted how long the program was away.
        timeAway = now - frozenAt;
        isFrozen = false;
        Voices::Pause(false);
    } else if (length > Time::UnscaledDelta()) {
        // The frame took longer than the game time admits. With 2 real seconds and a delta of 0.1,
        // new sounds are put off by 1.9, or their beginning would count as played already.
        DelayNew(length - Time::UnscaledDelta());
    }
}

// What began while a scene was being loaded was first heard after it.
void Audio::DelayNew(double seconds)
{
    const auto delay = [&](Sound& sound) {
        if (sound.Age() == 1)
            sound.Delay(seconds);
    };
    for (AudioSource* source : sources)
        std::for_each(source->sounds.begin(), source->sounds.end(), delay);
    for (Loose& shot : loose)
        delay(shot.sound);
}

void Audio::PlayAt(AudioClip* clip, Vec3 position, float volume)
{
    if (!clip || !IsFinite(position) || !std::isfinite(volume))
        return;
    Note(*clip, nullptr);
    loose.push_back({{clip, Clamp01(volume), 1, false}, position});
}

void Audio::Note(AudioClip& clip, SceneObject* object)
{
    // Half of the list goes at once, as removing a single entry from the front for each new one
    // would move all the others every time.
    if (history.size() >= longestHistory)
        history.erase(history.begin(), history.begin() + longestHistory / 2);
    history.push_back({&clip, object, Time::FrameCount()});
}

Audio::Heard Audio::Hear(const AudioSource& source, const Listener& listener)
{
    float gain = source.mute ? 0 : source.volume * listenerVolume;
    if (source.output)
        gain *= source.output->Gain();
    const float blend = Clamp01(source.spatialBlend);
    // Turns the pan into a direction around the listener: 0 is straight ahead, and 1 is a quarter
    // turn, which gives an x of 1 and a z of 0.
    const float side = Clamp(source.pan, -1, 1) * Pi / 2;
    Vec3 direction{std::sin(side), 0, std::cos(side)};
    if (blend > 0) {
        const Vec3 way = source.transform->Position() - listener.position;
        const float distance = way.Length();
        // Only the spatial part fades with distance. At a blend of 0.5 and a distance gain of 0.2
        // the factor is 0.5 + 0.1 = 0.6.
        gain *= 1 - blend +
            blend * DistanceGain(source.rolloff, distance, source.minDistance, source.maxDistance);
        const Vec3 there = listener.fromWorld * way.Normalized();
        const Vec3 between = Lerp(direction, there, blend).Normalized();
        // The two directions may cancel each other out, or the source may be where the listener
        // is; a zero vector would point nowhere, so the panned one stays.
        direction = between == Vec3::Zero ? direction : between;
    }
    return {gain, direction, blend > 0 || source.pan != 0,
        listener.fromWorld * source.velocity * (source.dopplerLevel * blend),
        RadiusOf(source.spread * blend)};
}

Audio::Heard Audio::HearLoose(Vec3 position, const Listener& listener)
{
    const Vec3 way = position - listener.position;
    const float gain = DistanceGain(AudioRolloff::Logarithmic, way.Length(), 1, 500);
    const Vec3 there = listener.fromWorld * way.Normalized();
    // A shot at the very place of the listener has no direction and is heard from the front.
    return {gain * listenerVolume, there == Vec3::Zero ? Vec3::Forward : there, true};
}

void Audio::Want(Sound& sound, const Heard& heard, int priority)
{
    const float gain = std::min(heard.gain * sound.volume, 1.0f);
    // Written as a negation so that a gain that is not a number is refused too.
    if (sound.IsPaused() || sound.Pitch() == 0 || !(gain > 0)) {
        sound.voice.Release();
        return;
    }
    wishes.push_back({&sound,
        {gain, std::abs(sound.Pitch()), heard.direction, heard.velocity, heard.radius, sound.IsLooping()},
        heard.isMono || sound.clip->channels != 2, priority});
}

void Audio::Update()
{
    const Listener listener;
    wishes.clear();
    const auto hasEnded = [](Sound& sound) {
        if (!sound.HasEnded())
            return false;
        if (sound.clip)
            sound.voice.PlayOut();
        return true;
    };
    for (size_t i = 0; i < sources.size();) {
        AudioSource& source = *sources[i];
        // Has to happen before Want, as the wishes hold pointers to the sounds, which removing
        // would make invalid.
        std::erase_if(source.sounds, hasEnded);
        if (source.sounds.empty()) {
            source.isListed = false;
            // The next source moves to this index, so i isn't raised here.
            sources.erase(sources.begin() + ptrdiff_t(i));
            continue;
        }
        source.Follow(source.transform->Position() - listener.position);
        const Heard heard = Hear(source, listener);
        for (Sound& sound : source.sounds) {
            sound.Pitch(source.pitch); // Animations and events may have written the fields.
            sound.IsLooping(sound.isMain && source.loop);
            Want(sound, heard, source.priority);
        }
        ++i;
    }
    // Ended shots go before any wish points into this list.
    std::erase_if(loose, [&](Loose& shot) { return hasEnded(shot.sound); });
    for (Loose& shot : loose)
        Want(shot.sound, HearLoose(shot.position, listener), 128);
    GiveVoices();
}

void Audio::GiveVoices()
{
    Voices::BeginChanges();
    if (wishes.size() > Voices::most) {
        // Who has a voice keeps it against those who are hardly louder, or both would be broken off in turn.
        constexpr float advantage = 1.25f;
        const auto loudness = [](const Wish& wish) {
            return wish.settings.gain * (wish.sound->voice ? advantage : 1);
        };
        // Only splits the wishes into winners and losers, without sorting either. A lower number
        // is the higher priority, and loudness decides between equals: 0.5 with a voice counts as
        // 0.625 and beats a newcomer at 0.6.
        std::nth_element(
            wishes.begin(), wishes.begin() + Voices::most, wishes.end(), [&](const Wish& a, const Wish& b) {
                return a.priority != b.priority ? a.priority < b.priority : loudness(a) > loudness(b);
            });
        // The losers give up their voices before the winners below ask for new ones.
        for (size_t i = Voices::most; i < wishes.size(); ++i)
            wishes[i].sound->voice.Release();
        wishes.resize(Voices::most);
    }
    for (Wish& wish : wishes) {
        Sound& sound = *wish.sound;
        // A running voice can't be switched between mono and stereo by its settings, so it is
        // started anew.
        if (sound.voice && sound.voice.IsMono() == wish.isMono)
            sound.voice.Set(wish.settings);
        else
            sound.voice.Start(*sound.clip,
                {wish.isMono, sound.Pitch() < 0, sound.Age() <= 1 ? 0 : sound.Played()}, wish.settings);
    }
    Voices::EndChanges();
}

std::vector<Audio::Running> Audio::Sounding()
{
    std::vector<Running> running;
    const Listener listener;
    const auto add = [&](const Sound& sound, const Heard& heard, SceneObject* object) {
        // Sounds without a voice and those with a gain of 0 are listed as well, as only pause and
        // end are asked.
        if (!sound.IsPaused() && !sound.HasEnded())
            running.push_back({sound.clip, object, std::min(heard.gain * sound.volume, 1.0f), sound.Pitch(),
                float(sound.Position())});
    };
    for (const AudioSource* source : sources)
        for (const Sound& sound : source->sounds)
            add(sound, Hear(*source, listener), source->object);
    for (const Loose& shot : loose)
        add(shot.sound, HearLoose(shot.position, listener), nullptr);
    return running;
}

void Audio::Reset()
{
    loose.clear();
    history.clear();
    listenerVolume = 1;
    // The times go back together: a timeAway of 15 left over would keep the clock 15 seconds
    // behind.
    lastFrame = timeAway = frozenAt = 0;
    isFrozen = isThawing = false;
    Voices::Close();
}

}
