/*
 * Holds a number as decimal digits and writes it in plain, named or pattern formats. The value is
 * 0.digits times ten to the power `point`: 12.5 has the digits 125, count 3 and point 2. Trailing
 * zeros are dropped and zero stores no digits. Formats with a set number of decimals round a copy,
 * then read it by powers of ten through Digit.
 */
#include "engine/text/Decimal.h"
#include "engine/text/Format.h"
#include <charconv>
#include <cmath>

namespace engine {

Decimal::Decimal(float value) { TakeReal(value); }
Decimal::Decimal(double value) { TakeReal(value); }

Decimal::Decimal(int64_t value) : isNegative(value < 0)
{
    // Negating after the cast also works for the smallest int64_t, whose magnitude has no signed
    // form.
    TakeInteger(value < 0 ? -static_cast<uint64_t>(value) : static_cast<uint64_t>(value));
}

Decimal::Decimal(uint64_t value) { TakeInteger(value); }

// Keeps the type of the number, because the shortest digits depend on it: 0.1f gives 1, but
// widened to double it would give 10000000149011612.
template<class Number>
void Decimal::TakeReal(Number value)
{
    if (!std::isfinite(value)) {
        special = std::isnan(value) ? "NaN" : value > 0 ? "Infinity" : "-Infinity";
        return;
    }
    if (value == 0)
        return;
    isNegative = value < 0;

    char text[32];
    const char* end =
        std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::scientific).ptr;
    const char* letter = std::find(static_cast<const char*>(text), end, 'e');
    for (const char* c = text; c != letter; ++c)
        if (*c != '.')
            digits[count++] = *c;
    // from_chars knows no plus sign.
    std::from_chars(letter[1] == '+' ? letter + 2 : letter + 1, end, point);
    // Scientific text has one digit before its point and 0.digits has none, so 1.25e+01 gives
    // point 2.
    ++point;
}

void Decimal::TakeInteger(uint64_t magnitude)
{
    isInteger = true;
    if (magnitude == 0)
        return;
    // 1200 first gets count and point 4; dropping its zeros leaves the digits 12 and point 4.
    count = point = int(std::to_chars(digits, digits + sizeof digits, magnitude).ptr - digits);
    while (digits[count - 1] == '0')
        --count;
}

/// Halves go away from zero.
void Decimal::Round(int decimals)
{
    // Index of the first digit to go. For 12.5 without decimals it is 2, where the 5 rounds up to
    // 13. Below 0, the number is under a tenth of the last place and becomes zero.
    const int kept = point + decimals;
    if (kept >= count)
        return;
    const bool isUp = kept >= 0 && digits[kept] >= '5';
    count = std::max(kept, 0);
    if (isUp) {
        // Nines carry over: 9.96 with one decimal loses both nines and becomes the digit 1 with
        // point 2, which is 10.
        while (count > 0 && digits[count - 1] == '9')
            --count;
        if (count > 0) {
            ++digits[count - 1];
        } else {
            digits[count++] = '1';
            ++point;
        }
    }
    while (count > 0 && digits[count - 1] == '0')
        --count;
    // Dropping the sign makes -0.004 with two decimals 0.00, not -0.00.
    if (IsZero()) {
        point = 0;
        isNegative = false;
    }
}

char Decimal::Digit(int power) const
{
    // Power 0 is the ones and -1 the tenths. In 12.5, power 0 gives index 1, the 2; places outside
    // the stored digits read as 0.
    const int index = point - 1 - power;
    return index >= 0 && index < count ? digits[index] : '0';
}

// Cuts off what lies beyond `decimals`, so callers round first or ask for as many as there are.
void Decimal::AppendFixed(std::string& text, int minimumDigits, int decimals, bool inThousands) const
{
    if (isNegative)
        text += '-';
    for (int power = std::max(point, minimumDigits) - 1; power >= 0; --power) {
        text += Digit(power);
        if (inThousands && power > 0 && power % 3 == 0)
            text += ',';
    }
    if (decimals > 0)
        text += '.';
    for (int i = 1; i <= decimals; ++i)
        text += Digit(-i);
}

void Decimal::AppendTo(std::string& text) const
{
    constexpr int SmallestPlain = -4, LargestPlain = 15;
    if (special) {
        text += special;
    } else if (isInteger || (point >= SmallestPlain && point <= LargestPlain)) {
        AppendFixed(text, 1, std::max(count - point, 0), false);
    } else {
        if (isNegative)
            text += '-';
        text += digits[0];
        if (count > 1)
            text.append(1, '.').append(digits + 1, count - 1);
        const int exponent = point - 1;
        text += exponent < 0 ? "e-" : "e+";
        if (std::abs(exponent) < 10)
            text += '0';
        char buffer[8];
        text.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, std::abs(exponent)).ptr);
    }
}

void Decimal::AppendTo(std::string& text, std::string_view format) const
{
    if (format.empty() || special)
        return AppendTo(text);

    // Setting this bit makes a capital letter small, so F2 means f2.
    const char letter = char(format[0] | 0x20);
    const bool isNamed =
        letter >= 'a' && letter <= 'z' && format.find_first_not_of("0123456789", 1) == format.npos;
    if (!isNamed)
        return AppendPattern(text, format);

    if (format.size() > 3)
        throw FormatError("Too many digits in the number format " + std::string(format));
    // Stays -1 if no digits follow the letter.
    int size = -1;
    std::from_chars(format.data() + 1, format.data() + format.size(), size);
    const int decimals = size < 0 ? 2 : size;

    Decimal rounded = *this;
    // Here the size is the least number of digits: d3 writes 7 as 007. With a number not made from
    // an integer, d ends at the error below.
    if (letter == 'd' && isInteger) {
        AppendFixed(text, std::max(size, 1), 0, false);
    } else if (letter == 'f' || letter == 'n') {
        rounded.Round(decimals);
        rounded.AppendFixed(text, 1, decimals, letter == 'n');
    } else if (letter == 'p') {
        // Moving the point multiplies by 100 without loss: 0.125 becomes 12.50%.
        if (!IsZero())
            rounded.point += 2;
        rounded.Round(decimals);
        rounded.AppendFixed(text, 1, decimals, false);
        text += '%';
    } else {
        throw FormatError("Unknown number format " + std::string(format));
    }
}

namespace {

/// What the digit places of one pattern ask for.
struct Places
{
    int integers = 0, forcedIntegers = 0;
    int decimals = 0, forcedDecimals = 0;

    explicit Places(std::string_view pattern)
    {
        bool isAfterPoint = false;
        for (char c : pattern) {
            if (c == '.')
                isAfterPoint = true;
            if (c != '0' && c != '#')
                continue;
            if (isAfterPoint) {
                ++decimals;
                if (c == '0')
                    forcedDecimals = decimals;
            } else {
                ++integers;
                if (c == '0' || forcedIntegers > 0)
                    ++forcedIntegers;
            }
        }
    }
};

} // namespace

void Decimal::AppendPattern(std::string& text, std::string_view format) const
{
    // Sections for positive, negative and zero, parted by semicolons; missing ones stay empty.
    std::string_view patterns[3];
    for (std::string_view& pattern : patterns) {
        const size_t end = std::min(format.find(';'), format.size());
        pattern = format.substr(0, end);
        format.remove_prefix(std::min(end + 1, format.size()));
    }
    if (patterns[0].find_first_of("0#") == std::string_view::npos)
        throw FormatError("Unknown number format " + std::string(patterns[0]));

    std::string_view pattern = isNegative && !patterns[1].empty() ? patterns[1] : patterns[0];
    Decimal rounded = *this;
    rounded.Round(Places(pattern).decimals);
    // Decided after rounding, so -0.001 in "0.00" gets no minus.
    if (rounded.IsZero())
        pattern = patterns[2].empty() ? patterns[0] : patterns[2];
    else if (isNegative && patterns[1].empty())
        text += '-';

    const Places places(pattern);
    // 12.5 is written as 12.5 in "0.0#" but as 12.50 in "0.00".
    const int decimals = std::max(rounded.count - rounded.point, places.forcedDecimals);
    int power = std::max(rounded.point, places.forcedIntegers) - 1;
    int placesLeft = places.integers;
    bool isAfterPoint = false;
    for (char c : pattern) {
        if (c == '.' && !isAfterPoint) {
            isAfterPoint = true;
            // Writes something only if no digit place came before the point, as in ".00".
            for (; power >= 0; --power)
                text += rounded.Digit(power);
            if (decimals > 0 && places.decimals > 0)
                text += '.';
        } else if (c != '0' && c != '#') {
            text += c;
        } else if (isAfterPoint) {
            if (-power <= decimals)
                text += rounded.Digit(power);
            --power;
        } else {
            // The first place takes all digits that have no place of their own.
            --placesLeft;
            // 1234 in "00" writes 123 at the first place and 4 at the second. 7 in "000" starts at
            // power 2 and gives 007.
            for (; power >= placesLeft; --power)
                text += rounded.Digit(power);
        }
    }
}

} // namespace engine
