#pragma once
#include "engine/inspector/Controls.h"

namespace engine {

/// A column of rows, of which those are shown that fit; the wheel moves it.
class Rows
{
public:
    Rows(Rect place, int& first) : place(place), first(first) {}

    /// The place of the next row, unless it is out of sight.
    std::optional<Rect> Next();
    int Count() const { return count; }
    /// Moves the column so that the last row asked for can be seen in the next frame.
    void Reveal() { revealed = count - 1; }
    /// After the last row. Gives the height that the rows take.
    float End();

private:
    int Fitting() const { return static_cast<int>(place.height / Controls::RowHeight()); }

    Rect place;
    int& first;
    int count = 0, revealed = -1;
};

}
