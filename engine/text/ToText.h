#pragma once
#include "engine/maths/Bounds.h"
#include "engine/maths/Color.h"
#include "engine/maths/Quat.h"
#include "engine/maths/Rect.h"
#include "engine/maths/Vector.h"
#include <concepts>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

/// `ToText(value)` is how any value reads in texts, logs and saved identifiers; never an address.
/// A type joins in by a member `std::string ToString() const`, which wins, or by an overload of ToText in its
/// own namespace. A whole family of types, such as all enumerations, specialises TextForm.
template<class T>
struct TextForm;

template<class T>
concept HasToString = std::convertible_to<decltype(std::declval<const T&>().ToString()), std::string>;
template<class T>
concept HasTextForm = !HasToString<T> && sizeof(decltype(TextForm<T>::Of(std::declval<const T&>()))) > 0;
template<class T>
concept Listed = !HasToString<T> && !HasTextForm<T> && !std::convertible_to<const T&, std::string_view> &&
    sizeof(*std::declval<const T&>().begin()) > 0;
template<class T>
concept Class = std::is_class_v<T>;
template<class T>
concept Character = std::same_as<T, char>;
template<class T>
concept Integer = std::integral<T> && !std::same_as<T, bool> && !Character<T>;

/// The shortest digits that read back: 3, 0.5, 100000, 1e+20.
std::string ToText(float value);
std::string ToText(double value);
std::string ToText(const Vec2& value);
std::string ToText(const Vec3& value);
std::string ToText(const Vec4& value);
std::string ToText(const Vec2Int& value);
/// As Euler degrees.
std::string ToText(const Quat& value);
std::string ToText(const Color& value);
std::string ToText(const Color32& value);
/// Corner and size.
std::string ToText(const Rect& value);
/// Centre and extents.
std::string ToText(const Bounds& value);
inline std::string ToText(std::string_view value) { return std::string(value); }
inline std::string ToText(std::nullptr_t) { return {}; }

// Templates, so that pointers and enumerations don't slip in as numbers.
template<std::same_as<bool> T>
std::string ToText(T value)
{
    return value ? "True" : "False";
}
template<Character T>
std::string ToText(T value)
{
    return std::string(1, value);
}
template<Integer T>
std::string ToText(T value)
{
    return std::to_string(value);
}

template<HasToString T>
std::string ToText(const T& value)
{
    return value.ToString();
}
template<HasTextForm T>
std::string ToText(const T& value)
{
    return TextForm<T>::Of(value);
}

template<class T>
std::string ToText(const std::optional<T>& value);
template<class T>
std::string ToText(const std::shared_ptr<T>& value);
template<Class T>
std::string ToText(const T* value);

template<Listed T>
std::string ToText(const T& list)
{
    std::string text;
    bool isFirst = true;
    for (const typename T::value_type& element : list) {
        if (!isFirst)
            text += ", ";
        isFirst = false;
        text += ToText(element);
    }
    return text;
}

template<class T>
std::string ToText(const std::optional<T>& value)
{
    return value ? ToText(*value) : std::string();
}
template<class T>
std::string ToText(const std::shared_ptr<T>& value)
{
    return value ? ToText(*value) : std::string();
}
template<Class T>
std::string ToText(const T* value)
{
    return value ? ToText(*value) : std::string();
}

} // namespace engine
