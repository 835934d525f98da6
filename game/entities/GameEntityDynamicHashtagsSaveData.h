#pragma once
#include "framework/saves/SaveData.h"
#include "game/Game.h"

namespace game {

class GameEntity;
class Hashtag;
class HashtagInstance;

/// The hashtags that a prop got in play, as its save keeps them. Who changes the prop's container tells the
/// change here; nothing here touches the container but `DoTo`.
class GameEntityDynamicHashtagsSaveData
{
public:
    struct DynamicHashtagSaveData
    {
        std::string name;
        std::shared_ptr<SaveData> data; ///< The very document of the live hashtag, or none.

        DESCRIBE(DynamicHashtagSaveData, void, (name, data))
    };

    std::vector<DynamicHashtagSaveData> hashtagSaveDatas;

    void Add(const Hashtag* hashtag, std::shared_ptr<SaveData> data = nullptr);
    void AddRange(const std::vector<Ref<Hashtag>>& hashtags);
    void AddInstances(const std::vector<std::shared_ptr<HashtagInstance>>& instances);
    /// Takes away the one that came last.
    void Remove(const Hashtag* hashtag);
    void RemoveRange(const std::vector<Ref<Hashtag>>& hashtags);
    void RemoveInstances(const std::vector<std::shared_ptr<HashtagInstance>>& instances);
    void RemoveCategoryOfHashtag(Hashtag* hashtag);
    bool Contains(const Hashtag* hashtag) const;

    /// Gives the prop all of them back. Those that the game no longer knows are skipped, and stay saved.
    void DoTo(GameEntity* entity);

    DESCRIBE(GameEntityDynamicHashtagsSaveData, void, (hashtagSaveDatas))
};

}
