#pragma once
#include "framework/wiring/SerializableDictionary.h"
#include "game/Game.h"

namespace game {

/// Lets code name content by the values of an enumeration, while designers choose what stands behind each:
///     dict: {keys: [Star, Heart], values: [effects/star, effects/heart]}
/// The value is written as it is stored: `Ref<Hashtag>`, `LocalizedText`. `EnumIdEmFxDict` shows a whole one.
template<class Enum, class Value>
class EnumIdObjectDict : public DataAsset
{
public:
    using Id = Enum;
    using Dict = SerializableEnumKeyDictionary<Enum, Value>;

    Dict dict;

    EnumIdObjectDict() { static_cast<void>(isDictRegistered); }

    const std::vector<Enum>& Keys() const { return dict.keys; }
    const std::vector<Value>& Values() const { return dict.values; }
    /// None or empty where the key has no entry.
    Value Find(Enum key) const { return dict.Get(key); }

private:
    // A class made of a template has no file in which it is at home.
    static inline const bool isDictRegistered = Register<Dict, true>();

    DESCRIBE(EnumIdObjectDict, DataAsset, (dict), (Keys))
};

}
