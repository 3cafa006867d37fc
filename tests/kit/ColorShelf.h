#pragma once

#include "platform/ui/UICollectionView.h"

// Colours in groups, as tiles that are held and dragged to another place, or as one long row.
class ColorShelf final : public UICollectionView {
public:
    explicit ColorShelf(const CGRect& frame = {});

    struct Group {
        QString name;
        QStringList colors;
    };
    std::vector<Group> groups;
    QString said() { return std::exchange(log, {}).join(u' '); }

    void turn();
    // The first group goes to the end.
    void rotate();

private:
    void setUpTiles();
    void setUpGroups();
    void setUpMoves();
    Ref<UIView> groupView(const QString& kind, int section);

    QStringList log;
    bool isRow = false;
};
