#pragma once

#include "Vantile/admin/AdminRequests.h"
#include "Vantile/backend/V2Project.h"

// Galleries that stand at a fixed place of the feed for some days.
struct PromotionsAPI {
    enum class PromotionSourceType { manual, holiday };
    friend constexpr auto rawTexts(PromotionSourceType) { return std::array{"manual", "holiday"}; }

    struct DateRange {
        Date startDate;
        Date endDate;
        void fields(Coder& c);
        bool operator==(const DateRange&) const = default;
    };
    struct Promotion {
        QString id;
        std::optional<V2ProjectType> projectType;
        QString galleryId;
        qint64 position = 0;
        std::optional<qint64> priority;
        std::optional<std::vector<DateRange>> dateRanges;
        std::optional<Date> startDate;
        std::optional<Date> endDate;
        std::optional<QString> name;
        std::optional<QString> description;
        std::optional<PromotionSourceType> sourceType;
        std::optional<QString> holidayKey;
        std::optional<bool> repeatAnnually;
        bool isActive = true;
        std::optional<Date> createdAt;
        std::optional<Date> updatedAt;
        void fields(Coder& c);
        bool operator==(const Promotion&) const = default;
    };
    struct ConflictsResponse {
        bool hasConflicts = false;
        std::vector<Promotion> conflicts;
        void fields(Coder& c);
        bool operator==(const ConflictsResponse&) const = default;
    };
    struct CalendarDay {
        QString date; // "2026-05-09"
        std::vector<Promotion> promotions;
        void fields(Coder& c);
        bool operator==(const CalendarDay&) const = default;
    };
    struct HolidayDefinition {
        QString key;
        QString name;
        std::optional<QString> emoji;
        Date holidayDate;
        Date startDate;
        Date endDate;
        qint64 defaultPosition = 0;
        qint64 defaultPriority = 0;
        std::optional<std::vector<V2ProjectType>> projectTypes;
        void fields(Coder& c);
        bool operator==(const HolidayDefinition&) const = default;
    };

    struct ListRequest {
        std::optional<bool> activeOnly;
        std::optional<bool> currentOnly;
        std::optional<Date> fromDate;
        std::optional<Date> toDate;
        std::optional<QString> galleryId;
        std::optional<V2ProjectType> projectType;
        std::optional<PromotionSourceType> sourceType;
        std::optional<QString> holidayKey;
        void fields(Coder& c);
    };
    struct UpcomingRequest {
        std::optional<qint64> days;
        std::optional<V2ProjectType> projectType;
        void fields(Coder& c);
    };
    struct CalendarRequest {
        Date fromDate;
        Date toDate;
        std::optional<V2ProjectType> projectType;
        void fields(Coder& c);
    };
    struct HolidaysRequest {
        qint64 year = 0;
        std::optional<V2ProjectType> projectType;
        void fields(Coder& c);
    };
    struct SetActiveRequest {
        QString id;
        bool isActive = false;
        void fields(Coder& c);
    };
    struct CreateRequest {
        V2ProjectType projectType = V2ProjectType::template_;
        QString galleryId;
        qint64 position = 0;
        std::optional<qint64> priority;
        std::optional<Date> startDate;
        std::optional<Date> endDate;
        std::optional<std::vector<DateRange>> dateRanges;
        std::optional<QString> name;
        std::optional<QString> description;
        std::optional<PromotionSourceType> sourceType;
        std::optional<QString> holidayKey;
        std::optional<bool> repeatAnnually;
        std::optional<bool> isActive;
        void fields(Coder& c);
    };
    struct UpdateRequest {
        QString id;
        std::optional<V2ProjectType> projectType;
        std::optional<QString> galleryId;
        std::optional<qint64> position;
        std::optional<qint64> priority;
        std::optional<Date> startDate;
        std::optional<Date> endDate;
        std::optional<std::vector<DateRange>> dateRanges;
        std::optional<QString> name;
        std::optional<QString> description;
        std::optional<PromotionSourceType> sourceType;
        std::optional<QString> holidayKey;
        std::optional<bool> repeatAnnually;
        std::optional<bool> isActive;
        void fields(Coder& c);
    };
    struct CheckConflictsRequest {
        std::optional<V2ProjectType> projectType;
        qint64 position = 0;
        Date startDate;
        Date endDate;
        std::optional<QString> excludeId;
        std::optional<bool> repeatAnnually;
        std::optional<PromotionSourceType> sourceType;
        std::optional<QString> holidayKey;
        void fields(Coder& c);
    };

    APIClient client;

    using Promotions = std::vector<Promotion>;
    Task<DataAndMeta<Promotions>> list(const ListRequest& request) const;
    Task<DataAndMeta<Promotions>> upcoming(const UpcomingRequest& request) const;
    Task<DataAndMeta<std::vector<CalendarDay>>> calendar(const CalendarRequest& request) const;
    Task<DataAndMeta<std::vector<HolidayDefinition>>> holidays(const HolidaysRequest& request) const;
    Task<Promotion> create(const CreateRequest& request) const;
    // As it was before: only what is different goes out.
    Task<Promotion> update(const UpdateRequest& request, const std::optional<UpdateRequest>& before = {}) const;
    Task<Promotion> setActive(const QString& id, bool isActive) const;
    Task<> delete_(const QString& id) const;
    Task<ConflictsResponse> checkConflicts(const CheckConflictsRequest& request) const;
};

QString title(PromotionsAPI::PromotionSourceType type);
