#pragma once

#include "platform/declarative/Place.h"

#include <map>

class HostingView;
class UINavigationItem;
class UIViewController;

// What the bar around a view stands on, for parts that continue it.
inline const EnvironmentKey<BarBackground> barBackgroundKey;

// The bar over a screen, put together from what the views of the screen say. Of two titles the outer one counts.
class ScreenBar {
public:
    struct Part {
        int depth = 0;
        std::optional<QString> title;
        // In the middle, in place of the title.
        View middle;
        Views leading, trailing;
        // The field for what is sought, before all other views at the right.
        View search;
        std::optional<bool> isHidden;
        std::optional<BarBackground> background;
        // Above the bar of a sheet.
        std::optional<bool> hasGrabber;
        EnvironmentRef environment;
    };

    explicit ScreenBar(UIViewController& screen)
        : screen(screen) {}
    ~ScreenBar();

    void set(const Place& place, const Part& part);
    void remove(const Place& place);
    // How wide the tabs are that stand in it.
    double roomForTabs = 0;
    // Without anything to show there is no bar.
    void apply(bool animated);

private:
    struct Item {
        Ref<HostingView> view;
        CGSize size;
    };
    using Items = std::map<std::pair<const Place*, int>, Item>;

    void changed();
    // What the outermost view says that says anything.
    template <class T>
    std::optional<T> said(std::optional<T> Part::* member) const;
    Ref<HostingView> show(const View& view, const Place* place, int index, const EnvironmentRef& environment,
                          bool& isNews, std::optional<double> width = {});

    UIViewController& screen;
    std::map<const Place*, Part> parts;
    Items items;
};

// The view, and what it says about the bar.
View withBarPart(const View& content, ScreenBar::Part part);
