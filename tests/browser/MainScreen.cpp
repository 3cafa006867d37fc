#include "tests/browser/MainScreen.h"

#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/ui/UIActivityIndicatorView.h"

#include <algorithm>

namespace {

bool hasSpinner(const Ref<UIView>& view) {
    const auto spinner = as<UIActivityIndicatorView>(view);
    return (spinner && spinner->isAnimating()) ||
           std::any_of(view->subviews().begin(), view->subviews().end(), hasSpinner);
}

} // namespace

void Host::openItem(const Ref<ItemModel>& item) {
    log << item->itemKey();
}

void Host::openBackgroundPack(const Ref<BackgroundPackModel>& pack) {
    log << QStringLiteral("all of ") + pack->id;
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
    runUntil([this] { return !hasSpinner(&window()); });
    wait(0.1);
}

CGPoint CatalogueScreen::place(const QString& name) {
    const auto view = find(name);
    const CGRect frame = view->convertTo(nullptr, view->bounds());
    return {frame.midX(), frame.midY()};
}
