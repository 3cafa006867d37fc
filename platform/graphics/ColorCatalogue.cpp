/*
 * Gives colours by name out of colors.json in the bundle. The file is read once, at the first call
 * of UIColor::named, and kept as long as the program runs. If it cannot be opened, each name gives
 * black and a warning.
 */
#include "platform/foundation/Bundle.h"
#include "platform/foundation/JSON.h"
#include "platform/graphics/UIColor.h"

#include <QFile>
#include <QHash>
#include <QUrl>

using namespace Qt::StringLiterals;

namespace {

QHash<QString, UIColor> readCatalogue() {
    QHash<QString, UIColor> colors;
    const auto url = Bundle::main().url(u"colors"_s, u"json"_s);
    QFile file(url ? url->toLocalFile() : QString());
    if (!file.open(QIODevice::ReadOnly)) return colors;
    const Value catalogue = readJSON(file.readAll());
    // An entry of the second part replaces one of the same name from the first.
    for (const char* part : {"system", "assets"}) {
        for (const auto& [name, value] : catalogue[part].members()) {
            const QString text = value.text().value_or(QString());
            const std::uint32_t number = text.mid(1).toUInt(nullptr, 16);
            // Nine characters include the alpha, others are made opaque: "#FF8000" becomes
            // 0xFF8000FF.
            const std::uint32_t rgba = text.size() == 9 ? number : number << 8 | 255;
            const auto component = [&](int shift) { return (rgba >> shift & 255) / 255.0; };
            colors.insert(*name.text(), UIColor(component(24), component(16), component(8), component(0)));
        }
    }
    return colors;
}

} // namespace

UIColor UIColor::named(const QString& name) {
    static const QHash<QString, UIColor> catalogue = readCatalogue();
    const auto found = catalogue.find(name);
    if (found != catalogue.end()) return *found;
    qWarning("No colour is named \"%s\"", qUtf8Printable(name));
    return black();
}
