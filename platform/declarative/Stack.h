#pragma once

#include "platform/declarative/View.h"

// Views side by side, below each other and on top of each other:
//
//     HStack(8, {Text(tag.name).lineLimit(1), Spacer(), Text(tag.count)})
//     VStack(Leading, 4, {title, subtitle})
View HStack(const Alignment& alignment, double spacing, Views views);
View VStack(const Alignment& alignment, double spacing, Views views);
View ZStack(const Alignment& alignment, Views views);

inline View HStack(double spacing, Views views) {
    return HStack(Center, spacing, std::move(views));
}
inline View VStack(double spacing, Views views) {
    return VStack(Center, spacing, std::move(views));
}
inline View HStack(Views views) {
    return HStack(Center, 8, std::move(views));
}
inline View VStack(Views views) {
    return VStack(Center, 8, std::move(views));
}
inline View ZStack(Views views) {
    return ZStack(Center, std::move(views));
}

// Views in a layout of one's own.
View Arranged(std::shared_ptr<const Layout> layout, Views views);

// Several views that stand in the stack around them one by one.
View Group(Views views);

// Takes what the others in a stack leave.
View Spacer(double minimum = 8);

// The view if the condition holds. Without it, the place stays.
View when(bool condition, const std::function<View()>& view);

// A view whose contents are built anew for each size that it gets. It takes all that it is offered.
View GeometryReader(std::function<View(CGSize)> build);
