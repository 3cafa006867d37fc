#pragma once

#include "platform/ui/UICollectionViewCell.h"

class RemoteImageView;
struct ProjectModel;

// A template as a single picture, as large as fits into the cell.
class FullscreenTemplateCell final : public UICollectionViewCell {
public:
    FullscreenTemplateCell();

    const Ref<RemoteImageView> imageView;
    void configure(const ProjectModel& project);

    void setHighlighted(bool isHighlighted) override;
    void layoutSubviews() override;

private:
    double aspectRatio = 1;
};
