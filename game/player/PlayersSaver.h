#pragma once
#include "framework/saves/Savable.h"
#include "framework/wiring/SerializableDictionary.h"
#include "game/Game.h"

namespace game {

class Player;

/// Keeps in the story's save what has become of the players' heads, hands and feet, and gives it back to them
/// when it is made.
class PlayersSaver : public Component
{
public:
    /// The living documents of what one player wears, by the names of their merchandise.
    struct PlayerData : SerializableDictionary<std::string, std::shared_ptr<SaveData>>
    {
        void SaveFor(const Player& player);
        void LoadTo(const Player& player) const;

        DESCRIBE(PlayerData, SerializableDictionary, ())
    };
    struct PlayerDatas
    {
        std::vector<PlayerData> datas; ///< In the order of the players.

        void Load() const;

        DESCRIBE(PlayerDatas, void, (datas))
    };

    static std::shared_ptr<SavableJsonObject<PlayerDatas>> PlayerDatasSaver();
    void Save();

    void OnCreate() override;

private:
    DESCRIBE(PlayersSaver, Component, (), (Save))
};

}
