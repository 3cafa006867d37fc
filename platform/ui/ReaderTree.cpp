/*
 * Builds a tree of accessible elements from the views of one window and hands its root to Qt's
 * accessibility layer. A walk runs when the tree is marked as outdated: update() raises the pass
 * number, and collect() asks roleOf() what a view is and has make() reuse or create its element,
 * stamped with that pass. Elements with an older stamp, or set aside as replaced, stay alive until
 * forgetOthers() reports and destroys them. Lookups such as of(), focused() and holderOf() rely on
 * what the last walk left behind, and press() turns a request for a view into a touch on the
 * window.
 */
#include "platform/ui/ReaderTree.h"

#include "platform/foundation/Clock.h"
#include "platform/ui/ChoiceRow.h"
#include "platform/ui/FullScreenPresentation.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/ListCell.h"
#include "platform/ui/ListView.h"
#include "platform/ui/MenuView.h"
#include "platform/ui/ReaderText.h"
#include "platform/ui/ScreenChange.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIProgressView.h"
#include "platform/ui/UIStepper.h"
#include "platform/ui/UISwitch.h"
#include "platform/ui/UITapGestureRecognizer.h"
#include "platform/ui/UITextField.h"
#include "platform/ui/UITextInput.h"
#include "platform/ui/UITextView.h"
#include "platform/ui/UIWindow.h"
#include "platform/ui/spokenName.h"

#include <QWindow>

#include <algorithm>
#include <ranges>

namespace {

// Qt asks for the one that belongs to a window.
std::vector<ReaderTree*> trees;

// An object that is no tree's surface gives null, which lets Qt go on to other factories.
QAccessibleInterface* interfaceOf(const QString&, QObject* object) {
    const auto tree = std::ranges::find(trees, object, &ReaderTree::surface);
    return tree == trees.end() ? nullptr : (*tree)->root();
}

// Judges the view by itself, not by what it lies in. The recursive walks stop at an unseen view,
// so whatever it holds is left out with it.
bool isSeen(const UIView& view) {
    return !view.isHidden() && view.alpha() >= 0.01;
}

bool takesTaps(const UIView& view) {
    return std::ranges::any_of(view.gestureRecognizers(), [](const auto& each) {
        const auto* tap = dynamic_cast<const UITapGestureRecognizer*>(each.get());
        return tap && tap->isEnabled();
    });
}

int countNamed(const UIView& view) {
    if (!isSeen(view)) return 0;
    // A named view counts as one and the names below it are not looked at: a named box with three
    // named labels gives 1, not 4.
    if (!view.accessibilityLabel().isEmpty()) return 1;
    int count = 0;
    for (const auto& child : view.subviews())
        count += countNamed(*child);
    return count;
}

// Whether the view hides that point of the window.
bool isOpaqueAt(const UIView& view, const UIWindow& window, CGPoint place) {
    constexpr double nearlyFull = 0.95;
    // What is inside a translucent view lets things shine through as well, so its children need no
    // look.
    if (!isSeen(view) || view.alpha() < nearlyFull) return false;
    const bool isInside = view.bounds().contains(view.convertFrom(&window, place));
    // Without clipping, children may stick out of the bounds and still cover the place, so the
    // search goes on to them.
    if (!isInside && view.clipsToBounds()) return false;
    if (isInside && view.backgroundColor().alpha() > nearlyFull) return true;
    return std::ranges::any_of(view.subviews(), [&](const auto& child) { return isOpaqueAt(*child, window, place); });
}

// By anything before the view.
bool isCovered(const UIView& view, const UIWindow& window, CGPoint place) {
    // Later siblings are drawn in front of earlier ones. Climbing to the top compares the view,
    // and then each view around it, with the siblings that follow it.
    for (const UIView* each = &view; each->superview(); each = each->superview()) {
        const auto& around = each->superview()->subviews();
        const auto self = std::ranges::find_if(around, [&](const auto& other) { return other.get() == each; });
        if (std::any_of(std::next(self), around.end(),
                        [&](const auto& other) { return isOpaqueAt(*other, window, place); }))
            return true;
    }
    return false;
}

bool holdsHandledThings(const UIView& view) {
    return std::ranges::any_of(view.subviews(),
                               [](const auto& child) { return dynamic_cast<const HandledThings*>(child.get()); });
}

// And nothing else, such as a symbol that takes taps.
bool isPicture(const UIView& view) {
    // Follows a chain of single, visible children down to an image view. A second child anywhere
    // on the way ends it with false.
    return dynamic_cast<const UIImageView*>(&view) ||
           (view.subviews().size() == 1 && isSeen(*view.subviews().front()) && isPicture(*view.subviews().front()));
}

bool isWordOrPicture(const ReaderElement* element) {
    return element->kind == QAccessible::StaticText || element->kind == QAccessible::Graphic;
}

// What speaks for everything in it.
bool isWhole(QAccessible::Role role) {
    return role != QAccessible::List && role != QAccessible::ListItem && role != QAccessible::Grouping &&
           role != QAccessible::PageTabList;
}

// Line by line, and each thing once: letters filled with colours that run are there twice.
void sortForReading(std::vector<ReaderElement*>& elements) {
    constexpr int highest = 88;
    struct Placed {
        ReaderElement* element;
        QRect place;
    };
    std::vector<Placed> placed;
    for (ReaderElement* each : elements)
        placed.push_back({each, each->rect()});
    // Sorted by top first, so that the elements of one line are neighbours when the lines are cut
    // out below.
    std::ranges::sort(placed, {}, [](const Placed& each) { return std::pair(each.place.top(), each.place.x()); });
    for (auto line = placed.begin(); line != placed.end();) {
        // What starts above the middle of a line's first element belongs to that line. With a top
        // of 100 and a height of 40 the middle is 120: a top of 110 joins, 125 begins the next
        // line. The cap of 88 keeps a tall picture from drawing in what starts more than 44 below
        // its top. The search begins at line + 1, so the loop moves on even when the height is 0.
        const int middle = line->place.top() + std::min(line->place.height(), highest) / 2;
        const auto end =
            std::find_if(line + 1, placed.end(), [&](const Placed& each) { return each.place.top() >= middle; });
        std::sort(line, end, [](const Placed& a, const Placed& b) { return a.place.x() < b.place.x(); });
        line = end;
    }
    // Compares neighbours only, so it has to come after the sorting. A copy must share both the
    // name and the place; equal words elsewhere are kept.
    const auto same = std::ranges::unique(placed, [](const Placed& a, const Placed& b) {
        return a.element->kind == QAccessible::StaticText && a.element->name == b.element->name && a.place == b.place;
    });
    placed.erase(same.begin(), same.end());
    elements.clear();
    std::ranges::transform(placed, std::back_inserter(elements), &Placed::element);
}

// Qt deletes the interface along with its id. uniqueId() registers an element that has none yet,
// so this also works for a root that nobody has asked for through Qt.
void destroy(ReaderElement* element) {
    QAccessible::deleteAccessibleInterface(QAccessible::uniqueId(element));
}

} // namespace

ReaderTree::ReaderTree(QWindow* surface, UIWindow& window, OnDesktop onDesktop)
    : surface(surface)
    , window(window)
    , onDesktop(std::move(onDesktop)) {
    // One factory serves all trees: the first tree installs it and the last one to go removes it.
    if (trees.empty()) QAccessible::installFactory(interfaceOf);
    trees.push_back(this);
}

// Emptying the shared pointer comes first, so that a touch still scheduled by press() finds null
// instead of a tree that has gone.
ReaderTree::~ReaderTree() {
    *self = nullptr;
    std::erase(trees, this);
    if (trees.empty()) QAccessible::removeFactory(interfaceOf);
    // No element is in both known and replaced, because make() and renew() take the old one out of
    // the map when they set it aside. So each is destroyed once.
    for (const auto& [view, element] : known)
        destroy(element);
    for (ReaderElement* element : replaced)
        destroy(element);
}

ReaderElement* ReaderTree::root() {
    if (!top) {
        top = new ReaderElement(*this, Ref<UIView>(&window), QAccessible::Window);
        // The root is in the map like the others, so that of() can end at it and the destructor
        // deletes it.
        known[&window] = top;
    }
    if (surface) top->name = surface->title();
    return top;
}

void ReaderTree::answer() {
    isAsked = true;
    update();
}

// What is there

ReaderElement* ReaderTree::of(const UIView& view) const {
    // Climbs to the nearest view with an element of the current pass, stepping over stale ones. A
    // label inside a button therefore gives the button's element.
    for (const UIView* each = &view; each; each = each->superview()) {
        const auto found = known.find(each);
        if (found != known.end() && found->second->pass == pass && found->second->isValid()) return found->second;
    }
    return nullptr;
}

std::vector<ReaderElement*> ReaderTree::elements() const {
    std::vector<ReaderElement*> there;
    // The order is that of the hash map, not the reading order, and the root is among them.
    for (const auto& [view, element] : known) {
        if (element->pass == pass) there.push_back(element);
    }
    return there;
}

// The new element has an id of its own in Qt and takes over name, sight, pass and children. The
// old one must have a parent, whose list is changed here, so this is not for the root. It stays
// alive among the replaced until forgetOthers() reports it.
void ReaderTree::renew(ReaderElement& old) {
    auto* element = new ReaderElement(*this, old.view(), old.kind);
    QAccessible::registerAccessibleInterface(element);
    element->above = old.above;
    element->below = old.below;
    element->name = old.name;
    element->isInSight = old.isInSight;
    element->pass = old.pass;
    for (ReaderElement* child : element->below)
        child->above = element;
    std::ranges::replace(old.above->below, &old, element);
    known[old.view().get()] = element;
    replaced.push_back(&old);
}

void ReaderTree::forgetOthers(const std::function<void(ReaderElement&)>& tell) {
    // Taking the list out leaves replaced empty, so whatever is set aside while tell runs waits
    // for the next call.
    std::vector<ReaderElement*> gone = std::exchange(replaced, {});
    std::erase_if(known, [&](const auto& each) {
        const bool isGone = each.second->pass != pass;
        if (isGone) gone.push_back(each.second);
        return isGone;
    });
    // Who hears of one may ask for those around it.
    for (ReaderElement* each : gone)
        tell(*each);
    for (ReaderElement* each : gone)
        destroy(each);
}

// Knows the holders that the last walk came across. They are listed from the outside in, so with
// nested ones the outermost answers.
HandledThings* ReaderTree::holderOf(const UIView& thing) const {
    for (const auto& each : holders) {
        const auto holder = each.lock();
        if (holder && thing.isDescendantOf(*holder)) return dynamic_cast<HandledThings*>(holder.get());
    }
    return nullptr;
}

// screenPart() puts a menu right below the root, so no deeper search is needed. Without a root the
// iterator is a mere placeholder, and testing top first keeps it from being compared.
ReaderElement* ReaderTree::openMenu() const {
    const auto menu = top ? std::ranges::find(top->below, QAccessible::PopupMenu, &ReaderElement::kind)
                          : std::vector<ReaderElement*>::iterator();
    return top && menu != top->below.end() ? *menu : nullptr;
}

// What the keys change, within the view that has them.
Ref<UIView> ReaderTree::reachedView() const {
    const auto responder = as<UIView>(window.firstResponder());
    // The order matters: a list or a row of choices is the responder as a whole, and its cell or
    // choice is the more exact answer. Without a focused cell the list is treated like any other
    // responder.
    if (const auto* list = dynamic_cast<const ListView*>(responder.get()); list && list->focusedCell())
        return list->focusedCell();
    if (const auto* row = dynamic_cast<const ChoiceRow*>(responder.get())) {
        const auto choices = row->accessibilityChoices();
        const int chosen = row->accessibilityChosen();
        if (chosen >= 0 && chosen < int(choices.size())) return choices[std::size_t(chosen)];
    }
    // A text that is being edited keeps the keys, even when it lies within a holder that has a
    // chosen thing.
    if (responder && responder->textInput()) return responder;
    const auto screen = window.foremostScreen();
    for (const auto& each : holders) {
        const auto holder = each.lock();
        // With a responder, the holder must be around it. Without one, a holder in the foremost
        // screen counts as having the keys.
        const bool hasKeys = holder && (responder ? responder->isDescendantOf(*holder)
                                                  : screen && holder->isDescendantOf(*screen->view()));
        if (!hasKeys) continue;
        if (const auto thing = dynamic_cast<const HandledThings&>(*holder).chosenThing()) return thing;
    }
    return responder;
}

ReaderElement* ReaderTree::focused() const {
    // An open menu takes the keys, not the focus.
    if (ReaderElement* menu = openMenu()) {
        const auto row = std::ranges::find_if(menu->below, [](const ReaderElement* each) {
            const auto* control = dynamic_cast<const UIControl*>(each->view().get());
            return control && control->isSelected();
        });
        return row == menu->below.end() ? menu : *row;
    }
    const auto reached = reachedView();
    ReaderElement* element = reached ? of(*reached) : nullptr;
    // of() may climb as far as the root when nothing nearer has an element. That says too little,
    // so the search goes on for a screen.
    if (element && element != top) return element;
    // Nothing has the keys: the screen in front is where a person is.
    if (!top) return nullptr;
    // update() adds the parts from back to front, so the search starts at the end.
    const auto screen = std::ranges::find_if(top->below | std::views::reverse, [](const ReaderElement* each) {
        return each->kind == QAccessible::Dialog || each->kind == QAccessible::Pane;
    });
    return screen == std::ranges::rend(top->below) ? top : *screen;
}

// How it is found

ReaderElement& ReaderTree::make(const Ref<UIView>& view, QAccessible::Role role, ReaderElement& parent) {
    ReaderElement*& element = known[view.get()];
    // element refers to the entry in the map, so emptying and filling it changes known itself. An
    // element that is no longer valid or had another role is set aside, not deleted, since a
    // reader may still hold it.
    if (element && (!element->isValid() || element->kind != role)) replaced.push_back(std::exchange(element, nullptr));
    if (!element) {
        element = role == QAccessible::EditableText ? new ReaderText(*this, view, role)
                                                    : new ReaderElement(*this, view, role);
        QAccessible::registerAccessibleInterface(element);
    }
    // A reused element still carries the links of the last pass. Parent and children are set anew,
    // or the tree would mix two states of the screen.
    element->above = &parent;
    element->pass = pass;
    element->below.clear();
    element->isInSight = true;
    parent.below.push_back(element);
    return *element;
}

// Goes from the special to the general, and the order decides: a control with a switch in it has
// to be met before the general case for controls, which would make it a button. No role means that
// collect() makes no element and hands the view's children to the element around it.
std::optional<QAccessible::Role> ReaderTree::roleOf(const UIView& view, bool isInMenu) const {
    if (dynamic_cast<const UITextField*>(&view)) return QAccessible::EditableText;
    if (const auto* text = dynamic_cast<const UITextView*>(&view))
        return text->isEditable() ? QAccessible::EditableText : QAccessible::StaticText;
    if (dynamic_cast<const UIControl*>(&view) && switchIn(view)) return QAccessible::CheckBox;
    if (dynamic_cast<const UIStepper*>(&view)) return QAccessible::SpinBox;
    if (dynamic_cast<const ChoiceRow*>(&view)) return QAccessible::PageTabList;
    if (dynamic_cast<const UIProgressView*>(&view)) return QAccessible::ProgressBar;
    // An empty place in a form, such as the days before the first of a month.
    if (const auto* control = dynamic_cast<const UIControl*>(&view);
        control && !control->isEnabled() && spokenName(view).isEmpty())
        return std::nullopt;
    // A control that does not give way to scrolling keeps the drag for itself and counts as a
    // slider.
    if (dynamic_cast<const UIControl*>(&view))
        return isInMenu ? QAccessible::MenuItem : view.yieldsToScrolling() ? QAccessible::Button : QAccessible::Slider;
    if (dynamic_cast<const ListView*>(&view)) return QAccessible::List;
    if (dynamic_cast<const ListCell*>(&view)) {
        // Some lists are there to be seen only, such as the pictures behind a timeline.
        const auto* list = dynamic_cast<const ListView*>(view.superview());
        const bool isForEyes = list && !list->canBecomeFirstResponder() && spokenName(view).isEmpty();
        return isForEyes ? std::nullopt : std::optional(QAccessible::ListItem);
    }
    auto* holder = holderOf(view);
    // Comes before the cases for labels and taps, so that a thing with actions is an item whatever
    // it is made of.
    if (holder && !holder->accessibilityActions(view).empty()) return QAccessible::ListItem;
    const bool isNamed = !view.accessibilityLabel().isEmpty();
    if (dynamic_cast<const UILabel*>(&view)) return isNamed ? std::optional(QAccessible::StaticText) : std::nullopt;
    // What holds several things that can be touched, such as a page, is no button itself.
    if (takesTaps(view) && !holder && !holdsHandledThings(view) && (countNamed(view) == 1 || isPicture(view)))
        return QAccessible::Button;
    // The name of a controller's view is the title of its screen.
    if (!isNamed || dynamic_cast<const UIViewController*>(view.nextResponder())) return std::nullopt;
    return dynamic_cast<const UIImageView*>(&view) ? QAccessible::Graphic : QAccessible::Grouping;
}

// Runs before collect() goes into the row. The elements made here carry the current pass and the
// role PageTab, by which collect() knows them and passes them over.
void ReaderTree::collectChoices(ReaderElement& row) {
    const auto choices = dynamic_cast<const ChoiceRow&>(*row.view()).accessibilityChoices();
    const CGRect seen = row.view()->bounds();
    for (const auto& choice : choices) {
        ReaderElement& element = make(choice, QAccessible::PageTab, row);
        element.name = spokenName(*choice);
        // A choice outside the row's bounds gets an element but is not in sight. With bounds from
        // 0 to 300, one from 320 to 400 is out of sight, while one from 280 to 360 still counts as
        // seen.
        element.isInSight = row.isInSight && seen.intersects(choice->convertTo(row.view().get(), choice->bounds()));
    }
}

void ReaderTree::collect(const Ref<UIView>& view, ReaderElement& parent, const Sight& sight) {
    if (!isSeen(*view) || dynamic_cast<const ScreenChange*>(view.get())) return;
    // The choices of a row are there by now.
    const auto there = known.find(view.get());
    if (there != known.end() && there->second->pass == pass && there->second->kind == QAccessible::PageTab) return;
    // The lines of a text are part of it.
    if (parent.kind == QAccessible::EditableText && dynamic_cast<const UITextInput*>(view.get())) return;
    const CGRect place = view->convertTo(&window, view->bounds());
    const bool isAway = !sight.visible.intersects(place);
    // What a person can scroll to is there; what is merely cut off is not.
    if (isAway && !sight.isBelowScroll && view->clipsToBounds()) return;
    // Listed before its children are walked, since roleOf() asks holderOf() about them.
    if (dynamic_cast<const HandledThings*>(view.get())) holders.emplace_back(view);

    const auto role = roleOf(*view, sight.isInMenu);
    ReaderElement* into = &parent;
    if (role) {
        // These tests are for elements that speak for their content. A list or group may be empty
        // or covered in the middle while things in it can be reached, so its children are judged
        // one by one.
        if (isWhole(*role)) {
            if (place.isEmpty() || (isAway && !sight.isBelowScroll)) return;
            // The middle of the visible part is tested, not that of the view: a button from 0 to
            // 100 that is cut off at 40 is tested at 20. What is away has no visible point to
            // test.
            const CGRect part = sight.visible.intersection(place);
            if (!isAway && isCovered(*view, window, {part.midX(), part.midY()})) return;
        }
        into = &make(view, *role, parent);
        const bool isRow = *role == QAccessible::List || *role == QAccessible::PageTabList;
        into->name = isRow ? view->accessibilityLabel() : spokenName(*view);
        into->isInSight = !isAway;
        if (*role == QAccessible::PageTabList) collectChoices(*into);
        // Buttons speak for what they hold.
        if (isWhole(*role) && *role != QAccessible::EditableText) return;
    }
    // The visible part shrinks at views that clip: 0 to 800 becomes 100 to 500 inside a clipping
    // view of that height. Once below a scroll view, everything deeper counts as reachable by
    // scrolling.
    const Sight below{view->clipsToBounds() ? sight.visible.intersection(place) : sight.visible,
                      sight.isBelowScroll || dynamic_cast<const UIScrollView*>(view.get()), sight.isInMenu};
    // A copy, so that a change of the subviews during the walk cannot upset the loop.
    const auto children = view->subviews();
    for (const auto& child : children)
        collect(child, *into, below);
    // Without a role the children went to the parent, which sorts them together with its own once
    // it has them all.
    if (!role) return;
    sortForReading(into->below);
    // Buttons often bear their name on a view that only holds them.
    if (*role == QAccessible::Grouping && into->below.size() == 1 && into->below.front()->name == into->name) {
        // The group is still the last in parent.below: make() put it there, and what was collected
        // since went into the group. So back() is the group, and its single child takes that
        // place.
        ReaderElement* only = into->below.front();
        into->below.clear();
        only->above = &parent;
        parent.below.back() = only;
    }
    // A cell that holds nothing but words says them itself.
    if (*role == QAccessible::ListItem && std::ranges::all_of(into->below, isWordOrPicture)) into->below.clear();
}

// Needs screen.below in reading order, since the first fitting text becomes the name. A title or
// label of the page comes before that; for a navigation controller the page is the one on top.
void ReaderTree::nameScreen(ReaderElement& screen, const Ref<UIViewController>& controller) const {
    const auto stack = as<UINavigationController>(controller);
    const auto page = stack && stack->topViewController() ? stack->topViewController() : controller;
    screen.name = !page->title().isEmpty() ? page->title() : page->view()->accessibilityLabel();
    // Numbers, such as how far a film has come, are none.
    const auto title = std::ranges::find_if(screen.below, [](const ReaderElement* each) {
        return each->kind == QAccessible::StaticText &&
               std::ranges::any_of(each->name, [](QChar letter) { return letter.isLetter(); });
    });
    if (screen.name.isEmpty() && title != screen.below.end()) screen.name = (*title)->name;
    // Or else it is about what is chosen there, or begins with.
    for (const ReaderElement* each : screen.below) {
        // Goes on past elements without a name and stops at the first that has one. A row of tabs
        // gives the name of its selected tab, if there is one.
        if (!screen.name.isEmpty()) break;
        const auto chosen =
            std::ranges::find_if(each->below, [](const ReaderElement* tab) { return tab->state().selected; });
        screen.name =
            each->kind == QAccessible::PageTabList && chosen != each->below.end() ? (*chosen)->name : each->name;
    }
}

// Picks the element that a part of the window is collected into: a menu, a screen that was
// presented, a message, or the window itself.
ReaderElement& ReaderTree::screenPart(const Ref<UIView>& part, const Ref<UIViewController>& dialog) {
    if (dynamic_cast<const MenuView*>(part.get())) return make(part, QAccessible::PopupMenu, *top);
    if (dialog) {
        const bool isFull = dynamic_cast<FullScreenPresentation*>(dialog->presentationController().get());
        return make(part, isFull ? QAccessible::Pane : QAccessible::Dialog, *top);
    }
    // A message that floats over everything for a moment is read aloud when it comes.
    const auto& base = window.rootViewController();
    // The part that holds the root controller's view is the ordinary screen and no message.
    if (base && !base->view()->isDescendantOf(*part) && isSeen(*part) && countNamed(*part) > 0)
        return make(part, QAccessible::Notification, *top);
    return *top;
}

void ReaderTree::update() {
    // Cleared before the work, so a screenChanged() during layout or the walk leads to another
    // pass at the next call.
    if (!std::exchange(isOutdated, false)) return;
    // Places, sight and cover are read from the frames, so these have to be settled first.
    window.layoutIfNeeded();
    ++pass;
    // The root does not come from make() and is stamped here. Otherwise forgetOthers() would
    // destroy it while top still points to it.
    root()->pass = pass;
    top->below.clear();
    holders.clear();

    std::unordered_map<const UIView*, Ref<UIViewController>> dialogs;
    // Goes from the foremost screen back through those that present it. The container view is the
    // key by which a part of the window is recognised as a dialog below.
    for (Ref<UIViewController> screen = window.foremostScreen(); screen && screen->presentingViewController();
         screen = Ref<UIViewController>(screen->presentingViewController())) {
        const auto& presentation = screen->presentationController();
        if (presentation && presentation->containerView()) dialogs[presentation->containerView().get()] = screen;
    }
    // What lies behind an open menu, an alert or a sheet is out of reach.
    const auto hidesOthers = [&](const Ref<UIView>& part) {
        const auto dialog = dialogs.find(part.get());
        return dynamic_cast<const MenuView*>(part.get()) ||
               (dialog != dialogs.end() && dialog->second->presentationController()->isModal());
    };
    const auto parts = window.subviews();
    // base() of a reverse iterator points one past what was found, hence the step back. With the
    // parts A, B, menu, C it points to C, and the step leads to the menu: A and B are left out.
    // When nothing hides the others it is begin(), and the walk takes all parts.
    auto first = std::ranges::find_if(parts | std::views::reverse, hidesOthers).base();
    if (first != parts.begin()) --first;
    for (const auto& part : std::ranges::subrange(first, parts.end())) {
        const auto dialog = dialogs.find(part.get());
        const auto controller = dialog == dialogs.end() ? nullptr : dialog->second;
        ReaderElement& into = screenPart(part, controller);
        if (into.kind == QAccessible::Notification) into.name = spokenName(*part);
        collect(part, into, {window.bounds(), false, into.kind == QAccessible::PopupMenu});
        // Has to come before nameScreen(), which looks for the first text.
        sortForReading(into.below);
        if (controller) nameScreen(into, controller);
    }
}

void ReaderTree::press(UIView& view) {
    // Scrolls every scroll view around the view, from the inside out and without animation, so
    // that the place computed below is final.
    for (UIView* above = view.superview(); above; above = above->superview()) {
        if (auto* scrolling = dynamic_cast<UIScrollView*>(above))
            scrolling->scrollRectToVisible(view.convertTo(above, view.bounds()), false);
    }
    window.layoutIfNeeded();
    CGRect part = view.convertTo(&window, view.bounds());
    // Aims at what clipping leaves of the view. A button from 0 to 200 cut off at 120 is touched
    // at 60, not at 100, its very edge aside.
    for (const UIView* above = view.superview(); above; above = above->superview()) {
        if (above->clipsToBounds()) part = part.intersection(above->convertTo(&window, above->bounds()));
    }
    constexpr int finger = 900;
    constexpr double duration = 0.05;
    const CGPoint place{part.midX(), part.midY()};
    const double now = Clock::current().mediaTime();
    window.sendTouches({{finger, UITouch::Phase::began, place, {}}}, now);
    // The touch ends a moment later, when tree and view may both have gone. So the shared pointer
    // and a weak reference are captured instead of this and the view.
    Clock::current().schedule(now + duration, [self = self, place, pressed = Weak<UIView>(Ref<UIView>(&view))] {
        if (!*self) return;
        (*self)->window.sendTouches({{finger, UITouch::Phase::ended, place, {}}}, Clock::current().mediaTime());
        // The keys go on from there.
        const auto still = pressed.lock();
        // Asked after the touch has ended, because the tap itself may have removed the view.
        if (still && still->canBecomeFirstResponder()) followWithKeys(*still);
    });
}
