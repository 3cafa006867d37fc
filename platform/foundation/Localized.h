#pragma once

#include <QString>

#include <cstdint>

// The text of a key in the person's language: from the program's own table, else from the toolkit's, else the key
// itself. A text that takes values goes on to `format`.
QString localized(const QString& key);

// The form that fits a number, with the number filled in: "1 page", "5 pages".
QString localizedCount(const QString& key, std::int64_t count);

// Only the toolkit's own table, in which a percent sign is written twice.
QString localizedModule(const QString& key);
