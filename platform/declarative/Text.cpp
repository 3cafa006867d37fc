#include "platform/declarative/Text.h"

#include "platform/declarative/LeafPlace.h"
#include "platform/declarative/MenuContents.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UILabel.h"

#include <algorithm>
#include <cmath>

namespace {

class TextNode final : public Node {
public:
    explicit TextNode(const NSAttributedString& text)
        : text(text) {}
    std::unique_ptr<Place> makePlace() const override;
    bool equals(const Node& former) const override { return static_cast<const TextNode&>(former).text == text; }

    void addTo(MenuContents& menu) const override { menu.title += text.string(); }

    const NSAttributedString text;
};

class TextPlace final : public LeafPlace<UILabel> {
public:
    TextPlace()
        : LeafPlace(make<UILabel>()) {}

    double firstBaseline(const Proposal&) override { return font().ascent(); }

protected:
    void show() override {
        const TextLook& look = environment().text;
        known.clear();
        view->setFont(font());
        view->setTextColor(environment().foreground);
        view->setTextAlignment(look.alignment);
        view->setNumberOfLines(look.lineLimit);
        view->setLineBreakMode(look.truncation);
        view->setAllowsDefaultTighteningForTruncation(look.tightens);
        view->setAdjustsFontSizeToFitWidth(look.minimumScale < 1);
        view->setMinimumScaleFactor(look.minimumScale);
        view->setAttributedText(styled());
        ideal = view->intrinsicContentSize();
    }

    CGSize measure(const Proposal& proposal) override {
        const TextLook& look = environment().text;
        CGSize size = sizeIn(proposal.width.value_or(ideal.width));
        const double line = font().lineHeight();
        if (look.reservesSpace) size.height = std::max(size.height, std::ceil(line * look.lineLimit));
        // Lines that do not fit are not shown.
        if (proposal.height && size.height > *proposal.height)
            size.height = std::min(size.height, std::ceil(line * std::max(1.0, std::floor(*proposal.height / line))));
        return size;
    }

private:
    UIFont font() const {
        const TextLook& look = environment().text;
        return look.isItalic ? look.font.italic() : look.font;
    }

    NSAttributedString styled() const {
        const TextLook& look = environment().text;
        NSAttributedString text = as<TextNode>().text;
        if (look.isUpperCase) {
            // Run by run: some letters become two.
            for (auto runs = text.runs(); !runs.empty(); runs.pop_back()) {
                const NSRange range = runs.back().range;
                text.replace(range, text.substring(range).string().toUpper());
            }
        }
        TextAttributes more;
        if (look.kerning != 0) more.kern = look.kerning;
        if (look.lineSpacing != 0) more.paragraphStyle = NSParagraphStyle{.lineSpacing = look.lineSpacing};
        if (more != TextAttributes()) text.addAttributes(more);
        return text;
    }

    // Text is measured again and again for other heights, and only the width costs anything.
    CGSize sizeIn(double width) {
        if (width >= ideal.width) return ideal;
        if (width <= 0) return {0, ideal.height};
        if (view->numberOfLines() == 1) return {width, ideal.height};
        for (const auto& [measuredWidth, size] : known) {
            if (measuredWidth == width) return size;
        }
        const CGSize size = view->sizeThatFits({width, 0});
        known.emplace_back(width, CGSize{std::min(size.width, width), size.height});
        return known.back().second;
    }

    CGSize ideal;
    std::vector<std::pair<double, CGSize>> known;
};

std::unique_ptr<Place> TextNode::makePlace() const {
    return std::make_unique<TextPlace>();
}

} // namespace

View Text(const char* key) {
    return Text(localized(QString::fromUtf8(key)));
}

View Text(const QString& text) {
    return Text(NSAttributedString(text));
}

View Text(const NSAttributedString& text) {
    return View(std::make_shared<TextNode>(text));
}
