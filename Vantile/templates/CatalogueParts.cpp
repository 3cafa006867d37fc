/*
 * Builds the pieces that the screens of the catalogue have in common, from the black floor to the
 * card with a template's picture. They keep no state: each makes its view from what it is given
 * and from the environment. The notice takes its button's look from catalogueOrange and
 * CatalogueButtonGround, and the card leaves loading to CachedAsyncImage.
 */
#include "Vantile/templates/CatalogueParts.h"

#include "Vantile/templates/CachedAsyncImage.h"
#include "Vantile/templates/ImageCache.h"
#include "platform/declarative/Button.h"
#include "platform/declarative/Controls.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/ScreenRoom.h"
#include "platform/declarative/ScrollView.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/Text.h"

#include <cmath>
#include <limits>

using namespace Qt::StringLiterals;

View onBlack(const View& screen) {
    // Without a limit to its size the screen takes the whole room it is offered, so that the black
    // behind it leaves no gap. The colour alone ignores the safe area; the content stays within
    // it.
    constexpr double all = std::numeric_limits<double>::infinity();
    return screen.frame({.maxWidth = all, .maxHeight = all})
        .background(View(UIColor::black()).ignoresSafeArea())
        .toolbarBackground(BarBackground::black);
}

View BarSymbol(const QString& name, double size) {
    return Symbol(name).font(UIFont::system(size, UIFontWeight::semibold)).foreground(UIColor::white());
}

View WithWayOut::body() const {
    const View back =
        Button(BarSymbol(u"chevron.left"_s), [dismiss = env().dismiss] { dismiss(); }).accessibilityLabel(u"Back"_s);
    // On a narrow screen an empty list is passed, which adds nothing to the bar.
    return content.toolbar(Leading, isScreenWide() ? Views{back} : Views());
}

View SidewaysRow(const View& views, double above, double below) {
    // Runs from clear on the left to black on the right, so it blends in on a black floor only. It
    // is 16 wide and lets touches through to the views beneath. The row's own margin of 20 is
    // wider, so the last view can be scrolled clear of the fade.
    const GradientFill fade{.colors = {UIColor::gray(0, 0), UIColor::black()}, .start = {0, 0.5}, .end = {1, 0.5}};
    return ScrollView(Axis::horizontal, views.padding({above, 20, below, 20}), false)
        .overlay(fade.body().frame(16).allowsHitTesting(false), Trailing);
}

View CatalogueSpinner() {
    return ProgressView().tint(UIColor::white()).fixedSize().scale(1.5);
}

View CatalogueNotice::body() const {
    const View sign = Symbol(isError ? u"exclamationmark.triangle"_s : u"magnifyingglass"_s)
                          .font(UIFont::system(32))
                          .foreground(UIColor::named(isError ? u"systemRed"_s : u"secondaryLabel"_s));
    // An empty action, which is the default, leaves the notice without a button.
    const View wayOn = when(bool(action), [this] {
        return Button(Text(button)
                          .font(UIFont::system(15, UIFontWeight::semibold))
                          .foreground(catalogueOrange())
                          .padding(20, 12)
                          .background(CatalogueButtonGround(12)),
                      action)
            .buttonStyle(ButtonStyle::plain);
    });
    return VStack(20, {VStack(10, {sign, Text(title).font(Title2),
                                   Text(message).font(Subheadline).foreground(UIColor::named(u"secondaryLabel"_s))}),
                       wayOn})
        .foreground(UIColor::white())
        .textAlignment(NSTextAlignment::center)
        .padding(32, 16);
}

View EmptyStateView::body() const {
    // One shape serves for fill and stroke, so the rim follows the ground. The order of the
    // modifiers counts: the padding of 18 comes before the background and lies within the card,
    // the last padding comes after it and keeps the card off its neighbours.
    const Shape outline = RoundedRectangle(20);
    return VStack(
               12,
               {Symbol(u"sparkles"_s).font(UIFont::system(56, UIFontWeight::semibold)).opacity(0.9),
                Text(title).font(UIFont::system(20, UIFontWeight::semibold)),
                Text(subtitle).font(UIFont::system(14)).foreground(UIColor::named(u"secondaryLabel"_s)).padding(12, 0)})
        .foreground(UIColor::white())
        .textAlignment(NSTextAlignment::center)
        .padding(18)
        .fillWidth()
        .frame({}, 180)
        .background(outline.fill(UIColor::gray(1, 0.06)).overlay(outline.stroke(UIColor::gray(1, 0.12))))
        .padding(24, 10);
}

UIColor catalogueOrange() {
    return {1, 0.74, 0.36};
}

// Both colours of the fill are mostly transparent, so what lies behind the button shines through.
// They weaken from the top left corner to the bottom right one.
View CatalogueButtonGround(double cornerRadius) {
    const UIColor orange(1, 0.58, 0.2);
    const Shape outline = RoundedRectangle(cornerRadius);
    return outline
        .fill(GradientFill{.colors = {orange.withAlphaComponent(0.22), orange.withAlphaComponent(0.12)},
                           .start = {0, 0},
                           .end = {1, 1}})
        .overlay(outline.stroke(UIColor(1, 0.62, 0.28, 0.5)));
}

double aspectRatio(const TemplateProject& project) {
    constexpr double usual = 0.75;
    // Both numbers become doubles before the division, so 1080 by 1920 gives 0.5625 and not 0. A
    // height of 0 then yields infinity or NaN instead of an integer division by zero, and the test
    // below turns these, like a ratio of 0 or less, into 0.75.
    const double ratio = double(project.width) / double(project.height);
    return std::isfinite(ratio) && ratio > 0 ? ratio : usual;
}

View FeedCard::body() const {
    // The same ratio goes to the preview, the picture and the placeholder, so the card has its
    // final height before anything is loaded and the grid does not jump.
    const double ratio = aspectRatio(project);
    const Shape outline = RoundedRectangle(14);
    return View(CachedAsyncImage{.addresses = imageAddresses(project.imageUrl),
                                 .blurhash = project.blurhash,
                                 .aspectRatio = ratio,
                                 .content = [ratio](const View& image) { return image.scaledToFit(ratio); },
                                 .placeholder =
                                     [ratio] {
                                         return View(UIColor::gray(1, 0.06))
                                             .overlay(ProgressView().tint(UIColor::white()).fixedSize())
                                             .scaledToFit(ratio);
                                     }})
        .clipShape(outline)
        .overlay(outline.stroke(UIColor::gray(1, 0.08)))
        .accessibilityLabel(project.id);
}
