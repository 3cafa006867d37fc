/*
 * Shows one folder of a document picker as a scrolling list, folders first and then the files that
 * the picker accepts. Loading reads, filters and sorts the items once; the list then makes row
 * views for what is in sight. A tap on a folder pushes another controller of this kind, while a
 * tap on a file goes to the picker, which keeps the choice. `update` brings check marks and
 * buttons in line with that choice.
 */
#include "platform/ui/FileListController.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/UTType.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIControl.h"
#include "platform/ui/UIDocumentPickerViewController.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIScrollView.h"

#include <algorithm>
#include <cmath>
#include <map>

using namespace Qt::StringLiterals;

namespace {

constexpr double rowHeight = 52, padding = 16, iconSize = 22, photoSize = 32, gap = 12, signSize = 18;

UIColor color(const char* name) {
    return UIColor::named(QLatin1String(name));
}

Ref<UIImageView> symbol(const char* name, const UIColor& tint, const CGRect& frame) {
    const auto view = make<UIImageView>(UIImage::system(QLatin1String(name)));
    view->setContentMode(UIViewContentMode::scaleAspectFit);
    view->setTintColor(tint);
    view->setFrame(frame);
    return view;
}

// Photos are known by what they show, not by their names.
void showPhoto(const Ref<UIImageView>& icon, const QUrl& file) {
    // The file is read on a background queue, and the view is changed on the main one. The icon is
    // held weakly, so a row that is gone before its turn costs no reading.
    if (!UTType::ofFile(file.fileName()).conformsTo("public.image")) return;
    DispatchQueue::global(QualityOfService::userInitiated).async([file, icon = Weak<UIImageView>(icon)] {
        if (icon.isGone()) return;
        Ref<CGImage> picture;
        try {
            const auto source = CGImageSource::create(FileManager::read(file));
            // Twice as many pixels as points, 64 for 32, which fits the scale of 2 given to the
            // image below.
            picture = source ? source->thumbnail(int(photoSize) * 2) : nullptr;
        } catch (const Error&) {
            // It has no picture then.
        }
        if (!picture) return;
        DispatchQueue::main().async([picture, icon] {
            const auto view = icon.lock();
            if (!view) return;
            // Setting the bounds grows the icon from 22 to 32 points about its centre, so photos
            // stay in line with the symbols.
            view->setBounds({0, 0, photoSize, photoSize});
            view->setContentMode(UIViewContentMode::scaleAspectFill);
            view->layer()->setCornerRadius(4);
            view->setClipsToBounds(true);
            view->setImage(make<UIImage>(picture, 2));
        });
    });
}

// One item of the list. The check mark and a folder's chevron have the same place at the right,
// which works because a tap on a folder opens it and does not choose it.
class Row final : public UIControl {
public:
    Row(const CGRect& frame, const FileManager::Item& item)
        : UIControl(frame)
        , check(symbol("checkmark", color("systemYellow"), signPlace())) {
        const auto icon = symbol(item.isDirectory ? "folder" : "doc", UIColor::white(),
                                 {padding, (rowHeight - iconSize) / 2, iconSize, iconSize});
        addSubview(icon);
        if (!item.isDirectory) showPhoto(icon, item.url);
        const double left = padding + iconSize + gap;
        const auto name = make<UILabel>(CGRect(left, 0, signPlace().minX() - gap - left, rowHeight));
        name->setFont(UIFont::system(15));
        name->setLineBreakMode(NSLineBreakMode::byTruncatingMiddle);
        name->setText(item.url.fileName());
        addSubview(name);
        addSubview(check);
        if (item.isDirectory) addSubview(symbol("chevron.right", color("tertiaryLabel"), signPlace()));
        const auto line = make<UIView>(CGRect(left, rowHeight - 0.5, frame.width() - left, 0.5));
        line->setBackgroundColor(color("separator"));
        addSubview(line);
    }

    void setChosen(bool isChosen) { check->setHidden(!isChosen); }
    bool pointInside(CGPoint point) const override { return bounds().contains(point); }

protected:
    void stateDidChange() override { setBackgroundColor(isHighlighted() ? UIColor::gray(1, 0.08) : UIColor::clear()); }

private:
    CGRect signPlace() const {
        return {bounds().width() - padding - signSize, (rowHeight - signSize) / 2, signSize, signSize};
    }

    const Ref<UIImageView> check;
};

} // namespace

// Has views only for the rows in sight.
class FileListController::List final : public UIScrollView {
public:
    std::vector<FileManager::Item> items;
    std::function<void(const FileManager::Item&)> tapped;
    // Has to be set before a layout with items, which asks it for each row in sight.
    std::function<bool(const FileManager::Item&)> isChosen;

    void layoutSubviews() override {
        setContentSize({bounds().width(), double(items.size()) * rowHeight});
        // Clamping comes before the conversion, since a list pulled down at its top has a negative
        // y, which an unsigned type cannot hold. With bounds from 0 to 500, rows 0 to 9 are in
        // sight: 500 / 52 rounds down to 9, and `end` is one more.
        const auto rowAt = [&](double y) {
            return std::size_t(std::clamp(std::floor(y / rowHeight), 0.0, double(items.size())));
        };
        const std::size_t first = rowAt(bounds().minY()), end = std::min(rowAt(bounds().maxY()) + 1, items.size());
        std::erase_if(rows, [&](const auto& each) {
            const bool isInSight = each.first >= first && each.first < end;
            if (!isInSight) each.second->removeFromSuperview();
            return !isInSight;
        });
        for (std::size_t index = first; index < end; ++index) {
            // This puts in a null reference where there is no row yet; a row that is already there
            // is kept and gets its mark anew.
            auto& row = rows[index];
            if (!row) row = makeRow(index);
            row->setChosen(isChosen(items[index]));
        }
    }

private:
    Ref<Row> makeRow(std::size_t index) {
        const auto row = make<Row>(CGRect(0, double(index) * rowHeight, bounds().width(), rowHeight), items[index]);
        // The item is copied for the call, so that it stays valid whatever the callback does to
        // the list.
        row->on(UIControlEvents::touchUpInside,
                weakly(this, [index](List& self) { self.tapped(FileManager::Item(self.items[index])); }));
        addSubview(row);
        return row;
    }

    std::map<std::size_t, Ref<Row>> rows;
};

FileListController::FileListController(UIDocumentPickerViewController& picker, const QUrl& folder)
    : picker(&picker)
    , folder(folder) {
    // Without its last slash, /music/ gives music; the root has no name, so its path is the title.
    const QString name = folder.adjusted(QUrl::StripTrailingSlash).fileName();
    setTitle(name.isEmpty() ? folder.path() : name);
}

void FileListController::viewDidLoad() {
    view()->setBackgroundColor(color("toolbarBackgroundColor"));
    list = make<List>();
    list->setFrame(view()->bounds());
    list->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    list->alwaysBounceVertical = true;
    try {
        for (const auto& item : FileManager::itemsInDirectory(folder)) {
            if (item.isDirectory || picker.lock()->accepts(item.url)) list->items.push_back(item);
        }
    } catch (const Error&) {
        // Somebody else's folder looks empty.
    }
    // Folders before files, and within each kind the order that the user's locale gives to names.
    std::sort(list->items.begin(), list->items.end(), [](const auto& a, const auto& b) {
        if (a.isDirectory != b.isDirectory) return a.isDirectory;
        return a.url.fileName().localeAwareCompare(b.url.fileName()) < 0;
    });
    list->tapped = weakly(this, [](FileListController& self, const FileManager::Item& item) {
        const auto owner = self.picker.lock();
        if (item.isDirectory) {
            owner->pushViewController(make<FileListController>(*owner, item.url), true);
        } else {
            owner->toggle(item.url);
        }
    });
    // Marks come from the picker's own choice, compared by URL, so a file stays chosen when
    // another folder is opened.
    list->isChosen = [picker = picker](const FileManager::Item& item) {
        const auto& chosen = picker.lock()->chosen();
        return std::find(chosen.begin(), chosen.end(), item.url) != chosen.end();
    };
    view()->addSubview(list);
    // A folder that cannot be read ends here as well, since the error left `items` empty.
    if (list->items.empty()) {
        const auto empty = symbol("folder", color("secondaryLabel"), {0, 0, 32, 32});
        empty->pin(Anchor::centerX);
        empty->pin(Anchor::centerY);
        empty->pin(Anchor::width, 32);
        empty->pin(Anchor::height, 32);
        view()->addSubview(empty);
        const auto words = make<UILabel>();
        words->setText(localized("Nothing to choose here"));
        words->setFont(UIFont::system(15));
        words->setTextColor(color("secondaryLabel"));
        words->pin(Anchor::centerX);
        words->pin(Anchor::top, *empty, Anchor::bottom, gap);
        view()->addSubview(words);
    }
    update();
}

// Does nothing before the view is loaded; `viewDidLoad` calls it at its end to make up for that. A
// new layout is enough to refresh the marks, because it asks `isChosen` for the rows in sight.
void FileListController::update() {
    const auto owner = picker.lock();
    if (!owner || !list) return;
    list->setNeedsLayout();
    // The buttons are built anew each time, so that the confirming one comes and goes with the
    // choice.
    UINavigationItem::Items items{UIBarButtonItem::close(weakly(owner.get(), [](auto& self) { self.dismiss(true); }))};
    if (!owner->chosen().empty()) {
        const auto done = make<UIBarButtonItem>(UIImage::system(u"checkmark"_s), UIBarButtonItem::Style::done,
                                                weakly(owner.get(), [](auto& self) { self.choose(self.chosen()); }));
        done->accessibilityLabel = u"Done"_s;
        items.push_back(done);
    }
    navigationItem().setRightBarButtonItems(items);
}
