#include "Vantile/toolbars/PageThumbView.h"

#include "Vantile/document/EditorModel.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UITapGestureRecognizer.h"

using namespace Qt::StringLiterals;

PageThumbView::PageThumbView(const Ref<EditorModel>& page)
    : imageView(make<UIImageView>())
    , numberLabel(make<UILabel>())
    , menuButton(make<UIButton>()) {
    setBackgroundColor(UIColor::gray(0.12));
    layer()->setCornerRadius(12);
    setClipsToBounds(true);
    // An empty page has the colour of the strip.
    layer()->setBorderWidth(1);
    layer()->setBorderColor(UIColor::gray(1, 0.14));
    imageView->setContentMode(UIViewContentMode::scaleAspectFill);
    numberLabel->setFont(UIFont::system(12, UIFontWeight::semibold));
    numberLabel->setTextColor(UIColor::named(u"label"_s));
    numberLabel->setTextAlignment(NSTextAlignment::center);
    numberLabel->setBackgroundColor(UIColor::gray(0, 0.45));
    numberLabel->layer()->setCornerRadius(7);
    menuButton->setUserInteractionEnabled(false);
    for (const Ref<UIView>& view : {Ref<UIView>(imageView), Ref<UIView>(numberLabel), Ref<UIView>(menuButton)})
        addSubview(view);
    addGestureRecognizer(make<UITapGestureRecognizer>(this, &PageThumbView::tapped));

    for (Published<Ref<UIImage>>* image : {&page->pageThumbnail, &page->thumbnailImage, &page->backgroundPhoto})
        subscriptions.add(image->afterChange(weakly(this, [weak = Weak<EditorModel>(page)](PageThumbView& self) {
            if (const Ref<EditorModel> page = weak.lock()) self.show(*page);
        })));
    show(*page);
}

void PageThumbView::show(const EditorModel& page) {
    imageView->setImage(page.pageThumbnail.get()    ? page.pageThumbnail
                        : page.thumbnailImage.get() ? page.thumbnailImage
                                                    : page.backgroundPhoto);
}

void PageThumbView::tapped() {
    if (onTap) onTap();
}

void PageThumbView::setNumber(int number) {
    numberLabel->setText(QString::number(number));
    setAccessibilityLabel(QString::number(number));
}

void PageThumbView::open(const Ref<UIMenu>& menu) {
    menuButton->setMenu(menu);
    menuButton->performPrimaryAction();
}

void PageThumbView::layoutSubviews() {
    const CGSize size = bounds().size;
    imageView->setFrame(bounds());
    menuButton->setFrame(bounds());
    numberLabel->setFrame({5, size.height - 24, size.width - 10, 18});
}
