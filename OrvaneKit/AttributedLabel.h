#pragma once

#include "platform/ui/UILabel.h"

namespace kit {

struct AttributedLabelLook {
    // Of the words in brackets. Red and regular among bold ones unless told otherwise.
    std::optional<UIColor> boldColor = {};
    std::optional<UIFont> boldFont = {};
    std::optional<UIFont> normalFont = {};
};

// Words in [square brackets] stand out, and the brackets do not show.
class AttributedLabel : public UILabel {
public:
    explicit AttributedLabel(const AttributedLabelLook& look = {})
        : look(look) {}

    // Counts from the next text on.
    AttributedLabelLook look;

    // The text may be a key. What is read afterwards has no brackets.
    void setText(const QString& text) override;
    // The text itself.
    void apply(const QString& text);
    // What `apply` shows.
    virtual NSAttributedString makeAttributedText(const QString& text) const;
};

} // namespace kit
