#include "Vantile/catalogue/PickerViewController.h"

#include "OrvaneKit/LabelStyle.h"
#include "PellamFoundation/HexColors.h"
#include "Vantile/catalogue/ItemImageCell.h"
#include "Vantile/catalogue/ItemPreviews.h"
#include "Vantile/catalogue/PickerViewButton.h"
#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/Items.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UISheetPresentationController.h"

#include <map>

namespace {

constexpr double margin = 16, gap = 8;

double width() {
    return UIScreen::main().bounds().width() - 2 * margin;
}

Ref<UILabel> word(const char* text, const char* font, double size, const CGRect& frame, const UIColor& color) {
    const auto label = make<UILabel>(frame);
    label->setText(QString::fromLatin1(text));
    label->setFont(UIFont::named(QString::fromLatin1(font), size).value_or(UIFont::system(size)));
    label->setTextColor(color);
    return label;
}

Ref<UIView> fontPair() {
    const auto sample = make<UIView>();
    const auto slow = word("Slow", "PlayfairDisplay-Medium", 28, {0, -4, 140, 36}, rgb(0xFFF4CF));
    slow->setFont(slow->font().italic());
    sample->addSubview(slow);
    const auto line = word("", "Jost-Bold", 9.5, {1, 32, 140, 14}, UIColor::white());
    line->setAttributedText(NSAttributedString(QStringLiteral("SUNDAY MORNING"), {.kern = 1.6}));
    sample->addSubview(line);
    return sample;
}

Ref<UIView> styles() {
    const auto sample = make<UIView>();
    const auto hello = word("hello", "Pacifico-Regular", 24, {0, 4, 74, 40}, UIColor::black());
    hello->setTextAlignment(NSTextAlignment::center);
    hello->setBackgroundColor(rgb(0xF2994A));
    hello->layer()->setCornerRadius(10);
    hello->setTransform(CGAffineTransform::rotation(-0.07));
    sample->addSubview(hello);
    const auto yes = word("", "Oswald-Bold", 27, {92, 8, 54, 34}, UIColor::clear());
    yes->setAttributedText(
        NSAttributedString(QStringLiteral("YES"), {.strokeWidth = 1.2, .strokeColor = rgb(0x8ADCC8)}));
    sample->addSubview(yes);
    return sample;
}

Ref<UIView> calendar() {
    const auto sample = make<UIView>();
    for (int day = 0; day < 28; ++day) {
        const int column = day % 7, row = day / 7;
        const bool isToday = day == 13, isWeekend = column == 0 || column == 6;
        const double side = isToday ? 9 : 5;
        const auto dot = make<UIView>(CGRect(3.5 + column * 21.2 - side / 2, 3.5 + row * 13 - side / 2, side, side));
        dot->setBackgroundColor(isToday ? rgb(0xFF7D73) : UIColor::gray(1, isWeekend ? 0.45 : 1));
        dot->layer()->setCornerRadius(side / 2);
        sample->addSubview(dot);
    }
    return sample;
}

Ref<UIView> drawing() {
    CGPath path;
    path.move({2, 34});
    path.addCurve({32, 6}, {14, 2}, {30, -4});
    path.addCurve({30, 40}, {34, 18}, {16, 40});
    path.addCurve({66, 6}, {44, 40}, {52, -2});
    path.addCurve({62, 38}, {80, 14}, {48, 36});
    path.addCurve({98, 12}, {78, 40}, {82, 4});
    path.addCurve({98, 34}, {112, 20}, {84, 32});
    path.addCurve({128, 18}, {108, 36}, {118, 24});
    const auto line = make<CAShapeLayer>();
    line->setPath(path);
    line->setFillColor(UIColor::clear());
    line->setStrokeColor(rgb(0xC18DF0));
    line->setStroke({.lineWidth = 5, .cap = LineCap::round, .join = LineJoin::round});
    const auto sample = make<UIView>();
    sample->layer()->addSublayer(line);
    return sample;
}

} // namespace

PickerViewController::PickerViewController(bool allComponentsAllowed)
    : allComponentsAllowed(allComponentsAllowed) {
    const auto sheet = sheetPresentationController();
    sheet->setDetents({UISheetPresentationControllerDetent::custom(contentHeight())});
    sheet->setPrefersGrabberVisible(true);
}

void PickerViewController::viewDidLoad() {
    view()->setBackgroundColor(UIColor::named(QStringLiteral("toolbarBackgroundColor")));
    addTiles();
    if (!allComponentsAllowed) return;
    addCards();
    addBackgrounds();
}

void PickerViewController::add(const Ref<PickerViewButton>& button, const CGRect& frame, Choice choice) {
    button->setFrame(frame);
    button->on(UIControlEvents::touchUpInside,
               weakly(this, [choice](PickerViewController& self) { self.choose(choice); }));
    view()->addSubview(button);
}

void PickerViewController::choose(const Choice& choice) {
    UISelectionFeedbackGenerator().selectionChanged();
    dismiss(true, [delegate = delegate, choice] {
        if (const auto chosen = delegate.lock()) choice(*chosen);
    });
}

void PickerViewController::addTiles() {
    using Delegate = NodePickerViewDelegate;
    struct Look {
        const char *name, *icon;
        void (Delegate::*choose)();
    };
    static const std::map<Tile, Look> looks{
        {Tile::fonts, {"Text", "smallToolbarFonts", &Delegate::pickerDidChooseFonts}},
        {Tile::stickers, {"Sticker", "smallToolbarStickers", &Delegate::pickerDidChooseStickers}},
        {Tile::photoSticker, {"Photo", "smallToolbarPhotoStickers", &Delegate::pickerDidChoosePhotoSticker}},
        {Tile::asset, {"Full page", "smallToolbarAsset", &Delegate::pickerDidChooseAsset}},
        {Tile::collage, {"Collage", "smallToolbarCollage", &Delegate::pickerDidChooseCollage}}};
    const double step = (width() + gap) / double(tiles.size());
    double x = margin;
    for (const Tile tile : tiles) {
        const Look& look = looks.at(tile);
        const auto button = make<PickerViewButton>(QString::fromLatin1(look.name));
        button->setIcon(UIImage::named(QString::fromLatin1(look.icon)));
        add(button, {x, 28, step - gap, 88}, std::mem_fn(look.choose));
        x += step;
    }
}

void PickerViewController::addCards() {
    using Delegate = NodePickerViewDelegate;
    struct Card {
        const char* name;
        Ref<UIView> sample;
        Choice choose;
    };
    const auto components = [](const char* category) {
        return [category](Delegate& delegate) { delegate.pickerDidChooseComponents(QString::fromLatin1(category)); };
    };
    const std::array cards{Card{"Font pairs", fontPair(), components("fonts_pairs")},
                           Card{"Text styles", styles(), components("fonts_styles")},
                           Card{"Calendar", calendar(), &Delegate::pickerDidChooseCalendar},
                           Card{"Drawing", drawing(), &Delegate::pickerDidChooseDrawing}};
    const double cardWidth = (width() - gap) / 2;
    for (std::size_t i = 0; i < cards.size(); ++i) {
        const auto button = make<PickerViewButton>(QString::fromLatin1(cards[i].name));
        button->setSample(cards[i].sample);
        add(button, {margin + double(i % 2) * (cardWidth + gap), 128 + double(i / 2) * 104, cardWidth, 96},
            cards[i].choose);
    }
}

// A row that shows what there is, and leads to all of it.
void PickerViewController::addBackgrounds() {
    constexpr double cellWidth = 65, cellHeight = 84, top = 374;
    const auto open = weakly(this, [](PickerViewController& self) {
        self.choose([](NodePickerViewDelegate& delegate) { delegate.pickerDidChooseBackgrounds(); });
    });
    const auto title = make<UIButton>(CGRect(margin, 336, width(), 36));
    title->on(UIControlEvents::touchUpInside, open);
    title->setAccessibilityLabel(localized(QStringLiteral("Backdrops")));
    const auto name = make<UILabel>(CGRect(0, 0, width() - 24, 36));
    name->setText(localized(QStringLiteral("Backdrops")));
    name->setFont(UIFont::system(15, UIFont::Weight::semibold));
    const auto chevron = make<UIImageView>(UIImage::system(QStringLiteral("chevron.right"), {.pointSize = 14}));
    chevron->setContentMode(UIViewContentMode::scaleAspectFit);
    chevron->setFrame({width() - 16, 10, 16, 16});
    chevron->setTintColor(UIColor::named(QStringLiteral("tertiaryLabel")));
    title->addSubview(name);
    title->addSubview(chevron);
    view()->addSubview(title);

    const auto row = make<UIScrollView>(CGRect(0, top, UIScreen::main().bounds().width(), cellHeight));
    row->showsHorizontalScrollIndicator = false;
    double x = margin;
    for (const Ref<BackgroundPackModel>& pack : ItemsManager::shared()->items->backgrounds) {
        for (std::size_t i = 0; i < std::min<std::size_t>(3, pack->backgrounds.size()); ++i) {
            const auto cell = make<UIButton>(CGRect(x, 0, cellWidth, cellHeight));
            cell->layer()->setCornerRadius(12);
            cell->setClipsToBounds(true);
            const auto picture = make<UIImageView>();
            picture->setContentMode(UIViewContentMode::scaleAspectFill);
            picture->setFrame(cell->bounds());
            cell->addSubview(picture);
            cell->on(UIControlEvents::touchUpInside, open);
            loadItemPreview(
                *picture, pack->backgrounds[i], {},
                weakly(picture.get(), [](UIImageView& shown, const auto& image) { shown.setImage(image); }));
            row->addSubview(cell);
            x += cellWidth + gap;
        }
    }
    row->setContentSize({x - gap + margin, cellHeight});
    view()->addSubview(row);
}
