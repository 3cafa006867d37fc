#pragma once

#include "platform/ui/UIViewController.h"

#include <QString>

struct PickedAsset;
class UINavigationBar;
class UINavigationController;

// A screen on the light, which shines through its bar, too.
class CollageScreenController : public UIViewController {
public:
    CollageScreenController();
    ~CollageScreenController() override;

    // Full screens, of which this is the first.
    static Ref<UINavigationController> stack(const Ref<CollageScreenController>& root);

    // Why there can be no films, if so.
    QString whyNoFilms;

    void viewDidLayoutSubviews() override;

protected:
    // Without films that cannot be taken, nor more than there are cells, which the person hears at once. From other
    // folders, any number of photos may come.
    std::vector<PickedAsset> usable(std::vector<PickedAsset> chosen, int cells = 0) const;

    void viewDidLoad() override;

    const Ref<UINavigationBar> bar;
};
