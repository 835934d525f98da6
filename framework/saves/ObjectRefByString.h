// Objects that are stored by a text of their own. A kind says how the two turn into each other:
//     struct Prizes : SerializableObjectListByStrings<Ref<Prize>> { ... };
#pragma once
#include "framework/Framework.h"

namespace framework {

template<class T>
class ObjectRefByString
{
public:
    virtual ~ObjectRefByString() = default;
    virtual std::string ObjectRefToString(const T& object) const = 0;
    // Has to undo `ObjectRefToString`, since the text is all that is written of an object.
    virtual T StringToObjectRef(const std::string& key) const = 0;
};

template<class T>
class SerializableObjectListByStrings : public ObjectRefByString<T>
{
public:
    std::vector<T> objects;
    std::vector<std::string> keys;

    void OnBeforeSerialize()
    {
        keys.clear();
        // `this->` is needed because the base depends on T; the bare name would not be found
        // there.
        for (const T& object : objects)
            keys.push_back(this->ObjectRefToString(object));
    }
    void OnAfterDeserialize()
    {
        // Emptied first, so that reading twice does not double the list. The order of the keys
        // becomes the order of the objects.
        objects.clear();
        for (const std::string& key : keys)
            objects.push_back(this->StringToObjectRef(key));
    }

    DESCRIBE(SerializableObjectListByStrings, void, (keys))
};

template<class T>
class SerializableObjectRefByString : public ObjectRefByString<T>
{
public:
    T object{};
    std::string key;

    // The object leads when writing: a key set by hand is overwritten here.
    void OnBeforeSerialize() { key = this->ObjectRefToString(object); }
    void OnAfterDeserialize() { object = this->StringToObjectRef(key); }

    DESCRIBE(SerializableObjectRefByString, void, (key))
};

}
