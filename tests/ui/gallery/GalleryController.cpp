/*
 * Builds a screen that shows the scrollable gallery and carries a bar menu for opening sample
 * screens. The constructor already puts the menu into the navigation item, while viewDidLoad fills
 * the view later. Choosing an entry goes through a weakly held controller to one of the private
 * methods, which makes a fresh controller and presents or pushes it. Entries that push ask
 * navigationController(), so this controller has to stand in a navigation stack for them to work.
 */
#include "tests/ui/gallery/GalleryController.h"

#include "platform/graphics/UIImage.h"
#include "platform/ui/UIAlertController.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIColorPickerViewController.h"
#include "platform/ui/UIDatePicker.h"
#include "platform/ui/UIDocumentPickerViewController.h"
#include "platform/ui/UIMenu.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIPopoverPresentationController.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UISheetPresentationController.h"
#include "platform/ui/UITextField.h"
#include "tests/ui/Gallery.h"
#include "tests/ui/LayersPanel.h"
#include "tests/ui/Shelf.h"

using namespace Qt::StringLiterals;

namespace {

using Detent = UISheetPresentationControllerDetent;

// The background color is all that a panel shows until the caller adds to its view. The name is
// read as Latin-1, so it should stay plain ASCII.
Ref<UIViewController> panel(const char* colorName) {
    const auto controller = make<UIViewController>();
    controller->view()->setBackgroundColor(UIColor::named(QLatin1String(colorName)));
    return controller;
}

// The action gets no handler, so choosing it runs nothing from here.
Ref<UIAlertAction> answer(const char* title, UIAlertAction::Style style) {
    return make<UIAlertAction>(QString::fromUtf8(title), style);
}

} // namespace

GalleryController::GalleryController(const std::vector<Ref<UIMenuElement>>& more) {
    setTitle(u"Gallery"_s);
    navigationItem().setRightBarButtonItem(make<UIBarButtonItem>(UIImage::system(u"ellipsis.circle"_s), screens(more)));
}

void GalleryController::viewDidLoad() {
    // The bounds at load time are only a first size. The flexible mask set next makes the scroll
    // view follow when the view is resized.
    const auto room = make<UIScrollView>(view()->bounds());
    room->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    // The scrollable area is the gallery's own fixed size, not that of the view, so a smaller
    // window scrolls over it.
    room->setContentSize(Gallery::size);
    room->addSubview(make<Gallery>());
    view()->addSubview(room);
}

Ref<UIMenu> GalleryController::screens(const std::vector<Ref<UIMenuElement>>& more) {
    // Turns a pointer to a member function into a menu action. The pointer is captured by value,
    // because the action outlives this call, and the controller is held weakly, because it owns
    // the menu through its navigation item.
    const auto entry = [this](const char* title, const char* image, void (GalleryController::*open)()) {
        return make<UIAction>(QString::fromUtf8(title), UIImage::system(QLatin1String(image)),
                              weakly(this, [open](GalleryController& self) { (self.*open)(); }));
    };
    // Both page entries share one method, so the flag is stored in the action instead of a method
    // pointer. They have no image.
    const auto page = [this](const char* title, bool isFullScreen) {
        return make<UIAction>(QString::fromUtf8(title), nullptr,
                              weakly(this, [isFullScreen](GalleryController& self) { self.openPage(isFullScreen); }));
    };
    UIMenuElements all{
        entry("Alert", "exclamationmark.bubble", &GalleryController::ask),
        entry("Month", "calendar", &GalleryController::chooseMonth),
        entry("Sheet", "rectangle.bottomhalf.inset.filled", &GalleryController::openSheet),
        entry("Popover", "bubble.left.and.bubble.right", &GalleryController::openPopover),
        make<UIMenu>(u"Pages"_s, UIImage::system(u"square.on.square"_s),
                     UIMenuElements{page("Next page", false), page("Full screen", true)}),
        entry("Color", "paintpalette", &GalleryController::chooseColor),
        entry("Files", "folder", &GalleryController::chooseFiles),
        entry("Lists", "list.bullet", &GalleryController::openLists),
    };
    // The caller's entries come after the built-in ones and keep their order. They are copied,
    // since the vector is const.
    all.insert(all.end(), more.begin(), more.end());
    return make<UIMenu>(all);
}

void GalleryController::ask() {
    const auto alert =
        make<UIAlertController>(u"Rename"_s, u"The new name of the project"_s, UIAlertController::Style::alert);
    // The text field has to be added before the OK action is made: that action captures the list
    // of fields as it is at that moment and later takes its front, which an empty list doesn't
    // have.
    alert->addTextField([](UITextField& field) { field.setText(u"Slow evening"_s); });
    alert->addAction(answer("Cancel", UIAlertAction::Style::cancel));
    alert->addAction(
        make<UIAlertAction>(u"OK"_s, UIAlertAction::Style::default_,
                            [self = Weak<GalleryController>(this), fields = alert->textFields()](UIAlertAction&) {
                                // The controller may be gone by the time OK is chosen. Then the
                                // lock gives nothing and the title is left alone.
                                if (const auto living = self.lock()) living->setTitle(fields.front()->text());
                            }));
    present(alert, true);
}

void GalleryController::chooseMonth() {
    const auto sheet = make<UIAlertController>(u"Choose a month"_s, QString(), UIAlertController::Style::actionSheet);
    const auto wheels = make<UIDatePicker>();
    wheels->setDatePickerMode(UIDatePicker::Mode::yearAndMonth);
    // The size is taken after the mode is set, so that it fits the wheels for year and month and
    // not those of another mode.
    wheels->sizeToFit();
    sheet->setContentView(wheels);
    sheet->addAction(answer("Cancel", UIAlertAction::Style::cancel));
    sheet->addAction(answer("Done", UIAlertAction::Style::default_));
    present(sheet, true);
}

void GalleryController::openSheet() {
    const auto tool = panel("toolbarBackgroundColor");
    const auto sheet = tool->sheetPresentationController();
    // Kept in a variable because its identifier is needed twice more. The sheet opens 390 high,
    // can be pulled down to 220 or up to the large size, and dims what lies behind it only above
    // 390.
    const Detent usual = Detent::custom(390);
    sheet->setDetents({Detent::custom(220), usual, Detent::large()});
    sheet->setSelectedDetentIdentifier(usual.identifier);
    sheet->setLargestUndimmedDetentIdentifier(usual.identifier);
    sheet->setPrefersGrabberVisible(true);
    present(tool, true);
}

void GalleryController::openPopover() {
    const auto bubble = panel("toolbarBackgroundColor");
    // The style comes before the request for the popover's presentation controller, which belongs
    // to that style.
    bubble->setModalPresentationStyle(UIModalPresentationStyle::popover);
    bubble->setPreferredContentSize({240, 160});
    // The rectangle is in the coordinates of view(): the bubble points at the patch from (60, 300)
    // to (120, 360).
    bubble->popoverPresentationController()->setSource(view(), {60, 300, 60, 60});
    present(bubble, true);
}

void GalleryController::openPage(bool isFullScreen) {
    const auto page = panel("fontBackground");
    page->setTitle(u"Page"_s);
    // A pushed page keeps the navigation bar and its way back. A full-screen page covers that bar,
    // which is why the rest of the method gives it a button of its own to close it.
    if (!isFullScreen) return navigationController()->pushViewController(page, true);
    page->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    const auto close = make<UIButton>(UIButtonConfiguration::nextStep(), u"Close"_s);
    close->setFrame({20, 60, 120, 48});
    // The page owns its view, and the view owns the button. Holding the page strongly in the
    // button's handler would close that circle and keep the page alive forever.
    close->on(UIControlEvents::touchUpInside, weakly(page.get(), [](UIViewController& self) { self.dismiss(true); }));
    page->view()->addSubview(close);
    present(page, true);
}

void GalleryController::chooseColor() {
    const auto picker = make<UIColorPickerViewController>();
    // The picker opens as a sheet that can stand 420 high or be pulled up to the large size.
    picker->sheetPresentationController()->setDetents({Detent::custom(420), Detent::large()});
    picker->sheetPresentationController()->setPrefersGrabberVisible(true);
    present(picker, true);
}

void GalleryController::chooseFiles() {
    // The list holds type identifiers, so only files that count as fonts can be chosen, though
    // several at once.
    const auto picker = make<UIDocumentPickerViewController>(QStringList{u"public.font"_s});
    picker->allowsMultipleSelection = true;
    present(picker, true);
}

// Rows to drag by their handles, and tiles to hold and carry.
void GalleryController::openLists() {
    const auto page = panel("editorVCBackgroundColor");
    page->setTitle(u"Lists"_s);
    const auto layers = make<LayersPanel>();
    // The frames are fixed for a page of 390 by 844. The list leaves 16 on both sides (16 + 358 +
    // 16 = 390) and ends at 396; the shelf starts 16 below, at 412, and reaches 844.
    layers->setFrame({16, 66, 358, 330});
    layers->layer()->setCornerRadius(16);
    // Without clipping, the rows would paint over the rounded corners.
    layers->setClipsToBounds(true);
    page->view()->addSubview(layers);
    const auto shelf = make<Shelf>(10'000, CGSize{112, 80});
    shelf->setAdditionalSafeAreaInsets({});
    shelf->setFrame({0, 412, 390, 432});
    // The shelf serves its own collection in both roles: as drag delegate it lets a tile be
    // lifted, as drop delegate it lets the tile be put down.
    shelf->collection->dragDelegate = shelf;
    shelf->collection->dropDelegate = shelf;
    page->view()->addSubview(shelf);
    navigationController()->pushViewController(page, true);
}
