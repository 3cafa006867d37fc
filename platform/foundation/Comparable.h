#pragma once

#include <concepts>
#include <tuple>
#include <type_traits>
#include <utility>
#include <variant>

// Whether values of a type can really be compared. The containers of the standard library say so of themselves whatever
// they hold, and fail to compile when taken at their word.
template <class T>
constexpr bool isComparable = [] {
    if constexpr (!std::equality_comparable<T>) {
        return false;
    } else if constexpr (requires { typename T::value_type; }) {
        return std::is_same_v<typename T::value_type, T> || isComparable<typename T::value_type>;
    } else {
        return true;
    }
}();
template <class... T>
constexpr bool isComparable<std::tuple<T...>> = (isComparable<T> && ...);
template <class... T>
constexpr bool isComparable<std::variant<T...>> = (isComparable<T> && ...);
template <class First, class Second>
constexpr bool isComparable<std::pair<First, Second>> =
    isComparable<std::remove_const_t<First>> && isComparable<Second>;

template <class T>
bool differ(const T& one, const T& other) {
    if constexpr (isComparable<T>) {
        return !(one == other);
    } else {
        return true;
    }
}
