#include "Vantile/store/withChanges.h"

#include <algorithm>
#include <vector>

namespace {

bool areAll(Value::Kind kind, std::initializer_list<const Value*> values) {
    return std::ranges::all_of(values, [kind](const Value* value) { return value->kind() == kind; });
}

bool has(const Value& object, std::string_view key) {
    return std::ranges::any_of(object.members(), [key](const auto& member) { return member.key.utf8() == key; });
}

Value object(const Value& stored, const Value& read, const Value& now) {
    std::vector<Value::Member> members;
    for (const auto& [key, value] : now.members()) {
        const std::string_view name = key.utf8();
        members.push_back({key, has(stored, name) ? withChanges(stored[name], read[name], value) : value});
    }
    for (const auto& member : stored.members()) {
        const std::string_view name = member.key.utf8();
        if (!has(read, name) && !has(now, name)) members.push_back(member);
    }
    return Value::object(members);
}

Value list(const Value& stored, const Value& read, const Value& now) {
    const auto before = read.entries();
    std::vector<Value> entries;
    for (const Value& entry : now.entries()) {
        const std::string_view id = entry["id"].utf8();
        const auto known = std::ranges::find_if(before, [id](const Value& each) { return each["id"].utf8() == id; });
        const Value* source = id.empty() || known == before.end() ? nullptr : &stored.entries()[known - before.begin()];
        const bool isSame = source && (*source)["id"].utf8() == id;
        entries.push_back(isSame ? withChanges(*source, *known, entry) : entry);
    }
    return Value::list(entries);
}

} // namespace

Value withChanges(const Value& stored, const Value& read, const Value& now) {
    if (now == read) return stored;
    if (areAll(Value::Kind::object, {&stored, &read, &now})) return object(stored, read, now);
    const bool areLists = areAll(Value::Kind::list, {&stored, &read, &now});
    return areLists && stored.entries().size() == read.entries().size() ? list(stored, read, now) : now;
}
