#pragma once

#include "platform/ui/UILabel.h"

// A label that is made with the key of its text.
class LocalizedLabel final : public UILabel {
public:
    explicit LocalizedLabel(const QString& key);
};
