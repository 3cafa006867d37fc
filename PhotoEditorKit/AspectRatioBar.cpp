#include "PhotoEditorKit/AspectRatioBar.h"

#include "PhotoEditorKit/photoEditorText.h"
#include "platform/graphics/symbolBox.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIStackView.h"

namespace {

constexpr double symbolSide = 30, symbolSpacing = 4, symbolTop = 4, symbolSize = 22;
constexpr double rowTop = 12, rowMargin = 16, rowSpacing = 10, wordHeight = 28;
// What is beside the chosen one is in sight, too.
constexpr double neighbour = 60;
constexpr double tolerance = 0.001;

struct Preset {
    const char* title;
    // Standing; none for a free crop, infinite for that of the photo.
    std::optional<double> ratio;

    bool canTurn() const { return ratio && *ratio < 1; }
};

constexpr double ofPhoto = std::numeric_limits<double>::infinity();
constexpr Preset presets[] = {
    {"ORIGINAL", ofPhoto}, {"FREEFORM", {}}, {"SQUARE", 1.0},  {"9:16", 9.0 / 16}, {"4:5", 4.0 / 5},
    {"5:7", 5.0 / 7},      {"3:4", 3.0 / 4}, {"3:5", 3.0 / 5}, {"2:3", 2.0 / 3},
};

Ref<UIButton> word(const char* text) {
    UIButtonConfiguration look;
    look.font = UIFont::system(13, UIFont::Weight::semibold);
    look.foregroundColor = UIColor::gray(1, 0.6);
    look.selectedForegroundColor = UIColor::white();
    look.selectedBackgroundColor = UIColor::gray(1, 0.16);
    look.cornerRadius = wordHeight / 2;
    look.contentInsets = {0, 12, 0, 12};
    look.minimumSize = {0, wordHeight};
    return make<UIButton>(look, photoEditorText(QString::fromLatin1(text)));
}

Ref<UIButton> symbol(const char* name) {
    const auto button = make<UIButton>(UIButtonConfiguration::barIcon());
    button->setAccessibilityLabel(photoEditorText(QString::fromLatin1(name)));
    button->pin(Anchor::width, symbolSide);
    button->pin(Anchor::height, symbolSide);
    return button;
}

} // namespace

AspectRatioBar::AspectRatioBar()
    : portrait(symbol("Portrait"))
    , landscape(symbol("Landscape"))
    , scroller(make<UIScrollView>()) {
    const auto symbols = make<UIStackView>(std::vector<Ref<UIView>>{portrait, landscape});
    symbols->setSpacing(symbolSpacing);
    symbols->pin(Anchor::centerX);
    symbols->pin(Anchor::top, symbolTop);
    addSubview(symbols);
    for (const auto& [button, lies] : {std::pair{portrait, false}, {landscape, true}}) {
        button->on(UIControlEvents::touchUpInside, [this, lies] {
            isLandscape = lies;
            choose();
        });
    }

    for (const Preset& preset : presets) {
        const Ref<UIButton> button = word(preset.title);
        button->on(UIControlEvents::touchUpInside, [this, place = buttons.size()] {
            selected = place;
            choose();
        });
        scroller->addSubview(button);
        buttons.push_back(button);
    }
    scroller->showsHorizontalScrollIndicator = false;
    scroller->pin(Anchor::left);
    scroller->pin(Anchor::right);
    scroller->pin(Anchor::top, *symbols, Anchor::bottom, rowTop);
    scroller->pin(Anchor::bottom);
    addSubview(scroller);
    refresh();
}

void AspectRatioBar::setWraps(bool wraps) {
    isWrapped = wraps;
    setNeedsLayout();
}

void AspectRatioBar::layoutSubviews() {
    const double width = bounds().width();
    std::vector<std::vector<Ref<UIButton>>> rows(1);
    double x = rowMargin;
    for (const Ref<UIButton>& button : buttons) {
        const double wanted = button->intrinsicContentSize().width;
        if (isWrapped && x + wanted > width - rowMargin && !rows.back().empty()) {
            rows.emplace_back();
            x = rowMargin;
        }
        rows.back().push_back(button);
        x += wanted + rowSpacing;
    }
    double y = 0;
    for (const auto& row : rows) {
        double length = -rowSpacing;
        for (const Ref<UIButton>& button : row)
            length += button->intrinsicContentSize().width + rowSpacing;
        double left = isWrapped ? (width - length) / 2 : rowMargin;
        for (const Ref<UIButton>& button : row) {
            const CGSize size{button->intrinsicContentSize().width, wordHeight};
            button->setFrame({{left, y}, size});
            left += size.width + rowSpacing;
        }
        y += wordHeight + rowSpacing;
    }
    scroller->setContentSize({isWrapped ? width : x - rowSpacing + rowMargin, y - rowSpacing});
}

std::optional<double> AspectRatioBar::ratioOf(std::size_t place, bool lies) const {
    const Preset& preset = presets[place];
    if (preset.ratio == ofPhoto) return imageRatio;
    return preset.canTurn() && lies ? 1 / *preset.ratio : preset.ratio;
}

void AspectRatioBar::choose() {
    refresh();
    if (selected && onSelect) onSelect(ratioOf(*selected, isLandscape));
}

void AspectRatioBar::show(std::optional<double> ratio, double ofImage) {
    imageRatio = ofImage;
    const auto fits = [&](std::size_t place, bool lies) {
        const auto own = ratioOf(place, lies);
        return own && ratio ? std::abs(*own - *ratio) < tolerance : own == ratio;
    };
    // Several may have the same shape: the one that was chosen stays.
    if (selected && !fits(*selected, isLandscape)) selected.reset();
    for (std::size_t place = 0; place < buttons.size() && !selected; ++place) {
        if (fits(place, isLandscape)) {
            selected = place;
        } else if (fits(place, !isLandscape)) {
            selected = place;
            isLandscape = !isLandscape;
        }
    }
    refresh();
}

void AspectRatioBar::refresh() {
    for (std::size_t i = 0; i < buttons.size(); ++i)
        buttons[i]->setSelected(i == selected);
    if (selected) scroller->scrollRectToVisible(buttons[*selected]->frame().insetBy(-neighbour, 0), window());
    const bool canTurn = selected && presets[*selected].canTurn();
    for (const auto& [button, lies, name, chosen] :
         {std::tuple{portrait, false, "rectangle.portrait", "checkmark.rectangle.portrait"},
          {landscape, true, "rectangle", "checkmark.rectangle"}}) {
        const bool isChosen = isLandscape == lies;
        button->setEnabled(canTurn);
        button->setImage(UIImage::system(QString::fromLatin1(isChosen ? chosen : name), symbolBox(symbolSize)));
        button->setAlpha(isChosen || !canTurn ? 1 : 0.4);
    }
}
