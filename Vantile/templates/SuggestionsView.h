#pragma once

#include "Vantile/templates/SearchViewModel.h"
#include "platform/declarative/View.h"

// What can be tapped by those who have no word in mind yet: formats, collections and tags.
struct SuggestionsView {
    std::vector<PopularCollectionItem> popularCollections;
    std::vector<PopularTagItem> popularTags;
    std::function<void(int formatId)> onTapFormat;
    std::function<void(const PopularCollectionItem&)> onTapCollection;
    std::function<void(const PopularTagItem&)> onTapTag;

    struct State : ObservableObject {
        Published<bool> isShowingAllTags = false;
    };
    View body(const Ref<State>& s) const;
};
