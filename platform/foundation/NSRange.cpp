/*
 * Hands a range's location and length, in that order, to a coder.
 */
#include "platform/foundation/NSRange.h"

#include "platform/foundation/Coder.h"

void code(Coder& c, NSRange& range) {
    c.tuple(range.location, range.length);
}
