#pragma once

#include "platform/graphics/CTRun.h"
#include "platform/graphics/NSAttributedString.h"

// The letters between two line breaks, turned into glyphs once. Lines are cut out of it.
class Paragraph {
public:
    // What a reader takes for one letter: "é" in two parts, a family of emoji.
    struct Letter {
        qsizetype index;
        double width = 0;
        bool isSpace = false;
        bool mayStartLine = false;
    };

    Paragraph(const NSAttributedString& text, NSRange range);

    const std::vector<Letter>& letters() const { return letters_; }
    bool isRightToLeft() const { return isRightToLeft_; }

    // A line with these letters, from left to right.
    std::vector<CTRun> runs(NSRange line) const;

private:
    // Letters that are shaped together. Colours do not part them: a tinted letter leaves its neighbours where they are.
    struct Item {
        CTRun glyphs;
        double kern;
        std::uint32_t script;
        unsigned char level;

        bool joins(const Item& next) const;
    };

    void findLetters();
    void findItems(const NSAttributedString& text);
    Item itemOf(NSRange letter, const std::shared_ptr<const TextAttributes>& look) const;
    void measure();
    std::size_t firstLetter(qsizetype index) const;
    qsizetype lettersIn(NSRange letters) const;
    void shape(const Item& item, CTRun& part) const;
    void addKern(CTRun& run, double kern) const;
    CTRun part(const Item& item, NSRange letters) const;

    const NSRange range;
    // The same length as the text.
    QString content;
    std::vector<Letter> letters_;
    bool isRightToLeft_ = false;
    // Of writing direction, for each unit. Empty where all is written from left to right.
    std::vector<unsigned char> levels;
    std::vector<Item> items;
    std::vector<NSAttributedString::Run> looks;
};
