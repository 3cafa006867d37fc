/*
 * Maps text styles to system fonts and finds the environment for the code that asks.
 */
#include "platform/declarative/Environment.h"

#include "platform/declarative/Building.h"

UIFont fontOf(TextStyle style) {
    switch (style) {
    case LargeTitle:
        return UIFont::system(34, UIFontWeight::medium);
    case Title:
        return UIFont::system(28);
    case Title2:
        return UIFont::system(22);
    case Title3:
        return UIFont::system(20);
    case Headline:
        return UIFont::system(17, UIFontWeight::semibold);
    case Callout:
        return UIFont::system(16);
    case Subheadline:
        return UIFont::system(15);
    case Footnote:
        return UIFont::system(13);
    case Caption:
        return UIFont::system(12);
    case Caption2:
        return UIFont::system(11);
    // Shares the return below, which also serves a value outside the enumeration.
    case Body:
        break;
    }
    return UIFont::system(17);
}

const Environment& env() {
    // Made at the first call and not deleted, so the reference stays valid while other statics are
    // being destroyed.
    static const Environment& usual = *new Environment;
    return Building::current ? Building::current->environment() : usual;
}
