#pragma once

#include "platform/foundation/Date.h"
#include "platform/foundation/Object.h"

#include <QString>
#include <QUrl>

#include <map>
#include <optional>
#include <variant>
#include <vector>

class Coder;

// The records of the older templates API. All who hold one of these objects see each other's changes. Members are
// called as on the wire.

struct ColorModel final : Object {
    double h = 0;
    double s = 0;
    double v = 0;
    double weight = 0;

    void fields(Coder& c);
};

struct ProjectModel final : Object {
    QString _id;
    QString imageUrl;
    QString previewUrl;
    QString projectUrl;
    bool paid = false;
    qint64 width = 0;
    qint64 height = 0;
    QString blurhash;
    std::vector<Ref<ColorModel>> keyColors;

    // Where its files lie, if it has come with the program. Nobody else can say so.
    std::optional<QUrl> folder;

    void fields(Coder& c);
};

struct OldTemplatesFilterOptions final : Object {
    std::optional<std::vector<qint64>> tagIdentifiers;
    std::optional<std::vector<QString>> tagIds;
    std::optional<std::vector<qint64>> tagFilterIds;
    std::optional<std::vector<QString>> projectIds;
    std::optional<std::vector<qint64>> combineTags;
    std::optional<std::vector<qint64>> filterTags;
    std::optional<bool> notEmpty;
    std::optional<bool> randomInfinityProjects;
    Ref<ColorModel> hsv;
    std::optional<bool> noFeed;

    void fields(Coder& c);
};

struct OldTemplatesTimeOptions final : Object {
    std::optional<QString> timeFilter;
    std::optional<std::vector<QString>> timeCustomFilter;
    std::optional<bool> timeFavoriteSort;

    void fields(Coder& c);
};

struct OldTemplatesSearchModel final : Object {
    qint64 offset = 0;
    qint64 limit = 0;
    std::optional<QString> query;
    QString lang;
    std::optional<QString> sort;
    std::optional<bool> published;
    std::optional<bool> full;
    std::optional<bool> test;
    Ref<OldTemplatesFilterOptions> filterOptions;
    Ref<OldTemplatesTimeOptions> timeOptions;

    void fields(Coder& c);
};

struct OldTemplatesTagModel final : Object {
    QString _id;
    qint64 identifier = 0;
    std::map<QString, QString> translationsMap; // by language code
    QString emoji;
    QString colorText;
    QString colorBackground;
    std::vector<Ref<ProjectModel>> previewProjects;

    QString displayTitle() const;
    // Asks for the first page of the tag's templates.
    Ref<OldTemplatesSearchModel> makeSearchModel() const;

    void fields(Coder& c);
};

struct OldTemplatesTagHorizontalModel final : Object {
    std::vector<Ref<OldTemplatesTagModel>> data;
    bool loadData = false;

    void fields(Coder& c);
};

struct OldTemplatesGalleryModel final : Object {
    QString _id;
    QString name;
    std::map<QString, QString> translationsMap; // by language code
    std::optional<QString> emoji;
    std::optional<QString> author;
    std::optional<QString> authorUrl;
    std::optional<bool> test;
    std::optional<std::vector<qint64>> filterTags;
    std::optional<std::vector<qint64>> combineTags;
    std::optional<QString> timeFilter;
    std::optional<std::vector<QString>> timeCustomFilter;
    std::optional<bool> favorite;
    std::optional<QString> projectSort;
    std::optional<std::vector<QString>> projectIds;
    std::vector<Ref<ProjectModel>> previewProjects;

    QString displayTitle() const;
    Ref<OldTemplatesSearchModel> makeSearchModel() const;

    void fields(Coder& c);
};

// Who made a template that is being handed in.
struct UserInfoModel final : Object {
    std::optional<QString> author;
    std::optional<QString> authorUrl;

    void fields(Coder& c);
};

// An entry of the feed. One of an unknown kind holds nothing.
struct BaseModel {
    std::variant<std::monostate, Ref<OldTemplatesTagModel>, Ref<OldTemplatesTagHorizontalModel>,
                 Ref<OldTemplatesGalleryModel>>
        content;

    // The id of the tag or gallery.
    QString id() const;
    QString displayTitle() const;
    const std::vector<Ref<ProjectModel>>& previewProjects() const;
    // Asks for its templates. Nothing where there are none to ask for.
    Ref<OldTemplatesSearchModel> makeSearchModel() const;

    // Adds those that a tag or gallery does not have yet.
    void appendPreviewProjects(const std::vector<Ref<ProjectModel>>& projects);

    struct AuthorLink {
        QString author;
        QString authorUrl;
        bool operator==(const AuthorLink&) const = default;
    };
    std::optional<AuthorLink> authorLink() const;

    void fields(Coder& c);
};

// A date that is written back just as it was read. What is no date with a fraction of a second counts as now.
struct DateFormatted {
    QString value;
    Date wrappedValue;
};
void code(Coder& c, DateFormatted& date);

struct FeedStatusModel final : Object {
    DateFormatted lastUpdated;

    void fields(Coder& c);
};

// The feed as the screens hold it and keep it in a file.
struct FeedModel final : Object {
    // For which language, and which state of the feed.
    struct FeedTimestampModel {
        QString lang;
        Date date = Date::since1970(0);

        void fields(Coder& c);
    };

    std::vector<BaseModel> templateModels;
    FeedTimestampModel lastUpdate;

    void fields(Coder& c);
};

// Language and country stay as they are at first use.
const QString& templatesLanguage();
const QUrl& templatesCacheURL();
