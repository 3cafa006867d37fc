#pragma once

#include "platform/ui/UIView.h"

#include <QUrl>

class AVPlayerViewController;
class UIImage;
class UIImageView;

// Shows what an export has made, as large as fits: a film with its controls, a picture, which may move, or a fan of
// pages.
class AssetView final : public UIView {
public:
    AssetView();

    // Gets the player as a part.
    Weak<UIViewController> controller;
    bool playAutomatically = false;

    // Seen until there is something else, and again while that is made anew.
    void showPlaceholder(const Ref<UIImage>& image, double ratio);
    void showFilm(const QUrl& file);
    void showImage(const Ref<UIImage>& image);
    // Fewer than two pages are no fan.
    void showPageImages(const std::vector<Ref<UIImage>>& images);
    void clear();
    void pause();

    void layoutSubviews() override;
    void removeFromSuperview() override;

private:
    void show(const Ref<UIView>& content, double ratio);
    void removePlayer();

    const Ref<UIImageView> placeholder;
    Ref<UIView> content;
    // Width / height.
    double ratio = 1;
    Ref<AVPlayerViewController> player;
    std::vector<Ref<UIView>> pages;
};
