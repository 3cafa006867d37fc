/*
 * Puts short notices over the topmost controller: a panel in the middle with an animation and
 * perhaps a caption. The public functions choose drawing, measures and caption and call the shared
 * show, which makes a StatusAlert a child of that controller, as large as its view. The panel
 * starts by itself in the window and reports when its animation is over. Then, or at a touch where
 * that is allowed, the alert fades and takes itself out of its parent.
 */
#include "OrvaneKit/StatusAlerts.h"

#include "OrvaneKit/AttributedLabel.h"
#include "OrvaneKit/Controllers.h"
#include "OrvaneKit/KitResources.h"
#include "OrvaneKit/StatusPanel.h"
#include "platform/ui/UIViewController.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double fadeDuration = 0.25;
constexpr double wideSpacing = 0.3, narrowSpacing = 0.1;

class StatusAlert final : public UIViewController {
public:
    // The alert owns the panel and the panel owns this closure, so the closure holds the alert
    // weakly; otherwise the two would keep each other alive.
    StatusAlert(const StatusPanelDesign& design, const Ref<UILabel>& caption, bool closesAtTouch)
        : panel(make<StatusPanel>(design, caption,
                                  weakly(this,
                                         [](StatusAlert& self, bool finished) {
                                             // An animation that was broken off does not close the
                                             // alert.
                                             if (finished) self.close();
                                         })))
        , closesAtTouch(closesAtTouch) {}

    void touchesBegan(const UITouches&, const UIEvent&) override {
        if (closesAtTouch) close();
    }

protected:
    void viewDidLoad() override {
        // The panel has already made itself a square of the design's side; the pins keep that size
        // and put it in the middle.
        panel->pin(Anchor::width, panel->bounds().width());
        panel->pin(Anchor::height, panel->bounds().height());
        panel->pin(Anchor::centerX);
        panel->pin(Anchor::centerY);
        view()->addSubview(panel);
    }

private:
    void close() {
        // The completion holds the alert itself, since leaving the parent may drop the last other
        // reference to it.
        UIView::animate(
            fadeDuration, [&] { view()->setAlpha(0); },
            [self = Ref<StatusAlert>(this)](bool) {
                // UIKit wants a child told before its view goes, and removeFromParent last.
                self->willMoveToParent(nullptr);
                self->view()->removeFromSuperview();
                self->removeFromParent();
            });
    }

    const Ref<StatusPanel> panel;
    const bool closesAtTouch;
};

QString animationNamed(const char* name) {
    // For "DoneAnimation" this is animations/DoneAnimation.json in the main bundle. Without such a
    // file the path is empty.
    const auto file = Bundle::main().url(QLatin1String(name), u"json"_s, u"animations"_s);
    return file ? file->toLocalFile() : QString();
}

void show(const StatusPanelDesign& design, const Ref<UILabel>& caption, bool closesAtTouch = false) {
    const auto below = topController();
    // With no controller to stand on, the notice is dropped without a word.
    if (!below) return;
    const auto alert = make<StatusAlert>(design, caption, closesAtTouch);
    // addChild comes before the view is added and didMoveToParent after it, as UIKit asks of
    // containers. The parent also keeps the alert alive once this function returns.
    below->addChild(alert);
    alert->view()->setFrame(below->view()->bounds());
    below->view()->addSubview(alert->view());
    alert->didMoveToParent(below.get());
}

} // namespace

// The helper is called as `::show`, because a plain show would find the function of this namespace
// first.
void DeleteAlert::show(const QString& text) {
    Ref<UILabel> caption;
    // Without a text the caption stays null, and the panel takes the size for a drawing alone, 260
    // instead of 220.
    if (!text.isEmpty()) {
        const UIFont font = UIFont::system(18, UIFont::Weight::medium, UIFont::Design::rounded);
        caption = make<kit::AttributedLabel>(kit::AttributedLabelLook{.boldFont = font, .normalFont = font});
        styleStatusCaption(*caption, {});
        caption->setText(text);
    }
    ::show({.animation = animationNamed("DeleteAnimation"),
            .side = 210,
            .animationSide = 220,
            .animationSideAlone = 260,
            .delay = 0.1},
           caption);
}

void DoneAlert::show(const QString& text, const std::optional<UIColor>& textColor) {
    ::show({.animation = animationNamed("DoneAnimation"), .side = 200, .animationSide = 230, .animationSideAlone = 250},
           statusCaption(text, textColor, wideSpacing));
}

// The last argument lets a touch close the notice before the animation is over.
void ErrorAlertAnimation::show(const QString& text, const std::optional<UIColor>& textColor) {
    ::show({.animation = animationNamed("ErrorAnimation"),
            .side = 250,
            .animationSide = 240,
            .animationSideAlone = 240,
            .frames = AnimationFrames{80, 200}},
           statusCaption(text, textColor, narrowSpacing), true);
}

void NoInternetAlert::show(const QString& text, const std::optional<UIColor>& textColor) {
    ::show({.animation = SharedResource::noInternet(),
            .side = 250,
            .animationSide = 240,
            .animationSideAlone = 240,
            .frames = AnimationFrames{8, 175}},
           statusCaption(text, textColor, narrowSpacing), true);
}
