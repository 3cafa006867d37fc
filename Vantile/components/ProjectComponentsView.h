#pragma once

#include "Vantile/toolbars/base/ToolbarView.h"
#include "platform/ui/UICollectionView.h"

class PeelOffInteractionDelegate;
struct ProjectModel;

// A grid of ready-made projects of the catalogue. It asks for more when its end comes into sight.
class ProjectComponentsView final : public ToolbarView,
                                    public UICollectionViewDataSource,
                                    public UICollectionViewDelegate {
public:
    using Projects = std::vector<Ref<ProjectModel>>;

    explicit ProjectComponentsView(const CGRect& frame = {});

    std::function<void(const Ref<ProjectModel>&)> onProjectSelected;
    std::function<void()> onLoadMoreProjects;
    // Follows those that are peeled off. To be set before there are any.
    Weak<PeelOffInteractionDelegate> peelDelegate;

    const Projects& data() const { return projects; }
    void setData(const Projects& projects, bool append);

    // `updateLayout` shows changes of these two. The scale is the height of a cell in parts of its width.
    int numberOfColumns = 2;
    double scale = 0.5625;
    void updateLayout();

private:
    int numberOfItems(UICollectionView&, int section) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView& list, IndexPath item) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;
    void willDisplayCell(UICollectionView&, UICollectionViewCell&, IndexPath item) override;

    Projects projects;
    const Ref<UICollectionViewFlowLayout> layout;
    const Ref<UICollectionView> collectionView;
};
