#include "platform/declarative/StackedItems.h"

#include "platform/declarative/Stacks.h"

namespace {

const Layout& column() {
    static const StackLayout& layout = *new StackLayout(Axis::vertical, Center, 8);
    return layout;
}

} // namespace

CGSize StackedItems::size(const Proposal& proposal) {
    return items.size() == 1 ? items.front()->size(proposal) : column().sizeThatFits(proposal, items);
}

void StackedItems::place(CGPoint origin, const Proposal& proposal) {
    if (items.size() == 1) return items.front()->place(origin, proposal);
    column().place({origin, size(proposal)}, proposal, items);
}

double StackedItems::firstBaseline(const Proposal& proposal) {
    return items.size() == 1 ? items.front()->firstBaseline(proposal) : column().firstBaseline(proposal, items);
}
