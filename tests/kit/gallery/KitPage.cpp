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

KitPage::KitPage() {
    setTitle(QStringLiteral("Kit"));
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
    const auto ask = [] {
        OrvaneAlert(QStringLiteral("Delete “Slow evening”?"), QStringLiteral("All 3 pages will be gone for good."))
            .cancelAction(QStringLiteral("Keep"))
            .destructiveAction(QStringLiteral("Delete"), [](UIAlertAction&) { DeleteAlert::show(); })
            .show();
    };
    const auto rename = [] {
        OrvaneAlert(QStringLiteral("Rename"), QStringLiteral("The new name of the project"))
            .textField([](UITextField& field) { field.setText(QStringLiteral("Slow evening")); })
            .cancelAction(QStringLiteral("Cancel"))
            .defaultAction(QStringLiteral("Ok"), [](UIAlertAction&) { DoneAlert::show(OrvaneAlert::textFieldText()); })
            .show();
    };
    const auto choose = [] {
        OrvaneAlert({}, {}, OrvaneAlert::Style::actionSheet)
            .defaultAction(QStringLiteral("Photo"), {},
                           {.alignment = NSTextAlignment::left, .image = UIImage::system(QStringLiteral("photo"))})
            .defaultAction(QStringLiteral("Video"), {},
                           {.alignment = NSTextAlignment::left,
                            .image = UIImage::system(QStringLiteral("video")),
                            .checked = true})
            .cancelAction(QStringLiteral("Cancel"))
            .show();
    };
    addButtons(*addCard("Notices"),
               {{"Question", ask},
                {"Name", rename},
                {"Choice", choose},
                {"No connection", ErrorAlert::showNoInternet},
                {"Permission", [] { showNeedPermissonAlert(QStringLiteral("errors.error")); }},
                {"Saved", [] { DoneAlert::show(QStringLiteral("Saved")); }},
                {"Failed", [] { ErrorAlertAnimation::show(QStringLiteral("Try again")); }},
                {"Offline", [] { NoInternetAlert::show(); }},
                {"Working", [] { OrvaneProgressView::show(QStringLiteral("Making your video")); }},
                {"Done", OrvaneProgressView::hide},
                {"New version", weakly(this, [](KitPage& self) {
                     self.present(make<UpdateReminder>(QStringLiteral("42"), QStringLiteral("App")), true);
                 })}});
}

void KitPage::addTexts() {
    const auto card = addCard("Texts");
    const auto hint =
        make<kit::AttributedLabel>(kit::AttributedLabelLook{.boldColor = color("systemYellow"),
                                                            .boldFont = UIFont::system(15, UIFont::Weight::semibold),
                                                            .normalFont = UIFont::system(15)});
    hint->apply(QStringLiteral("Tap a [heart] and the item stays [here]."));
    card->addArrangedSubview(hint);
    const auto terms = make<LinkTextView>();
    terms->setText(QStringLiteral("By going on you accept the terms and the notice on privacy."));
    terms->addLinks({{QStringLiteral("terms"), QStringLiteral("https://example.org/terms")},
                     {QStringLiteral("privacy"), QStringLiteral("https://example.org/privacy")}});
    card->addArrangedSubview(terms);
    const auto letter = make<PlaceHolderTextView>();
    letter->setTextContainerInset({12, 12, 12, 12});
    letter->setPlaceholder(QStringLiteral("What would you like to tell us?"));
    addOnField(*card, letter, 96);
}

void KitPage::addFields() {
    const auto card = addCard("Fields");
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
    words->setItems({QStringLiteral("Mine"), QStringLiteral("Colors"), QStringLiteral("Gradients")});
    words->setSelectedIndex(1);
    symbols->setItems(
        {QStringLiteral("text.alignleft"), QStringLiteral("text.aligncenter"), QStringLiteral("text.alignright")});
    symbols->setSFIcons(true);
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
    stepper->setValue(98);
    stepper->on(UIControlEvents::valueChanged,
                [number, stepper = Weak<UIStepper>(stepper)] { number->setValue(stepper.lock()->value()); });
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
        .plainTitle(QStringLiteral("Gives way"))
        .systemFont(17, UIFont::Weight::semibold)
        .titleColor(color("mostlyBlack"))
        .backgroundColor(color("systemYellow"))
        .cornerRadius(12);
    add(*card, button, 48);
    const auto ball = make<HighlightView>();
    style(Ref<UIView>(ball)).backgroundColor(color("systemOrange")).cornerRadius(12).frame({141, 8, 44, 44});
    const auto field = make<UIView>();
    field->setClipsToBounds(true);
    field->addSubview(ball);
    add(*card, field, 60);
    using Edge = SimpleAnimationEdge;
    addButtons(*card,
               {{"Shake", [ball] { shake(*ball, Edge::right, 0.4, {0.6}); }},
                {"Hop", [ball] { hop(*ball, Edge::none, 0.5, {0.8}); }},
                {"Pop", [ball] { popIn(*ball, 0.2, {0.6}); }},
                {"Away and back", [ball] {
                     bounceOut(*ball, Edge::left, {0.6, 0, [ball](bool) { bounceIn(*ball, Edge::right, {0.7}); }});
                 }}});
}

void KitPage::addGrid() {
    const auto card = addCard("Hold a number and drag it");
    add(*card, make<NumberGrid>(24), 280);
}

void KitPage::addPicture() {
    const auto card = addCard("Tap to look closer");
    const auto picture = make<UIImageView>(UIImage::named(QStringLiteral("blendmodeImage")));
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
    if (const auto file = Bundle::main().url(QStringLiteral("evening.mov"), {}, QStringLiteral("clips")))
        film->setVideo(*file, true);
    add(*card, film, 400);
}
