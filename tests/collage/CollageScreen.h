#pragma once

#include "Vantile/catalogue/model/CollagesDataManager.h"
#include "Vantile/collage/AllCollagesVC.h"
#include "Vantile/collage/CanvasContainer.h"
#include "Vantile/collage/CollageContainerView.h"
#include "Vantile/collage/CollageMediaItemView.h"
#include "Vantile/collage/CollageVC.h"
#include "Vantile/items/CollageInfo.h"
#include "platform/photos/PHPhotoLibrary.h"
#include "platform/ui/UINavigationController.h"
#include "tests/photos/Pictures.h"
#include "tests/support/KeptPictures.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

// A person who makes a collage of what is on the computer.
class CollageScreen : public testing::Test {
protected:
    CollageScreen() {
        pictures.photo("kite.jpg", {300, 400}, "steelblue");
        pictures.photo("lake.jpg", {400, 300}, "orchid");
        pictures.photo("sun.jpg", {400, 300}, "goldenrod");
        CollagesDataManager::shared()->loadLocalCollages();
    }
    ~CollageScreen() override { screen.window().setRootViewController(nullptr); }

    void open() {
        const auto root = make<UIViewController>();
        screen.window().setRootViewController(root);
        layouts = make<AllCollagesVC>();
        screens = CollageScreenController::stack(layouts);
        root->present(screens, false);
        screen.wait(0.5);
    }
    void pick(const char* button, const std::vector<const char*>& names) {
        screen.tap(button);
        see(names.front());
        screen.wait(0.5);
        for (const char* name : names)
            screen.tap(name);
        if (screen.shows("Add")) screen.tap("Add");
        waitFor("the picker closes", [&] { return !screens->presentedViewController(); });
        screen.wait(0.5);
    }
    void beginCollage(const char* second = "lake.jpg") {
        open();
        pick("Add photos", {"kite.jpg", second});
        see("Replace photos");
        screen.wait(0.5);
        screen.tap(twoColumns);
        screen.wait(1);
    }
    void waitFor(const char* what, const std::function<bool()>& condition) {
        const bool came = screen.until(condition);
        if (!came) screen.save("collage-failed");
        ASSERT_TRUE(came) << what << "\n" << screen.text().toStdString();
    }
    void see(const char* text) {
        waitFor(text, [&] { return screen.shows(text); });
    }
    // The first of the layouts.
    // A film beside a photo.
    void saveCollageWith(const char* film) {
        beginCollage(film);
        for (int tries = 0; tries < 10 && !screen.shows("Save to Pictures"); ++tries) {
            screen.tap("Share");
            screen.wait(0.5);
        }
        screen.tap("Save to Pictures");
        screen.wait(0.5);
        screen.tap("Good");
    }

    static constexpr CGPoint twoColumns{100, 200};
    Ref<CollageVC> editor() { return as<CollageVC>(screens->topViewController()); }

    const Pictures pictures;
    ScreenDriver screen;
    Ref<AllCollagesVC> layouts;
    Ref<UINavigationController> screens;
};
