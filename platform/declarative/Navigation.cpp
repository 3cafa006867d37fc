/*
 * Turns links, destinations and sheets declared in views into screens that are pushed or
 * presented. A destination or sheet compares the wanted screen with the one it has opened; a
 * different one waits until the update is over, and the old screen closes before the next opens.
 * Pushed screens go onto the navigation stack around the place, or into a second stack beside the
 * list where the window is wide enough. The list, its links and the opened screens share one room
 * that says which applies. A screen's gone callback tells the place that it has been left.
 */
#include "platform/declarative/Navigation.h"

#include "platform/declarative/Button.h"
#include "platform/declarative/HostedScreen.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/LazyPlace.h"
#include "platform/declarative/ListAndDetail.h"
#include "platform/declarative/Presenting.h"
#include "platform/declarative/Representable.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/TabView.h"
#include "platform/declarative/Text.h"
#include "platform/declarative/ViewTree.h"
#include "platform/foundation/DispatchQueue.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

struct ScreenStack {
    View root;
    Environment around;

    Ref<UINavigationController> makeUIViewController() const {
        return make<UINavigationController>(make<HostedScreen>(root, around));
    }
    void updateUIViewController(UINavigationController& stack) const {
        ::as<HostedScreen>(stack.viewControllers().front())->show(root, around);
    }
};

// Makes a stack only where the environment does not tell of one. Within another stack the root
// passes through unchanged, so its links push onto the outer one.
struct NavigationRoot {
    View root;

    View body() const {
        const bool* isWithin = env()[hasNavigation];
        return isWithin && *isWithin ? root : View(ScreenStack{root, env()});
    }
};

// The width from which the list and a screen share the window: 980 itself counts, 979 does not.
constexpr double enoughForBoth = 980;

// The screens beside a list.
struct DetailRoom final : ObservableObject {
    Published<bool> isBeside = false;
    // The number of the link whose screen is there, even if the link has gone.
    Published<unsigned> chosen = 0;
    // The first one shows that nothing is chosen.
    Weak<UINavigationController> stack;
    Weak<HostedScreen> list;

    // Puts the next screen in place of all but the first: nothing, A, B becomes nothing, C. The
    // stack must still exist, which roomBeside checks before it hands out the room.
    void show(const Ref<HostedScreen>& next) const {
        const Ref<UINavigationController> screens = stack.lock();
        screens->setViewControllers({screens->viewControllers().front(), next}, false);
    }

    // Where the window has become too narrow: what is open then stands on top of the list.
    void moveOntoList() {
        const Ref<UINavigationController> screens = stack.lock();
        const Ref<HostedScreen> below = list.lock();
        const Ref<UINavigationController> outer(below ? below->navigationController() : nullptr);
        if (!screens || !outer) return;
        move(screens, screens->viewControllers().front(), outer);
    }
    // Where there is room again.
    void moveBesideList() {
        const Ref<UINavigationController> screens = stack.lock();
        const Ref<HostedScreen> below = list.lock();
        const Ref<UINavigationController> outer(below ? below->navigationController() : nullptr);
        // Several screens may have queued this call; the first one sets isBeside, and the others
        // then return here.
        if (isBeside || !screens || !outer) return;
        isBeside = true;
        move(outer, below, screens);
    }

private:
    // All that lies above one of them. Nobody hears that it has gone.
    static void move(const Ref<UINavigationController>& from, const Ref<UIViewController>& below,
                     const Ref<UINavigationController>& to) {
        std::vector<Ref<UIViewController>> staying = from->viewControllers(), all = to->viewControllers();
        // The screen below has to be in the stack it is looked up in. With list, A, B and the list
        // as the one below, A and B move and the list stays.
        const auto first = std::ranges::find(staying, below) + 1;
        const std::vector<Ref<UIViewController>> moved(first, staying.end());
        std::vector<std::function<void()>> farewells;
        // Leaving the first stack would otherwise count as being closed: the places would forget
        // their screens and the chosen link would lose its mark. The callbacks are set back once
        // the screens are in the other stack.
        for (const Ref<UIViewController>& each : moved)
            farewells.push_back(std::exchange(::as<HostedScreen>(each)->gone, nullptr));
        staying.erase(first, staying.end());
        from->setViewControllers(staying, false);
        all.insert(all.end(), moved.begin(), moved.end());
        to->setViewControllers(all, false);
        for (std::size_t i = 0; i < moved.size(); ++i)
            ::as<HostedScreen>(moved[i])->gone = farewells[i];
    }
};
const EnvironmentKey<Ref<DetailRoom>> detailRoom;

// What stands beside a list needs no title and no way back.
struct DetailScreen {
    View contents;
    Ref<DetailRoom> room;

    View body() const {
        // On top of the list this screen has the whole width, so its own frame tells when there is
        // room again. The move waits for the main queue, as it would otherwise rearrange the
        // stacks while a frame is being reported.
        return contents.navigationBarHidden(room->isBeside).onFrameChange([room = room](const CGRect& frame) {
            if (!room->isBeside && frame.width() >= enoughForBoth)
                DispatchQueue::main().async([room] { room->moveBesideList(); });
        });
    }
};

// Shows another screen for as long as somebody wants it to.
class PresentingPlace : public TransparentPlace {
protected:
    // Closes what shows, or opens the next one, when the current update is over.
    void follow(const Presented& next) {
        // The same id keeps its screen, which gets the new contents at once. Anything else waits,
        // and the callback is tied to this place, which may be gone by the end of the update.
        if (next.id && opened && next.id == *opened && isOpen()) return refreshScreen(live(next.build));
        tree->afterUpdate(whileHere([this, next] { change(next); }));
    }

    // What the other screen learns from here. How this place looks is no matter of its own.
    Environment handedOn() const {
        // The look of text, foreground and buttons starts afresh, while the rest goes along.
        // Without the room, links on the opened screen push onto the stack they are in, so a
        // screen beside the list gets its successors on top of it.
        Environment next = environment();
        next.text = TextLook();
        next.foreground = Environment().foreground;
        next.button = ButtonLook();
        next.remove(detailRoom);
        return next;
    }

    virtual bool isOpen() const = 0;
    virtual void open(const View& contents, std::function<void()> gone) = 0;
    virtual void refreshScreen(const View& contents) = 0;
    virtual void close() = 0;

private:
    void change(const Presented& next) {
        if (next.id && opened && next.id == *opened) return;
        if (isOpen()) close();
        // Set before the next screen opens: once 2 has taken the place of 1, a farewell from 1
        // finds opened at 2 and does not call clear. When 2 is closed by hand it finds its own id,
        // so opened is reset and clear runs.
        opened = next.id;
        if (!next.id) return;
        open(live(next.build), whileHere([this, id = *next.id, clear = next.clear] {
                 // By hand, or because another one has taken its place.
                 if (!opened || !(*opened == id)) return;
                 opened.reset();
                 clear();
             }));
    }

    std::optional<AnyValue> opened;
};

// Pushes one screen and follows it through a weak reference, as the stack owns it. Nothing here
// closes the screen when the place goes, so it outlives the link or destination that opened it.
class PushingPlace : public PresentingPlace {
protected:
    // A popped screen may live on for a while, so having a parent counts too.
    bool isOpen() const override { return !screen.isGone() && screen.lock()->parent(); }
    void open(const View& contents, std::function<void()> gone) override {
        const Ref<HostedScreen> around{screenAround(tree->controller())};
        const Ref<UINavigationController> stack(around ? around->navigationController() : nullptr);
        if (!stack) return;
        const Ref<DetailRoom> beside = roomBeside();
        Environment surroundings = handedOn();
        if (beside) surroundings.remove(tabsInBar);
        const auto next = make<HostedScreen>(screenOf(contents), surroundings);
        screen = next;
        if (!beside) {
            next->gone = std::move(gone);
            return stack->pushViewController(next, true);
        }
        next->gone = [beside, own = number, gone = std::move(gone)] {
            // Another link may have been chosen in the meantime, and its number has to stay.
            if (beside->chosen == own) beside->chosen = 0;
            if (gone) gone();
        };
        beside->list = around;
        // This comes before show, which throws out the former screen: if link 3 follows link 2,
        // the farewell of 2 sees 3 and leaves it.
        beside->chosen = number;
        beside->show(next);
    }
    // Where the screen goes, if that is not on top of this one.
    Ref<DetailRoom> roomBeside() const {
        const Ref<DetailRoom>* const room = environment()[detailRoom];
        return room && (*room)->isBeside && !(*room)->stack.isGone() ? *room : nullptr;
    }
    void refreshScreen(const View& contents) override { screen.lock()->show(screenOf(contents), handedOn()); }
    // A screen opened from a list with a room is wrapped even while the window is narrow, so that
    // it can move beside the list later. Opening and refreshing wrap alike, so a refresh finds the
    // same kind of view as before.
    View screenOf(const View& contents) const {
        const Ref<DetailRoom>* const room = environment()[detailRoom];
        return room ? View(DetailScreen{contents, *room}) : contents;
    }
    void close() override {
        const Ref<HostedScreen> last = screen.lock();
        const Ref<UINavigationController> stack(last->navigationController());
        const auto& all = stack->viewControllers();
        const auto place = std::find(all.begin(), all.end(), last);
        // Popping to the screen beneath takes along whatever was opened on top of this one: with
        // list, A, B and A to be closed, the stack goes back to the list. A first screen has none
        // beneath and stays.
        if (place > all.begin() && place != all.end()) stack->popToViewController(*(place - 1), true);
    }

    // Counts from 1, as 0 in chosen means that no link is.
    static unsigned nextNumber() {
        static unsigned last = 0;
        return ++last;
    }
    const unsigned number = nextNumber();
    Weak<HostedScreen> screen;
};

class DestinationNode final : public Node {
public:
    DestinationNode(const View& content, Presented presented, bool isSheet)
        : content(content)
        , presented(std::move(presented))
        , isSheet(isSheet) {}
    std::unique_ptr<Place> makePlace() const override;
    // Destinations and sheets share this node but need different places, so a change from one to
    // the other must build a new place.
    bool continues(const Node& former) const override {
        const auto* other = dynamic_cast<const DestinationNode*>(&former);
        return other && other->isSheet == isSheet;
    }

    const View content;
    const Presented presented;
    const bool isSheet;
};

class DestinationPlace final : public PushingPlace {
protected:
    void apply(const Node*) override {
        follow(as<DestinationNode>().presented);
        show(as<DestinationNode>().content, surroundings);
    }
};

class SheetPlace final : public PresentingPlace {
public:
    // Unlike a pushed screen, a sheet closes together with the place that declared it.
    ~SheetPlace() override {
        if (isOpen()) close();
    }

protected:
    void apply(const Node*) override {
        follow(as<DestinationNode>().presented);
        show(as<DestinationNode>().content, surroundings);
    }
    bool isOpen() const override { return !sheet.isGone() && sheet.lock()->presentingViewController(); }
    void open(const View& contents, std::function<void()> gone) override {
        UIViewController* const presenter = tree->controller();
        if (!presenter) return;
        const auto next = make<SheetScreen>(make<HostedScreen>(contents, aboveTabs()));
        next->gone = std::move(gone);
        next->presentationController()->delegate = next.get();
        sheet = next;
        presenter->present(next, true);
    }
    void refreshScreen(const View& contents) override { sheet.lock()->root->show(contents, aboveTabs()); }
    void close() override {
        const Ref<SheetScreen> last = sheet.lock();
        // With all that it presents itself.
        Ref<UIViewController>(last->presentingViewController())->dismiss(true);
    }

private:
    Environment aboveTabs() const {
        Environment around = handedOn();
        around.remove(tabsInBar);
        return around;
    }

    Weak<SheetScreen> sheet;
};

std::unique_ptr<Place> DestinationNode::makePlace() const {
    if (isSheet) return std::make_unique<SheetPlace>();
    return std::make_unique<DestinationPlace>();
}

class LinkNode final : public Node {
public:
    LinkNode(const View& label, std::function<View()> destination)
        : label(label)
        , destination(std::move(destination)) {}
    std::unique_ptr<Place> makePlace() const override;

    const View label;
    const std::function<View()> destination;
};

constexpr double rowHeight = 52;

// A frame around the row whose screen stands beside the list.
struct MarkedRow {
    View label;
    Ref<DetailRoom> room;
    unsigned link;

    View body() const {
        // Both values are published, so the rows follow when another link is chosen or the list
        // loses its room. Taps go through the ring to the row.
        const View ring = when(room->isBeside && room->chosen == link, [] {
            return RoundedRectangle(12).strokeBorder(env().tint, 2).padding({-7, -12, -7, -12}).allowsHitTesting(false);
        });
        return label.overlay(ring);
    }
};

class LinkPlace final : public PushingPlace {
protected:
    void apply(const Node*) override {
        const auto& now = as<LinkNode>();
        // A function cannot be compared, so an open screen gets newly built contents whenever the
        // link is applied.
        if (isOpen()) refreshScreen(live(now.destination));
        const bool looksLikeRow = environment().isInRow && environment().button == ButtonLook();
        const View shown =
            !looksLikeRow ? now.label
                          : HStack(FirstTextBaseline, 8,
                                   {now.label.fillWidth(Leading), Symbol(u"chevron.right"_s)
                                                                      .font(UIFont::system(13, UIFontWeight::semibold))
                                                                      .foreground(UIColor::named(u"tertiaryLabel"_s))
                                                                      .offset(-2, -1)})
                                .foreground(environment().foreground)
                                .listRowHeight(rowHeight);
        const Ref<DetailRoom>* const room = environment()[detailRoom];
        const View marked = room ? View(MarkedRow{shown, *room, number}) : shown;
        show(Button(marked, whileHere([this] { press(); })), surroundings);
    }

private:
    void press() {
        // It is there already, perhaps under others that it has opened.
        if (roomBeside() && isOpen())
            return screen.lock()->navigationController()->popToViewController(screen.lock(), true);
        // The entry is held only if a screen did open, as open returns without one where there is
        // no stack. The callback gives that hold back when the screen is left.
        open(live(as<LinkNode>().destination), whileHere([this] { keepEntry(-1); }));
        if (isOpen()) keepEntry(1);
    }
    // A long list would drop an entry that has gone far away, and the screen would learn nothing new.
    void keepEntry(int change) {
        // Lazy lists may lie within each other, so the walk goes up to the root and holds every
        // entry on the way.
        for (Place* place = parent(); place; place = place->parent()) {
            if (auto* const entry = dynamic_cast<LazyEntryPlace*>(place)) entry->holders += change;
        }
    }
};

std::unique_ptr<Place> LinkNode::makePlace() const {
    return std::make_unique<LinkPlace>();
}

} // namespace

namespace {

struct DetailStack {
    View nothing;
    Ref<DetailRoom> room;
    Environment around;

    Ref<UINavigationController> makeUIViewController() const {
        const auto stack = make<UINavigationController>(make<HostedScreen>(nothing, around));
        // The placeholder is the first screen and has to stay so: show, the moves between the
        // stacks and later updates rely on it.
        room->stack = stack;
        return stack;
    }
    void updateUIViewController(UINavigationController& stack) const {
        ::as<HostedScreen>(stack.viewControllers().front())->show(nothing, around);
    }
};

struct TwoColumns {
    View list;
    QString hint;

    struct State : ObservableObject {
        const Ref<DetailRoom> room = make<DetailRoom>();
        // Screens may still be there when there is no room anymore.
        Published<bool> hasBeenBeside = false;

        void frameChanged(const CGRect& frame) {
            const bool isBeside = frame.width() >= enoughForBoth;
            if (isBeside == room->isBeside) return;
            room->isBeside = isBeside;
            // Stays true from then on: the second stack shrinks to width 0 instead of vanishing,
            // as its screens still have to be moved onto the list.
            hasBeenBeside = true;
        }
    };

    View body(const Ref<State>& s) const {
        // At a width of 980 the list takes 492, which leaves 488 for the screen beside it. When it
        // is narrow, the list may fill everything.
        constexpr double listWidth = 492, all = std::numeric_limits<double>::infinity();
        const Ref<DetailRoom> room = s->room;
        const bool isBeside = room->isBeside;
        Environment around = env();
        around.remove(detailRoom);
        around.remove(tabsInBar);
        const View nothing = Text(hint)
                                 .font(Subheadline)
                                 .foreground(UIColor::named(u"secondaryLabel"_s))
                                 .frame({.maxWidth = all, .maxHeight = all})
                                 .navigationBarHidden();
        const View detail = when(s->hasBeenBeside, [&] {
            // It has a bar of its own, which would lie under that of the list if it touched it.
            return View(DetailStack{nothing, room, around})
                .padding({1, 0, 0, 0})
                .frame({.maxWidth = isBeside ? all : 0});
        });
        return HStack(0, {list.environment(detailRoom, room).frame({.maxWidth = isBeside ? listWidth : all}), detail})
            .onFrameChange([s](const CGRect& frame) { s->frameChanged(frame); })
            .onChange(isBeside, [room] {
                // The way back is not handled here: DetailScreen watches for it from on top of the
                // list.
                if (!room->isBeside) room->moveOntoList();
            });
    }
};

} // namespace

View ListAndDetail(const View& list, const Words& hint) {
    return TwoColumns{list, hint.text};
}

View NavigationStack(const View& root) {
    return NavigationRoot{root};
}

View NavigationLink(const View& label, std::function<View()> destination) {
    return View(std::make_shared<LinkNode>(label, std::move(destination)));
}

View NavigationLink(const char* title, std::function<View()> destination) {
    return NavigationLink(Text(title), std::move(destination));
}

View View::navigationDestination(const Presented& presented) const {
    return View(std::make_shared<DestinationNode>(*this, presented, false));
}

View View::sheet(const Presented& presented) const {
    return View(std::make_shared<DestinationNode>(*this, presented, true));
}
