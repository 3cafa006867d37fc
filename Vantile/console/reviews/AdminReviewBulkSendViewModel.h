#pragma once

#include "Vantile/admin/AdminReviewsAPI.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"

// Replies to several reviews, looked through and sent together.
class AdminReviewBulkSendViewModel final : public ObservableObject {
public:
    struct Item {
        QString id;
        AdminReviewKey reviewKey;
        QString appDisplayName;
        AdminReviewStore store = AdminReviewStore::appstore;
        std::optional<qint64> rating;
        QString reviewTextOriginal;
        std::optional<QString> reviewTextRu;
        std::vector<AdminReviewAIVariantDTO> variants;
        // The one that the server would send.
        qint64 initialSelectedVariantIndex = 0;
        bool hasResponse = false;

        // What the person makes of it.
        bool includeInBatch = false;
        qint64 selectedVariantIndex = 0;
        // The reply is `draftText` in place of the chosen one.
        bool editBeforeSend = false;
        QString draftText;
        // The one that the server has, or offers.
        QString initialDraftText;

        // Somebody has chosen or written what has not gone out.
        bool isChanged() const {
            return selectedVariantIndex != initialSelectedVariantIndex ||
                   (editBeforeSend && draftText.trimmed() != initialDraftText.trimmed());
        }
        const AdminReviewAIVariantDTO* selectedVariant() const;
        bool operator==(const Item&) const = default;
    };

    explicit AdminReviewBulkSendViewModel(std::vector<AdminReviewKey> reviewKeys)
        : reviewKeys(std::move(reviewKeys)) {}

    Published<std::vector<Item>> items;
    Published<bool> isLoading = false;
    Published<bool> isSubmitting = false;
    // Shown by alerts, which clear them.
    Published<std::optional<QString>> errorMessage, statusMessage;
    // What did not go out or load, and why.
    Published<std::optional<QString>> warningMessage;

    qint64 selectedCount() const;

    // What the person has chosen and written stays as it is.
    Task<> load();
    void setIncluded(bool isIncluded, const QString& itemId);
    void selectVariant(qint64 index, const QString& itemId);
    void setEditBeforeSend(bool edits, const QString& itemId);
    void setDraftText(const QString& text, const QString& itemId);

    // Whether all of them went out. What did is not offered again by itself.
    Task<bool> sendSelected();

    const std::vector<AdminReviewKey> reviewKeys;
    // Since it was made.
    qint64 sentCount = 0;

private:
    // Where the server takes a reply from.
    enum class Source { chosenVariant, draft };
    friend constexpr auto rawTexts(Source) { return std::array{"ai_selected", "draft"}; }

    void change(const QString& itemId, const std::function<void(Item&)>& change);
    // Stores what was chosen or written, since a batch only names the reviews. None if there is nothing to send.
    Task<std::optional<Source>> prepare(Item item);
};
