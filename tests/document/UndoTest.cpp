/*
 * Plays long random sessions on a page and checks that undo and redo lead through exactly the same
 * states. Person picks and performs the deeds, fault checks the structure of the page after each
 * of them, and the Undo test keeps a written copy of the page for every recorded step, to compare
 * with on the way back and forth. Two smaller tests look at drags: one that spans several turns
 * while something else is added, and one that ends where it began. Deeds run inside a main loop
 * turn, and the clock is advanced before the page is looked at.
 */
#include "Vantile/items/Drawing.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/MainLoop.h"
#include "platform/foundation/UndoManager.h"
#include "tests/document/ClipPage.h"
#include "tests/document/Pages.h"
#include "tests/support/TestClock.h"

#include <numbers>
#include <random>

using namespace Qt::StringLiterals;

namespace {

// A person who does 200 things to a page, one after the other.
class Person {
public:
    // All chance comes from this one seed, so a failing run can be repeated from the seed that the
    // messages name.
    Person(const Ref<EditorModel>& page, unsigned seed)
        : page(page)
        , random(seed) {}

    // Says what was done.
    QString doSomething() {
        using Deed = QString (Person::*)();
        // Each number is the share of its deed. They add up to 51, the limit given to below;
        // change one and that limit must change too, or the last deeds get a wrong share or no
        // deed is found.
        static constexpr std::pair<Deed, int> deeds[] = {{&Person::add, 5},
                                                         {&Person::remove, 2},
                                                         {&Person::drag, 5},
                                                         {&Person::changeSettings, 5},
                                                         {&Person::changeItem, 3},
                                                         {&Person::drop, 8},
                                                         {&Person::addGroup, 2},
                                                         {&Person::deleteGroup, 1},
                                                         {&Person::changeGroup, 3},
                                                         {&Person::changeCanvas, 2},
                                                         {&Person::dress, 2},
                                                         {&Person::dragGroup, 2},
                                                         {&Person::insertTemplate, 1},
                                                         {&Person::editClips, 8},
                                                         {&Person::speak, 2}};
        int choice = below(51);
        // Takes the shares off one by one until the number falls below zero. A choice of 6 becomes
        // 1 after add and -1 after remove, so remove is done; 0 to 4 mean add.
        for (const auto& [deed, share] : deeds) {
            if ((choice -= share) < 0) return (this->*deed)();
        }
        return {};
    }

private:
    // The limit must be above zero, as the remainder of a division by zero is undefined. Callers
    // that draw from a list look first whether it is empty.
    int below(int limit) { return int(random() % unsigned(limit)); }
    double part() { return below(1000) / 1000.0; }
    // The corner lies between -0.2 and just under 0.8, the sides between 0.1 and just under 0.6.
    // Frames can so begin at negative coordinates but are never without size.
    CGRect place() { return {part() - 0.2, part() - 0.2, 0.1 + part() / 2, 0.1 + part() / 2}; }
    CATransform3D turn() {
        // Both scales stay between 0.5 and just under 1.5. A scale of zero would flatten the
        // element and leave a transform that can't be inverted.
        return CATransform3D::rotation(part() * 2 * std::numbers::pi, 0, 0, 1).scaledBy(0.5 + part(), 0.5 + part(), 1);
    }
    template <class T>
    Ref<T> any(const std::vector<Ref<T>>& list) {
        // Null stands for an empty list, and nothing is drawn from the random numbers then. Each
        // deed has to expect it, since a page starts without elements and can lose them all again.
        return list.empty() ? nullptr : list[std::size_t(below(int(list.size())))];
    }
    Ref<EditorPreviewModel> anyModel() { return any(page->previewModels.get()); }
    Ref<EditorGroupModel> anyGroup() { return any(page->rootGroup->groups.get()); }

    QString add() {
        // One time in three a group is asked for. If there is none yet, the null goes on to
        // addModel just as for an element meant for the page.
        const auto group = below(3) == 0 ? anyGroup() : nullptr;
        page->addModel(below(2) == 0 ? makePhoto(place()) : makeDrawing(place()), group);
        return u"add to "_s + (group ? group->title.get() : u"page"_s);
    }
    QString remove() {
        if (const auto model = anyModel()) page->removeModel(model);
        return u"remove"_s;
    }
    // As the canvas does it: element and group are edited together.
    QString drag() {
        const auto model = anyModel();
        if (!model) return u"drag nothing"_s;
        // Used without a test for null: fault makes sure after every deed that listed elements
        // know the group they are in.
        const auto group = model->group.lock();
        // The group is the first to start editing and the last to finish, so everything the three
        // steps do to frames and transforms lies within its edit. The whole drag has to come back
        // with a single undo.
        group->modelChangeState = EditorPreviewModelState::editing;
        model->modelChangeState = EditorPreviewModelState::editing;
        for (int step = 0; step < 3; ++step) {
            model->normFrame = place();
            model->transform = turn();
            group->fitFrameToContents();
        }
        model->modelChangeState = EditorPreviewModelState::finished;
        group->modelChangeState = EditorPreviewModelState::finished;
        return u"drag in "_s + group->title.get();
    }
    QString dragGroup() {
        const auto group = anyGroup();
        if (!group) return u"drag no group"_s;
        group->modelChangeState = EditorPreviewModelState::editing;
        // Moves by less than 0.2 each way, from where the group is now, so repeated drags add up.
        group->normFrame = group->normFrame->offsetBy(part() / 5, part() / 5);
        group->transform = turn();
        group->modelChangeState = EditorPreviewModelState::finished;
        return u"drag group "_s + group->title.get();
    }
    QString changeSettings() {
        const auto model = anyModel();
        if (!model) return u"change nothing"_s;
        ItemAdditionalInfo& settings = *model->additionalInfo.get();
        const int which = below(5);
        if (which == 0) settings.alpha = part();
        if (which == 1) settings.isHidden = !settings.isHidden;
        if (which == 2) settings.isLocked = !settings.isLocked;
        if (which == 3) settings.shadowOffset = CGSize{part(), part()};
        if (which == 4) {
            // Two settings change in one deed, and one undo has to bring both of them back.
            settings.currentText = QString::number(below(100));
            settings.fontSize = part();
        }
        return u"change setting %1"_s.arg(which);
    }
    QString changeItem() {
        const auto model = anyModel();
        if (!model) return u"change no item"_s;
        // One time in three the item is exchanged for a new one. Otherwise the present item is
        // changed in place, so the page has to notice changes inside an item as well as a new
        // item.
        if (below(3) == 0) {
            model->item = make<ImageItem>(u"%1.heic"_s.arg(below(1000)));
            return u"replace item"_s;
        }
        if (const auto drawing = as<Drawing>(model->item.get())) {
            drawing->drawing = PKDrawing({{.points = {{.location = {part(), part()}, .width = 3}}}});
        } else if (const auto photo = as<ImageItem>(model->item.get())) {
            photo->photoEditState = QByteArray::number(below(1000));
        } else if (const auto font = as<Font>(model->item.get())) {
            font->letterSpacing = part();
        }
        return u"edit item"_s;
    }
    QString drop() {
        // Rows and drop position are worked out on a copy of the tree, while the move itself is
        // made on the page. Source and destination are drawn independently and may be the same
        // row, in which case a drop on itself is tried.
        const auto list = page->rootGroup->minimizedCopy(CMTime::zero, false);
        const auto rows = list->rows();
        if (rows.empty()) return u"drop nothing"_s;
        const int source = below(int(rows.size())), destination = below(int(rows.size()));
        page->moveItem(rows[std::size_t(source)], list->dropPosition(source, destination, below(2) == 0));
        return u"drop %1 on %2"_s.arg(source).arg(destination);
    }
    QString addGroup() {
        const auto group = makeGroup(u"group %1"_s.arg(below(1000)));
        page->addGroup(group, -1);
        // Adding the group and moving an element into it are two calls on the page but one deed,
        // so they must be undone together. On a page without elements the group stays empty.
        if (const auto model = anyModel()) page->moveItem(model->id, {.groupID = group->id});
        return u"add "_s + group->title.get();
    }
    QString deleteGroup() {
        const bool keeping = below(2) == 0;
        if (const auto group = anyGroup()) page->deleteGroup(group->id, keeping);
        return keeping ? u"ungroup"_s : u"delete group"_s;
    }
    QString changeGroup() {
        const auto group = anyGroup();
        if (!group) return u"change no group"_s;
        const int which = below(4);
        if (which == 0) group->title = u"renamed %1"_s.arg(below(1000));
        if (which == 1) group->additionalInfo->cornerRadius = part();
        if (which == 2) group->setHidden(!group->isHidden);
        // Whether a group is open makes no difference to the comparison, as written opens all
        // groups before it writes the page.
        if (which == 3) group->setExpanded(!group->additionalInfo->isExpanded);
        return u"change group %1"_s.arg(which);
    }
    QString changeCanvas() {
        const auto types = page->availableCanvasTypes();
        // Type and size are drawn apart from each other, with sides from 300 to 1199, so the shape
        // of the canvas changes freely. fault then checks that all groups have followed.
        page->restoreCanvas(types[std::size_t(below(int(types.size())))], {300.0 + below(900), 300.0 + below(900)});
        return u"canvas "_s + rawValue(page->canvasType.get());
    }
    QString dress() {
        // One time in three there is no layer, which tries the removal of a backdrop or background
        // too.
        const auto layer = below(3) == 0 ? nullptr : makePhoto(place(), u"layer.heic"_s);
        if (below(2) == 0) {
            page->setBackdropModel(layer);
            return u"set backdrop"_s;
        }
        page->setBackground(layer);
        return u"set background"_s;
    }
    QString insertTemplate() {
        // The template is a page of its own. Its group is made with the leading colons because the
        // member addGroup hides the helper of the same name.
        const auto other = make<EditorModel>();
        ::addGroup(*other, u"template"_s, {makePhoto(place()), makeDrawing(place())});
        page->addTemplateGroup(other);
        return u"insert template"_s;
    }

    // Hands on the same random numbers, so that the clip edits depend on the seed as well. The
    // answer matters: the test looks for "trim by hand", which no deed written out in this class
    // returns.
    QString editClips() { return ::editClips(*page, random); }
    QString speak() {
        const auto word = make<SubtitleSegment>(u"word"_s, part(), 0.5, SubtitleSegmentBreakMode::auto_);
        page->setSubtitles(below(3) == 0 ? nullptr : make<Subtitles>(std::vector{word}, 3));
        return u"subtitles"_s;
    }

    const Ref<EditorModel> page;
    std::mt19937 random;
};

// What holds for every page at any time.
QString fault(const EditorModel& page) {
    std::size_t listed = 0;
    // Looks at the root and the groups directly in it. An element that lay any deeper would be
    // missing from the count and show up as a fault at the end.
    std::vector<Ref<EditorGroupModel>> groups = page.rootGroup->groups;
    groups.push_back(page.rootGroup);
    for (const auto& group : groups) {
        if (group->ratio != page.aspectRatio()) return u"a group has another shape of canvas"_s;
        // The tree holds elements and groups in one order, the two lists hold them by kind. Three
        // elements and one group must make four entries.
        if (group->previewTree.size() != group->previewModels->size() + group->groups->size())
            return u"tree and children of %1 differ"_s.arg(group->title.get());
        listed += group->previewModels->size();
        for (const auto& model : group->previewModels.get()) {
            if (model->group != Weak<EditorGroupModel>(group)) return u"an element knows another group"_s;
            if (!group->treeContains(model->id)) return u"an element is not in its tree"_s;
        }
    }
    // Catches an element that the page lists but no group holds, or one that is held twice: 1 in a
    // group and 2 in the root must be 3 on the page.
    return listed == page.previewModels->size() ? QString() : u"the tree lacks elements"_s;
}

class Undo : public testing::TestWithParam<unsigned> {};

TEST_P(Undo, TakesTwoHundredDeedsBackAndForth) {
    TestClock clock;
    const auto page = make<EditorModel>();
    page->undoManager = make<UndoManager>();
    Person person(page, GetParam());

    // Writing also sets the page's time to zero and opens its groups, so two results differ only
    // by what counts as a deed.
    const auto written = [&] {
        // Where the film stands is no deed, and neither is a look into a folder.
        page->currentTime = CMTime::zero;
        for (const auto& group : page->rootGroup->allGroups())
            group->setExpanded(true);
        return Coder::write(*page);
    };
    // Both lists grow together: states[n] is the page after deeds[n], and index 0 is the page
    // before any deed.
    std::vector<Value> states{written()};
    std::vector<QString> deeds{u"start"_s};
    // Undoing to step 4 takes back deeds[5], which is why the message looks one further. The index
    // is capped at the last deed.
    const auto compare = [&](const char* when, std::size_t step) {
        const QString found = difference(states[step], written()) + fault(*page);
        if (found.isEmpty()) return true;
        ADD_FAILURE() << "seed " << GetParam() << ", " << when << " step " << step << " ("
                      << deeds[std::min(step + 1, deeds.size() - 1)].toStdString() << "): " << found.toStdString();
        return false;
    };

    for (int count = 0; count < 200; ++count) {
        const int before = page->undoManager->currentStep();
        QString deed;
        {
            // The turn ends with these braces, before the clock is advanced and the page is
            // examined.
            const MainLoop::Turn turn;
            deed = person.doSomething();
        }
        clock.advance(0);
        ASSERT_EQ(fault(*page), QString()) << "seed " << GetParam() << " after " << deed.toStdString();
        // A trim by hand may move the undo step and still leave the page as it was. It adds no
        // state then, or the later undos would be counted against the wrong ones.
        const bool isPutBack = deed == u"trim by hand"_s && difference(states.back(), written()).isEmpty();
        if (page->undoManager->currentStep() == before || isPutBack) {
            // A deed without a step of its own must have left no trace. This finds changes that
            // undo doesn't know about at the deed that made them, not hundreds of steps later.
            ASSERT_EQ(difference(states.back(), written()), QString()) << "not recorded: " << deed.toStdString();
            continue;
        }
        deeds.push_back(deed);
        states.push_back(written());
    }
    // The newest state is the page as it stands, so the walk begins one before it: with four
    // states it visits 2, 1 and 0.
    for (std::size_t step = states.size() - 1; step-- > 0;) {
        page->undoManager->undo();
        clock.advance(0);
        // Stops at the first difference, as the steps after it would mostly repeat the same
        // failure.
        if (!compare("undo to", step)) return;
    }
    // One undo for each state has used up the history, so no deed left more than one step behind.
    EXPECT_FALSE(page->undoManager->canUndo());
    for (std::size_t step = 1; step < states.size(); ++step) {
        page->undoManager->redo();
        clock.advance(0);
        if (!compare("redo to", step)) return;
    }
    EXPECT_FALSE(page->undoManager->canRedo());

    // A new page links its elements, a page that has been read doesn't.
    page->rootGroup->additionalInfo->isModelsLinked = false;
    // written has kept the time at zero. Now it is 1500 / 1000 = 1.5 seconds, so that reading and
    // writing have a real time to preserve, and written isn't used below.
    page->currentTime = CMTime(1500, 1000);
    const auto saved = encodeJSON(*page);
    EXPECT_EQ(difference(Coder::write(*decodeJSON<Ref<EditorModel>>(saved)), readJSON(saved)), QString());
}

// A twin, or a photo that has taken its time.
TEST(UndoOfADrag, KnowsWhatCameMeanwhile) {
    TestClock clock;
    const auto page = make<EditorModel>();
    page->undoManager = make<UndoManager>();
    // ASSERT_EQ leaves only this lambda when it fails; the test itself goes on with the next act.
    const auto act = [&](const auto& deed) {
        {
            const MainLoop::Turn turn;
            deed();
        }
        clock.advance(0);
        ASSERT_EQ(fault(*page), QString());
    };
    const CGRect start(0.1, 0.1, 0.3, 0.3), end = start.offsetBy(0.4, 0);
    const auto photo = makePhoto(start);
    act([&] { page->addModel(photo); });
    // The drag begins in this turn and finishes two turns later, with another photo added in
    // between. The place at 0.3 is only passed through and must not become a step.
    act([&] {
        page->rootGroup->modelChangeState = EditorPreviewModelState::editing;
        photo->normFrame = start.offsetBy(0.2, 0);
    });
    act([&] { page->addModel(makePhoto(start)); });
    act([&] {
        photo->normFrame = end;
        page->rootGroup->modelChangeState = EditorPreviewModelState::finished;
    });
    // The drag was finished last and is taken back first, so both photos are still there. The
    // second undo removes the twin.
    act([&] { page->undoManager->undo(); });
    EXPECT_EQ(page->previewModels->size(), 2U);
    act([&] { page->undoManager->undo(); });
    EXPECT_EQ(page->previewModels->size(), 1U);
    EXPECT_EQ(photo->normFrame, start);
    act([&] { page->undoManager->redo(); });
    act([&] { page->undoManager->redo(); });
    EXPECT_EQ(page->previewModels->size(), 2U);
    EXPECT_EQ(photo->normFrame, end);
}

TEST(UndoOfADrag, HasNothingToTakeBackOfWhatIsWhereItWas) {
    TestClock clock;
    const auto page = make<EditorModel>();
    const auto photo = makePhoto({0.1, 0.1, 0.3, 0.3});
    // Photo and subtitles arrive before there is an undo manager, so the history is empty when the
    // first drag starts.
    page->addModel(photo);
    const auto word = make<SubtitleSegment>(u"word"_s, 0, 0.5, SubtitleSegmentBreakMode::auto_);
    page->setSubtitles(make<Subtitles>(std::vector{word}, 3));
    page->undoManager = make<UndoManager>();
    const auto drag = [&](double way) {
        page->rootGroup->modelChangeState = EditorPreviewModelState::editing;
        photo->normFrame = photo->normFrame->offsetBy(0.2, 0);
        // With a way of 0 this goes 0.2 forth and 0.2 back. In floating point 0.1 + 0.2 - 0.2
        // isn't exactly 0.1, and that remainder must not count as a move.
        photo->normFrame = photo->normFrame->offsetBy(way - 0.2, 0);
        page->rootGroup->modelChangeState = EditorPreviewModelState::finished;
        return page->undoManager->canUndo();
    };
    EXPECT_FALSE(drag(0));
    EXPECT_TRUE(drag(0.1));
}

INSTANTIATE_TEST_SUITE_P(Seeds, Undo, testing::Values(1, 6, 7));

} // namespace
