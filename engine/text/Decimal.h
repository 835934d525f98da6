#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

/// A number as the shortest decimal digits that read back, so that it is rounded as people see it.
class Decimal
{
public:
    explicit Decimal(float value);
    explicit Decimal(double value);
    explicit Decimal(int64_t value);
    explicit Decimal(uint64_t value);

    /// Plain where that is short enough, else with an exponent.
    void AppendTo(std::string& text) const;
    /// By a number format such as f2 or +0.0#; throws FormatError when there is none of that name.
    void AppendTo(std::string& text, std::string_view format) const;

private:
    template<class Number>
    void TakeReal(Number value);
    void TakeInteger(uint64_t magnitude);

    bool IsZero() const { return count == 0; }
    void Round(int decimals);
    /// The digit at a power of ten.
    char Digit(int power) const;
    void AppendFixed(std::string& text, int minimumDigits, int decimals, bool inThousands) const;
    void AppendPattern(std::string& text, std::string_view pattern) const;

    // The value is 0.DIGITS times ten to the power of `point`, with no zeros at either end.
    char digits[24];
    int count = 0;
    int point = 0;
    bool isNegative = false;
    bool isInteger = false;
    const char* special = nullptr;
};

} // namespace engine
