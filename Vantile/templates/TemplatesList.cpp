#include "Vantile/templates/TemplatesList.h"

#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/templates/templatesErrorMessage.h"

Task<> TemplatePages::load(Source next, double pause) {
    const int asked = ++question;
    source = std::move(next);
    offset = 0;
    hasMore = false;
    errorMessage = std::nullopt;
    foundNothing = false;
    isLoading = true;
    isLoadingMore = false;
    if (pause > 0) co_await Task<>::sleepQuietly(pause);
    if (asked == question) co_await fetch();
}

Task<> TemplatePages::loadMore() {
    if (isLoading || isLoadingMore || !hasMore) co_return;
    isLoadingMore = true;
    co_await fetch();
}

Task<> TemplatePages::reload() {
    if (!source) co_return;
    if (projects->empty()) co_return co_await load(source);
    const int asked = ++question;
    isLoading = true;
    isLoadingMore = false;
    std::optional<Page> page;
    try {
        page = co_await source(0);
    } catch (const Error&) {
        // What is shown is still good.
    }
    if (asked != question) co_return;
    if (page) take(*std::move(page), true);
    isLoading = false;
}

void TemplatePages::clear() {
    ++question;
    source = nullptr;
    hasMore = false;
    projects = std::vector<TemplateProject>();
    errorMessage = std::nullopt;
    foundNothing = false;
    isLoading = false;
    isLoadingMore = false;
}

Task<> TemplatePages::fetch() {
    const int asked = question;
    const Source answering = source;
    const bool isFirst = offset == 0;
    std::optional<Page> page;
    std::optional<QString> failure;
    try {
        page = co_await answering(offset);
    } catch (const Error& error) {
        if (!isCancellation(error)) failure = templatesErrorMessage(error);
    }
    if (asked != question) co_return;

    if (page) {
        take(*std::move(page), isFirst);
    } else if (isFirst) {
        projects = std::vector<TemplateProject>();
        errorMessage = failure;
    }
    isLoading = false;
    isLoadingMore = false;
}

void TemplatePages::take(Page page, bool isFirst) {
    offset = (isFirst ? 0 : offset) + page.count;
    hasMore = page.hasMore;
    projects.modify([&](std::vector<TemplateProject>& all) {
        if (isFirst) all.clear();
        std::ranges::move(page.projects, std::back_inserter(all));
    });
    foundNothing = projects->empty();
}
