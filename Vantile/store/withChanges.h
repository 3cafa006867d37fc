#pragma once

#include "platform/foundation/Value.h"

// What is stored with what a person has changed, so that nothing else is: neither the members that only another
// version understands nor the form that it gave to the others. `read` is how we write what we understood of it, `now`
// how we write what has become of that. Entries of lists are known by their ids.
Value withChanges(const Value& stored, const Value& read, const Value& now);
