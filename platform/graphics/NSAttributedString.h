#pragma once

#include "platform/foundation/NSRange.h"
#include "platform/graphics/TextAttributes.h"

#include <QString>

#include <memory>
#include <vector>

// A text and how each stretch of it looks. A value: copies share their letters and looks until one is changed.
class NSAttributedString {
public:
    struct Run {
        NSRange range;
        std::shared_ptr<const TextAttributes> attributes;
    };
    template <class T>
    struct AttributeRun {
        NSRange range;
        T value;

        bool operator==(const AttributeRun&) const = default;
    };

    NSAttributedString() = default;
    explicit NSAttributedString(const QString& text, const TextAttributes& attributes = {});

    const QString& string() const { return text; }
    qsizetype length() const { return text.size(); }
    bool isEmpty() const { return text.isEmpty(); }

    // In order and without gaps; neighbours differ.
    const std::vector<Run>& runs() const { return looks; }
    // Those where one attribute is set: `text.runs(&TextAttributes::font)`.
    template <class T>
    std::vector<AttributeRun<T>> runs(std::optional<T> TextAttributes::* attribute) const;
    // Of the letter at the index; at the end, of the last one.
    const TextAttributes& attributes(qsizetype index) const;

    NSAttributedString substring(NSRange range) const;

    // Ranges are cut to the text.
    void addAttributes(const TextAttributes& attributes, NSRange range);
    void addAttributes(const TextAttributes& attributes) { addAttributes(attributes, {0, length()}); }
    void replace(NSRange range, const NSAttributedString& with);
    // The new letters look like the first of those that go, or else like the one before.
    void replace(NSRange range, const QString& with);
    void append(const NSAttributedString& other) { replace({length(), 0}, other); }

    bool operator==(const NSAttributedString& other) const;

private:
    void appendRun(const Run& run);

    QString text;
    std::vector<Run> looks;
};

using NSMutableAttributedString = NSAttributedString;

template <class T>
std::vector<NSAttributedString::AttributeRun<T>>
NSAttributedString::runs(std::optional<T> TextAttributes::* attribute) const {
    std::vector<AttributeRun<T>> found;
    for (const Run& run : looks) {
        const std::optional<T>& value = *run.attributes.*attribute;
        if (!value) continue;
        if (!found.empty() && found.back().range.end() == run.range.location && found.back().value == *value) {
            found.back().range.length += run.range.length;
        } else {
            found.push_back({run.range, *value});
        }
    }
    return found;
}
