#include "platform/foundation/Text.h"

#include "platform/foundation/Error.h"
#include "platform/foundation/Icu.h"

#include <QRegularExpression>
#include <QTextBoundaryFinder>

#include <unicode/coll.h>
#include <unicode/stsearch.h>
#include <unicode/tblcoll.h>

namespace {

struct Collators {
    explicit Collators(const icu::Locale& locale) {
        UErrorCode error = U_ZERO_ERROR;
        withoutCase.reset(icu::Collator::createInstance(locale, error));
        withoutCase->setStrength(icu::Collator::SECONDARY);
        lettersOnly.reset(withoutCase->clone());
        lettersOnly->setStrength(icu::Collator::PRIMARY);
    }

    std::unique_ptr<icu::Collator> withoutCase;
    std::unique_ptr<icu::Collator> lettersOnly;
};

const Collators& collators() {
    static PerLocale<Collators> all;
    return all[Locale::current()];
}

// Each character of these stands for itself, so that most texts need no closer look.
bool isPlain(const QString& text) {
    return std::ranges::all_of(text, [](QChar each) { return each.unicode() < 0x300 && each != u'\r'; });
}

} // namespace

QStringList characters(const QString& text) {
    QStringList found;
    QTextBoundaryFinder boundaries(QTextBoundaryFinder::Grapheme, text);
    for (qsizetype start = 0, end = boundaries.toNextBoundary(); end >= 0;
         start = end, end = boundaries.toNextBoundary()) {
        found.append(text.sliced(start, end - start));
    }
    return found;
}

qsizetype characterCount(const QString& text) {
    return isPlain(text) ? text.size() : characters(text).size();
}

bool containsLiterally(const QString& text, const QString& wanted) {
    return text.normalized(QString::NormalizationForm_C).contains(wanted.normalized(QString::NormalizationForm_C));
}

bool containsLoosely(const QString& text, const QString& wanted) {
    if (wanted.isEmpty()) return true;
    UErrorCode error = U_ZERO_ERROR;
    auto* collator = dynamic_cast<icu::RuleBasedCollator*>(collators().lettersOnly.get());
    icu::StringSearch search(toICU(wanted), toICU(text), collator, nullptr, error);
    return search.first(error) != USEARCH_DONE && U_SUCCESS(error);
}

std::weak_ordering compareIgnoringCase(const QString& one, const QString& other) {
    UErrorCode error = U_ZERO_ERROR;
    return collators().withoutCase->compare(toICU(one), toICU(other), error) <=> 0;
}

QRegularExpression regularExpression(const QString& pattern) {
    QRegularExpression expression(pattern);
    if (!expression.isValid()) throw Error(QStringLiteral("RegularExpression"), 1, expression.errorString());
    expression.optimize();
    return expression;
}
