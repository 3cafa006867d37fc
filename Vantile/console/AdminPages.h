#pragma once

#include "Vantile/backend/ApiResponse.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "platform/declarative/PagedRows.h"
#include "platform/foundation/ObservableObject.h"

#include <algorithm>

// The model of a list that comes page by page. A module says where its pages come from:
//
//     class AdminTagsViewModel final : public AdminPages<V2Tag> {
//     protected:
//         Task<Page> fetch(qint64 offset) const override;
//     };
//
// A reset never waits for what is under way, and no older answer replaces a newer one.
template <class Item>
class AdminPages : public ObservableObject {
public:
    using Page = DataAndMeta<std::vector<Item>>;

    Published<std::vector<Item>> items;
    Published<bool> isLoading = false; // the first page
    Published<bool> isLoadingMore = false;
    Published<bool> hasMore = true;
    Published<bool> isPerforming = false; // a change
    Published<std::optional<qint64>> totalCount;
    // Shown by alerts, which clear them.
    Published<std::optional<QString>> errorMessage, statusMessage;

    // The first page in place of the list, or the next one behind it.
    Task<> load(bool reset) { return load(reset, 0); }
    // The same list anew, as far as it was loaded: whoever comes back to it finds their place.
    Task<> reload() { return load(true, items->size()); }
    Task<> loadMore() {
        if (!isLoading && !isLoadingMore && hasMore) co_await load(false);
    }

    // All further pages, for whoever seeks among them, as long as they do.
    Task<> loadRest(std::function<bool()> isWanted) {
        const Ref alive(this);
        // The next page may be on its way for somebody who has gone on to other words.
        while (hasMore && isWanted() && !isLoading) {
            const std::size_t before = items->size();
            co_await load(false);
            if (failure.get() || items->size() == before) co_return;
        }
    }

    // Changes something on the server. Then it says `success` and loads anew; otherwise it says why not.
    template <class Result>
    Task<bool> perform(Task<Result> change, QString success);
    // The same for one record, whose screen is open: see `current`.
    template <class Result>
    Task<bool> perform(QString id, Task<Result> change, QString success);

    // As it was seen last. After a change a record may be on a later page, or in none.
    Item current(const Item& item) const;

    // For PagedRows.
    Paging paging(const char* emptyText, const QString& emptySymbol = {});
    // "30/120": how many of them are in the list.
    QString countText() const;

protected:
    virtual Task<Page> fetch(qint64 offset) const = 0;
    // The records with these ids, as far as they exist.
    virtual Task<std::vector<Item>> look(std::vector<QString> ids) const;
    // Another list begins: what is selected in this one goes.
    virtual void willReset() {}
    // The same list is there anew: what is selected stays, as far as it is still in it.
    virtual void didReload() {}

private:
    Task<> load(bool reset, std::size_t length);

    qint64 currentOffset = 0;
    // Tells late answers from those that are still wanted.
    unsigned resets = 0;
    // Several may be under way.
    unsigned changes = 0;
    // Stays in place of the rows when the alert has gone.
    Published<std::optional<QString>> failure;
    // Changed, and then missing in the list.
    Published<std::vector<Item>> strays;
};

template <class Item>
Task<> AdminPages<Item>::load(bool reset, std::size_t length) {
    const Ref alive(this);
    if (reset) {
        ++resets;
        currentOffset = 0;
        hasMore = true;
        totalCount = std::nullopt;
        isLoading = true;
        isLoadingMore = false;
        if (length == 0) willReset();
    } else if (hasMore) {
        isLoadingMore = true;
    } else {
        co_return;
    }
    errorMessage = failure = std::nullopt;
    const unsigned number = resets;
    std::vector<Item> all = reset ? std::vector<Item>() : items.get();
    qint64 offset = currentOffset;
    std::optional<ApiMeta> meta;
    bool isMore = false, isEmpty = false;
    std::optional<QString> message;
    try {
        do {
            Page page = co_await fetch(offset);
            if (number != resets) co_return;
            meta = std::move(page.meta);
            offset += qint64(page.data.size());
            isEmpty = page.data.empty();
            isMore = meta && meta->hasMore ? *meta->hasMore : !isEmpty;
            const auto known = all.size();
            for (Item& item : page.data) {
                // The server's list may have moved on since the last page.
                const auto end = all.begin() + std::ptrdiff_t(known);
                if (std::none_of(all.begin(), end, [&](const Item& each) { return each.id == item.id; }))
                    all.push_back(std::move(item));
            }
        } while (isMore && !isEmpty && all.size() < length);
        currentOffset = offset;
        hasMore = isMore;
        totalCount = meta ? meta->total : std::nullopt;
        items = all;
        if (reset && length > 0) didReload();
    } catch (const Error& error) {
        if (number != resets) co_return;
        // Who has gone on to another screen is told nothing.
        if (!isCancellation(error)) message = adminErrorMessage(error);
    }
    errorMessage = failure = message;
    isLoading = false;
    isLoadingMore = false;
}

template <class Item>
template <class Result>
Task<bool> AdminPages<Item>::perform(Task<Result> change, QString success) {
    const Ref alive(this);
    ++changes;
    isPerforming = true;
    bool isDone = false;
    try {
        co_await std::move(change);
        isDone = true;
    } catch (const Error& error) {
        if (!isCancellation(error)) errorMessage = adminErrorMessage(error);
    }
    isPerforming = --changes > 0;
    if (!isDone) co_return false;
    statusMessage = success;
    co_await reload();
    co_return true;
}

template <class Item>
template <class Result>
Task<bool> AdminPages<Item>::perform(QString id, Task<Result> change, QString success) {
    const Ref alive(this);
    if (!co_await perform(std::move(change), success)) co_return false;
    if (std::ranges::count(items.get(), id, &Item::id) > 0) co_return true;
    try {
        strays = co_await look({id});
    } catch (const Error&) {
        // The person has heard that the record has changed.
    }
    co_return true;
}

template <class Item>
Task<std::vector<Item>> AdminPages<Item>::look(std::vector<QString>) const {
    co_return std::vector<Item>();
}

template <class Item>
Item AdminPages<Item>::current(const Item& item) const {
    for (const std::vector<Item>* const seen : {&items.get(), &strays.get()}) {
        const auto found = std::ranges::find(*seen, item.id, &Item::id);
        if (found != seen->end()) return *found;
    }
    return item;
}

template <class Item>
Paging AdminPages<Item>::paging(const char* emptyText, const QString& emptySymbol) {
    // A reload keeps the rows.
    const bool isWaiting = items->empty() ? hasMore && !failure : isLoadingMore.get();
    return {.isLoading = isWaiting,
            .error = items->empty() ? failure.get() : std::nullopt,
            .emptyText = emptyText,
            .emptySymbol = emptySymbol,
            .loadMore = [self = Ref(this)] { return self->loadMore(); },
            .retry = [self = Ref(this)] { return self->load(true); }};
}

template <class Item>
QString AdminPages<Item>::countText() const {
    const QString shown = QString::number(items->size());
    return totalCount ? shown + u'/' + QString::number(*totalCount.get()) : shown;
}
