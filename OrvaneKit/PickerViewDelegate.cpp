/*
 * Lets closures drive a picker. An answering object implements the delegate interface and forwards
 * the picker's calls to the closures, with a fallback for questions that have none.
 * updateWithHandler() obtains that object for a picker, lets the caller fill its closures and
 * installs it; the string helpers build on this through addComponents().
 */
#include "OrvaneKit/PickerViewDelegate.h"

#include "OrvaneKit/Callback.h"
#include "OrvaneKit/DelegateWrapper.h"
#include "platform/ui/UIPickerView.h"

namespace {

class PickerViewAnswers : public Object, public UIPickerViewDelegate {
public:
    PickerViewDelegate on;

    int numberOfComponents(const UIPickerView&) override { return ask(on.numberOfComponents, 1); }
    int numberOfRows(const UIPickerView&, int component) override {
        return ask(on.numberOfRowsInComponent, 0, component);
    }
    QString titleForRow(const UIPickerView&, int row, int component) override {
        return ask(on.titleForRow, {}, row, component);
    }
    std::optional<NSAttributedString> attributedTitleForRow(const UIPickerView&, int row, int component) override {
        return ask(on.attributedTitleForRow, {}, row, component);
    }
    Ref<UIView> viewForRow(const UIPickerView&, int row, int component, const Ref<UIView>& reusable) override {
        return ask(on.viewForRow, nullptr, row, component, reusable);
    }
    double rowHeightForComponent(const UIPickerView&, int component) override {
        return ask(on.rowHeightForComponent, usualRowHeight, component);
    }
    double widthForComponent(const UIPickerView&, int component) override {
        // Equal shares unless told otherwise: three components of 1 get a third each.
        return ask(on.widthForComponent, 1, component);
    }
    void didSelectRow(UIPickerView&, int row, int component) override { tell(on.didSelectRow, row, component); }
};

using Wrapper = DelegateWrapper<UIPickerView, PickerViewAnswers>;

} // namespace

UIPickerView& updateWithHandler(UIPickerView& picker, const std::function<void(PickerViewDelegate&)>& handler) {
    const auto delegate = Wrapper::obtain(picker, [](auto&) {});
    // The closures are filled before the delegate is set, because the picker then loads and asks
    // them.
    handler(delegate->on);
    picker.setDelegate(delegate.get());
    return picker;
}

void clearClosureDelegates(UIPickerView& picker) {
    Wrapper::remove(picker);
    // The type is spelled out because nullptr gives the template nothing to deduce it from.
    picker.setDelegate<PickerViewAnswers>(nullptr);
}

UIPickerView& addStrings(UIPickerView& picker, const std::vector<std::vector<QString>>& components,
                         std::function<void(const QString&, int, int)> didSelect) {
    // This closure takes three arguments and no view, so PickerRows files it as a title.
    return addComponents<QString>(
        picker, components, [](const QString& text, int, int) { return text; }, std::move(didSelect));
}

UIPickerView& addStrings(UIPickerView& picker, const QStringList& texts,
                         std::function<void(const QString&, int, int)> didSelect) {
    // All texts become rows of one component: three texts make one wheel of three rows.
    return addStrings(picker, std::vector<std::vector<QString>>{{texts.begin(), texts.end()}}, std::move(didSelect));
}
