#pragma once

#include "platform/declarative/View.h"

// Screens on top of each other, under a bar with a title and the way back. A stack within another one hands its
// contents on, so that there is one bar. A sheet has one by itself.
View NavigationStack(const View& root);

// A tap on the label opens the next screen, which is built then. While it is open it follows its link: it gets new
// inputs and keeps its state. It stays open when the link is gone. In a row it bears a sign at its end, unless it has a
// button style of its own.
View NavigationLink(const View& label, std::function<View()> destination);
View NavigationLink(const char* title, std::function<View()> destination);

// Shows at the top of a sheet that it can be dragged.
View presentationDragIndicator(const View& sheet);
