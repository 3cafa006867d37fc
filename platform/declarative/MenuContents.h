#pragma once

#include "platform/declarative/View.h"
#include "platform/ui/UIMenu.h"

// Turns views into the entries of a menu: buttons become entries, what else there is gives their titles and symbols.
class MenuContents {
public:
    explicit MenuContents(const Environment& environment)
        : environment(environment) {
        // Wherever the menu opens from.
        this->environment.isInRow = false;
    }

    void add(const View& view);
    // What is built for this moment only.
    void add(const std::function<Views()>& build);
    void add(const Views& views);
    // Within other surroundings.
    void add(const View& view, const std::function<void(Environment&)>& change);
    // The entries after this one stand in a group of their own.
    void divide(const QString& nextTitle = {});
    void add(const Ref<UIMenuElement>& entry);

    Ref<UIMenu> menu() const;

    Environment environment;
    // Of the view that is being read.
    QString title;
    Ref<UIImage> image;

private:
    struct Entries {
        QString title;
        UIMenuElements entries;
    };
    std::vector<Entries> groups{{}};
};
