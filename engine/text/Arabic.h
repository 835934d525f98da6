#pragma once
#include <string>
#include <string_view>

namespace engine {

/// Joins Arabic letters and puts them in the order in which they are drawn from left to right. Rich-text tags
/// and format places ({0}) stay as written, so the result can still be filled; digits keep their shape on
/// request.
std::string ShapeArabic(std::string_view text, bool keepDigits);

} // namespace engine
