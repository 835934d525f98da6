#pragma once
#include "engine/data/Asset.h"

namespace engine {

/// The name of a part that outlives the error of its file, and is then found in place of every part of its
/// kind. So one damaged model or sound is one line in the log, and the scenes that use it still load.
inline constexpr std::string_view standInPart = "*";

/// The file behind an asset's path is there but damaged, which the log has told: what refers to it isn't
/// wrong.
bool IsDamaged(std::string_view path);

/// Tells that an asset is missing, unless the file in which it should be is damaged. Of a file that is still
/// being read this is known only at its end.
void AddMissing(FileErrors& errors, const YamlNode& where, std::string_view path, const std::string& message);

}
