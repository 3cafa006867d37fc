#include "PellamFoundation/AttributedTexts.h"

namespace {

template <class Change>
NSAttributedString changingRuns(const NSAttributedString& text, Change change) {
    NSAttributedString result;
    for (const auto& run : text.runs())
        result.append(
            NSAttributedString(change(text.string().sliced(run.range.location, run.range.length)), *run.attributes));
    return result;
}

} // namespace

NSAttributedString uppercased(const NSAttributedString& text) {
    return changingRuns(text, [](const QString& letters) { return letters.toUpper(); });
}

NSAttributedString lowercased(const NSAttributedString& text) {
    return changingRuns(text, [](const QString& letters) { return letters.toLower(); });
}

NSAttributedString replacingOccurrences(const NSAttributedString& text, const QString& of, const QString& with) {
    NSAttributedString result = text;
    if (of.isEmpty()) return result;
    for (qsizetype at = 0; (at = result.string().indexOf(of, at)) >= 0; at += with.size())
        result.replace({at, of.size()}, with);
    return result;
}

NSAttributedString adding(const NSAttributedString& text, const TextAttributes& attributes, NSRange range) {
    NSAttributedString result = text;
    result.addAttributes(attributes, range);
    return result;
}

NSAttributedString joined(const std::vector<NSAttributedString>& texts, const NSAttributedString& separator) {
    NSAttributedString result;
    for (const NSAttributedString& text : texts) {
        if (&text != &texts.front()) result.append(separator);
        result.append(text);
    }
    return result;
}
