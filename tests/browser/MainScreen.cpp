/*
 * Gives tests the catalogue on a screen, with or without the main screen above it, and tells when
 * its pictures have come. CatalogueScreen puts a fresh ItemsManager in place for its lifetime, and
 * MainScreen adds the view, whose requests end up as words in the log of Host.
 */
#include "tests/browser/MainScreen.h"

#include "Vantile/catalogue/ImageItemView.h"
#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "animated-image/ZqAnimatedImageView.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"

#include <algorithm>

using namespace Qt::StringLiterals;

bool awaitsPictures(const UIView& view) {
    if (view.isHidden()) return false;
    // An item view answers for itself and its subviews are not asked. Without an item it waits for
    // nothing.
    if (const auto* item = dynamic_cast<const ImageItemView*>(&view))
        return item->currentItem() && !item->imageView->image();
    const auto* picture = dynamic_cast<const UIImageView*>(&view);
    // Only image views that fill their frame count, as others may stay empty for good.
    if (picture && picture->contentMode() == UIViewContentMode::scaleAspectFill && !picture->image()) return true;
    return std::ranges::any_of(view.subviews(), [](const auto& each) { return awaitsPictures(*each); });
}

void Host::openItem(const Ref<ItemModel>& item) {
    log << item->itemKey();
}

void Host::openBackgroundPack(const Ref<BackgroundPackModel>& pack) {
    log << u"all of "_s + pack->id;
}

CatalogueScreen::CatalogueScreen() {
    ItemsManager::replaceShared(make<ItemsManager>());
}

CatalogueScreen::~CatalogueScreen() {
    window().setRootViewController(nullptr);
    ItemsManager::replaceShared(nullptr);
}

MainScreen::MainScreen() {
    const std::vector entries{CreateNewEntry::newProject,       CreateNewEntry::projects, CreateNewEntry::templates,
                              CreateNewEntry::captions,         CreateNewEntry::collage,  CreateNewEntry::cleanUp,
                              CreateNewEntry::removeBackground, CreateNewEntry::addFont,  CreateNewEntry::ar};
    window().setRootViewController(make<UIHostingController>(MainView{host, entries}));
    settle();
}

void CatalogueScreen::settle() {
    wait(0.1);
    // Running out of time is no error here, unlike in BrowserTest::settle: the test goes on and
    // its own checks decide.
    runUntil([this] { return !awaitsPictures(window()); });
    wait(0.1);
}

CGPoint CatalogueScreen::place(const QString& name) {
    const auto view = find(name);
    // Converting to no view gives the place in the window, which is what taps and drags take.
    const CGRect frame = view->convertTo(nullptr, view->bounds());
    return {frame.midX(), frame.midY()};
}
