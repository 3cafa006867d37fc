#include "OrvaneKit/KitResources.h"

#include <QUrl>

namespace {

QString pathOfAnimation(const char* name) {
    const auto file = kitResourceBundle().url(QLatin1String(name), QStringLiteral("json"));
    return file ? file->toLocalFile() : QString();
}

} // namespace

const Bundle& kitResourceBundle() {
    static const Bundle bundle = Bundle::ofModule(QStringLiteral("OrvaneKit_OrvaneKit"));
    return bundle;
}

QString SharedResource::catWithComp() {
    return pathOfAnimation("catWithComp");
}

QString SharedResource::noInternet() {
    return pathOfAnimation("noInternet");
}

UIColor backgorundMy() {
    return UIColor::named(QStringLiteral("backGorundMy"));
}

UIColor textMy() {
    return UIColor::named(QStringLiteral("text"));
}

UIColor settingsBackgroundMy() {
    return UIColor::named(QStringLiteral("settingsBackground"));
}

UIColor settingsCellMy() {
    return UIColor::named(QStringLiteral("settingsCell"));
}

UIColor searchTextFieldMy() {
    return UIColor::named(QStringLiteral("searchTextField"));
}

UIColor pellamAccentMy() {
    return UIColor::named(QStringLiteral("pellamAccent"));
}

UIColor grayMy() {
    return UIColor::named(QStringLiteral("gray"));
}

UIColor redMy() {
    return UIColor::named(QStringLiteral("systemRed"));
}

UIColor greenMy() {
    return UIColor::named(QStringLiteral("green"));
}

UIColor lightBlueMy() {
    return UIColor::named(QStringLiteral("lightBlue"));
}
