#pragma once

#include "Vantile/templates/TemplatesNetworkManager.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"

// Templates that are shown one after the other and become more while a person scrolls.
class TemplatesList : public ObservableObject {
public:
    Published<std::vector<TemplateProject>> projects;
    Published<bool> isLoading = false; // the first of them
    Published<bool> isLoadingMore = false;
    // Why there is nothing to show: what went wrong and what helps, or that there is nothing.
    Published<std::optional<QString>> errorMessage;
    Published<bool> foundNothing = false;

    virtual Task<> loadMore() = 0;
    // Begins anew.
    virtual Task<> reload() = 0;
};

// Templates that come page by page from one source at a time. What an earlier source still answers is dropped.
class TemplatePages : public TemplatesList {
public:
    using Page = TemplatesNetworkManager::Page;
    // Gives the page that begins at the offset.
    using Source = std::function<Task<Page>(qint64 offset)>;

    // What is shown stays until the first page is there. With a pause, only the last of several calls asks.
    Task<> load(Source source, double pause = 0);
    Task<> loadMore() override;
    // When that fails, what is shown stays.
    Task<> reload() override;
    void clear();

private:
    Task<> fetch();
    void take(Page page, bool isFirst);

    Source source;
    qint64 offset = 0;
    bool hasMore = false;
    int question = 0; // the number of the last one
};
