#pragma once

#include <QString>

class UIView;

// What a view is called where it is not seen: by its own name, or by the words and pictures in it. The name of a symbol
// is told in words (`tip.` and that name).
QString spokenName(const UIView& view);
