/*
 * Setters that have the layout run again only when a value really changes; switching the component
 * on or off marks too, since its lengths and ignoreLayout then begin or cease to count.
 */
#include "engine/ui/layout/LayoutElement.h"
#include "engine/ui/layout/Layout.h"

namespace engine {

void LayoutElement::IgnoreLayout(bool value)
{
    if (ignoreLayout == value)
        return;
    ignoreLayout = value;
    Layout::Mark(*transform);
}

void LayoutElement::Minimum(Vec2 value)
{
    if (minimum == value)
        return;
    minimum = value;
    Layout::Mark(*transform);
}

void LayoutElement::Preferred(Vec2 value)
{
    if (preferred == value)
        return;
    preferred = value;
    Layout::Mark(*transform);
}

void LayoutElement::OnEnable() { Layout::Mark(*transform); }
void LayoutElement::OnDisable() { Layout::Mark(*transform); }

}
