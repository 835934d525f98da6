#pragma once
#include "engine/audio/AudioClip.h"
#include "game/Game.h"

namespace game {

/// Turns sounds into WAV files of integer PCM and back.
namespace WavUtility {

/// With 16 bits a sample.
std::vector<uint8_t> FromAudioClip(const AudioClip& clip);
/// Reads 8, 16, 24 and 32 bits, where the data chunk follows the format chunk. Throws at anything else.
AudioClip* ToAudioClip(std::span<const uint8_t> fileBytes, std::string name);
/// Empty, with a warning, for an unknown one.
std::string_view FormatCode(uint16_t code);

}

}
