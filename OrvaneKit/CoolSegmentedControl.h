#pragma once

#include "platform/graphics/UIFont.h"
#include "platform/ui/ChoiceRow.h"
#include "platform/ui/UIControl.h"

#include <QStringList>

class UILabel;

// Words or symbols side by side, and a thumb that springs to the chosen one. It is chosen as soon as a finger comes
// down.
class CoolSegmentedControl final : public UIControl, public ChoiceRow {
public:
    explicit CoolSegmentedControl(const CGRect& frame = {});

    // An empty list changes nothing.
    const QStringList& items() const { return texts; }
    void setItems(const QStringList& items);
    // The items are the names of symbols.
    void setSFIcons(bool areIcons);

    // Nothing is chosen where there is no such item.
    int selectedIndex() const { return selected; }
    void setSelectedIndex(int index);

    void setSelectedLabelColor(const UIColor& color);
    void setUnselectedLabelColor(const UIColor& color);
    void setThumbColor(const UIColor& color);
    void setBorderColor(const UIColor& color);
    void setFont(const UIFont& font);
    // Around the segments and between them.
    void setPadding(double padding);

    void layoutSubviews() override;
    bool keyPressed(const UIKey& key) override;

    std::vector<Ref<UIView>> accessibilityChoices() const override;
    int accessibilityChosen() const override { return selected; }
    void chooseByName(int index) override { choose(index); }

protected:
    bool beginTracking(const UITouch& touch) override;

private:
    void rebuild();
    void colorLabels();
    void moveThumb();
    void choose(int index);

    const Ref<UIView> thumb;
    std::vector<Ref<UILabel>> labels;
    QStringList texts;
    bool areIcons = false;
    int selected = 0;
    UIColor selectedLabelColor, unselectedLabelColor;
    UIFont font;
    double padding = 0;
};
