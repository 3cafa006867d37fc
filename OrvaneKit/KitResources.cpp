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
