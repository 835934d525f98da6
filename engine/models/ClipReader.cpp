/*
 * Turns one glTF animation into a clip whose values lie at even steps of time. ReadChannels picks
 * the channels that move an object with a path, and each becomes a Channel that can tell its value
 * at a given time. Read derives one start, length and frame count from the key times of all of
 * them, takes the cost from the budget, and samples every channel into the track of its object.
 * Channels of the same object share a track. Tracks that stand still are then cut to one value,
 * and last it is decided whether the clip loops.
 */
#include "engine/models/ClipReader.h"
#include "engine/models/Mirror.h"

namespace engine {

namespace {

// Keys that lie closer than this don't raise the rate: a clip of 2 seconds with keys 0.001 apart
// gets 120 steps, not 2000.
constexpr float finestStep = 1 / 60.0f;

/// One animated part of an object's pose: values at times.
class Channel
{
public:
    // Members are set in the order of their declaration, so `part` is ready when `values` asks for
    // it. It has to be this->part there, as the parameter has been moved from by then.
    Channel(const GltfFile& file, const nlohmann::json& sampler, uint32_t node, std::string part)
        : node(node),
          part(std::move(part)),
          kind(sampler.value("interpolation", "LINEAR")),
          times(file.Numbers(sampler.at("input"), 1)),
          values(file.Numbers(sampler.at("output"), this->part == "rotation" ? 4 : 3))
    {
        if (!std::is_sorted(times.numbers.begin(), times.numbers.end()))
            throw std::runtime_error("the times of an animation are out of order");
        // A cubic spline has three rows for each key, so 2 keys need 6 rows. At and Curved index
        // the values by key and rely on this.
        if (values.Count() != times.Count() * (kind == "CUBICSPLINE" ? 3 : 1))
            throw std::runtime_error("an animation has more times than values, or fewer");
    }

    // Before the first key and after the last one the nearest value holds. With keys at 0, 0.5 and
    // 1, time 0.75 gives next = 2, so it blends keys 1 and 2 with a share of 0.5.
    std::array<float, 4> At(float time) const
    {
        const std::vector<float>& t = times.numbers;
        const size_t next = std::upper_bound(t.begin(), t.end(), time) - t.begin();
        const size_t before = next ? next - 1 : 0, after = std::min(next, t.size() - 1);
        const float span = t[after] - t[before];
        // The span is 0 beyond either end, where both keys are the same one; the test avoids a
        // division by zero.
        const float share = span > 0 ? Clamp01((time - t[before]) / span) : 0;
        return kind == "CUBICSPLINE" ? Curved(before, after, span, share)
                                     : Straight(values[before], values[after], kind == "STEP" ? 0 : share);
    }

    const uint32_t node;
    const std::string part, kind;
    const GltfFile::Array times, values;

private:
    // A share of 0 gives exactly the first value, which is how At holds a STEP key until the next.
    std::array<float, 4> Straight(const float* a, const float* b, float share) const
    {
        // A quaternion and its negative are the same rotation. If the dot product is negative, the
        // second one is negated, or the blend would take the long way round.
        float dot = 0;
        for (size_t i = 0; i < values.width; ++i)
            dot += a[i] * b[i];
        const float side = values.width == 4 && dot < 0 ? -1.0f : 1.0f; // Rotations go the short way.
        std::array<float, 4> result{};
        for (size_t i = 0; i < values.width; ++i)
            result[i] = a[i] + (b[i] * side - a[i]) * share;
        return result;
    }

    // A row holds the slope towards the key, its value, and the slope behind it.
    std::array<float, 4> Curved(size_t before, size_t after, float span, float u) const
    {
        // The weights of a Hermite curve: at u = 0 just the earlier value counts, at u = 1 just
        // the later one. Halfway each value counts half, and the slopes count span / 8 and -span /
        // 8. Slopes are per second, hence the factor span.
        const float u2 = u * u, u3 = u2 * u;
        std::array<float, 4> result{};
        for (size_t i = 0; i < values.width; ++i)
            result[i] = (2 * u3 - 3 * u2 + 1) * values[before * 3 + 1][i] +
                span * (u3 - 2 * u2 + u) * values[before * 3 + 2][i] +
                (3 * u2 - 2 * u3) * values[after * 3 + 1][i] + span * (u3 - u2) * values[after * 3][i];
        return result;
    }
};

std::vector<Channel> ReadChannels(
    const GltfFile& file, const nlohmann::json& animation, const ClipReader::Paths& paths)
{
    std::vector<Channel> channels;
    const nlohmann::json& samplers = animation.at("samplers");
    for (const nlohmann::json& channel : animation.at("channels")) {
        const nlohmann::json& target = channel.at("target");
        const std::string part = target.at("path");
        if (!target.contains("node") || part == "weights")
            continue;
        const auto node = target["node"].get<uint32_t>();
        const auto sampler = channel.at("sampler").get<uint32_t>();
        // A node that doesn't exist is an error, while one that exists but has no path is quietly
        // left out below.
        if (node >= paths.size() || sampler >= samplers.size())
            throw std::runtime_error("an animation lacks its values or its object");
        if (paths[node])
            channels.emplace_back(file, samplers[sampler], node, part);
    }
    return channels;
}

// Adds frames + 1 values, so that both ends are included: 4 frames over 2 seconds are taken at 0,
// 0.5, 1, 1.5 and 2. With 0 frames there is a single value, at the beginning.
void Fill(BoneTrack& track, const Channel& channel, float begin, float length, int frames)
{
    for (int i = 0; i <= frames; ++i) {
        const auto value = channel.At(begin + (frames ? length * i / frames : 0));
        if (channel.part == "translation")
            track.positions.push_back(Mirror(value.data()));
        else if (channel.part == "rotation")
            track.rotations.push_back(MirrorRotation(value.data()));
        else
            track.scales.push_back({value[0], value[1], value[2]});
    }
}

// A list of equal values becomes one value.
template<class T>
void Shorten(std::vector<T>& frames)
{
    // In an empty list all_of calls nothing, so front() isn't touched, and the minimum keeps the
    // size at 0.
    if (std::all_of(frames.begin(), frames.end(), [&](const T& frame) { return frame == frames.front(); }))
        frames.resize(std::min<size_t>(frames.size(), 1));
}

bool ComesRound(const BoneTrack& track)
{
    // A list that Shorten has cut to one value passes, as its front is its back.
    auto isNear = [](const std::vector<Vec3>& frames) {
        return frames.empty() || Distance(frames.front(), frames.back()) < 1e-3f;
    };
    return isNear(track.positions) && isNear(track.scales) &&
        (track.rotations.empty() || Angle(track.rotations.front(), track.rotations.back()) < 0.5f);
}

// A movement that ends as it begins is meant to go on, unless the file says something else.
bool Loops(const AnimationClip& clip, const nlohmann::json& animation)
{
    // An explicit "loop" wins over the comparison of the ends, and may be a boolean or a number,
    // where 0 means no.
    if (const auto extras = animation.find("extras"); extras != animation.end())
        if (const auto loop = extras->find("loop"); loop != extras->end())
            return loop->is_boolean() ? loop->get<bool>() : loop->get<float>() != 0;
    return clip.length > 0 && std::all_of(clip.bones.begin(), clip.bones.end(), ComesRound);
}

}

AnimationClip* ClipReader::Read(const GltfFile& file, const GltfFile::Json& animation, const Paths& paths,
    const std::string& name, size_t& framesLeft)
{
    const std::vector<Channel> channels = ReadChannels(file, animation, paths);
    if (channels.empty())
        return nullptr;
    // The step starts at 1, so keys that lie 5 seconds apart still get about one frame a second.
    float begin = std::numeric_limits<float>::max(), end = 0, step = 1;
    for (const Channel& channel : channels) {
        const std::vector<float>& times = channel.times.numbers;
        begin = std::min(begin, times.front());
        end = std::max(end, times.back());
        // Equal times are passed over; their difference of 0 would force the finest step on the
        // whole clip.
        for (size_t i = 1; i < times.size(); ++i)
            if (times[i] > times[i - 1])
                step = std::min(step, times[i] - times[i - 1]);
    }
    // Exporters space their keys evenly, and then these are just the frames of the file.
    const float length = std::max(end - begin, 0.0f);
    // Rounding makes up for inexact floats: 2 seconds of keys a thirtieth apart are 60 frames,
    // even if the division gives slightly less.
    const float frames = std::round(length / std::max(step, finestStep));
    // Each channel costs its frames and one more, so 60 frames in 3 channels take 183. Doubles
    // can't wrap around here, and the negated test below refuses NaN as well, before anything is
    // cast or created.
    const double wanted = (double(frames) + 1) * double(channels.size());
    if (!(wanted <= double(framesLeft)))
        throw std::runtime_error("its animations are too long");
    framesLeft -= static_cast<size_t>(wanted);

    return Create<AnimationClip>(name, [&](AnimationClip& clip) {
        clip.length = length;
        clip.boneFrames = static_cast<int>(frames);
        // Holds places in clip.bones instead of pointers, since the list may move in memory as it
        // grows.
        std::map<uint32_t, size_t> tracks;
        for (const Channel& channel : channels) {
            const auto [place, isNew] = tracks.try_emplace(channel.node, clip.bones.size());
            if (isNew)
                clip.bones.emplace_back().path = *paths[channel.node];
            Fill(clip.bones[place->second], channel, begin, length, clip.boneFrames);
        }
        for (BoneTrack& track : clip.bones) {
            Shorten(track.positions);
            Shorten(track.rotations);
            Shorten(track.scales);
        }
        clip.loop = Loops(clip, animation);
    });
}

}
