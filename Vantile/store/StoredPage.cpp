#include "Vantile/store/StoredPage.h"

#include "platform/foundation/Coder.h"

const Value& StoredPage::value() const {
    const std::lock_guard guard(lock);
    if (record) {
        made = Coder::write(*record);
        record.reset();
    }
    return made;
}
