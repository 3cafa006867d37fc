#include "platform/foundation/UndoManager.h"
#include "platform/ui/MenuView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UITableView.h"
#include "tests/support/ScreenDriver.h"

namespace {

class LayerRow : public UITableViewCell {
public:
    LayerRow() {
        label->setTextColor(UIColor::white());
        label->pin(Anchor::left, 16);
        label->pin(Anchor::centerY);
        contentView()->addSubview(label);
    }
    const Ref<UILabel> label = make<UILabel>();
};

struct Layer {
    QString name;
    bool isInFolder = false;
    double height = 55;
    bool operator==(const Layer&) const = default;
};

// A folder, its layers and those below it. A dragged layer joins the folder when it comes from above and the row over
// it belongs there, or from below and the row under it does.
class LayersPanel : public UIView, public UITableViewDataSource, public UITableViewDelegate {
public:
    LayersPanel()
        : UIView(CGRect(40, 100, 300, 400)) {
        setBackgroundColor(UIColor::named(QStringLiteral("toolbarBackgroundColor")));
        table->registerCell<LayerRow>(QStringLiteral("Layer"));
        table->dataSource = this;
        table->delegate = this;
        table->setEditing(true);
        table->allowsSelectionDuringEditing = true;
        table->setShowsHandlesOnLeft(true);
        table->pinToEdges();
        addSubview(table);
    }

    int numberOfRows(UITableView&, int) override { return int(layers.size()); }
    Ref<UITableViewCell> cellForRow(UITableView& view, IndexPath row) override {
        const auto cell = view.dequeueReusableCell<LayerRow>(QStringLiteral("Layer"));
        const Layer& layer = at(row);
        cell->label->setText(layer.name);
        cell->label->setFont(UIFont::system(15, row.item == 0 ? UIFont::Weight::semibold : UIFont::Weight::regular));
        cell->setSeparatorInset({0, layer.isInFolder ? 46.0 : 16.0, 0, 0});
        return cell;
    }
    double heightForRow(UITableView&, IndexPath row) override { return at(row).height; }
    bool canMoveRow(UITableView&, IndexPath row) override { return at(row).name != QLatin1String("Photo"); }
    void didSelectRow(UITableView&, IndexPath row) override { log.append(at(row).name); }

    IndexPath targetForMove(UITableView&, IndexPath from, IndexPath proposed) override {
        const int before = last.value_or(from).item;
        if (proposed.item != before) isUpward = proposed.item < before;
        last = proposed;
        auto rest = layers;
        rest.erase(rest.begin() + from.item);
        // The folder stays on top, the photo at the bottom.
        const int place = std::clamp(proposed.item, 1, int(rest.size()) - 1);
        const Layer& neighbour = rest[std::size_t(isUpward ? place : place - 1)];
        joins = neighbour.isInFolder || place == 1;
        log.append(QStringLiteral("%1>%2").arg(from.item).arg(proposed.item));
        return IndexPath(place);
    }
    void moveRow(UITableView&, IndexPath from, IndexPath to) override {
        log.append(QStringLiteral("%1=%2").arg(from.item).arg(to.item));
        auto next = layers;
        Layer moved = next[std::size_t(from.item)];
        moved.isInFolder = joins;
        next.erase(next.begin() + from.item);
        next.insert(next.begin() + to.item, moved);
        set(next);
        last = std::nullopt;
        isUpward = false;
    }
    void set(const std::vector<Layer>& next) {
        undo->registerUndo(this, [before = layers](LayersPanel& self) {
            self.set(before);
            self.table->reloadData();
        });
        layers = next;
    }

    QString rows() const {
        QStringList names;
        for (const Layer& each : layers)
            names.append(each.isInFolder ? u'(' + each.name + u')' : each.name);
        return names.join(u' ');
    }
    QString said() { return std::exchange(log, {}).join(u' '); }
    const Layer& at(IndexPath row) const { return layers[std::size_t(row.item)]; }

    std::vector<Layer> layers{
        {QStringLiteral("Folder")}, {QStringLiteral("Sun"), true}, {QStringLiteral("Cloud"), true, 110},
        {QStringLiteral("Title")},  {QStringLiteral("Star")},      {QStringLiteral("Photo")}};
    const Ref<UITableView> table = make<UITableView>();
    const Ref<UndoManager> undo = make<UndoManager>();
    QStringList log;

private:
    std::optional<IndexPath> last;
    bool isUpward = false;
    bool joins = false;
};

struct LayersScreen : ScreenDriver {
    LayersScreen() {
        window().addSubview(panel);
        wait(0);
    }
    CGPoint handleOf(const char* name) {
        const auto label = find(QString::fromUtf8(name));
        return {panel->frame().minX() + 22, label->convertTo(nullptr, CGPoint{0, label->bounds().midY()}).y};
    }
    const Ref<LayersPanel> panel = make<LayersPanel>();
};

} // namespace

TEST(TableViewTest, layersAreDraggedInAndOutOfAFolder) {
    LayersScreen screen;
    auto& panel = *screen.panel;
    screen.drag(screen.handleOf("Title"), {0, -110});
    screen.wait(0.5);
    EXPECT_EQ(panel.rows(), "Folder (Sun) (Title) (Cloud) Star Photo");
    EXPECT_EQ(panel.said(), "3>2 3=2");
    EXPECT_EQ(screen.text(), "Folder\nSun\nTitle\nCloud\nStar\nPhoto");

    screen.drag(screen.handleOf("Sun"), {0, 220});
    screen.wait(0.5);
    EXPECT_EQ(panel.rows(), "Folder (Title) (Cloud) Star Sun Photo");
    EXPECT_EQ(screen.text(), "Folder\nTitle\nCloud\nStar\nSun\nPhoto");
    panel.undo->undo();
    panel.undo->undo();
    screen.wait(0);
    EXPECT_EQ(panel.rows(), "Folder (Sun) (Cloud) Title Star Photo");
    EXPECT_EQ(screen.text(), "Folder\nSun\nCloud\nTitle\nStar\nPhoto");
}

TEST(TableViewTest, aRowThatComesBackToItsPlaceIsMovedToo) {
    LayersScreen screen;
    auto& panel = *screen.panel;
    const CGPoint handle = screen.handleOf("Title");
    screen.touchDown(handle);
    screen.moveTo(handle - CGPoint{0, 80});
    screen.wait(0.3);
    screen.save("list-dragged-row");
    screen.moveTo(handle);
    screen.wait(0.3);
    screen.touchUp();
    screen.wait(0.5);
    EXPECT_EQ(panel.said(), "3>2 3>3 3=3");
    EXPECT_EQ(panel.rows(), "Folder (Sun) (Cloud) (Title) Star Photo") << "the same row, but in the folder now";

    screen.tap(screen.handleOf("Star"));
    screen.wait(0.5);
    EXPECT_EQ(panel.said(), "") << "nothing was proposed";
    EXPECT_EQ(screen.text(), "Folder\nSun\nCloud\nTitle\nStar\nPhoto");
}

TEST(TableViewTest, onlyRowsThatCanMoveHaveAHandle) {
    LayersScreen screen;
    auto& table = *screen.panel->table;
    const auto cell = [&](int row) { return as<UITableViewCell>(table.cellForItem(IndexPath(row))); };
    EXPECT_TRUE(cell(1)->hasReorderHandle());
    EXPECT_EQ(cell(1)->contentView()->frame(), CGRect(44, 0, 256, 55));
    EXPECT_FALSE(cell(5)->hasReorderHandle());
    EXPECT_EQ(cell(5)->contentView()->frame(), CGRect(0, 0, 300, 55));
    screen.tap("Star");
    EXPECT_EQ(screen.panel->said(), "Star");
    table.allowsSelectionDuringEditing = false;
    screen.tap("Sun");
    EXPECT_EQ(screen.panel->said(), "");
    table.setEditing(false);
    EXPECT_FALSE(cell(1)->hasReorderHandle());
    screen.tap("Sun");
    EXPECT_EQ(screen.panel->said(), "Sun");
}

TEST(TableViewTest, aFolderOpensAndCloses) {
    LayersScreen screen;
    auto& panel = *screen.panel;
    const std::vector<Layer> open = panel.layers;
    panel.layers.erase(panel.layers.begin() + 1, panel.layers.begin() + 3);
    panel.table->performBatchUpdates([&] {
        panel.table->reloadItems({IndexPath(0)});
        panel.table->deleteItems({IndexPath(1), IndexPath(2)});
    });
    screen.wait(0.1);
    EXPECT_NEAR(panel.table->contentSize().height, 4 * 55, 1e-6);
    screen.wait(0.4);
    EXPECT_EQ(screen.text(), "Folder\nTitle\nStar\nPhoto");
    panel.layers = open;
    panel.table->insertItems({IndexPath(1), IndexPath(2)}, ListView::ItemAnimation::bottom);
    screen.wait(0.15);
    screen.save("list-opening-folder");
    screen.wait(0.4);
    EXPECT_EQ(screen.text(), "Folder\nSun\nCloud\nTitle\nStar\nPhoto");
}

TEST(TableViewTest, aRowHasItsOwnMenu) {
    struct Menus : Object, UITableViewDelegate {
        Ref<UIContextMenuConfiguration> contextMenuForRow(UITableView&, IndexPath row, CGPoint) override {
            if (row.item == 0) return nullptr;
            return make<UIContextMenuConfiguration>([this, row] {
                return make<UIMenu>(
                    UIMenuElements{make<UIAction>(QStringLiteral("Delete"), nullptr, [this, row] { chosen = row; })});
            });
        }
        void didSelectRow(UITableView&, IndexPath) override { ++taps; }
        std::optional<IndexPath> chosen;
        int taps = 0;
    };
    LayersScreen screen;
    const auto menus = make<Menus>();
    screen.panel->table->delegate = menus;
    screen.openMenu("Star");
    screen.save("list-row-menu");
    screen.tap("Delete");
    screen.wait(0.5);
    EXPECT_EQ(menus->chosen, IndexPath(4));
    screen.touchDown("Title");
    screen.wait(1);
    EXPECT_TRUE(screen.shows(QStringLiteral("Delete")));
    screen.touchUp();
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    EXPECT_EQ(menus->taps, 0);
    screen.hold("Folder", 1);
    EXPECT_EQ(menus->taps, 1) << "without a menu a long tap is a tap";
}
