/*
 * Fills the page with cards to be tried by hand: alerts, texts, fields, choices, numbers,
 * movements, a grid, a picture and a film. The page title is set on construction, while the cards
 * are made when the base class loads the view and calls addCards. Most of the helpers open a card
 * with addCard and put views of a fixed height into it. Whatever happens later runs from handlers
 * kept by the buttons and controls, so what these capture decides how long views live.
 */
#include "tests/kit/gallery/KitPage.h"

#include "OrvaneKit/AttributedLabel.h"
#include "OrvaneKit/CoolSegmentedControl.h"
#include "OrvaneKit/FadingView.h"
#include "OrvaneKit/FloatingTextField.h"
#include "OrvaneKit/HighlightButton.h"
#include "OrvaneKit/HighlightView.h"
#include "OrvaneKit/LinkTextView.h"
#include "OrvaneKit/Notices.h"
#include "OrvaneKit/OrvaneAlert.h"
#include "OrvaneKit/OrvaneProgressView.h"
#include "OrvaneKit/PlaceHolderTextView.h"
#include "OrvaneKit/RadioSliderView.h"
#include "OrvaneKit/RollingNumberView.h"
#include "OrvaneKit/StatusAlerts.h"
#include "OrvaneKit/StyleObject.h"
#include "OrvaneKit/UpdateReminder.h"
#include "OrvaneKit/VideoView2.h"
#include "OrvaneKit/ViewAnimations.h"
#include "platform/foundation/Bundle.h"
#include "platform/ui/UIStepper.h"
#include "tests/kit/ControlsView.h"
#include "tests/kit/NumberGrid.h"

using namespace Qt::StringLiterals;

KitPage::KitPage() {
    setTitle(u"Kit"_s);
}

void KitPage::addCards() {
    addNotices();
    addTexts();
    addFields();
    addCard("Looks of their own")->addArrangedSubview(make<ControlsView>());
    addChoices();
    addNumbers();
    addTouches();
    addGrid();
    addPicture();
    addFilm();
}

void KitPage::addNotices() {
    // The delete notice comes from the handler of the destructive action, so choosing to keep
    // shows nothing more.
    const auto ask = [] {
        OrvaneAlert(u"Delete “Slow evening”?"_s, u"All 3 pages will be gone for good."_s)
            .cancelAction(u"Keep"_s)
            .destructiveAction(u"Delete"_s, [](UIAlertAction&) { DeleteAlert::show(); })
            .show();
    };
    // The text is read inside the handler of Ok, when the user has finished typing, and is then
    // shown in the notice. The field starts with a name so that there is something to change.
    const auto rename = [] {
        OrvaneAlert(u"Rename"_s, u"The new name of the project"_s)
            .textField([](UITextField& field) { field.setText(u"Slow evening"_s); })
            .cancelAction(u"Cancel"_s)
            .defaultAction(u"Ok"_s, [](UIAlertAction&) { DoneAlert::show(OrvaneAlert::textFieldText()); })
            .show();
    };
    // Title and message are empty and both choices have empty handlers: this one is for looking at
    // the rows, one of them checked.
    const auto choose = [] {
        OrvaneAlert({}, {}, OrvaneAlert::Style::actionSheet)
            .defaultAction(u"Photo"_s, {}, {.alignment = NSTextAlignment::left, .image = UIImage::system(u"photo"_s)})
            .defaultAction(u"Video"_s, {},
                           {.alignment = NSTextAlignment::left, .image = UIImage::system(u"video"_s), .checked = true})
            .cancelAction(u"Cancel"_s)
            .show();
    };
    addButtons(*addCard("Notices"), {{"Question", ask},
                                     {"Name", rename},
                                     {"Choice", choose},
                                     {"No connection", ErrorAlert::showNoInternet},
                                     {"Permission", [] { showNeedPermissonAlert(u"errors.error"_s); }},
                                     {"Saved", [] { DoneAlert::show(u"Saved"_s); }},
                                     {"Failed", [] { ErrorAlertAnimation::show(u"Try again"_s); }},
                                     {"Offline", [] { NoInternetAlert::show(); }},
                                     {"Working", [] { OrvaneProgressView::show(u"Making your video"_s); }},
                                     {"Done", OrvaneProgressView::hide},
                                     {"New version", weakly(this, [](KitPage& self) {
                                          self.present(make<UpdateReminder>(u"42"_s, u"App"_s), true);
                                      })}});
}

void KitPage::addTexts() {
    const auto card = addCard("Texts");
    // Both fonts have size 15, so the bold parts stand out by weight and color without changing
    // the height of the line.
    const auto hint =
        make<kit::AttributedLabel>(kit::AttributedLabelLook{.boldColor = color("systemYellow"),
                                                            .boldFont = UIFont::system(15, UIFont::Weight::semibold),
                                                            .normalFont = UIFont::system(15)});
    hint->apply(u"Tap a [heart] and the item stays [here]."_s);
    card->addArrangedSubview(hint);
    const auto terms = make<LinkTextView>();
    terms->setText(u"By going on you accept the terms and the notice on privacy."_s);
    // Both words stand in the sentence above just as they are written here; change the two
    // together.
    terms->addLinks({{u"terms"_s, u"https://example.org/terms"_s}, {u"privacy"_s, u"https://example.org/privacy"_s}});
    card->addArrangedSubview(terms);
    const auto letter = make<PlaceHolderTextView>();
    // Insets of 12 above and below leave 72 of the 96 points of height for the text.
    letter->setTextContainerInset({12, 12, 12, 12});
    letter->setPlaceholder(u"What would you like to tell us?"_s);
    addOnField(*card, letter, 96);
}

void KitPage::addFields() {
    const auto card = addCard("Fields");
    // Captures by reference, which is fine because it is called only while addFields runs. The
    // four calls cover empty and filled, each both optional and mandatory.
    const auto field = [&](const char* title, const char* text, bool isMandatory) {
        const auto made = make<FloatingTextField>();
        made->setTitleFont(UIFont::system(12, UIFont::Weight::bold));
        made->setTitle(QLatin1String(title), isMandatory);
        made->setText(QLatin1String(text));
        addOnField(*card, made, 50);
    };
    field("Your name", "", false);
    field("Your name", "Ada", false);
    field("Your e-mail", "", true);
    field("Your e-mail", "ada@example.org", true);
}

void KitPage::addChoices() {
    const auto card = addCard("Choice");
    const auto words = make<CoolSegmentedControl>(), symbols = make<CoolSegmentedControl>();
    words->setItems({u"Mine"_s, u"Colors"_s, u"Gradients"_s});
    words->setSelectedIndex(1);
    symbols->setItems({u"text.alignleft"_s, u"text.aligncenter"_s, u"text.alignright"_s});
    // The items of this control are names of symbols, not words to be read; the flag tells the
    // control so.
    symbols->setSFIcons(true);
    // What both controls have in common is set here, after their items, and adds them to the card
    // in this order.
    for (const auto& control : {words, symbols}) {
        control->setPadding(4);
        add(*card, control, 44);
    }
    const auto dial = make<RadioSliderView>();
    dial->setInitialPosition(RadioSliderView::InitialPosition::mid);
    add(*card, dial, 170);
}

void KitPage::addNumbers() {
    const auto card = addCard("Numbers");
    const auto number = make<RollingNumberView>();
    number->setValue(98);
    add(*card, number, 66);
    const auto stepper = make<UIStepper>();
    stepper->setMaximumValue(2000);
    // The same value as the rolling number above, so that the first step moves on from what is
    // shown. With the usual step of 1, two taps lead from 98 to 100 and add a digit.
    stepper->setValue(98);
    // The stepper keeps this handler, so it is captured weakly; a strong reference would be a
    // cycle. It is alive whenever it sends the event, which is why lock() is used directly. The
    // number does not refer back and can be held strongly.
    stepper->on(UIControlEvents::valueChanged,
                [number, stepper = Weak<UIStepper>(stepper)] { number->setValue(stepper.lock()->value()); });
    // A plain view fills the width of the card in place of the stepper, which keeps its own size
    // and is centered in it by the two pins.
    const auto row = make<UIView>();
    stepper->pin(Anchor::centerX);
    stepper->pin(Anchor::centerY);
    row->addSubview(stepper);
    add(*card, row, 44);
}

void KitPage::addTouches() {
    const auto card = addCard("Touch and movement");
    const auto button = make<HighlightButton>();
    style(button)
        .plainTitle(u"Gives way"_s)
        .systemFont(17, UIFont::Weight::semibold)
        .titleColor(color("mostlyBlack"))
        .backgroundColor(color("systemYellow"))
        .cornerRadius(12);
    add(*card, button, 48);
    const auto ball = make<HighlightView>();
    // Centered by numbers: 8 + 44 + 8 is the field's height of 60, and 141 + 44 + 141 = 326 is the
    // width inside a card on a page 390 wide, after four margins of 16.
    style(Ref<UIView>(ball)).backgroundColor(color("systemOrange")).cornerRadius(12).frame({141, 8, 44, 44});
    const auto field = make<UIView>();
    // The ball leaves the field in some of the movements; clipping hides it outside instead of
    // letting it cross the rest of the card.
    field->setClipsToBounds(true);
    field->addSubview(ball);
    add(*card, field, 60);
    using Edge = SimpleAnimationEdge;
    addButtons(*card, {{"Shake", [ball] { shake(*ball, Edge::right, 0.4, {0.6}); }},
                       {"Hop", [ball] { hop(*ball, Edge::none, 0.5, {0.8}); }},
                       {"Pop", [ball] { popIn(*ball, 0.2, {0.6}); }},
                       {"Away and back", [ball] {
                            bounceOut(*ball, Edge::left,
                                      {0.6, 0, [ball](bool) { bounceIn(*ball, Edge::right, {0.7}); }});
                        }}});
}

void KitPage::addGrid() {
    const auto card = addCard("Hold a number and drag it");
    add(*card, make<NumberGrid>(24), 280);
}

void KitPage::addPicture() {
    const auto card = addCard("Tap to look closer");
    const auto picture = make<UIImageView>(UIImage::named(u"blendmodeImage"_s));
    // Aspect fill lets the picture run over its frame where the proportions differ, so clipping is
    // needed to cut off the rest and to round the corners.
    style(picture)
        .contentMode(UIViewContentMode::scaleAspectFill)
        .cornerRadius(16)
        .clipsToBounds(true)
        .previewImageOnTap();
    add(*card, picture, 200);
}

void KitPage::addFilm() {
    const auto card = addCard("Tap to stop");
    const auto film = make<VideoView2>();
    style(Ref<UIView>(film)).cornerRadius(16).clipsToBounds(true);
    // If the bundle lacks the clip, the view stays without a video but still takes its 400 points
    // in the card.
    if (const auto file = Bundle::main().url(u"evening.mov"_s, {}, u"clips"_s)) film->setVideo(*file, true);
    add(*card, film, 400);
}
