#include "Vantile/onboarding/SettingsViewController.h"

#include "Vantile/app/FeedbackFormVC.h"
#include "Vantile/app/KeysViewController.h"
#include "Vantile/app/SheetHeader.h"
#include "Vantile/app/SignView.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIControl.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIStackView.h"

namespace {

constexpr double margin = 16, firstGroupTop = 88, groupGap = 24;
constexpr double rowHeight = 52, rowPadding = 16, iconSpace = 22, iconSize = 18, iconGap = 12, chevronSize = 15;

UIColor color(const char* name) {
    return UIColor::named(name);
}

// A row that is a group of its own, and leads to another screen.
class SettingsRow final : public UIControl {
public:
    SettingsRow(const char* title, const char* symbol, std::function<void()> action) {
        layer()->setCornerRadius(16);
        const auto icon = make<UIImageView>(UIImage::system(symbol));
        icon->setTintColor(UIColor::white());
        const auto chevron = make<UIImageView>(UIImage::system("chevron.right"));
        chevron->setTintColor(color("tertiaryLabel"));
        const auto label = make<UILabel>();
        label->setText(localized(title));
        label->setFont(UIFont::system(15));
        for (const auto& [view, size] : {std::pair(icon, iconSize), std::pair(chevron, chevronSize)}) {
            view->setContentMode(UIViewContentMode::scaleAspectFit);
            view->pin(Anchor::width, size);
            view->pin(Anchor::height, size);
            view->pin(Anchor::centerY);
            addSubview(view);
        }
        icon->pin(Anchor::left, rowPadding + (iconSpace - iconSize) / 2);
        chevron->pin(Anchor::right, -rowPadding);
        label->pin(Anchor::left, rowPadding + iconSpace + iconGap);
        label->pin(Anchor::right, -rowPadding - chevronSize);
        label->pin(Anchor::centerY);
        addSubview(label);
        pin(Anchor::height, rowHeight);
        on(UIControlEvents::touchUpInside, std::move(action));
        stateDidChange();
    }

protected:
    void stateDidChange() override {
        setBackgroundColor(color(isHighlighted() ? "toolbarSelectionColor" : "toolbarItemBackgroundColor"));
    }
};

} // namespace

void SettingsViewController::viewDidLoad() {
    view()->setBackgroundColor(color("toolbarBackgroundColor"));
    addSheetHeader(*this, "Settings");
    const auto groups = make<UIStackView>(std::vector<Ref<UIView>>{
        make<SettingsRow>("Write to us", "text.bubble", presentFeedbackForm),
        make<SettingsRow>("shortcuts.help", "keyboard", presentKeys),
    });
    groups->setAxis(UIStackView::Axis::vertical);
    groups->setSpacing(groupGap);
    groups->pin(Anchor::top, firstGroupTop);
    groups->pin(Anchor::left, margin);
    groups->pin(Anchor::right, -margin);
    view()->addSubview(groups);
    addFoot();
}

void SettingsViewController::addFoot() {
    const auto version = make<UILabel>();
    version->setFont(UIFont::system(13));
    version->setTextColor(color("secondaryLabel"));
    const QString number = Bundle::main().info("CFBundleShortVersionString").value_or(QString());
    version->setText("Vantile " + number.section('.', 0, 1));
    version->pin(Anchor::centerX);
    version->pin(Anchor::bottom, -28);
    view()->addSubview(version);
    const auto sign = make<SignView>(27);
    sign->pin(Anchor::centerX);
    sign->pin(Anchor::bottom, *version, Anchor::top, -8);
    view()->addSubview(sign);
}
