/*
 * Looks up the kit's resources by name: animation files through one shared bundle, colours through
 * `UIColor::named`, which is not handed that bundle.
 */
#include "OrvaneKit/KitResources.h"

#include <QUrl>

using namespace Qt::StringLiterals;

namespace {

// A missing JSON file gives an empty path and no error, so callers have to test the string.
QString pathOfAnimation(const char* name) {
    const auto file = kitResourceBundle().url(QLatin1String(name), u"json"_s);
    return file ? file->toLocalFile() : QString();
}

} // namespace

const Bundle& kitResourceBundle() {
    // Built on the first call and kept until the program ends, so the returned reference stays
    // valid.
    static const Bundle bundle = Bundle::ofModule(u"OrvaneKit_OrvaneKit"_s);
    return bundle;
}

QString SharedResource::catWithComp() {
    return pathOfAnimation("catWithComp");
}

QString SharedResource::noInternet() {
    return pathOfAnimation("noInternet");
}

UIColor backgorundMy() {
    return UIColor::named(u"backGorundMy"_s);
}

UIColor textMy() {
    return UIColor::named(u"text"_s);
}

UIColor settingsBackgroundMy() {
    return UIColor::named(u"settingsBackground"_s);
}

UIColor settingsCellMy() {
    return UIColor::named(u"settingsCell"_s);
}

UIColor searchTextFieldMy() {
    return UIColor::named(u"searchTextField"_s);
}

UIColor pellamAccentMy() {
    return UIColor::named(u"pellamAccent"_s);
}

UIColor grayMy() {
    return UIColor::named(u"gray"_s);
}

UIColor redMy() {
    return UIColor::named(u"systemRed"_s);
}

UIColor greenMy() {
    return UIColor::named(u"green"_s);
}

UIColor lightBlueMy() {
    return UIColor::named(u"lightBlue"_s);
}
