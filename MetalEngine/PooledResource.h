#pragma once

#include "MetalEngine/MetalEngineSubjectContext.h"

#include <array>

using namespace Qt::StringLiterals;

// Three textures or buffers of a kind, so that frames may overlap. Who takes one has it for that frame.
template <class Resource>
class PooledResource final : public Object {
public:
    // `make_` makes one.
    template <class Make>
    explicit PooledResource(Make makeOne) {
        for (Ref<Entry>& entry : entries)
            entry = make<Entry>(makeOne());
    }

    // Nothing when all are in use.
    Ref<MetalEnginePlaceholder<Ref<Resource>>> get(MetalEngineSubjectContext& context) const {
        for (const Ref<Entry>& entry : entries) {
            if (!entry->value || std::exchange(entry->isInUse, true)) continue;
            context.freeOnCompletion(entry);
            return make<MetalEnginePlaceholder<Ref<Resource>>>(entry->value);
        }
        print(u"PooledResource: all are in use"_s);
        return nullptr;
    }

private:
    struct Entry final : MetalEngineResource {
        explicit Entry(const Ref<Resource>& value)
            : value(value) {}
        void free() override { isInUse = false; }

        const Ref<Resource> value;
        bool isInUse = false;
    };
    std::array<Ref<Entry>, 3> entries;
};
