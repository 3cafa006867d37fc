#pragma once

#include "Vantile/admin/AdminReview.h"
#include "platform/declarative/View.h"

// How the replies to the reviews of an app should sound: words that go along with each order to write some.
struct AdminReviewsConfigSheet {
    struct State : ObservableObject {
        Published<QString> appKey;
        Published<AdminReviewStore> store = AdminReviewStore::appstore;
        Published<QString> promptExtra;
        // What the server has, as far as it is known.
        Published<QString> storedPrompt;
        Published<bool> isLoading = false;
        Published<std::optional<QString>> errorMessage, statusMessage;

        Task<> loadConfig();
        // The sheet stays open.
        Task<bool> saveConfig();
    };
    View body(const Ref<State>& s) const;
};
