#pragma once
#include "engine/rendering/Quality.h"
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Base of what depends on the quality of the picture: told when it appears and whenever the level
/// changes.
class QualityLevelChangeAwared : public Component
{
public:
    virtual void UpdateByQualityLevel(int qualityLevel) = 0;

    void OnEnable() override
    {
        UpdateByQualityLevel(Quality::Level());
        Quality::Changed.Add(this, &QualityLevelChangeAwared::OnQualityChanged);
    }
    void OnDisable() override { Quality::Changed.Remove(this, &QualityLevelChangeAwared::OnQualityChanged); }

private:
    void OnQualityChanged(int, int level) { UpdateByQualityLevel(level); }

    DESCRIBE(QualityLevelChangeAwared, Component, ())
};

}
