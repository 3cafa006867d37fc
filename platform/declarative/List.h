#pragma once

#include "platform/declarative/Button.h"
#include "platform/declarative/Lazy.h"

using namespace Qt::StringLiterals;

// Rows in groups with rounded corners, under titles: List({Section("admin.tags.list", {ForEach(tags, …)})}). A form is
// the same with controls in it. A tap anywhere in a row does what its only button does.
View List(Views views);
inline View Form(Views views) {
    return List(std::move(views));
}
// The same under the header of a sheet.
View SheetList(Views views);

// The title of a section with a note at its right, such as a count.
View SectionTitle(const Words& title, const QString& note);

// Rows: a few quiet words about the others, and the button that ends a form.
View Note(const Words& text, const UIColor& color = UIColor::named(u"secondaryLabel"_s));
View FilledButton(const Words& title, const Action& action);
