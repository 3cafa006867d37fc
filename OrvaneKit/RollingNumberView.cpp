/*
 * Shows the text of a number as a row of cells, one per character, and rolls digits to their new
 * place when the value changes. setValue writes the text and compares it with the one shown.
 * Outside a window it builds the cells anew; inside one it keeps them by their index from the
 * left, fades surplus ones out and new ones in, and has each show its character. A new font or
 * colour also means new cells, as a cell keeps those it was made with. Intrinsic size and layout
 * add up the sizes that the cells carry.
 */
#include "OrvaneKit/RollingNumberView.h"

#include "platform/foundation/Text.h"
#include "platform/ui/UILabel.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double fontSize = 55, fadeDuration = 0.05, rollDuration = 0.65;

// A QChar is one UTF-16 unit, so a character of several units is no digit here, and neither are
// digits outside ASCII.
std::optional<int> digitOf(const QString& character) {
    if (character.size() != 1 || character[0] < u'0' || character[0] > u'9') return {};
    return character[0].unicode() - u'0';
}

Ref<UILabel> letter(const QString& text, const UIFont& font, const UIColor& color) {
    const auto label = make<UILabel>();
    label->setFont(font);
    label->setTextColor(color);
    label->setText(text);
    label->sizeToFit();
    return label;
}

} // namespace

// Shows one character: a digit through a window as large as an "8", behind which all ten stand in a column.
class RollingNumberView::Cell final : public UIView {
public:
    Cell(const UIFont& font, const UIColor& color)
        : font(font)
        , color(color) {
        setClipsToBounds(true);
    }

    void show(const QString& character, double duration) {
        const auto next = digitOf(character);
        // A column stays only from digit to digit. Otherwise the contents are replaced, and the
        // duration falls to 0 because a new column has no earlier digit to roll from.
        if (!next || !isDigit) {
            if (contents) contents->removeFromSuperview();
            contents = next ? makeColumn() : Ref<UIView>(letter(character, font, color));
            isDigit = next.has_value();
            // The column is ten digits high, and the cell is as large as one of them.
            size = {contents->bounds().width(), contents->bounds().height() / (next ? 10 : 1)};
            addSubview(contents);
            duration = 0;
        }
        if (!next) return;
        // Pushes the column up until the digit stands in the window: with digits 60 high, a 7 puts
        // its top at -420.
        const CGRect place(0, -*next * size.height, contents->bounds().width(), contents->bounds().height());
        animate({.duration = duration, .springDamping = 1}, [&] { contents->setFrame(place); });
    }

    CGSize size;

private:
    Ref<UIView> makeColumn() const {
        // Measuring one "8" for all gives each digit cell the same width, so neighbours do not
        // shift while digits change.
        const CGSize digit = letter(u"8"_s, font, color)->bounds().size;
        const auto all = make<UIView>(CGRect(0, 0, digit.width, digit.height * 10));
        for (int i = 0; i < 10; ++i) {
            const auto label = letter(QString::number(i), font, color);
            label->setCenter({digit.width / 2, digit.height * (i + 0.5)});
            all->addSubview(label);
        }
        return all;
    }

    const UIFont font;
    const UIColor color;
    Ref<UIView> contents;
    bool isDigit = false;
};

RollingNumberView::RollingNumberView(std::function<QString(double)> text)
    : text(std::move(text))
    , font(UIFont::system(fontSize, UIFont::Weight::black).expanded()) {
    setUserInteractionEnabled(false);
    // There is no window yet, so this builds the first cells without animation.
    setValue(0);
}

RollingNumberView::~RollingNumberView() = default;

void RollingNumberView::setFont(const UIFont& next) {
    if (font == next) return;
    font = next;
    rebuild();
}

void RollingNumberView::setTextColor(const UIColor& color) {
    if (textColor == color) return;
    textColor = color;
    rebuild();
}

void RollingNumberView::rebuild() {
    for (const auto& cell : std::exchange(cells, {}))
        cell->removeFromSuperview();
    for (const QString& character : characters(shown)) {
        cells.push_back(make<Cell>(font, textColor));
        cells.back()->show(character, 0);
        addSubview(cells.back());
    }
    invalidateIntrinsicContentSize();
}

// The text grows and shrinks at its end. All digits start to roll at once, and the later ones take longer to rest.
void RollingNumberView::setValue(double value) {
    const QString next = text(value);
    if (next == shown) return;
    shown = next;
    if (!window()) return rebuild();
    const QStringList letters = characters(shown);
    // A surplus cell leaves the list at once, so size and layout no longer count it, but it stays
    // a subview until it has faded. The completion holds it until then.
    while (cells.size() > std::size_t(letters.size())) {
        const Ref<Cell> last = cells.back();
        cells.pop_back();
        animate(fadeDuration, [&] { last->setAlpha(0); }, [last](bool) { last->removeFromSuperview(); });
    }
    for (std::size_t i = 0; i < std::size_t(letters.size()); ++i) {
        // Its square stretches the roll: 0.65 s for the first cell, about 0.86 s for the second,
        // and from the fifth on, where the limit of 0.5 holds, about 1.46 s.
        const double calm = 1 + std::min(0.15 * double(i), 0.5);
        if (i == cells.size()) {
            cells.push_back(make<Cell>(font, textColor));
            performWithoutAnimation([&] { cells[i]->setAlpha(0); });
            addSubview(cells[i]);
            animate(fadeDuration, [&] { cells[i]->setAlpha(1); });
        }
        cells[i]->show(letters[qsizetype(i)], rollDuration * calm * calm);
    }
    invalidateIntrinsicContentSize();
    setNeedsLayout();
}

CGSize RollingNumberView::intrinsicContentSize() const {
    CGSize size;
    for (const auto& cell : cells)
        size = {size.width + cell->size.width, std::max(size.height, cell->size.height)};
    return size;
}

void RollingNumberView::layoutSubviews() {
    const CGSize size = intrinsicContentSize();
    CGPoint place{bounds().midX() - size.width / 2, bounds().midY() - size.height / 2};
    for (const auto& cell : cells) {
        cell->setFrame({place, cell->size});
        place.x += cell->size.width;
    }
}
