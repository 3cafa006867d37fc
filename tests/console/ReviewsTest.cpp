// How people's reviews are found and answered.

#include "Vantile/console/reviews/AdminReviewBulkSendViewModel.h"
#include "Vantile/console/reviews/AdminReviewDetailViewModel.h"
#include "Vantile/console/reviews/AdminReviewFilters.h"
#include "Vantile/console/reviews/AdminReviewRowView.h"
#include "Vantile/console/reviews/AdminReviewsView.h"
#include "tests/console/Console.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

namespace {

using Item = AdminReviewBulkSendViewModel::Item;

// The beginning of many tests here: once this text is on the screen, the list of unanswered
// reviews has come. It also serves as the sign that a filter or a reply has taken the review away.
const char* const silentFilm = "Love the fonts, but my video came out without sound. I tried three times.";

// Writes without blanks or line breaks, so that a whole body can be compared in one go, with
// nothing more in it than expected. The expected texts list their keys in alphabetical order.
QString textOf(const JSONValue& value) {
    return QString::fromUtf8(writeJSON(value, JSONStyle::compact));
}

// The tile carries its present value in its label, as in "Rating: All". Naming the tile thus also
// checks what was chosen before; with another value there would be nothing to tap.
void choose(Console& screen, const char* tile, const char* option) {
    screen.tap(tile);
    screen.tap(option);
}

TEST(ConsoleReviews, TellWhereTheirReplyStands) {
    struct Case {
        const char *group, *state, *expected;
    };
    // A group that is not blank wins over the state and is merely trimmed and put in lower case:
    // approved stays approved. A state is translated instead, so APPROVED becomes published.
    // Neither a first nor a last word decides alone: publish_pending counts as published,
    // pending_publication and review_rejected as moderation. An unfamiliar state gives unknown,
    // and two blanks give no value at all.
    for (const auto& [group, state, expected] : {Case{" Published ", "", "published"},
                                                 {"approved", "rejected", "approved"},
                                                 {" ", "APPROVED", "published"},
                                                 {"", "publish_pending", "published"},
                                                 {"", "pending_publication", "moderation"},
                                                 {"", "review_rejected", "moderation"},
                                                 {"", "hidden", "rejected"},
                                                 {"", "accepted", "unknown"},
                                                 {"", " ", nullptr}}) {
        AdminReviewListItem review;
        review.responseStateGroup = QString::fromLatin1(group);
        review.responseState = QString::fromLatin1(state);
        const auto found = responseStateGroup(review);
        EXPECT_EQ(found.value_or(u"none"_s), QString::fromLatin1(expected ? expected : "none")) << group << state;
        // The chip has to be there exactly when there is a group, unknown included.
        EXPECT_EQ(responseStateChip(review).has_value(), expected != nullptr);
    }
    // Known words are found despite blanks and capitals and get a label of their own. Others are
    // shown as they came, in capitals, so a new status of the server is not lost. A blank one gets
    // no label.
    EXPECT_EQ(sendStatusLabel(u" SENDING\n"_s), u"Sending"_s);
    EXPECT_EQ(sendStatusLabel(u"retrying"_s), u"RETRYING"_s);
    EXPECT_FALSE(sendStatusLabel(u" "_s));
    EXPECT_FALSE(fromRawValue<AdminReviewRatingFilter>(6));
}

TEST(ConsoleReviews, SayInTheirRowWhatIsToBeDone) {
    const auto day = [](int number) { return Date::since1970(1.7e9 + number * 86400.0); };
    const auto row = [](const AdminReviewListItem& review) { return Screen(AdminReviewRowView(review, false)).text(); };
    AdminReviewListItem review;
    // An empty review has to read well too: the store has a default, the missing text is named,
    // and the review counts as unanswered.
    EXPECT_EQ(row(review), u"App Store\nNo text\nUnanswered"_s);
    // Zero stars are a rating and are shown, unlike a rating that is not set, which left no line
    // above. The empty body gives way to the title.
    review.rating = 0;
    review.body = u""_s;
    review.title = u"Lovely"_s;
    review.needsResponse = false;
    review.responseState = u"live"_s;
    review.hasAi = review.hasDraft = true;
    EXPECT_EQ(row(review), u"App Store\n0★\nLovely\nAnswered\nPublished\nAI\nDraft"_s);

    // A reply is out of date once the review has changed after it.
    review = {};
    review.hasResponse = true;
    // Two equal times do not make the reply outdated; the review has to be later. With the review
    // on day 3 and the reply on day 2 it is, and a reply changed on day 4 is up to date again,
    // because that date goes before the date of its last modification.
    review.reviewUpdatedDate = review.responseLastModifiedDate = day(2);
    EXPECT_FALSE(row(review).contains(u"Reply out of date"_s));
    review.reviewUpdatedDate = day(3);
    EXPECT_TRUE(row(review).contains(u"Reply out of date"_s));
    review.responseLastChangedAt = day(4);
    EXPECT_FALSE(row(review).contains(u"Reply out of date"_s));
    review.hasResponse = false;
    review.isResponseOutdated = true;
    EXPECT_TRUE(row(review).contains(u"Reply out of date"_s)) << "the server knows better";
}

TEST(ConsoleReviews, AreFoundByWhatTheyNeed) {
    // Other tests answer reviews, and the sample backend remembers it. This one needs the first
    // review unanswered, whatever ran before it.
    Catalogue::renew();
    Console screen{NavigationStack(AdminReviewsView())};
    screen.until(silentFilm);
    screen.save("admin-reviews");
    // The whole body is compared to show what is left out as well: without a choice there is no
    // rating, no app key and no search text in it. The list starts with what is unanswered, forty
    // at a time.
    EXPECT_EQ(
        Console::sentText(u"admin/reviews/search"_s),
        uR"({"answered":"unanswered","hasAi":"all","limit":40,"offset":0,"responseOutdated":"all","store":"all"})");
    // Measured before typing, because the field is found by its placeholder, which gives way to
    // the typed text. The cross is tapped later at this height.
    const double searchField = screen.place(u"Search reviews"_s).midY();
    screen.tap("Search reviews");
    screen.type(u"kettle"_s);
    // Typing alone asks for nothing; the search goes out with the enter key. The request of the
    // first load is no longer on record, since it was taken out by reading it above.
    EXPECT_TRUE(Console::sent(u"admin/reviews/search"_s).isNull());
    screen.press(UIKey::Code::enter);
    screen.until(u"Nothing found"_s);
    // The cross that clears the field brings all back.
    screen.tap({356, searchField});
    screen.until(silentFilm);
    Console::sent({});

    choose(screen, "Reply: Unanswered", "Unanswered");
    EXPECT_TRUE(Console::sent(u"admin/reviews/search"_s).isNull()) << "it was chosen already";

    // Another filter is chosen while the answer to the first is still on its way.
    Catalogue::trouble(u"slow=admin/reviews/search"_s);
    choose(screen, "Reply: Unanswered", "All");
    choose(screen, "Rating: All", "5★");
    choose(screen, "Store: All stores", "RuStore");
    // Three choices were made while the answers were held back. The late answer to an earlier one
    // must not win: the list has to end with what fits all three, so answered reviews appear and
    // those of the other store do not.
    screen.untilGone(QString::fromUtf8(silentFilm));
    Catalogue::trouble();
    EXPECT_TRUE(screen.shows("Answered"));
    EXPECT_FALSE(screen.shows("App Store"));
    // The last request carries the rating as well as the store, so each choice adds to those
    // before it and does not replace them.
    const JSONValue last = Console::sent(u"admin/reviews/search"_s);
    EXPECT_EQ(last["rating"], Value(5));
    EXPECT_EQ(last["store"], Value(u"rustore"_s));

    // The key follows the same rule as the search: nothing is sent until enter is pressed. The
    // blanks around it are cut off on the way out, so " nothing " is sent as "nothing".
    screen.tap("App key");
    screen.type(u" nothing "_s);
    EXPECT_TRUE(Console::sent(u"admin/reviews/search"_s).isNull());
    screen.press(UIKey::Code::enter);
    screen.until(u"Nothing found"_s);
    EXPECT_EQ(Console::sent(u"admin/reviews/search"_s)["appKey"], Value(u"nothing"_s));
}

TEST(ConsoleReviews, AreAnsweredByWhatWasChosenOrWritten) {
    Console screen{NavigationStack(AdminReviewsView())};
    const char* const bakery =
        "I make a story every morning before the first bread is out. People ask who my designer is.";
    screen.until(QString::fromUtf8(bakery));
    screen.tap(bakery);
    screen.until(u"Reply 1"_s);
    screen.save("admin-review-top");
    // Scrolls down until the text is in sight. A negative distance moves the finger up and the
    // page down, and the wait lets the page come to rest before it is read. It ends only when the
    // text appears, so the text has to lie further down.
    const auto reach = [&](const char* text) {
        while (!screen.shows(text)) {
            screen.drag({195, 400}, {0, -250});
            screen.wait(2);
        }
    };
    // One reply is marked, the first. The order has to name it by its index counted from zero, so
    // [0] stands for Reply 1, and the others are left as they are.
    screen.tap("Mark to redo");
    screen.save("admin-review");
    reach("Redo the marked ones");
    Console::sent({});
    screen.tap("Redo the marked ones");
    screen.closeAlert("Replies are being written: 1. There already: 0.");
    const JSONValue order = Console::sent(u"admin/reviews/ai/enrich"_s);
    EXPECT_EQ(textOf(order["regenerate"]), uR"({"scope":"selected_variants","variantIndexes":[0]})");
    EXPECT_EQ(order["mode"], Value(u"regenerate"_s));
    // The new text has to appear by itself, without the page being opened again.
    screen.until(u"Thank you for writing."_s);

    // What is typed outlives the message that it was not saved.
    reach("Send reply");
    // The field is found by its place, a little above the button. All of its text is selected
    // first, so that what is typed replaces the old draft and is not added to it.
    screen.tap({195, screen.place(u"Save draft"_s).minY() - 60});
    screen.shortcut('a');
    screen.type(u" Come by, we love bread! "_s);
    screen.save("admin-review-draft");
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);
    Catalogue::trouble(u"fail=admin/reviews/enrichment/updateDraft"_s);
    screen.tap("Save draft");
    screen.closeAlert("That didn't work");
    Catalogue::trouble();
    // The blanks at both ends are still in the field after the failure: it holds exactly what was
    // typed. Only the text that is sent is trimmed, as the request of the second attempt shows.
    EXPECT_TRUE(screen.shows(" Come by, we love bread! "));
    screen.tap("Save draft");
    screen.closeAlert("The draft is saved.");
    EXPECT_EQ(Console::sent(u"admin/reviews/enrichment/updateDraft"_s)["text"], Value(u"Come by, we love bread!"_s));

    // The screen counts replies from one and the server from zero, so Reply 3 goes out as index 2.
    // The choice does not touch the draft: what is sent afterwards is still the typed text.
    screen.tap("Choose");
    screen.closeAlert("Reply 3 is chosen.");
    EXPECT_EQ(Console::sent(u"admin/reviews/enrichment/setSelectedVariant"_s)["variantIndex"], Value(2));
    EXPECT_TRUE(screen.shows("Chosen"));

    screen.tap("Send reply");
    screen.closeAlert("The reply is on its way.");
    EXPECT_EQ(Console::sent(u"admin/reviews/sendResponse"_s)["responseText"], Value(u"Come by, we love bread!"_s));
    // Back in the list the review has to be gone, since the list shows what is unanswered and must
    // have taken note of the reply sent from the other page.
    screen.press(UIKey::Code::escape);
    screen.untilGone(QString::fromUtf8(bakery));
    EXPECT_TRUE(screen.shows("Search reviews"));
}

TEST(ConsoleReviews, LeaveAloneWhatIsBeingWritten) {
    // The model asks the backend without a screen of its own, but somebody has to be signed in.
    // This stays alive to the end of the test for that reason.
    const Console somebodySignedIn{Text(QString())};
    const auto model =
        make<AdminReviewDetailViewModel>(AdminReviewKey{u"vantile"_s, AdminReviewStore::appstore, u"11858840016"_s});
    // Lets something happen between a question and its answer. The load runs as a task, the work
    // is done once the model says that it is loading, and the helper returns after that has ended.
    // The task holds the model itself and not a reference to the variable.
    const auto loadWhile = [&](const std::function<void()>& work) {
        Task<>::start([model] { return model->load(); });
        EXPECT_TRUE(runUntil([&] { return model->isLoading.get(); }));
        work();
        EXPECT_TRUE(runUntil([&] { return !model->isLoading; }));
    };
    loadWhile([] {});
    // Nothing has been typed yet, so the first load fills the draft with the reply from the
    // server. From here on each load and each choice of a variant has to respect what was typed
    // over it.
    const QString written = model->draftText;
    EXPECT_TRUE(written.startsWith(u"Toutes nos félicitations"_s));
    loadWhile([&] { model->draftText = u"Merci !"_s; });
    EXPECT_EQ(model->draftText.get(), u"Merci !"_s);
    loadWhile([] {});
    EXPECT_EQ(model->draftText.get(), u"Merci !"_s) << "it was never saved";
    waitFor(model->selectVariant(1));
    EXPECT_EQ(model->draftText.get(), u"Merci !"_s);

    // Whoever comes back finds it, and goes on from what there is when it has been sent.
    const auto again = make<AdminReviewDetailViewModel>(model->reviewKey);
    // The second model has the same key and nothing else in common with the first. It finds the
    // unsaved text all the same, so typed text is kept by review and outlives the model in which
    // it was written.
    waitFor(again->load());
    EXPECT_EQ(again->draftText.get(), u"Merci !"_s);
    EXPECT_TRUE(again->isTyped());
    // Sending settles the draft: the text stays to be seen but no longer counts as typed, and it
    // is known to be the answer, which blocks a second sending.
    waitFor(again->sendSingle());
    EXPECT_EQ(again->draftText.get(), u"Merci !"_s);
    EXPECT_TRUE(again->isAnsweredByDraft()) << "it can't be sent twice";
    EXPECT_FALSE(again->isTyped());
    // A copy of the details loses its response and is put back, as if the store had not caught up.
    // The model has to remember by itself that the reply was sent.
    AdminReviewDetailsDTO underWay = *again->details.get();
    underWay.review.response = std::nullopt;
    again->details = underWay;
    EXPECT_TRUE(again->isAnswered() && again->isAnsweredByDraft()) << "nor while the store does not show it yet";
    Console::sent({});

    // A draft of blanks is refused before anything is sent. The record was emptied just above, so
    // the missing request belongs to this attempt and not to an earlier one.
    model->draftText = u" \n"_s;
    waitFor(model->sendSingle());
    EXPECT_EQ(model->errorMessage.get(), u"Write the reply first."_s);
    EXPECT_TRUE(Console::sent(u"admin/reviews/sendResponse"_s).isNull());
}

TEST(ConsoleReviews, AreAnsweredInTheToneOfTheirApp) {
    Catalogue::renew();
    Console screen{NavigationStack(AdminReviewsView())};
    screen.until(silentFilm);
    screen.tap("Reply settings");
    screen.wait(1);
    // The instructions belong to one app in one store. Without a key there is nothing to ask for,
    // and no request may go out.
    screen.tap("Load");
    EXPECT_TRUE(Console::sent(u"admin/reviews/config/get"_s).isNull()) << "of which app?";
    screen.tap("App key");
    screen.type(u" vantile "_s);
    screen.tap("Load");
    screen.closeAlert("The instructions are loaded.");
    screen.save("admin-reviews-settings");
    // The store is changed after loading. Saving has to go by what the sheet shows now, so the
    // text written over the loaded one ends up with the other store, under the trimmed key.
    screen.tap("App Store");
    screen.tap("RuStore");
    screen.tap({195, 400});
    screen.shortcut('a');
    screen.type(u"Short, please."_s);
    Console::sent({});
    screen.tap("Save");
    screen.closeAlert("The instructions are saved.");
    EXPECT_EQ(Console::sentText(u"admin/reviews/config/upsert"_s),
              uR"({"appKey":"vantile","promptExtra":"Short, please.","store":"rustore"})");
    EXPECT_TRUE(screen.shows("Short, please.")) << "the sheet stays open";
}

// What was sent is never sent again, whatever goes wrong after it.
TEST(ConsoleReviews, KeepWhatIsStillToBeSent) {
    Catalogue::renew();
    const Console somebodySignedIn{Text(QString())};
    const auto key = [](const QString& id) { return AdminReviewKey{u"vantile"_s, AdminReviewStore::appstore, id}; };
    // Three sorts of review: one with replies to choose from, one that the backend does not have,
    // and one without any text. The missing one costs a warning but does not keep the other two
    // from loading.
    const auto model =
        make<AdminReviewBulkSendViewModel>(std::vector{key(u"11873302001"_s), key(u"gone"_s), key(u"11869950318"_s)});
    waitFor(model->load());
    ASSERT_EQ(model->items->size(), 2u);
    EXPECT_EQ(model->warningMessage.get(), u"Reviews that did not load: 1"_s);
    const QString written = model->items->front().id, blank = model->items->back().id;
    // Looks the item up again at each call and returns a copy, because the list changes with each
    // step. A copy taken earlier would show the state before it.
    const auto item = [&](const QString& id) { return *std::ranges::find(model->items.get(), id, &Item::id); };
    EXPECT_TRUE(item(written).includeInBatch);
    EXPECT_FALSE(item(blank).includeInBatch) << "there is nothing to send";

    // A choice is told to the server again after somebody has changed their mind.
    const auto chosen = [] {
        std::vector<JSONValue> indexes;
        for (const JSONValue& body : Console::allSent(u"admin/reviews/enrichment/setSelectedVariant"_s))
            indexes.push_back(body["variantIndex"]);
        return indexes;
    };
    Console::sent({});
    // As long as the sending fails, both attempts get as far as telling the choice and leave the
    // review in the batch. This allows the choice to be changed in between.
    Catalogue::trouble(u"fail=admin/reviews/sendResponseBatch"_s);
    model->selectVariant(2, written);
    EXPECT_EQ(item(written).draftText, item(written).variants[2].textOriginal);
    EXPECT_FALSE(waitFor(model->sendSelected()));
    EXPECT_TRUE(model->errorMessage.get());
    EXPECT_TRUE(item(written).includeInBatch);
    // There is no tenth variant; an index out of range falls back to the first, 0. As this differs
    // from the 2 told before, the second attempt has to tell it again, which gives 2 and then 0.
    model->selectVariant(9, written);
    EXPECT_EQ(item(written).selectedVariantIndex, 0);
    EXPECT_FALSE(waitFor(model->sendSelected()));
    EXPECT_EQ(chosen(), (std::vector{Value(2), Value(0)}));
    Catalogue::trouble();

    // What cannot be stored is told by its own reason.
    model->setIncluded(true, blank);
    // The review without replies gets its text by hand, which has to be stored as a draft before
    // it can be sent. The other review is left out meanwhile, so the one counted as not sent must
    // be this one.
    model->setEditBeforeSend(true, blank);
    model->setDraftText(u" Danke! "_s, blank);
    model->setIncluded(false, written);
    Catalogue::trouble(u"fail=admin/reviews/enrichment/updateDraft"_s);
    model->warningMessage = std::nullopt;
    EXPECT_FALSE(waitFor(model->sendSelected()));
    // The count is followed by the reason on a new line. The general remark that there is nothing
    // to send would hide it, although no review was left to go out.
    EXPECT_TRUE(model->warningMessage.get()->startsWith(u"Not sent: 1\n"));
    EXPECT_FALSE(model->warningMessage.get()->contains(u"There is nothing to send yet"));
    Catalogue::trouble();
    model->setIncluded(true, written);

    // The first batch goes out, the second one doesn't.
    model->errorMessage = model->statusMessage = model->warningMessage = std::nullopt;
    {
        // The first value is the present one.
        const Token sending = model->items.sink([isSent = false](const auto&) mutable {
            // The first call merely notes that the present list was handed over. The next one
            // comes when the list changes after the first batch, and from then on the backend
            // fails. The braces around it end the subscription, so that later changes do not bring
            // the trouble back.
            if (std::exchange(isSent, true)) Catalogue::trouble(u"fail=admin/reviews/sendResponseBatch"_s);
        });
        EXPECT_FALSE(waitFor(model->sendSelected()));
    }
    Catalogue::trouble();
    // All three messages stand side by side: what was sent, what went wrong, and the old warning
    // about the review that did not load, which returns although it was cleared before.
    EXPECT_EQ(model->statusMessage.get(), u"Sent: 1"_s);
    EXPECT_EQ(model->warningMessage.get(), u"Reviews that did not load: 1"_s);
    EXPECT_TRUE(model->errorMessage.get());
    EXPECT_TRUE(item(written).hasResponse);
    EXPECT_FALSE(item(written).includeInBatch);
    // The text that could not go out is kept as it was typed, with its blanks. The next attempt
    // sends this review alone, since the other one is marked as answered and has left the batch.
    EXPECT_EQ(item(blank).draftText, u" Danke! "_s);
    Console::sent({});
    EXPECT_TRUE(waitFor(model->sendSelected()));
    EXPECT_EQ(textOf(Console::sent(u"admin/reviews/sendResponseBatch"_s)),
              uR"({"reviewKeys":[{"appKey":"vantile","externalReviewId":"11869950318","store":"appstore"}],)"
              uR"("source":"draft"})");
}

TEST(ConsoleReviews, StayChosenUntilTheyAreAnswered) {
    Catalogue::renew();
    const Console somebodySignedIn{Text(QString())};
    const auto model = make<AdminReviewsViewModel>();
    waitFor(model->load(true));
    const auto isReady = [](const AdminReviewListItem& review) { return review.hasAi; };
    // Copies and not references, since each reload replaces the list they come from. One review
    // has a suggested reply and the other has none, which decides what can be sent further down.
    const AdminReviewListItem ready = *std::ranges::find_if(model->items.get(), isReady),
                              blank = *std::ranges::find_if_not(model->items.get(), isReady);
    model->toggleSelection(ready);
    model->toggleSelection(blank);
    // A reload shows the same list afresh and keeps the choice. A load from the start, as at the
    // end of this test, counts as another list and drops it.
    waitFor(model->reload());
    EXPECT_EQ(model->selection().size(), 2u) << "something was changed beside the list";
    waitFor(model->sendSelected(u"ai_selected"_s));
    // Only the review with a suggested reply could be sent in this way. The other one stays
    // chosen, so that something else can be done with it.
    EXPECT_EQ(model->selection(), std::vector{blank.key()});

    // Whoever gives up the choice while the list comes anew has done so.
    Task<>::start([&] { return model->enrichSelected(false, false); });
    EXPECT_TRUE(runUntil([&] { return model->isLoading.get(); }));
    // The toggle takes the review out of the choice while the answer is under way. The reload must
    // not put back the choice it found at its start.
    model->toggleSelection(blank);
    EXPECT_TRUE(runUntil([&] { return !model->isLoading; }));
    EXPECT_TRUE(model->selection().empty());
    model->toggleSelection(blank);
    waitFor(model->load(true));
    EXPECT_TRUE(model->selection().empty()) << "another list";
    Catalogue::renew();
}

// One store refuses a reply: it alone goes out again.
TEST(ConsoleReviews, AreAnsweredTogetherOnce) {
    Catalogue::renew();
    Console screen{NavigationStack(AdminReviewsView())};
    screen.until(silentFilm);
    screen.tap("Choose several");
    screen.save("admin-reviews-chosen");
    // The sign of the distance tells the way: -250 goes down the list to the reviews, 250 back up
    // to the count of those chosen.
    const auto reach = [&](const char* text, double way) {
        while (!screen.shows(text)) {
            screen.drag({195, 450}, {0, way});
            screen.wait(2);
        }
    };
    for (const char* review : {silentFilm, "После обновления пропали мои шрифты!"}) {
        reach(review, -250);
        screen.tap(review);
    }
    reach("2 chosen", 250);
    screen.tap("Look through and send");
    screen.until(u"2 of 2 will be sent"_s);
    screen.save("admin-reviews-bulk");
    screen.tap("Save");
    screen.until(u"Please look"_s);
    screen.save("admin-reviews-not-sent");
    // The warning names the review in quotation marks right after the count, so that it can be
    // found among the others.
    EXPECT_TRUE(screen.text().contains(u"Not sent: 1\n“"_s)) << "which, and why";
    screen.tap("OK");
    screen.wait(0.6);
    // The accepted review now shows as answered and no longer counts: 1 of 2 is left, without
    // anybody having to take it out by hand.
    screen.until(u"Answered"_s);
    EXPECT_TRUE(screen.shows("1 of 2 will be sent"));
    screen.save("admin-reviews-bulk-refused");
    Console::sent({});
    screen.tap("Save");
    screen.closeAlert("Sent: 1");
    // The body has to hold the refused review and nothing else. With the first one in it, somebody
    // would get the same reply twice.
    EXPECT_EQ(textOf(Console::sent(u"admin/reviews/sendResponseBatch"_s)),
              uR"({"reviewKeys":[{"appKey":"vantile","externalReviewId":"9004388107","store":"rustore"}],)"
              uR"("source":"ai_selected"})");
    // Once nothing is left to send, the sheet closes by itself, the choosing ends, and the
    // answered review is gone from the list.
    screen.until(u"Search reviews"_s);
    EXPECT_FALSE(screen.shows("Chosen reviews"));
    EXPECT_FALSE(screen.shows(silentFilm));
}

} // namespace
