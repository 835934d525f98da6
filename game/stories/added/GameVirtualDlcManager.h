#pragma once
#include "game/Game.h"

namespace game {

class GameDlcAsset;

/// What one download brings. Those below the resources folder "DLCs" are in the game.
class GameDlcPackage : public DataAsset
{
public:
    std::vector<Ref<Asset>> assets;

    DESCRIBE(GameDlcPackage, DataAsset, (assets))
};

/// Puts all added content into the stories when a scene asks for it. It outlives scenes, until a newer one
/// comes.
class GameVirtualDlcManager : public Component
{
public:
    static constexpr const char* MessageReadyStateChanged = "game_virtual_dlc_ready_channged";

    bool logInfo = false;

    static GameVirtualDlcManager* Instance() { return instance; }
    static void Instance(GameVirtualDlcManager* value) { instance = value; }

    bool IsReady() const { return isReady; }
    void IsReady(bool value);
    const std::vector<Ref<GameDlcAsset>>& GameDlcAssets() const { return gameDlcAssets; }
    /// Takes back what it added before, and adds all that is there now.
    void Refresh();

    void OnCreate() override;

private:
    void Add(const GameDlcPackage& package);

    static inline Ref<GameVirtualDlcManager> instance;
    bool isReady = false;
    std::vector<Ref<GameDlcAsset>> gameDlcAssets;

    DESCRIBE(GameVirtualDlcManager, Component, (logInfo), (Refresh, (bool() const)IsReady, GameDlcAssets))
};

}
