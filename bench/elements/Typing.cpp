/*
 * Measures how long a typed letter takes to reach the display, in a text of about a hundred
 * characters. A calligraphy view is put into a window and edited through its text input. The time
 * is then compared with laying out and drawing the same text once from scratch, so the result is a
 * ratio that depends less on the speed of the machine.
 */
#include "bench/elements/Typing.h"

#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/rendering/PreviewCalligraphyTextView.h"
#include "bench/support/Bench.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/TextLayout.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIWindow.h"

#include <QImage>

using namespace Qt::StringLiterals;

void typeIntoALongText() {
    const auto settings = make<ItemAdditionalInfo>();
    settings->currentText = u"The quick brown fox jumps over the lazy dog, and then it does so again "
                            "for everyone who came too late."_s;
    settings->automaticFontSize = false;
    const auto model = make<TextFontModel>(u"Lobster"_s);
    model->fontName = u"Lobster-Regular"_s;
    const auto element = make<EditorPreviewModel>(make<Font>(model, std::nullopt, NSTextAlignment::center, 0, 0),
                                                  settings, CATransform3D(), CGRect(0, 0, 1, 1));
    const auto view = make<PreviewCalligraphyTextView>(element, false);
    view->setFrame({0, 0, 390, 600});
    const auto window = make<UIWindow>();
    window->addSubview(view);
    // Editing starts before the caret is placed and the input is used.
    view->beginEditing();
    // In the middle, so that all lines behind it stay as they are or move on.
    view->textView->setSelectedRange({50, 0});

    constexpr double scale = 2;
    LayerDisplay display;
    const auto show = [&] {
        window->layoutIfNeeded();
        display.update(snapshot(*window->layer()), 0, scale);
    };
    // The first picture has everything to paint, so it is made before the measuring begins.
    show();
    // Each run types a letter and takes it back, with a picture after both, so the text is the
    // same at the start of every run. Halving the time gives the cost of one key.
    const double typing = milliseconds(
                              [&] {
                                  view->textView->textInput()->insertText(u"m"_s);
                                  show();
                                  view->textView->keyPressed({.code = UIKey::Code::backspace});
                                  show();
                              },
                              40) /
                          2;

    const NSAttributedString text = view->textView->attributedText();
    // The layer of the view has a scale of its own, and the direct drawing needs both factors to
    // paint letters of the same size.
    const double density = scale * view->snapshotLayer()->transform().m11;
    // The width of the text view itself, so that the lines break in the same places.
    const double width = view->textView->bounds().width();
    const double once = milliseconds(
        [&] {
            // 390 by 600 points at scale 2, the size of the view above. Making and filling the
            // image is part of the measured time.
            QImage target(780, 1200, QImage::Format_ARGB32_Premultiplied);
            target.fill(Qt::black);
            CGContext context(target, density);
            TextLayout(text, {.width = width}).draw(context, {});
        },
        40);
    // With 3 ms for a key and 2 ms for the whole text, this would be 1.5.
    report("a letter typed into a text of 100", typing / once, 2, "x laying it out and drawing it once");
}
