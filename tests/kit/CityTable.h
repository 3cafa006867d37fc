#pragma once

#include "platform/ui/UITableView.h"

struct City {
    QString name;
    QString note = {};
    bool isSeen = false;
};

// Cities by their first letters, under a few lists of them. Rows are swiped both ways, moved, deleted, added and chosen
// by twos and threes.
class CityTable final : public UITableView {
public:
    explicit CityTable(const CGRect& frame = {});

    struct Section {
        QString letter;
        std::vector<City> cities;
    };
    std::vector<Section> sections;
    // What the table has told since the last time.
    QString said() { return std::exchange(log, {}).join(u' '); }

private:
    City& at(IndexPath row) { return sections[std::size_t(row.section)].cities[std::size_t(row.item)]; }
    void say(const char* what, IndexPath row) { log.append(QLatin1String(what) + u':' + at(row).name); }
    Ref<UITableViewCell> cellFor(IndexPath row);
    void setUpRows();
    void setUpSections();
    void setUpEditing();
    void setUpSwipes();
    void setUpHands();

    QStringList log;
};
