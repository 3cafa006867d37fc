#pragma once

#include "Vantile/backend/TemplateProject.h"
#include "platform/declarative/View.h"

// What the screens of the catalogue share. Their floor and bars are black, so that the templates glow.

View onBlack(const View& screen);

// Of a column in a wall of them.
constexpr double usualTemplateWidth = 180;

// A button's sign in a bar.
View BarSymbol(const QString& name, double size = 17);

// Where the tabs stand beside the titles, each has the way out.
struct WithWayOut {
    View content;

    View body() const;
};

// Views side by side that run on to the edge of the screen and fade there.
View SidewaysRow(const View& views, double above = 0, double below = 0);

// In the middle of a screen that waits for its first templates.
View CatalogueSpinner();

// In the middle of a screen that could not be filled: what happened, what helps, and a button for it.
struct CatalogueNotice {
    const char* title = "error.title";
    QString message;
    const char* button = "button.retry";
    Action action = {};
    bool isError = true;

    View body() const;
};

// A card that says that a search found nothing.
struct EmptyStateView {
    const char* title = "search.empty.title";
    const char* subtitle = "search.empty.hint";

    View body() const;
};

// Orange does here what yellow does elsewhere.
UIColor catalogueOrange();
// The ground of an orange button.
View CatalogueButtonGround(double cornerRadius);

// Width divided by height. A record may name any size.
double aspectRatio(const TemplateProject& project);

// The template's picture in a grid, as wide as there is room.
struct FeedCard {
    TemplateProject project;

    View body() const;
};
