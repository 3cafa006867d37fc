#include "platform/ui/spokenName.h"

#include "platform/foundation/Localized.h"
#include "platform/ui/UIView.h"

#include <QStringList>

using namespace Qt::StringLiterals;

namespace {

// Only names that the program has given can be those of symbols: what a person writes is told as it is.
QString ownName(const UIView& view) {
    const QString given = view.UIView::accessibilityLabel(), key = "tip." + given;
    if (given.isEmpty()) return view.accessibilityLabel();
    const QString words = localized(key);
    return words == key ? given : words;
}

void collect(const UIView& view, QStringList& names) {
    if (view.isHidden() || view.alpha() < 0.01) return;
    if (const QString name = ownName(view); !name.isEmpty()) {
        if (!names.contains(name)) names.append(name);
        return;
    }
    for (const auto& child : view.subviews())
        collect(*child, names);
}

} // namespace

QString spokenName(const UIView& view) {
    if (const QString name = ownName(view); !name.isEmpty()) return name;
    QStringList names;
    for (const auto& child : view.subviews())
        collect(*child, names);
    // Some bear their name on a view that only holds them.
    const UIView* holder = view.superview();
    for (; names.isEmpty() && holder && holder->subviews().size() == 1; holder = holder->superview()) {
        if (const QString name = ownName(*holder); !name.isEmpty()) names.append(name);
    }
    return names.join(u", "_s);
}
