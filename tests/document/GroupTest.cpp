/*
 * Checks that elements keep their place on screen as the groups around them change, and that
 * hiding, locking, undo and change reports work across a group and what is in it. The fixture puts
 * three photos into a turned and shrunken group, so that an error in converting between groups
 * shows as a shift. Flags run both ways: a group counts as hidden by its elements, and locking it
 * locks them.
 */
#include "PellamFoundation/Rects.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "platform/foundation/UndoManager.h"
#include "tests/document/Pages.h"
#include "tests/support/WholeCopy.h"

using namespace Qt::StringLiterals;

namespace {

using enum EditorPreviewModelState;

class Group : public testing::Test {
protected:
    Group() {
        models[0]->transform = CATransform3D::rotation(0.4, 0, 0, 1);
        group->transform = CATransform3D::rotation(-0.9, 0, 0, 1).scaledBy(0.7, 0.7, 1);
    }

    // Where something is seen: its centre, and where its corner lies from there.
    static std::pair<CGPoint, CGPoint> place(const EditorPreviewModel& model) {
        // Half the width and height, turned and scaled by the global transform, reveal a change of
        // angle or size even where the centre has stayed.
        const CGRect frame = model.globalFrame();
        const CGPoint corner{frame.width() / 2, frame.height() / 2};
        return {center(frame), applying(corner, model.globalTransform().affine())};
    }
    static void expectSamePlace(const std::pair<CGPoint, CGPoint>& one, const std::pair<CGPoint, CGPoint>& other) {
        EXPECT_NEAR(distance(one.first, other.first), 0, 1e-12);
        EXPECT_NEAR(distance(one.second, other.second), 0, 1e-12);
    }

    // The order matters: members are initialised as declared, and the group is built from the page
    // and the models.
    const Ref<EditorModel> page = make<EditorModel>();
    const std::vector<Ref<EditorPreviewModel>> models{makePhoto({0.1, 0.2, 0.3, 0.1}), makePhoto({0.4, 0.5, 0.2, 0.2}),
                                                      makePhoto({0.6, 0.1, 0.1, 0.1})};
    const Ref<EditorGroupModel> group = addGroup(*page, u"group"_s, models);
};

TEST_F(Group, ElementsStayWhereTheyAreSeenWhenTheyChangeGroups) {
    const auto other = addGroup(*page, u"other"_s, {makePhoto({0.2, 0.6, 0.3, 0.3})});
    other->transform = CATransform3D::rotation(1.3, 0, 0, 1);
    const auto before = std::vector{place(*models[0]), place(*models[1]), place(*models[2])};
    // The targets cover a move from group to group, out to the root, back in and across again. The
    // photos that do not move are checked as well, because a group that gains or loses a member
    // must not shift the rest.
    for (const auto& target : {other->id, page->rootGroup->id, group->id, other->id}) {
        page->moveItem(models[1]->id, {.groupID = target});
        for (std::size_t i = 0; i < models.size(); ++i)
            expectSamePlace(place(*models[i]), before[i]);
        EXPECT_EQ(models[1]->group.lock()->id, target);
    }
    // The frame is the box around what is inside.
    other->fitFrameToContents();
    // Fitting settles in one call: a second one must give the very same frame, which is why the
    // comparison is exact.
    const CGRect frame = other->normFrame;
    other->fitFrameToContents();
    EXPECT_EQ(other->normFrame.get(), frame);
}

TEST_F(Group, UngroupingLeavesTheElementsInItsPlace) {
    page->addModel(makePhoto({}));
    // Taken before the group is deleted. The id inserted below matches no element and must not
    // reach the root, which ends with the photo added here in front and the three from the group
    // in their old order: 1 + 3 = 4.
    const std::vector<QString> inside = group->tree;
    const auto before = place(*models[2]);
    // As files may have it.
    group->previewTree.insert(group->previewTree.begin(), u"nobody"_s);
    group->rebuildTree();
    page->deleteGroup(group->id, true);
    EXPECT_TRUE(page->rootGroup->groups->empty());
    ASSERT_EQ(page->rootGroup->tree->size(), 4u);
    EXPECT_TRUE(
        std::ranges::equal(inside, std::vector(page->rootGroup->tree->begin() + 1, page->rootGroup->tree->end())));
    expectSamePlace(place(*models[2]), before);

    const auto next = addGroup(*page, u"next"_s, {makePhoto({}), makePhoto({})});
    // With false the elements go along with their group, so the counts return to 4.
    page->deleteGroup(next->id, false);
    EXPECT_EQ(page->previewModels->size(), 4u);
    EXPECT_EQ(page->rootGroup->tree->size(), 4u);
}

TEST_F(Group, OfATemplateComesAsCopiesInTheMiddle) {
    const auto target = make<EditorModel>();
    target->setCanvasType(CanvasType::canvas1x1, {});
    target->addModel(makePhoto({}));
    target->addTemplateGroup(page);

    const auto& root = *target->rootGroup.get();
    ASSERT_EQ(root.groups->size(), 1u);
    const auto& added = *root.groups->front();
    EXPECT_EQ(root.tree->front(), added.id);
    EXPECT_EQ(added.title, u"group");
    EXPECT_NEAR(distance(center(added.normFrame), {0.5, 0.5}), 0, 1e-12);
    ASSERT_EQ(added.previewModels->size(), 3u);
    // The widths 0.3, 0.2 and 0.1 all differ, so equal widths at equal places prove the order.
    for (std::size_t i = 0; i < 3; ++i) {
        const auto copy = added.previewModel(added.tree->at(i));
        EXPECT_NE(copy->id, models[i]->id);
        // In the order of the template.
        EXPECT_DOUBLE_EQ(copy->normFrame->width(), models[i]->normFrame->width());
    }
}

TEST_F(Group, FollowsItsElementsAndTheyFollowIt) {
    const auto setHidden = [&](std::size_t model, bool hidden) { models[model]->additionalInfo->isHidden = hidden; };
    setHidden(0, true);
    setHidden(1, true);
    // Two hidden of three are not enough; the group counts as hidden once all three are. The root
    // does not follow this rule: its sole group is hidden and it stays visible.
    EXPECT_FALSE(group->isHidden);
    setHidden(2, true);
    EXPECT_TRUE(group->isHidden);
    EXPECT_FALSE(page->rootGroup->isHidden);
    setHidden(1, false);
    EXPECT_FALSE(group->isHidden);
    group->setLocked(true);
    EXPECT_TRUE(group->isLocked && models[1]->additionalInfo->isLocked);

    const auto added = makePhoto({});
    page->addModel(added, group);
    EXPECT_TRUE(added->additionalInfo->isLocked);
}

TEST_F(Group, HidingAndLockingItIsOneStepOfUndoAlsoWhenItIsEmpty) {
    page->undoManager = make<UndoManager>();
    // Neither of these two has an element from which hidden or locked could follow, so the flag
    // has to be held and undone on the group itself.
    const auto empty = addGroup(*page, u"empty"_s, {}), outer = addGroup(*page, u"around an empty one"_s, {});
    outer->insertGroup(make<EditorGroupModel>(u"inner"_s, make<GroupAdditionalInfo>()), 0);
    for (const auto& folder : {group, empty, outer}) {
        // Closing the undo group before each change keeps the two apart: the first undo takes back
        // the lock alone, the second the hiding.
        page->undoManager->closeGroup();
        folder->setHidden(true);
        page->undoManager->closeGroup();
        folder->setLocked(true);
        page->undoManager->undo();
        EXPECT_TRUE(folder->isHidden && !folder->isLocked) << folder->title->toStdString();
        page->undoManager->undo();
        EXPECT_FALSE(folder->isHidden) << folder->title->toStdString();
        page->undoManager->redo();
        EXPECT_TRUE(folder->isHidden) << folder->title->toStdString();
    }
}

TEST_F(Group, ReportsItsChangesWithWhatWasBefore) {
    std::vector<QString> before;
    const auto token = group->isModified.sink([&] { before.push_back(group->previousStableVersion->title); });
    group->title = u"new"_s;
    EXPECT_EQ(before, (std::vector<QString>{"group"}));

    group->modelChangeState = editing;
    group->title = u"newer"_s;
    group->modelChangeState = updated;
    // The open step of the group covers its elements too: the photo's snapshot gives the frame
    // from before, and finishing the group drops the kept versions of both.
    models[0]->normFrame = CGRect(0, 0, 1, 1);
    EXPECT_EQ(group->makeSnapshot()->title, u"new");
    EXPECT_NE(models[0]->makeSnapshot()->normFrame, models[0]->normFrame);
    group->modelChangeState = finished;
    EXPECT_EQ(before, (std::vector<QString>{"group", "new"}));
    EXPECT_FALSE(group->previousStableVersion || models[0]->previousStableVersion);

    group->additionalInfo->cornerRadius = 0.2;
    group->isLocked = true;
    EXPECT_TRUE(group->makeSnapshot()->isLocked);
    EXPECT_EQ(group->makeSnapshot()->additionalInfo->cornerRadius, 0.2);
    EXPECT_FALSE(group->copy()->isLocked);
}

TEST_F(Group, UndoForgetsNoneOfItsMembers) {
    group->groups = std::vector{make<EditorGroupModel>(u"inner"_s, make<GroupAdditionalInfo>())};
    group->additionalInfo->isExpanded = false;
    const auto other = addGroup(*page, u"other"_s, {});
    // What a person has folded stays so.
    other->setExpanded(false);
    other->restore(group->makeSnapshot());
    EXPECT_EQ(encodeJSON(other).toStdString(), encodeJSON(group).toStdString());

    // These get values of their own so that a member missed by the snapshot can show as a
    // difference.
    group->isHidden = true;
    group->backdropID = u"backdrop"_s;
    group->backgroundID = u"background"_s;
    expectWholeCopy(*group, *group->makeSnapshot());
}

} // namespace
