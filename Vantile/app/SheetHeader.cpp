#include "Vantile/app/SheetHeader.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIViewController.h"

void addSheetHeader(UIViewController& sheet, const char* text) {
    constexpr double margin = 16;
    const auto title = make<UILabel>();
    title->setAttributedText(
        NSAttributedString(localized(text), {.font = UIFont::system(34, UIFont::Weight::medium), .kern = -0.8}));
    title->pin(Anchor::left, margin);
    title->pin(Anchor::top, 26);
    sheet.view()->addSubview(title);

    UIButtonConfiguration look = UIButtonConfiguration::floatingIcon();
    look.material.reset();
    look.backgroundColor = UIColor::named("toolbarItemBackgroundColor");
    const auto close = make<UIButton>(look);
    close->setImage(UIImage::system("xmark"));
    close->setAccessibilityLabel(localized("common.close_button"));
    close->on(UIControlEvents::touchUpInside, weakly(&sheet, [](UIViewController& self) { self.dismiss(true); }));
    close->pin(Anchor::right, -margin);
    close->pin(Anchor::top, 24);
    sheet.view()->addSubview(close);
}
