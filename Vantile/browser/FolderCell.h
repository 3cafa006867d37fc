#pragma once

#include "platform/foundation/Token.h"
#include "platform/ui/UICollectionViewCell.h"

#include <array>

class ProjectFolder;
class UIImageView;
class UILabel;

// A folder in the grid: its first projects look out of a pocket of glass, which bears its name.
class FolderCell final : public UICollectionViewCell {
public:
    FolderCell();

    void show(const Ref<ProjectFolder>& folder);
    // Where the names of its neighbours stand.
    double roomBelow = 0;

    void prepareForReuse() override { subscriptions.clear(); }
    void layoutSubviews() override;

private:
    void showProjects(const std::vector<Ref<class Project>>& projects);

    std::array<Ref<UIImageView>, 4> pictures;
    const Ref<UIView> pocket;
    const Ref<UILabel> titleLabel, countLabel;
    // Pictures that come late belong to this showing or to none.
    unsigned showing = 0;
    Tokens subscriptions;
};
