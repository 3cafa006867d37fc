#include "Vantile/store/StoredPage.h"

#include "Vantile/store/withChanges.h"
#include "platform/foundation/Coder.h"

const Value& StoredPage::value() const {
    const std::lock_guard guard(lock);
    if (record) {
        made = Coder::write(*record);
        if (source) made = withChanges(source->value(), read->value(), made);
        record.reset();
    }
    return made;
}
