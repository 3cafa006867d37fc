#pragma once

#include "Vantile/document/PageRecord.h"

#include <mutex>
#include <optional>

// A page as the file of its project has it. That of an edited page is worked out by whoever needs it first, on any
// thread.
class StoredPage final : public Object {
public:
    explicit StoredPage(const Value& value)
        : made(value) {}
    explicit StoredPage(PageRecord record)
        : record(std::move(record)) {}

    const Value& value() const;

private:
    mutable std::mutex lock;
    mutable std::optional<PageRecord> record;
    mutable Value made;
};
