/*
 * Reads the rating and the reviews in the current language from a JSON resource of the app, with
 * another language to fall back on.
 */
#include "Vantile/onboarding/flow/PellamReviews.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/CoderTemplates.h"
#include "platform/foundation/JSON.h"
#include "platform/foundation/Locale.h"

#include <QFile>
#include <QUrl>

using namespace Qt::StringLiterals;

void PellamReviews::Item::fields(Coder& c) {
    c.required("name", name);
    c.required("text", text);
}

PellamReviews PellamReviews::current() {
    const auto url = Bundle::main().url(u"reviews.json"_s);
    QFile file(url ? url->toLocalFile() : QString());
    // A missing or unreadable resource gives an empty rating and no reviews, not an error.
    if (!url || !file.open(QFile::ReadOnly)) return {};
    const Value all = readJSON(file.readAll());
    const Value languages = all["languages"], own = languages[Locale::current().languageCodeOrDefault().toStdString()];
    return {all["rating"].text().value_or(QString()),
            Coder::read<std::vector<Item>>(own.isNull() ? languages["en"] : own)};
}
