#include "Vantile/browser/ItemsTabBar.h"

#include "platform/graphics/UIImage.h"
#include "platform/ui/UIControl.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIVisualEffectView.h"

using namespace Qt::StringLiterals;

class ItemsTabBar::Tab final : public UIControl {
public:
    Tab(ItemsListType type, const char* icon)
        : type(type)
        , image(make<UIImageView>(
              UIImage::named(QString::fromLatin1(icon))->withRenderingMode(UIImageRenderingMode::alwaysTemplate)))
        , label(make<UILabel>()) {
        label->setText(title(type));
        label->setFont(UIFont::system(10, UIFont::Weight::medium));
        label->setTextAlignment(NSTextAlignment::center);
        label->setAdjustsFontSizeToFitWidth(true);
        addSubview(image);
        addSubview(label);
        show(false);
    }

    void show(bool isCurrent) {
        const UIColor color = UIColor::named(isCurrent ? u"tabbarSelectedColor"_s : u"tabbarNotSelectedColor"_s);
        image->setTintColor(color);
        label->setTextColor(color);
    }
    void layoutSubviews() override {
        const double width = bounds().width();
        image->setFrame({(width - 22) / 2, 13, 22, 22});
        label->setFrame({2, 41, width - 4, 14});
    }

    const ItemsListType type;

private:
    const Ref<UIImageView> image;
    const Ref<UILabel> label;
};

ItemsTabBar::ItemsTabBar(bool isTrial)
    : indicator(make<UIView>()) {
    layer()->setCornerRadius(18);
    setClipsToBounds(true);
    if (isTrial) {
        setBackgroundColor({0.62, 0.05, 0.05});
    } else {
        const auto glass = make<UIVisualEffectView>(UIBlurEffect());
        glass->pinToEdges();
        addSubview(glass);
    }
    const std::pair<ItemsListType, const char*> all[] = {{ItemsListType::colorFont, "tabBarFontsIcon"},
                                                         {ItemsListType::textFont, "tabBarCalligraphyIcon"},
                                                         {ItemsListType::sticker, "tabBarStickersIcon"},
                                                         {ItemsListType::background, "tabBarBackgroundIcon"},
                                                         {ItemsListType::favorites, "tabBarFavoriteIcon"}};
    for (const auto& [type, icon] : all) {
        const auto tab = make<Tab>(type, icon);
        tab->on(UIControlEvents::touchUpInside, [this, type = type] {
            if (selected) selected(type);
        });
        tabs.push_back(tab);
        addSubview(tab);
    }
    indicator->setBackgroundColor(UIColor::named(u"tabbarSelectedColor"_s));
    indicator->layer()->setCornerRadius(1);
    addSubview(indicator);
}

ItemsTabBar::~ItemsTabBar() = default;

void ItemsTabBar::select(ItemsListType type, bool animated) {
    for (std::size_t i = 0; i < tabs.size(); ++i) {
        tabs[i]->show(tabs[i]->type == type);
        if (tabs[i]->type == type) current = i;
    }
    const auto move = [this] { indicator->setFrame(indicatorFrame()); };
    if (animated) {
        UIView::animate(0.25, move);
    } else {
        move();
    }
}

CGRect ItemsTabBar::indicatorFrame() const {
    const CGRect tab = tabs[current]->frame();
    return {tab.midX() - 12, bounds().height() - 6, 24, 2};
}

void ItemsTabBar::layoutSubviews() {
    const double width = bounds().width() / double(tabs.size());
    for (std::size_t i = 0; i < tabs.size(); ++i)
        tabs[i]->setFrame({double(i) * width, 0, width, bounds().height()});
    indicator->setFrame(indicatorFrame());
}
