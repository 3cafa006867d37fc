/*
 * Shows named rows in an editable table and lets them be dragged into and out of a folder. While a
 * row is dragged, the table asks for a target, and the answer fixes both the place and whether the
 * row would join the folder. The drop then applies that stored answer through a change of the list
 * that can be undone. Targets, moves and selections are written to a log that is emptied when it
 * is read.
 */
#pragma once

#include "platform/foundation/UndoManager.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UITableView.h"

using namespace Qt::StringLiterals;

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
        setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
        table->registerCell<LayerRow>(u"Layer"_s);
        table->dataSource = this;
        table->delegate = this;
        table->setEditing(true);
        // Without this a table in editing mode takes no taps, and didSelectRow would not be
        // called.
        table->allowsSelectionDuringEditing = true;
        table->setShowsHandlesOnLeft(true);
        table->pinToEdges();
        addSubview(table);
    }

    int numberOfRows(UITableView&, int) override { return int(layers.size()); }
    Ref<UITableViewCell> cellForRow(UITableView& view, IndexPath row) override {
        const auto cell = view.dequeueReusableCell<LayerRow>(u"Layer"_s);
        const Layer& layer = at(row);
        cell->label->setText(layer.name);
        cell->label->setFont(UIFont::system(15, row.item == 0 ? UIFont::Weight::semibold : UIFont::Weight::regular));
        // The left inset is what tells a row of the folder from the others on the screen.
        cell->setSeparatorInset({0, layer.isInFolder ? 46.0 : 16.0, 0, 0});
        return cell;
    }
    double heightForRow(UITableView&, IndexPath row) override { return at(row).height; }
    bool canMoveRow(UITableView&, IndexPath row) override { return at(row).name != QLatin1String("Photo"); }
    void didSelectRow(UITableView&, IndexPath row) override { log.append(at(row).name); }

    // Star dragged from 4 to 3 comes from below, looks at Title and stays out. Had it gone up to 2
    // and back down to 3, it would look at Cloud and join.
    IndexPath targetForMove(UITableView&, IndexPath from, IndexPath proposed) override {
        const int before = last.value_or(from).item;
        // A repeated proposal keeps the direction found before.
        if (proposed.item != before) isUpward = proposed.item < before;
        last = proposed;
        auto rest = layers;
        rest.erase(rest.begin() + from.item);
        // The folder stays on top, the photo at the bottom.
        const int place = std::clamp(proposed.item, 1, int(rest.size()) - 1);
        const Layer& neighbour = rest[std::size_t(isUpward ? place : place - 1)];
        // Right under the folder's own row a layer joins from either side, so an empty folder can
        // be filled, too.
        joins = neighbour.isInFolder || place == 1;
        log.append(u"%1>%2"_s.arg(from.item).arg(proposed.item));
        return IndexPath(place);
    }
    // Relies on targetForMove having set joins. The target counts in the list without the moved
    // row, hence erase before insert.
    void moveRow(UITableView&, IndexPath from, IndexPath to) override {
        log.append(u"%1=%2"_s.arg(from.item).arg(to.item));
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
        // Has to come before layers is replaced, as it copies the old rows. Undoing runs through
        // set again and so registers the way back; set itself does not reload the table.
        undo->registerUndo(this, [before = layers](LayersPanel& self) {
            self.set(before);
            self.table->reloadData();
        });
        layers = next;
    }

    // Brackets mark the folder's layers: the initial list reads "Folder (Sun) (Cloud) Title Star
    // Photo".
    QString rows() const {
        QStringList names;
        for (const Layer& each : layers)
            names.append(each.isInFolder ? u'(' + each.name + u')' : each.name);
        return names.join(u' ');
    }
    QString said() { return std::exchange(log, {}).join(u' '); }
    const Layer& at(IndexPath row) const { return layers[std::size_t(row.item)]; }

    std::vector<Layer> layers{{u"Folder"_s}, {u"Sun"_s, true}, {u"Cloud"_s, true, 110},
                              {u"Title"_s},  {u"Star"_s},      {u"Photo"_s}};
    const Ref<UITableView> table = make<UITableView>();
    const Ref<UndoManager> undo = make<UndoManager>();
    QStringList log;

private:
    // The previous proposal of the running drag; while it is empty, the row's starting place
    // stands in for it.
    std::optional<IndexPath> last;
    bool isUpward = false;
    bool joins = false;
};
