/*
 * Describes feed configs, the requests that create and change them, and the four calls that handle
 * them. `getAll` yields `FeedConfig` records; an edit is sent as an `UpdateRequest`, and if the
 * request for the former state comes with it, `update` leaves out what is equal. The struct holds
 * nothing but the client, so the calls share no other state.
 */
#pragma once

#include "Vantile/admin/AdminRequests.h"
#include "Vantile/backend/V2Project.h"

// What the feed of one language consists of.
struct AdminFeedConfigsAPI {
    enum class ContentType { gallery, tag };
    // Texts stand in the order of the enumerators, so a new type needs its text at the same place.
    friend constexpr auto rawTexts(ContentType) { return std::array{"gallery", "tag"}; }

    struct ContentConfig {
        std::optional<QString> id;
        std::optional<std::vector<QString>> ids;
        void fields(Coder& c);
        bool operator==(const ContentConfig&) const = default;
    };
    struct ContentLayoutItem {
        QString id;
        ContentType type = ContentType::gallery;
        std::optional<ContentConfig> config;
        void fields(Coder& c);
        bool operator==(const ContentLayoutItem&) const = default;
    };
    struct FeedConfig {
        QString id;
        QString name;
        QString lang;
        std::optional<V2ProjectType> projectType;
        // True until set otherwise, whereas a `CreateRequest` starts out inactive.
        bool isActive = true;
        bool main = false;
        bool test = false;
        std::vector<ContentLayoutItem> contentLayout;
        std::optional<Date> createdAt;
        std::optional<Date> updatedAt;
        void fields(Coder& c);
        bool operator==(const FeedConfig&) const = default;
    };

    struct CreateRequest {
        QString name;
        QString lang;
        V2ProjectType projectType = V2ProjectType::template_;
        bool isActive = false;
        bool main = false;
        bool test = false;
        std::vector<ContentLayoutItem> contentLayout;
        void fields(Coder& c);
    };
    struct UpdateRequest {
        QString id;
        std::optional<QString> name;
        std::optional<QString> lang;
        std::optional<V2ProjectType> projectType;
        // None is not the same as false: if the former request had a value, none goes out as null.
        std::optional<bool> isActive;
        std::optional<bool> main;
        std::optional<bool> test;
        std::optional<std::vector<ContentLayoutItem>> contentLayout;
        void fields(Coder& c);
    };

    APIClient client;

    Task<std::vector<FeedConfig>> getAll() const;
    Task<JSONValue> create(const CreateRequest& request) const;
    // As it was before: only what is different goes out.
    Task<JSONValue> update(const UpdateRequest& request, const std::optional<UpdateRequest>& before = {}) const;
    Task<> delete_(const QString& id) const;
};
