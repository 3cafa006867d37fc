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
    // The same page, after changes. `read` is what was understood of `source` in the beginning.
    StoredPage(PageRecord record, const Ref<StoredPage>& source, const Ref<StoredPage>& read)
        : record(std::move(record))
        , source(source)
        , read(read) {}

    const Value& value() const;

private:
    mutable std::mutex lock;
    mutable std::optional<PageRecord> record;
    mutable Value made;
    const Ref<StoredPage> source, read;
};
