#pragma once

#include "platform/graphics/NSAttributedString.h"
#include "platform/ui/UIView.h"

class PickerColumn;
class UIPickerView;

// What the columns of a picker hold, and who hears that a person has turned one.
class UIPickerViewDelegate {
public:
    virtual int numberOfComponents(const UIPickerView&) { return 1; }
    virtual int numberOfRows(const UIPickerView&, int component) = 0;
    // A row shows its view, or else its title with looks, or else its plain title.
    virtual QString titleForRow(const UIPickerView&, int row, int component) = 0;
    virtual std::optional<NSAttributedString> attributedTitleForRow(const UIPickerView&, int /*row*/,
                                                                    int /*component*/) {
        return {};
    }
    // One that has left sight may serve again.
    virtual Ref<UIView> viewForRow(const UIPickerView&, int /*row*/, int /*component*/,
                                   const Ref<UIView>& /*reusable*/) {
        return nullptr;
    }
    virtual double rowHeightForComponent(const UIPickerView&, int /*component*/) { return usualRowHeight; }
    static constexpr double usualRowHeight = 34;
    // In parts of the width that all columns share.
    virtual double widthForComponent(const UIPickerView&, int /*component*/) { return 1; }
    virtual void didSelectRow(UIPickerView&, int /*row*/, int /*component*/) {}

protected:
    ~UIPickerViewDelegate() = default;
};

// Wheels of texts side by side. What rests in the middle is chosen.
class UIPickerView : public UIView {
public:
    explicit UIPickerView(const CGRect& frame = {});

    // Asked for everything when it is set, and again when the columns are reloaded.
    template <class Delegate>
    void setDelegate(Delegate* next) {
        delegate = next;
        reloadAllComponents();
    }
    void reloadAllComponents();
    void reloadComponent(int component);

    int selectedRow(int component = 0) const;
    void selectRow(int row, int component = 0, bool animated = false);

    CGSize intrinsicContentSize() const override;
    CGSize sizeThatFits(CGSize size) const override;
    void layoutSubviews() override;

private:
    Weak<UIPickerViewDelegate> delegate;
    const Ref<UIView> band;
    std::vector<Ref<PickerColumn>> columns;
    std::vector<double> widths;
};
