#pragma once

#include "platform/foundation/Published.h"

#include <algorithm>
#include <functional>

// The object of which a property is a member.
struct PropertyOwner : private AnyProperty {
    static Ref<Object> of(const AnyProperty& property) { return (property.*&PropertyOwner::keepOwner)(); }
};

// A value that a view shows and changes, but that lives elsewhere.
template <class T>
class Binding {
public:
    // A Published is its own binding; its object lives as long as the binding.
    Binding(Published<T>& property)
        : Binding([&property, owner = PropertyOwner::of(property)] { return property.get(); },
                  [&property, owner = PropertyOwner::of(property)](const T& next) { property = next; }) {}
    Binding(std::function<T()> read, std::function<void(const T&)> write)
        : read(std::move(read))
        , write(std::move(write)) {}
    static Binding constant(const T& value) {
        return Binding([value] { return value; }, [](const T&) {});
    }

    T get() const { return read(); }
    void set(const T& next) const { write(next); }

    // One member of a struct.
    template <class Member, class Whole = T>
    Binding<Member> operator[](Member Whole::* member) const {
        return Binding<Member>([binding = *this, member] { return binding.get().*member; },
                               [binding = *this, member](const Member& next) {
                                   T whole = binding.get();
                                   whole.*member = next;
                                   binding.set(whole);
                               });
    }

    // The element of a list with this id, wherever it stands by then. Once it is gone, `fallback` is read and nothing
    // is written.
    template <class List = T, class Element = typename List::value_type, class Id = decltype(Element::id)>
    Binding<Element> element(const Id& id, const Element& fallback) const {
        const auto isIt = [id](const Element& element) { return element.id == id; };
        return Binding<Element>(
            [binding = *this, isIt, fallback] {
                const T all = binding.get();
                const auto found = std::find_if(all.begin(), all.end(), isIt);
                return found == all.end() ? fallback : *found;
            },
            [binding = *this, isIt](const Element& next) {
                T all = binding.get();
                const auto found = std::find_if(all.begin(), all.end(), isIt);
                if (found == all.end()) return;
                *found = next;
                binding.set(all);
            });
    }

private:
    std::function<T()> read;
    std::function<void(const T&)> write;
};
