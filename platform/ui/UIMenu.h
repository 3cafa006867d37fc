#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/NSAttributedString.h"

#include <QString>

#include <functional>
#include <vector>

using namespace Qt::StringLiterals;

class UIImage;

// An entry of a menu.
class UIMenuElement : public Object {
public:
    QString title;
    Ref<UIImage> image;

protected:
    UIMenuElement(const QString& title, const Ref<UIImage>& image)
        : title(title)
        , image(image) {}
};

using UIMenuElements = std::vector<Ref<UIMenuElement>>;

// Something to choose.
class UIAction final : public UIMenuElement {
public:
    UIAction(const QString& title, const Ref<UIImage>& image, std::function<void()> handler)
        : UIMenuElement(title, image)
        , handler(std::move(handler)) {}

    // Shown in place of the title.
    NSAttributedString attributedTitle;
    bool isOn = false;
    // Of the mark that says so.
    UIColor tint = UIColor::named(u"systemYellow"_s);
    bool isDestructive = false;
    bool isDisabled = false;
    // In an alert: leaves everything as it is.
    bool isCancel = false;
    // Runs as the menu closes.
    std::function<void()> handler;
};

// Entries under a common title. Within another menu it opens beside that, unless it is shown in line.
class UIMenu final : public UIMenuElement {
public:
    enum class Display {
        submenu,
        // A group among the entries around it.
        inline_,
        // A submenu of pictures in rows.
        palette
    };

    explicit UIMenu(UIMenuElements children)
        : UIMenuElement({}, nullptr)
        , children(std::move(children)) {}
    UIMenu(const QString& title, const Ref<UIImage>& image, UIMenuElements children, Display display = Display::submenu)
        : UIMenuElement(title, image)
        , children(std::move(children))
        , display(display) {}

    UIMenuElements children;
    Display display = Display::submenu;
};

// Stands for entries that are made anew each time the menu opens.
class UIDeferredMenuElement final : public UIMenuElement {
public:
    explicit UIDeferredMenuElement(std::function<UIMenuElements()> provider)
        : UIMenuElement({}, nullptr)
        , provider(std::move(provider)) {}

    const std::function<UIMenuElements()> provider;
};
