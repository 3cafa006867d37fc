#pragma once

#include "platform/declarative/Layout.h"

#include <vector>

// Several views where one is expected: they stand below each other. No view takes no room.
class StackedItems final : public LayoutItem {
public:
    explicit StackedItems(std::vector<LayoutItem*> items)
        : items(std::move(items)) {}

    CGSize size(const Proposal& proposal) override;
    void place(CGPoint origin, const Proposal& proposal) override;
    double firstBaseline(const Proposal& proposal) override;

private:
    const std::vector<LayoutItem*> items;
};
