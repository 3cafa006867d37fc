#pragma once

#include <QString>

#include <array>
#include <concepts>
#include <optional>
#include <string_view>
#include <type_traits>

// Enumerations that are stored say how, in one line beside them:
//
//     enum class V2ProjectType { template_, fontPair, fontStyle };
//     constexpr auto rawTexts(V2ProjectType) { return std::array{"template", "fontPair", "fontStyle"}; }
//
//     enum class Quality { low = 1, high = 4 };
//     constexpr auto allCases(Quality) { return std::array{Quality::low, Quality::high}; }
//
// The first kind travels as text, the cases counting from 0; the second as the number that each case has. For an
// enumeration inside a class the line is a `friend constexpr` one, inside the class as well.

template <class E>
concept TextEnumeration = std::is_enum_v<E> && requires(E each) { rawTexts(each); };

template <class E>
concept NumberEnumeration = std::is_enum_v<E> && !TextEnumeration<E> && requires(E each) { allCases(each); };

template <TextEnumeration E>
inline constexpr auto rawTextsOf = rawTexts(E());

// Every case, in order.
template <class E>
    requires TextEnumeration<E> || NumberEnumeration<E>
constexpr auto casesOf() {
    if constexpr (NumberEnumeration<E>) {
        return allCases(E());
    } else {
        std::array<E, rawTextsOf<E>.size()> cases{};
        for (std::size_t i = 0; i < cases.size(); ++i)
            cases[i] = static_cast<E>(i);
        return cases;
    }
}

template <TextEnumeration E>
QString rawValue(E which) {
    return QString::fromUtf8(rawTextsOf<E>.at(static_cast<std::size_t>(which)));
}

template <TextEnumeration E>
std::optional<E> fromRawValue(QStringView text) {
    for (const E each : casesOf<E>()) {
        if (text == rawValue(each)) return each;
    }
    return std::nullopt;
}

template <NumberEnumeration E>
std::optional<E> fromRawValue(std::integral auto number) {
    for (const E each : casesOf<E>()) {
        if (std::cmp_equal(static_cast<std::underlying_type_t<E>>(each), number)) return each;
    }
    return std::nullopt;
}
