#pragma once
#include "engine/ui/layout/Layout.h"

namespace engine {

/// Makes its rectangle as large as what is in it would like, as the content of a scrolled view needs.
class SizeFitter : public LayoutRule
{
public:
    bool fitWidth = false, fitHeight = true;

    bool FitWidth() const { return fitWidth; }
    void FitWidth(bool value);
    bool FitHeight() const { return fitHeight; }
    void FitHeight(bool value);

protected:
    void Arrange(int axis) override;

    DESCRIBE(SizeFitter, LayoutRule, (fitWidth, fitHeight), ((void(bool))FitWidth, (void(bool))FitHeight))
};

enum class AspectRule
{
    None,
    HeightFollowsWidth,
    WidthFollowsHeight
};
DESCRIBE_ENUM(AspectRule, None, HeightFollowsWidth, WidthFollowsHeight)

/// Keeps the width of its rectangle so many times its height.
class AspectFitter : public LayoutRule
{
public:
    AspectRule rule = AspectRule::HeightFollowsWidth;
    float ratio = 1;

    AspectRule Rule() const { return rule; }
    void Rule(AspectRule value);
    float Ratio() const { return ratio; }
    void Ratio(float value);

protected:
    void Arrange(int axis) override;
    bool HasChanged() const override;
    void Remember() override;

private:
    Vec2 seenSize{-1, -1};

    DESCRIBE(AspectFitter, LayoutRule, (rule, ratio), ((void(AspectRule))Rule, (void(float))Ratio))
};

}
