#pragma once

#include <QString>

#include <cstdint>
#include <optional>

enum class Sign { WhenNegative, Always };

// The same everywhere, for data and for technical values.
QString fixed(double number, int decimals, Sign sign = Sign::WhenNegative);
// The fewest digits that read back as the same number, never with an exponent: "12.0", "0.35".
QString shortest(double number);
// Takes the whole text or nothing; "nan" and "inf" are no numbers.
std::optional<double> numberFromText(QStringView text);

// In the person's language.
QString wholeNumberText(double number);                             // "1235"
QString decimalText(double number, int decimals);                   // "1,234.5"
QString percentText(double fraction);                               // "50%"
QString compactText(double number, Sign sign = Sign::WhenNegative); // "12K"
QString secondsText(double seconds, int decimals);                  // "3.50s"
QString durationText(double seconds);                               // "05:00", hours counted as minutes
QString fileSizeText(std::int64_t bytes);                           // "1.6 MB"
