// The PlayStation 4's trophies and its user. This build is without them.
#pragma once
#include "game/Game.h"

namespace game {

/// Toolbox.
class PS4NPToolkitProxy : public Component
{
public:
    struct AgeRestrictionByCountry
    {
        std::string countryCode = "us";
        int age = 10;

        DESCRIBE(AgeRestrictionByCountry, void, (countryCode, age))
    };

    int defaultAgeRestriction = 0; ///< 0 for a game with nothing online.
    std::vector<AgeRestrictionByCountry> ageRestrictionByCountries;
    bool trophyEnabled = true;
    bool logInfo = false;

    /// The newest.
    static PS4NPToolkitProxy* Instance() { return instance; }
    // False while there is no instance, so callers needn't check for one first.
    static bool InstanceLogInfo() { return instance && instance->logInfo; }
    static int ActiveUserId() { return -1; }
    static void UnlockTrophy(int /*trophyId*/) {}

    // UnlockTrophy is static and doesn't consult this flag.
    bool TrophyEnabled() const { return trophyEnabled; }
    void TrophyEnabled(bool value) { trophyEnabled = value; }

    // The newest component wins. The old one is named in the warning before it is destroyed, and
    // only then does this one take its place. Destroy is given the component here, not the object
    // it sits on.
    void OnCreate() override
    {
        if (instance) {
            Log::Warning(
                this, "Only one instance is allowed for {0}. Destroy {1}", "PS4NPToolkitProxy", instance);
            Destroy(instance);
        }
        instance = this;
    }

private:
    static inline Ref<PS4NPToolkitProxy> instance;

    // TrophyEnabled is both a getter and a setter; the cast picks the setter, which takes a bool.
    DESCRIBE(PS4NPToolkitProxy, Component,
        (defaultAgeRestriction, ageRestrictionByCountries, trophyEnabled, logInfo),
        ((void(bool))TrophyEnabled))
};

class PSSinglePlayerEngager
{
public:
    static int ActiveUserId() { return -1; }
};

}
