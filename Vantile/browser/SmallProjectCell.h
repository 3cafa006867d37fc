#pragma once

#include "Vantile/store/ProjectOutline.h"
#include "platform/foundation/Token.h"
#include "platform/ui/UICollectionViewCell.h"

class CircularProgressView;
class ItemModel;
class Project;
class Timer;
class UIActivityIndicatorView;
class UIButton;
class UIImageView;
class UILabel;

// A project in the grid: its picture with name and date. While the catalogue still has to send something that the
// project uses, it offers the download instead of the heart.
class SmallProjectCell final : public UICollectionViewCell {
public:
    SmallProjectCell();
    ~SmallProjectCell() override;

    void show(const Ref<Project>& project, const ProjectOutline& outline);
    // Under the picture. Without any, name and date stand on it.
    void setRoomForName(double height);
    // While several projects are being chosen. The scratch project never takes part.
    void setSelectable(bool isSelectable);
    // While the project gets ready to be shown.
    void setOpening(bool isOpening);

    void setSelected(bool isSelected) override;
    void prepareForReuse() override;
    void layoutSubviews() override;

private:
    void showPicture();
    void checkDownloadStatus();
    void download();
    void toggleFavorite();
    void updateSigns();
    void updateSelection();

    const Ref<UIImageView> picture;
    const Ref<UIView> scrim;
    const Ref<UILabel> titleLabel, dateLabel;
    const Ref<UIImageView> pagesBadge, filmSign, selectionMark, cloud;
    const Ref<UIButton> favoriteButton, downloadButton;
    const Ref<CircularProgressView> downloadProgress;
    const Ref<UIActivityIndicatorView> spinner;

    Ref<Project> project;
    ProjectOutline outline;
    double roomForName = 0;
    bool isSelectable = false;
    bool isIncomplete = false;
    // The download was tried and did not end well: the project can be opened without it.
    bool isStuck = false;
    bool wasTried = false;
    // Looks once a second how far the downloads are.
    Ref<Timer> timer;
    Tokens subscriptions;
};
