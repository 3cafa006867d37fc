/*
 * Keeps letters beside a list of runs that covers them from 0 to the end. A change takes the old
 * runs out, cuts them into pieces and hands these in order to `appendRun`, which drops empty
 * pieces, joins equal neighbours and works out where each run begins. An empty text has no runs,
 * so its attributes are lost.
 */
#include "platform/graphics/NSAttributedString.h"

NSAttributedString::NSAttributedString(const QString& text, const TextAttributes& attributes)
    : text(text) {
    appendRun({{0, text.size()}, std::make_shared<const TextAttributes>(attributes)});
}

const TextAttributes& NSAttributedString::attributes(qsizetype index) const {
    static const TextAttributes none;
    if (looks.empty()) return none;
    // Runs are in order, so the first one that ends after the index holds it. With runs 0–3 and
    // 3–5, index 3 fails 3 < 3 and gets the second.
    const auto run = std::ranges::find_if(looks, [&](const Run& each) { return index < each.range.end(); });
    return run == looks.end() ? *looks.back().attributes : *run->attributes;
}

NSAttributedString NSAttributedString::substring(NSRange range) const {
    const NSRange wanted = range.clipped({0, length()});
    NSAttributedString result;
    result.text = text.sliced(wanted.location, wanted.length);
    // Runs outside the wanted range become empty and are dropped; the others move to the front, as
    // only their lengths are used.
    for (const Run& run : looks)
        result.appendRun({run.range.clipped(wanted), run.attributes});
    return result;
}

void NSAttributedString::addAttributes(const TextAttributes& attributes, NSRange range) {
    const NSRange changed = range.clipped({0, length()});
    if (changed.isEmpty()) return;
    const std::vector<Run> before = std::exchange(looks, {});
    for (const Run& run : before) {
        const NSRange inside = run.range.clipped(changed);
        if (inside.isEmpty()) {
            appendRun(run);
            continue;
        }
        // One run becomes up to three pieces: if letters 4 and 5 of a run of 10 change, they are
        // 4, 2 and 4 long.
        appendRun({{run.range.location, inside.location - run.range.location}, run.attributes});
        appendRun({inside, std::make_shared<const TextAttributes>(run.attributes->merging(attributes))});
        appendRun({{inside.end(), run.range.end() - inside.end()}, run.attributes});
    }
}

void NSAttributedString::replace(NSRange range, const NSAttributedString& with) {
    const NSRange gone = range.clipped({0, length()});
    // Copies, since a text may be put into itself.
    const std::vector<Run> inserted = with.looks;
    const std::vector<Run> before = std::exchange(looks, {});
    for (const Run& run : before)
        appendRun({run.range.clipped({0, gone.location}), run.attributes});
    for (const Run& run : inserted)
        appendRun(run);
    // `length()` still counts the old letters here, so the text may be replaced only after this
    // loop.
    for (const Run& run : before)
        appendRun({run.range.clipped({gone.end(), length() - gone.end()}), run.attributes});
    text.replace(gone.location, gone.length, QString(with.text));
}

void NSAttributedString::replace(NSRange range, const QString& with) {
    const NSRange gone = range.clipped({0, length()});
    // When nothing goes, the letter before is the model: for an insertion at 5 it is 4. At 0 it
    // stays 0, the first letter, or no attributes at all in an empty text.
    const qsizetype model = gone.isEmpty() ? std::max<qsizetype>(gone.location - 1, 0) : gone.location;
    replace(gone, NSAttributedString(with, attributes(model)));
}

// Runs can be compared one by one because equal neighbours are joined: the same looks always give
// the same runs.
bool NSAttributedString::operator==(const NSAttributedString& other) const {
    return text == other.text && std::ranges::equal(looks, other.looks, [](const Run& a, const Run& b) {
               return a.range == b.range && (a.attributes == b.attributes || *a.attributes == *b.attributes);
           });
}

// Only the length of the run counts: it follows on the last one.
void NSAttributedString::appendRun(const Run& run) {
    if (run.range.isEmpty()) return;
    if (!looks.empty() && (looks.back().attributes == run.attributes || *looks.back().attributes == *run.attributes)) {
        looks.back().range.length += run.range.length;
    } else {
        looks.push_back({{looks.empty() ? 0 : looks.back().range.end(), run.range.length}, run.attributes});
    }
}
