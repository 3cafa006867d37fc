#include "Vantile/templates/TemplateSender.h"

#include "OrvaneKit/FloatingTextField.h"
#include "OrvaneKit/Haptics.h"
#include "OrvaneKit/OrvaneAlert.h"
#include "Vantile/app/FormParts.h"
#include "Vantile/app/SystemPresenters.h"
#include "Vantile/templates/TemplatesNetwork.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/NetworkPathMonitor.h"
#include "platform/ui/UIBarButtonItem.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UINavigationItem.h"

namespace {

// Says what is missing, and leads there.
void askFor(const Ref<FloatingTextField>& field, const char* message) {
    Vibrate(VibroStyle::soft);
    OrvaneAlert(message)
        .defaultAction("feedbackForm.good", [field](UIAlertAction&) { field->becomeFirstResponder(); })
        .show();
}

} // namespace

TemplateSender::TemplateSender(const QUrl& projectFile)
    : projectFile(projectFile)
    , nameTextField(formField("templateSender.writeYourName"))
    , instagramTextField(formField("templateSender.writeYourInstagram"))
    , sendButton(make<UIBarButtonItem>(localized("feedbackForm.send"), UIBarButtonItem::Style::done,
                                       weakly(this, [](TemplateSender& self) { self.sendButtonTapped(); }))) {}

TemplateSender::~TemplateSender() = default;

void TemplateSender::viewDidLoad() {
    setTitle(localized("templateSender.title"));
    view()->setBackgroundColor(UIColor::named("toolbarBackgroundColor"));
    navigationItem().setLeftBarButtonItem(closeItem(*this));
    navigationItem().setRightBarButtonItem(sendButton);

    constexpr double barHeight = 50;
    nameTextField->pin(Anchor::top, barHeight + 16);
    view()->addSubview(nameTextField);
    instagramTextField->pin(Anchor::top, *nameTextField, Anchor::bottom, 32);
    view()->addSubview(instagramTextField);

    const auto text = make<UILabel>();
    text->setText(localized("templateSender.subText"));
    text->setFont(UIFont::system(33, UIFont::Weight::bold, UIFont::Design::rounded));
    text->setAdjustsFontSizeToFitWidth(true);
    text->setNumberOfLines(4);
    text->setTextAlignment(NSTextAlignment::center);
    text->pin(Anchor::top, *instagramTextField, Anchor::bottom, 42);
    text->pin(Anchor::left, formMargin);
    text->pin(Anchor::right, -formMargin);
    view()->addSubview(text);
}

void TemplateSender::viewDidLayoutSubviews() {
    // A stack tells its first screen that it has appeared before anybody can see it.
    if (!hasBegun && view()->window()) hasBegun = nameTextField->becomeFirstResponder();
}

void TemplateSender::sendButtonTapped() {
    if (nameTextField->text().trimmed().isEmpty()) return askFor(nameTextField, "templateSender.pleaseEnterName");
    if (instagramTextField->text().trimmed().isEmpty())
        return askFor(instagramTextField, "templateSender.pleaseEnterInstagram");
    if (!NetworkPathMonitor::shared().isSatisfied()) return showCheckInternetAlert();
    Vibrate(VibroStyle::success);
    Task<>::start([self = Ref(this)]() -> Task<> { co_await self->send(); });
}

Task<> TemplateSender::send() {
    const Ref<TemplateSender> self(this);
    const auto author = make<UserInfoModel>();
    author->author = nameTextField->text().trimmed();
    author->authorUrl = instagramTextField->text().trimmed();
    nameTextField->resignFirstResponder();
    instagramTextField->resignFirstResponder();
    setEnabled(false);
    std::optional<QString> reason;
    try {
        co_await TemplatesNetwork::shared()->uploadProject(author, projectFile, [](double) {});
    } catch (const Error& error) {
        const QString said = error.localizedDescription();
        print("The template was not sent: " + said);
        // A server that does not take it says why. Others send pages for browsers.
        const bool isAnswer = error.domain() == "uploadProject" && !said.contains('<');
        reason = isAnswer ? said : localized("common.check_internet");
    }
    setEnabled(true);
    if (!reason) {
        navigationItem().setRightBarButtonItems({});
        showThanks(*view());
        co_return;
    }
    OrvaneAlert("status.error", *reason)
        .cancelAction("common.cancel_button")
        .defaultAction("common.retry_button",
                       weakly(this, [](TemplateSender& form, UIAlertAction&) { form.sendButtonTapped(); }))
        .show(this);
}

void TemplateSender::setEnabled(bool isEnabled) {
    sendButton->setEnabled(isEnabled);
    nameTextField->setEnabled(isEnabled);
    instagramTextField->setEnabled(isEnabled);
}
