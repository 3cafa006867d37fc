#pragma once

#include "platform/foundation/RawValue.h"

#include <algorithm>
#include <initializer_list>

// What stands for each case of an enumeration. The compiler refuses a table in which a case is missing or comes twice:
//
//     constexpr CaseTable<Weather, const char*> symbols{{sun, "sun.max"}, {rain, "cloud.rain"}};
//     symbols[sun]
template <class Case, class Value>
class CaseTable {
public:
    struct Row {
        Case which;
        Value value;
    };

    consteval CaseTable(std::initializer_list<Row> given) {
        for (const Case each : casesOf<Case>()) {
            if (std::ranges::count(given, each, &Row::which) != 1) throw "Each case needs one row.";
        }
        std::ranges::copy(given, rows.begin());
    }

    constexpr const Value& operator[](Case which) const {
        const auto row = std::ranges::find(rows, which, &Row::which);
        return rows.at(std::size_t(row - rows.begin())).value;
    }

    constexpr auto begin() const { return rows.begin(); }
    constexpr auto end() const { return rows.end(); }

private:
    std::array<Row, casesOf<Case>().size()> rows{};
};
