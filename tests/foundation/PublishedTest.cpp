/*
 * Checks the observable properties and streams, above all the order of events and what happens
 * when callbacks write, subscribe, cancel or destroy things. A `Published` property tells its
 * owner's `objectWillChange`, then its subscribers, and only then stores and calls `didSet`;
 * `Observed` stores first. Both give a new subscriber the current value at once, while a `Subject`
 * has none to give. Subscriptions last as long as their token, and `TestClock` drives those that
 * deliver later.
 */
#include "platform/foundation/Published.h"

#include "platform/foundation/Observed.h"
#include "tests/support/TestClock.h"

#include <thread>

using namespace Qt::StringLiterals;

namespace {

struct Model : ObservableObject {
    Model() {
        // Runs after storing: the argument is the former value, and reading the property gives the
        // new one.
        value.didSet([this](int old) { log.push_back(u"didSet %1 > %2"_s.arg(old).arg(value.get())); });
    }

    Published<int> value = 1;
    Published<QString> name;
    Published<std::vector<int>> list;
    std::vector<QString> log;
};

TEST(Published, OneWriteTellsTheOwnerThenTheSubscribersThenStoresThenReacts) {
    const auto model = make<Model>();
    Tokens tokens;
    tokens.add(model->objectWillChange.sink([&] { model->log.push_back(u"will change %1"_s.arg(model->value)); }));
    tokens.add(
        model->value.sink([&](int next) { model->log.push_back(u"next %1 while %2"_s.arg(next).arg(model->value)); }));
    // Subscribing has already brought the current value. Taking the log out also empties it for
    // the cases below.
    EXPECT_EQ(std::exchange(model->log, {}), (std::vector{u"next 1 while 1"_s}));

    const struct {
        std::function<void()> write;
        int old, next;
    } cases[] = {
        {[&] { model->value = 2; }, 1, 2},
        {[&] { model->value = 2; }, 2, 2},
        {[&] { model->value.modify([](int& value) { value += 1, value *= 2; }); }, 2, 6},
    };
    for (const auto& [write, old, next] : cases) {
        write();
        EXPECT_EQ(std::exchange(model->log, {}),
                  (std::vector{u"will change %1"_s.arg(old), u"next %1 while %2"_s.arg(next).arg(old),
                               u"didSet %1 > %2"_s.arg(old).arg(next)}));
    }
    // Without subscribers `didSet` remains, as it belongs to the property and not to a token.
    tokens.clear();
    model->value = 7;
    EXPECT_EQ(model->log, (std::vector{u"didSet 6 > 7"_s}));
}

TEST(Published, ReadsAndWritesLikeAPlainValue) {
    enum class Mode { off, on };
    struct Options : Object {
        Published<double> width = 1;
        Published<Mode> mode = Mode::off;
        Published<std::optional<QString>> title;
        Published<Ref<Model>> model;
        Published<std::vector<int>> list = std::vector{1, 2};
    };
    const auto options = make<Options>();
    EXPECT_TRUE(options->width == 1 && 1 == options->width && options->width != 2);
    EXPECT_TRUE(!options->title && options->title == std::nullopt && !options->model && options->model == nullptr);
    options->width = options->width + 2;
    options->title = u"text"_s;
    options->model = make<Model>();
    options->model->value = 5;
    options->mode = Mode::on;
    EXPECT_EQ(options->width, 3);
    EXPECT_TRUE(options->title && options->title->size() == 4);
    EXPECT_EQ(options->model->value, 5);
    EXPECT_EQ(options->list->size(), 2u);
    // The property must convert to the plain enum for this to work.
    switch (options->mode) {
    case Mode::off:
        ADD_FAILURE();
        break;
    case Mode::on:
        break;
    }
    options->title = std::nullopt;
    options->list = {};
    EXPECT_FALSE(options->title);
    EXPECT_TRUE(options->list->empty());

    const auto other = make<Options>();
    // Assigning one property to another has to pass on the value.
    other->width = options->width;
    EXPECT_TRUE(other->width == options->width);
}

TEST(Published, AWriteFromWithinIsCompletedFirstAndDidSetMayWriteAgain) {
    struct State : Object {
        State() {
            mode.didSet([this](int) {
                if (mode == 2) mode = 0;
            });
        }
        Published<int> mode = 0;
    };
    const auto state = make<State>();
    std::vector<int> heard;
    const auto first = state->mode.sink([&](int next) {
        // This write runs to its end inside the outer one, so `second` hears 6 before 5. The outer
        // write then stores its own value, and 5 remains.
        if (next == 5) state->mode = 6;
    });
    const auto second = state->mode.sink([&](int next) { heard.push_back(next); });
    state->mode = 5;
    EXPECT_EQ(heard, (std::vector{0, 6, 5}));
    EXPECT_EQ(state->mode, 5);
    // 2 is stored and told before `didSet` replaces it, so subscribers hear both 2 and 0.
    state->mode = 2;
    EXPECT_EQ(heard, (std::vector{0, 6, 5, 2, 0}));
    EXPECT_EQ(state->mode, 0);
}

TEST(Published, ASubscriberMayRebindItselfEndTheOwnerAndOverwriteWhatItWasGiven) {
    auto model = make<Model>();
    const Weak<Model> watched = model;
    for (int round = 0; round < 1000; ++round) {
        int heard = 0;
        Tokens tokens;
        const auto captured = std::make_shared<int>(round);
        tokens.add(model->name.sink([&, captured, isFirst = true](const QString& next) mutable {
            // Skips the call that comes from subscribing itself, when `tokens` doesn't hold this
            // subscription yet.
            if (std::exchange(isFirst, false)) return;
            // Drops the subscription whose function is running. Its captures and `next` must stay
            // valid until it returns, as the checks below use them.
            tokens.clear();
            tokens.add(model->name.sink([&heard](const QString&) { ++heard; }));
            EXPECT_EQ(*captured, round);
            EXPECT_EQ(next, QString::number(round));
        }));
        model->name = QString::number(round);
        // The new subscriber got the value under way when it came, and the delivery still running
        // must not bring it again.
        EXPECT_EQ(heard, 1);
        // The old function must be gone by now, together with its captures.
        EXPECT_EQ(captured.use_count(), 1);
        model->name = QString::number(-1);
        EXPECT_EQ(heard, 2);
    }

    std::vector<int> seen;
    model->list = std::vector{1, 2, 3};
    const auto overwriting = model->list.sink([&](const std::vector<int>& list) {
        // `list` must keep its content although the property it came from is overwritten during
        // the call.
        if (!list.empty()) model->list = std::vector<int>();
        seen = list;
    });
    EXPECT_EQ(seen, (std::vector{1, 2, 3}));

    const auto ending = model->value.sink([&](int next) {
        // Destroys the last owner in the middle of a write to its own property. The write must
        // still finish properly, and the model must be gone afterwards.
        if (next == 9) model = nullptr;
    });
    model->value = 9;
    EXPECT_FALSE(watched.lock());
}

TEST(Published, ANewSubscriberGetsTheValueUnderWay) {
    const auto model = make<Model>();
    Token late;
    int heard = 0;
    const auto token = model->value.sink([&](int next) {
        // The property still holds 1 at this moment, but the newcomer must get 2, as it would
        // otherwise keep an outdated value.
        if (next == 2) late = model->value.sink([&](int value) { heard = value; });
    });
    model->value = 2;
    EXPECT_EQ(heard, 2);
}

TEST(Published, APublisherOutlivesItsOwnerAndBringsNothingThen) {
    auto model = make<Model>();
    const auto publisher = model->value.publisher();
    int heard = 0;
    const auto token = publisher.sink([&](int value) { heard = value; });
    EXPECT_EQ(heard, 1);
    // The publisher doesn't keep the model alive; a later subscription is allowed and stays
    // silent.
    model = nullptr;
    heard = 0;
    const auto late = publisher.sink([&](int value) { heard = value; });
    EXPECT_EQ(heard, 0);
}

TEST(Published, TellsWhichPropertiesAreRead) {
    struct Reads : PropertyReads {
        // Called for a property that is read while this object exists; the test then counts its
        // changes.
        void add(const AnyProperty& property) override {
            tokens.add(property.afterChange([this] { ++changes; }));
        }
        Tokens tokens;
        int changes = 0;
    };
    const auto model = make<Model>();
    Reads reads;
    EXPECT_TRUE(model->name->isEmpty());
    model->name = u"new"_s;
    // `value` had not been read before this write, so it doesn't count.
    model->value = 3;
    EXPECT_EQ(reads.changes, 1);
    model->name = u"new"_s;
    EXPECT_EQ(reads.changes, 1) << "views need not hear of an equal value";
}

TEST(Published, MayBeWrittenOnOneThreadWhileAnotherSubscribes) {
    const auto model = make<Model>();
    // A standing subscriber, so that the writes have someone to tell while the other thread
    // changes the subscriptions.
    const auto first = model->name.sink([](const QString&) {});
    std::thread writer([&] {
        for (int index = 0; index <= 2000; ++index)
            model->name = QString::number(index);
    });
    std::atomic<int> last = -1;
    Token token;
    // Ends even if the last write is missed, because a new subscription brings the current value.
    // `last` is atomic since either thread may set it.
    while (last != 2000) {
        token = model->name.sink([&](const QString& text) { last = text.toInt(); });
    }
    writer.join();
}

TEST(Subject, ThoseWhoCameMeanwhileHearNothingNorDoThoseWhoLeft) {
    const Subject<int> subject;
    std::vector<QString> log;
    Token second;
    Token third;
    const auto first = subject.sink([&](int value) {
        log.push_back(u"first %1"_s.arg(value));
        // `second` is still waiting for its turn in this very delivery and must be left out.
        second.cancel();
        // Too late for the value being sent. On the second `send` the assignment also ends the
        // former `third` before its turn, so it never logs anything.
        third = subject.sink([&](int late) { log.push_back(u"third %1"_s.arg(late)); });
    });
    second = subject.sink([&](int) { log.push_back(u"second"_s); });
    subject.send(1);
    EXPECT_EQ(log, (std::vector{u"first 1"_s}));
    subject.send(2);
    EXPECT_EQ(log, (std::vector{u"first 1"_s, u"first 2"_s}));
}

TEST(Subject, ACancelledSubscriberHearsNothingEvenFromWithinItsOwnCall) {
    const Subject<void> subject;
    int calls = 0;
    Token token;
    token = subject.sink([&] {
        ++calls;
        token.cancel();
        // Sends again from within the call; without the cancellation this would recurse.
        subject.send();
    });
    subject.send();
    EXPECT_EQ(calls, 1);
}

TEST(Observed, StoresFirstAndTellsThen) {
    struct View : Object {
        Observed<int> width = 1;
    };
    const auto view = make<View>();
    std::vector<int> seen;
    const auto token = view->width.sink([&](int next) {
        // Holds because `Observed` has already stored the value when it tells; with `Published`
        // the old one would still be there.
        EXPECT_EQ(view->width, next);
        seen.push_back(next);
    });
    view->width = 2;
    EXPECT_EQ(seen, (std::vector{1, 2}));

    // Whoever corrects a value does not leave the others with the old one.
    seen.clear();
    const auto correcting = view->width.sink([&](int next) {
        if (next > 10) view->width = 10;
    });
    const auto later = view->width.sink([&](int next) { seen.push_back(next); });
    // Drops the value that `later` got by subscribing.
    seen.clear();
    view->width = 12;
    // The first subscriber hears 12, then 10 from the correction. `later` hears 10 from the
    // correction and is spared the outdated 12, so that it doesn't end with the wrong value.
    EXPECT_EQ(seen, (std::vector{12, 10, 10}));
}

TEST(Publisher, OperatorsTurnTheStreamAsTheirNamesSay) {
    const auto model = make<Model>();
    const auto source = model->value.publisher();
    // The expected lists begin with the 1 that subscribing brings, except for `dropFirst`, which
    // removes it, and for `just`. In `own equality` numbers count as equal by their last digit, so
    // 13 differs from 2 and passes.
    const struct {
        const char* name;
        Publisher<int> publisher;
        std::vector<int> expected;
    } cases[] = {
        {"plain", source, {1, 1, 2, 2, 13}},
        {"map", source.map([](int value) { return value * 2; }), {2, 2, 4, 4, 26}},
        {"removeDuplicates", source.removeDuplicates(), {1, 2, 13}},
        {"own equality", source.removeDuplicates([](int a, int b) { return a % 10 == b % 10; }), {1, 2, 13}},
        {"dropFirst", source.dropFirst(), {1, 2, 2, 13}},
        {"merge", merge(source, just(5)), {1, 5, 1, 2, 2, 13}},
        {"just", just(3), {3}},
    };
    std::vector<std::vector<int>> heard(std::size(cases));
    Tokens tokens;
    for (std::size_t index = 0; index < std::size(cases); ++index) {
        tokens.add(cases[index].publisher.sink([&, index](int value) { heard[index].push_back(value); }));
    }
    // The first write repeats the starting value and the third repeats the second, to give
    // `removeDuplicates` something to remove.
    for (const int value : {1, 2, 2, 13})
        model->value = value;
    for (std::size_t index = 0; index < std::size(cases); ++index)
        EXPECT_EQ(heard[index], cases[index].expected) << cases[index].name;
}

TEST(Publisher, CombinesTheLatestValuesOnceAllHaveSent) {
    const auto model = make<Model>();
    const Subject<bool> late;
    std::vector<QString> heard;
    const auto token =
        combineLatest(model->value.publisher(), model->name.publisher(), late.publisher())
            .sink([&](int value, const QString& name, bool) { heard.push_back(name + QString::number(value)); });
    model->name = u"a"_s;
    // Two sources have a value from the start, but the subject has sent nothing yet, so there is
    // no complete set.
    EXPECT_TRUE(heard.empty());
    late.send(true);
    model->value = 2;
    model->name = u"b"_s;
    EXPECT_EQ(heard, (std::vector{u"a1"_s, u"a2"_s, u"b2"_s}));

    // Without sources there is nothing to combine, and no publisher comes back.
    EXPECT_FALSE(combineLatestAll(std::vector<Publisher<int>>()));
    std::vector<int> all;
    const auto list =
        combineLatestAll(std::vector{model->value.publisher(), just(7)})->sink([&](const std::vector<int>& values) {
            all = values;
        });
    model->value = 3;
    EXPECT_EQ(all, (std::vector{3, 7}));
}

TEST(Publisher, DeliversOnAQueueInALaterTurnInOrderAndNeverAfterTheEnd) {
    TestClock clock;
    const Subject<int> subject;
    std::vector<int> heard;
    Token token = subject.publisher().receive(DispatchQueue::main()).sink([&](int value) {
        heard.push_back(value);
        // 4 already waits on the queue at this point and must not be delivered any more. `token`
        // is assigned by now, since delivery starts in a later turn.
        if (value == 3) token.cancel();
    });
    for (const int value : {1, 2, 3, 4})
        subject.send(value);
    EXPECT_TRUE(heard.empty());
    clock.advance(0);
    EXPECT_EQ(heard, (std::vector{1, 2, 3}));
}

TEST(Publisher, DebouncedAutosaveRunsOnceAfterTheLastEdit) {
    TestClock clock;
    const Subject<void> edits;
    std::vector<double> saves;
    const double start = clock.mediaTime();
    Token token = edits.publisher().debounce(0.5).sink([&] { saves.push_back(clock.mediaTime() - start); });
    // Edits come at 0, 0.3 and 0.6 seconds. Each restarts the wait of 0.5 seconds before it has
    // run out, so the one save comes at 1.1.
    for (int edit = 0; edit < 3; ++edit) {
        edits.send();
        clock.advance(0.3);
    }
    clock.advance(10);
    ASSERT_EQ(saves.size(), 1u);
    EXPECT_NEAR(saves[0], 1.1, 1e-9);
    edits.send();
    // Cancelling also drops the save that is waiting.
    token.cancel();
    clock.advance(1);
    EXPECT_EQ(saves.size(), 1u);
}

} // namespace
