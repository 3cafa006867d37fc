#pragma once

#include "Vantile/console/AdminPickerSheet.h"

// Rows of a form: the way to where tags are chosen, and the chosen ones, each with a button that removes it.
View AdminTagRows(const std::vector<qint64>& identifiers, const AdminTagCache& known, const Action& choose,
                  const std::function<void(qint64 identifier)>& remove);
