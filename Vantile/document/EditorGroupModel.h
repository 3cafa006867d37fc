#pragma once

#include "Vantile/document/ModelPlaceble.h"
#include "platform/foundation/CMTime.h"

#include <QUrl>

#include <optional>
#include <vector>

using namespace Qt::StringLiterals;

class EditorPreviewModel;
class GroupAdditionalInfo;

// A node of a page's layer tree. The root, whose id is "root", holds the page's elements, its groups and the two layers
// that fill the canvas; a group holds elements. The first in the tree is in front.
class EditorGroupModel final : public ModelPlaceble {
public:
    static inline const QString rootID = u"root"_s;

    // Where a row of the layer list is dropped: beside that entry of that group's tree.
    struct GroupPosition {
        QString groupID;
        std::optional<QString> positionID;
        int offset = 0;

        bool operator==(const GroupPosition&) const = default;
    };

    // To be read from a file. It watches itself only from `setupObservers` on.
    EditorGroupModel();
    EditorGroupModel(const QString& title, const Ref<GroupAdditionalInfo>& additionalInfo,
                     const std::vector<QString>& previewTree = {}, const std::optional<QString>& backdropID = {},
                     const std::optional<QString>& backgroundID = {});
    ~EditorGroupModel() override;

    Published<QString> title;
    Published<Ref<GroupAdditionalInfo>> additionalInfo;
    Published<bool> isLocked = false;
    Published<bool> isHidden = false;
    // Set whenever the structure of the page's tree has changed.
    Published<bool> treeModified = false;
    // The canvas' width / height, the same in the whole tree.
    Published<double> ratio = 1;
    // The project's folder, which has the picture of the mask.
    std::optional<QUrl> projectURL;

    // The order of the children, elements and groups mixed. Whoever changes it or one of the two ids calls
    // `rebuildTree`, which publishes them all as `tree`.
    std::vector<QString> previewTree;
    std::optional<QString> backdropID;
    std::optional<QString> backgroundID;
    Published<std::vector<QString>> tree;
    void rebuildTree();

    // The children themselves, in no particular order. The two layers bring their ids along.
    Published<std::vector<Ref<EditorGroupModel>>> groups;
    Published<std::vector<Ref<EditorPreviewModel>>> previewModels;
    Published<Ref<EditorPreviewModel>> backdropModel;
    Published<Ref<EditorPreviewModel>> backgroundModel;

    // To be called after every change of `previewModels`. The elements become this group's, the group is hidden and
    // locked when all of them are, and its frame fits around them.
    void subscribeToChildren();

    // The group's own flag is flipped, its children get the value: callers pass the opposite of what the group has.
    void setHidden(bool hidden);
    void setLocked(bool locked);
    // Whether the layer list shows what it holds. That changes nothing on the page, so it is no step of undo.
    void setExpanded(bool expanded);

    // Geometry
    struct Placement {
        CGRect frame;
        CATransform3D transform;
    };
    Placement convertToParentSpace(const CGRect& frame, const CATransform3D& transform) const;
    Placement convertFromParentSpace(const CGRect& frame, const CATransform3D& transform) const;
    // The frame becomes the box around the elements, which stay where they are on the canvas. So does the mask.
    void fitFrameToContents();

    // Changes of the tree. Index -1 means the front.
    void insertGroup(const Ref<EditorGroupModel>& group, int index);
    void removeGroup(const QString& id);
    void addModel(const Ref<EditorPreviewModel>& model, int index, bool keepingFrame);
    void removeChild(const QString& id);
    void moveGroup(const Ref<EditorGroupModel>& group, int destination);

    // Looking things up
    bool treeContains(const QString& id) const;
    std::optional<int> treeIndex(const std::optional<QString>& id) const;
    bool containsGroup(const QString& id) const;
    Ref<EditorGroupModel> childGroup(const QString& id) const;
    std::optional<int> depth(const QString& id) const;
    // All below this one. We make no groups within groups, but there are files that have them.
    std::vector<Ref<EditorGroupModel>> allGroups() const;
    Ref<EditorPreviewModel> previewModel(const QString& id) const;
    CMTime contentStartTime() const;
    CMTime contentEndTime() const;

    // The layer list shows a reduced copy, whose elements are the page's own.

    // Without the elements of folded groups and, when asked, without those that are not to be seen at that time.
    Ref<EditorGroupModel> minimizedCopy(CMTime time, bool filteringByTime) const;
    // Of which group this is such a copy.
    Ref<EditorGroupModel> originalGroup;
    // The entries in the order in which they are listed.
    std::vector<QString> rows() const;
    // The row of an entry, followed by those of its children if it is an unfolded group.
    std::optional<std::vector<int>> rowIndices(const QString& id) const;
    GroupPosition dropPosition(int source, int destination, bool movingUpward) const;
    // One row further up or down, through the folders on the way. Nothing where the way ends.
    std::optional<GroupPosition> nextPosition(const QString& moved, bool movingUpward) const;
    // Where the moved entry will be listed after such a drop; -1 when nowhere.
    int row(const GroupPosition& position, const QString& movingID) const;
    Published<std::optional<GroupPosition>> lastMovePosition;

    // Changes and undo

    void setupObservers();
    bool isReady() const { return isReady_; }
    // What the group was before the change under way; nothing outside of changes.
    Ref<EditorGroupModel> previousStableVersion;

    // The tree as undo needs it: from before the change under way, or as it is now. It has no elements.
    Ref<EditorGroupModel> makeSnapshot() const;
    // To be called when something has come or gone as a step of its own: a change under way goes on from there.
    void renewSnapshots();
    // A snapshot of the folder as it is now, also during changes.
    Ref<EditorGroupModel> currentVersion() const;
    Ref<EditorGroupModel> copy() const;
    // Becomes what the snapshot says, without reporting a change. Groups that still exist stay the same objects.
    void restore(const Ref<EditorGroupModel>& snapshot);
    // Gives each group of the tree its elements.
    void attach(const std::vector<Ref<EditorPreviewModel>>& previewModels, const Ref<EditorPreviewModel>& backdrop,
                const Ref<EditorPreviewModel>& background);

    void fields(Coder& c);

    QString description() const;

private:
    void flip(Published<bool>& flag);
    void keepMask(const CGRect& before, const CGRect& after);
    // Not a change of its own: it follows the elements.
    void placeMask(const CATransform3D& transform);
    void settle(const EditorGroupModel& before);
    void changeStateDidSet(EditorPreviewModelState old);
    bool isAsBefore();
    void layerDidSet(const Ref<EditorPreviewModel>& model, std::optional<QString>& layerID);
    using Copying = Ref<EditorGroupModel> (EditorGroupModel::*)() const;
    Ref<EditorGroupModel> complete(Copying child) const;
    Ref<EditorGroupModel> duplicated(const Ref<GroupAdditionalInfo>& settings, Copying child) const;

    bool isReady_ = false;
    std::vector<Token> subscriptions;
    std::vector<Token> previewSubscriptions;
};
