#pragma once

#include <QString>

// The shared catalogue of this test program is that of tools/backend, which runs beside it: no test has to start it.
// What the program keeps goes into one temporary home, since the catalogue belongs to the whole program, too.
namespace Catalogue {

// Gets it into trouble, "fail=feed/get&stall=projects/search", and out of it again when there is none.
void trouble(const QString& query = {});

// Takes back what other tests have changed. Every list then has at least so many records.
void renew(int records = 0);

} // namespace Catalogue
