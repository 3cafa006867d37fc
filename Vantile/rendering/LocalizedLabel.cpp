/*
 * Looks up the text once, when the label is made.
 */
#include "Vantile/rendering/LocalizedLabel.h"

#include "platform/foundation/Localized.h"

LocalizedLabel::LocalizedLabel(const QString& key) {
    setText(localized(key));
}
