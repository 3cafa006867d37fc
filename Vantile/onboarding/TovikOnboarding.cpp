/*
 * Shows six pages in a row, each pushed onto the navigation stack by the button of the one before.
 * TovikOnboardingPage does the loading, the layout and the button; the numbered classes hand it
 * their number and a function that makes their successor, and pages 3 and 6 choose their own
 * pictures. The number also forms the names of picture and texts and is reported when a page
 * loads. The last page has no successor: its button first swaps the picture under a dust effect
 * and then calls finishOnboarding.
 */
#include "Vantile/onboarding/TovikOnboarding.h"

#include "DustEffect/DustEffectView.h"
#include "OrvaneKit/Haptics.h"
#include "OrvaneKit/StyleObject.h"
#include "PellamFoundation/Images.h"
#include "PellamFoundation/Rects.h"
#include "Vantile/onboarding/Onboarding.h"
#include "platform/foundation/Locale.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/columnsFor.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double margin = 24, pressed = 0.97;

// Gives the constructors a plain function to pass on, so a page is made when it is about to be
// pushed and not together with the one before it.
template <class Page>
Ref<UIViewController> makePage() {
    return make<Page>();
}

// Sets the border back to 0 because page 6 begins with an outlined button and takes on this look
// after its first press.
void styleAsNextStep(const Ref<UIButton>& button) {
    style(button)
        .title("common.continue_button")
        .titleColor(UIColor::black())
        .backgroundColorNamed("systemYellow")
        .borderWidth(0);
}

} // namespace

TovikOnboardingPage::TovikOnboardingPage(int number, Ref<UIViewController> (*makeNext)())
    : photoExample(make<UIImageView>())
    , nextButton(make<UIButton>())
    , title(make<UILabel>())
    , subtitle(make<UILabel>())
    , number(number)
    , makeNext(makeNext) {}

TovikOnboarding_1::TovikOnboarding_1()
    : TovikOnboardingPage(1, makePage<TovikOnboarding_2>) {}
TovikOnboarding_2::TovikOnboarding_2()
    : TovikOnboardingPage(2, makePage<TovikOnboarding_3>) {}
TovikOnboarding_3::TovikOnboarding_3()
    : TovikOnboardingPage(3, makePage<TovikOnboarding_4>) {}
TovikOnboarding_4::TovikOnboarding_4()
    : TovikOnboardingPage(4, makePage<TovikOnboarding_5>) {}
TovikOnboarding_5::TovikOnboarding_5()
    : TovikOnboardingPage(5, makePage<TovikOnboarding_6>) {}
// There is no function for a next page here. The nextButtonPressed of the base would call it
// unchecked, so this class has to keep its own version.
TovikOnboarding_6::TovikOnboarding_6()
    : TovikOnboardingPage(6, nullptr) {}

void TovikOnboardingPage::viewDidLoad() {
    reportOnboardingStep(number);
    view()->setBackgroundColor(UIColor::black());
    if (const auto stack = navigationController()) stack->setNavigationBarHidden(true, true);
    // The picture's name comes from a virtual method, so it is asked for here and not in the
    // constructor, where the choice of a derived page would not yet count.
    addPicture();
    addTexts();
    addButton();
}

QString TovikOnboardingPage::pictureName() const {
    return u"TovikOnboarding_%1"_s.arg(number);
}

// Two pictures exist for this page: the Russian one, and the English one for every other language.
QString TovikOnboarding_3::pictureName() const {
    return isRussianLanguage() ? u"TovikOnboarding_3_ru"_s : u"TovikOnboarding_3_en"_s;
}

// The answer changes with isAfter, so nextButtonPressed sets that before it asks for the second
// picture.
QString TovikOnboarding_6::pictureName() const {
    return isAfter ? u"TovikOnboarding_6_after"_s : u"TovikOnboarding_6_before"_s;
}

void TovikOnboardingPage::addPicture() {
    style(photoExample)
        .imageNamed(pictureName())
        .contentMode(UIViewContentMode::scaleAspectFill)
        .cornerRadius(38, Direction::bottom);
    view()->addSubview(photoExample);
}

void TovikOnboardingPage::addTexts() {
    // The names follow the page number: page 4 uses TovikOnboarding_4_title and
    // TovikOnboarding_4_subTitle.
    style(title)
        .text(u"TovikOnboarding_%1_title"_s.arg(number))
        .font(UIFont::system(22, UIFont::Weight::bold).expanded())
        .textColor(UIColor::white())
        .adjustsFontSizeToFitWidth(true);
    style(subtitle)
        .text(u"TovikOnboarding_%1_subTitle"_s.arg(number))
        .font(UIFont::system(15, UIFont::Weight::medium).expanded())
        .textColor(UIColor::white().withAlphaComponent(0.9))
        .numberOfLines(0);
    view()->addSubview(title);
    view()->addSubview(subtitle);
}

// Places everything by hand in one of two arrangements. In a narrow room the picture fills the
// upper two thirds, the words follow below and the button keeps to the bottom edge. In a wide one
// the words and the button stand in the left half as one block, with the picture in the right
// half.
void TovikOnboardingPage::viewDidLayoutSubviews() {
    constexpr double titleGap = 24, textGap = 16, buttonHeight = 54, widestButton = 400;
    const CGSize size = view()->bounds().size;
    const bool isWide = isWideRoom(size.width);
    // Beside the words the picture has its own shape.
    const Ref<UIImage>& picture = photoExample->image();
    const double half = size.width / 2;
    const CGRect beside(half + margin, margin, half - 2 * margin, size.height - 2 * margin);
    // Without a picture a square is assumed, as there is no shape to ask for. In 1200 by 800 the
    // picture is fitted into 552 by 752, starting at x = 624.
    photoExample->setFrame(isWide ? fittedInto(beside, picture ? aspectRatio(picture) : 1)
                                  : CGRect(0, 0, size.width, size.height / 1.5));
    // addPicture has rounded the two lower corners. A picture that stands free has four to round,
    // so both settings are renewed at each layout.
    photoExample->layer()->setCornerRadius(isWide ? 28 : 38);
    photoExample->layer()->setMaskedCorners(isWide ? CornerMask::all
                                                   : CornerMask::bottomLeft | CornerMask::bottomRight);
    const double width = isWide ? std::min(widestButton, half - 2 * margin) : size.width - 2 * margin;
    const double titleHeight = title->intrinsicHeight(width), subtitleHeight = subtitle->intrinsicHeight(width);
    // In a half of 600 the column is 400 wide and begins at 100, which centres it there.
    const double left = isWide ? (half - width) / 2 : margin;
    // The full height of the block, both gaps and the button included, is needed before its top is
    // known, since it is centred as a whole in a wide room.
    const double wordsHeight = titleHeight + textGap + subtitleHeight + titleGap + buttonHeight;
    const double top = isWide ? (size.height - wordsHeight) / 2 : photoExample->frame().maxY() + titleGap;
    title->setFrame({left, top, width, titleHeight});
    subtitle->setFrame({left, top + titleHeight + textGap, width, subtitleHeight});
    for (const auto& label : {title, subtitle})
        label->setTextAlignment(isWide ? NSTextAlignment::left : NSTextAlignment::center);
    // A pressed button is scaled.
    nextButton->setBounds({0, 0, width, buttonHeight});
    // In a narrow room this depends on the height alone: at 844 the button begins at 844 - 24 - 54
    // = 766, however long the subtitle is.
    const double buttonTop = isWide ? subtitle->frame().maxY() + titleGap : size.height - margin - buttonHeight;
    nextButton->setCenter({left + width / 2, buttonTop + buttonHeight / 2});
}

void TovikOnboardingPage::addButton() {
    style(nextButton).font(UIFont::system(15, UIFont::Weight::medium).expanded()).cornerRadius(20);
    styleAsNextStep(nextButton);
    nextButton->on(UIControlEvents::touchDown, weakly(nextButton.get(), [](UIButton& button) {
                       Vibrate(VibroStyle::soft);
                       // Both animations hold the button, so it lives until it has its full size
                       // back. The way back starts when the shrinking ends, not when the finger is
                       // lifted.
                       const Ref self(&button);
                       UIView::animate(
                           0.15, [self] { self->setTransform(CGAffineTransform::scale(pressed, pressed)); },
                           [self](bool) { UIView::animate(0.1, [self] { self->setTransform({}); }); });
                   }));
    nextButton->on(UIControlEvents::touchUpInside, weakly(this, [](TovikOnboardingPage& self) {
                       Vibrate(VibroStyle::soft);
                       self.nextButtonPressed();
                   }));
    view()->addSubview(nextButton);
}

void TovikOnboardingPage::nextButtonPressed() {
    const auto stack = navigationController();
    // The second press of a double click comes while the page is leaving.
    if (stack && stack->topViewController().get() == this) stack->pushViewController(makeNext(), true);
}

void TovikOnboarding_6::viewDidLoad() {
    // The base gives the button its filled look, so the outlined one has to be set afterwards.
    TovikOnboardingPage::viewDidLoad();
    const UIColor yellow = UIColor::named(u"systemYellow"_s);
    style(nextButton).title("try").titleColor(yellow).backgroundColor({}).borderWidth(1).borderColor(yellow);
}

void TovikOnboarding_6::nextButtonPressed() {
    if (isAfter) return finishOnboarding();
    // The dust is made from what photoExample shows now, so this comes before the change of
    // picture. isAfter then turns the next press into the end of the run.
    blowPictureAway();
    isAfter = true;
    UIView::crossDissolve(photoExample, 0.5, [this] { photoExample->setImage(UIImage::named(pictureName())); });
    styleAsNextStep(nextButton);
}

void TovikOnboarding_6::blowPictureAway() {
    const auto dust = make<DustEffectView>(view()->bounds());
    // The dust view covers the bounds of the page, so the frame of the picture can be used in it
    // as it stands.
    view()->addSubview(dust);
    dust->dustLayer->animationSpeed = 2.2;
    // Set before the item is added, so that the end of the effect finds it in place. The dust view
    // then removes itself from the page.
    dust->dustLayer->becameEmpty = weakly(dust.get(), [](DustEffectView& self) { self.removeFromSuperview(); });
    const auto picture = photoExample->snapshotView()->layer()->contents();
    // The snapshot is in pixels; the scale of the screen brings the image back to the size of the
    // frame.
    dust->dustLayer->addItem(make<UIImage>(picture, UIScreen::main().scale()), photoExample->frame());
}
