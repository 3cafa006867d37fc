#pragma once

#include "platform/foundation/Coder.h"

#include <gtest/gtest.h>

// Finds a member that was forgotten in a copy. That only works as long as none has its default, so a new one has to be
// changed by the test, too.
template <class Record>
void expectWholeCopy(const Record& changed, const Record& copy) {
    const Value plain = Coder::write(*make<Record>()), all = Coder::write(changed);
    for (const auto& [key, value] : all.members())
        EXPECT_NE(writeJSON(value), writeJSON(plain[key.utf8()])) << key.text()->toStdString() << " has its default";
    EXPECT_EQ(writeJSON(Coder::write(copy)).toStdString(), writeJSON(all).toStdString());
}
