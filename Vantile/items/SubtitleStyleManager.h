#pragma once

#include "platform/foundation/Published.h"
#include "platform/foundation/TolerantList.h"

class SubtitleStyleInfo;

// The subtitle styles that a person can choose: their own, which the settings keep, before those that the program
// ships.
class SubtitleStyleManager final : public ObservableObject {
public:
    static const Ref<SubtitleStyleManager>& shared();
    // For tests: reads everything anew.
    static void replaceShared(Ref<SubtitleStyleManager> manager);

    SubtitleStyleManager();
    ~SubtitleStyleManager() override;

    Published<std::vector<Ref<SubtitleStyleInfo>>> styles;
    // A style that was read from a project gets the id of the one in the list of which it is a copy.
    void recognize(SubtitleStyleInfo& worn) const;
    bool isBuiltin(const SubtitleStyleInfo& style) const;

    // Becomes the first.
    void addStyle(const Ref<SubtitleStyleInfo>& style);
    // Does nothing for a built-in one.
    void deleteStyle(const SubtitleStyleInfo& style);
    // Keeps its name and colours.
    void saveChanges(const SubtitleStyleInfo& style);

private:
    // The style's place among the person's own; none for others.
    std::optional<std::ptrdiff_t> place(const SubtitleStyleInfo& style) const;
    void publish();
    void saveStyles() const;

    // Twins in the same order: elements wear the shown ones, and what is tried out on an element does not get into the
    // store.
    std::vector<Ref<SubtitleStyleInfo>> localStyles;
    TolerantList<Ref<SubtitleStyleInfo>> originalLocalStyles;
    std::vector<Ref<SubtitleStyleInfo>> builtinStyles;
};
