#include "platform/screens/UIActivityViewController.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/OpenURL.h"
#include "platform/foundation/UTType.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/ui/UIControl.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIPasteboard.h"
#include "platform/ui/UISheetPresentationController.h"

#include <QFileInfo>
#include <QLocale>
#include <QStandardPaths>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double margin = 16, gap = 12, pictureSize = 64, top = 28, rowHeight = 52, iconSize = 22;

struct Activity {
    UIActivityType type;
    const char* symbol;
    QString title;
};

std::vector<Activity> activities() {
    return {{UIActivityType::saveToDownloads, "tray.and.arrow.down", localized("Save to Downloads")},
            {UIActivityType::copyToPasteboard, "doc.on.doc", localized("Copy")},
            {UIActivityType::openInOtherProgram, "arrow.up.forward.circle", localized("Open in another program")}};
}

double sheetHeight() {
    return top + pictureSize + margin + rowHeight * double(activities().size()) + 2 * margin;
}

class ActivityRow final : public UIControl {
public:
    ActivityRow(const CGRect& frame, const Activity& activity, bool hasLine)
        : UIControl(frame) {
        const auto icon = make<UIImageView>(UIImage::system(activity.symbol));
        icon->setContentMode(UIViewContentMode::scaleAspectFit);
        icon->setTintColor(UIColor::white());
        icon->setFrame({margin, (rowHeight - iconSize) / 2, iconSize, iconSize});
        addSubview(icon);
        const double left = margin + iconSize + gap;
        const auto title = make<UILabel>(CGRect(left, 0, frame.width() - left - margin, rowHeight));
        title->setFont(UIFont::system(15));
        title->setText(activity.title);
        addSubview(title);
        if (!hasLine) return;
        const auto line = make<UIView>(CGRect(left, rowHeight - 0.5, frame.width() - left, 0.5));
        line->setBackgroundColor(UIColor::named("separator"));
        addSubview(line);
    }

    bool pointInside(CGPoint point) const override { return bounds().contains(point); }

protected:
    void stateDidChange() override { setBackgroundColor(isHighlighted() ? UIColor::gray(1, 0.08) : UIColor::clear()); }
};

Ref<UIImage> pictureOf(const QUrl& file) {
    if (!UTType::ofFile(file.fileName()).conformsTo("public.movie")) return UIImage::fromFile(file.toLocalFile());
    try {
        const auto generator = make<AVAssetImageGenerator>(make<AVURLAsset>(file));
        generator->appliesPreferredTrackTransform = true;
        generator->maximumSize = {2 * pictureSize, 2 * pictureSize};
        return make<UIImage>(generator->copyCGImage(CMTime::zero));
    } catch (const Error&) {
        return nullptr;
    }
}

void saveToDownloads(const QUrl& file) {
    const QFileInfo name(file.fileName());
    const QUrl folder = UIActivityViewController::downloads();
    FileManager::createDirectory(folder);
    QUrl target = appendingPathComponent(folder, name.fileName());
    for (int number = 2; FileManager::fileExists(target); ++number) {
        target = appendingPathComponent(
            folder, QString("%1 %2.%3").arg(name.completeBaseName()).arg(number).arg(name.suffix()));
    }
    // Whoever sees it there has the whole file.
    const QUrl draft = appendingPathComponent(folder, '.' + uuidString());
    FileManager::copyItem(file, draft);
    FileManager::moveItem(draft, target);
}

} // namespace

UIActivityViewController::UIActivityViewController(const std::vector<QUrl>& files)
    : files(files) {
    const Ref<UISheetPresentationController> sheet = sheetPresentationController();
    sheet->setDetents({UISheetPresentationControllerDetent::custom(sheetHeight())});
    sheet->setPrefersGrabberVisible(true);
}

QUrl UIActivityViewController::downloads() {
    return QUrl::fromLocalFile(QStandardPaths::writableLocation(QStandardPaths::DownloadLocation));
}

void UIActivityViewController::viewDidLoad() {
    view()->setBackgroundColor(UIColor::named("toolbarBackgroundColor"));
    addDescription();
    addActivities();
}

// A picture of the first file, the names and how large all are.
void UIActivityViewController::addDescription() {
    const double width = view()->bounds().width();
    const auto picture = make<UIImageView>();
    picture->setFrame({margin, top, pictureSize, pictureSize});
    picture->setContentMode(UIViewContentMode::scaleAspectFill);
    picture->setBackgroundColor(UIColor::named("toolbarItemBackgroundColor"));
    picture->layer()->setCornerRadius(12);
    picture->layer()->setMasksToBounds(true);
    view()->addSubview(picture);

    const double left = margin + pictureSize + gap;
    const auto name = make<UILabel>(CGRect(left, top + 10, width - left - margin, 22));
    name->setFont(UIFont::system(17, UIFont::Weight::semibold));
    name->setLineBreakMode(NSLineBreakMode::byTruncatingMiddle);
    const auto size = make<UILabel>(CGRect(left, top + 34, width - left - margin, 18));
    size->setFont(UIFont::system(13));
    size->setTextColor(UIColor::named("secondaryLabel"));
    qint64 bytes = 0;
    for (const QUrl& file : files)
        bytes += FileManager::fileSize(file).value_or(0);
    size->setText(QLocale().formattedDataSize(bytes, 1, QLocale::DataSizeSIFormat));
    view()->addSubview(name);
    view()->addSubview(size);
    if (files.empty()) return;
    QStringList names;
    for (const QUrl& file : files)
        names.append(file.fileName());
    name->setText(names.join(u", "_s));
    DispatchQueue::global(QualityOfService::userInitiated)
        .async([file = files.front(), weak = Weak<UIImageView>(picture)] {
            DispatchQueue::main().async([image = pictureOf(file), weak] {
                const auto living = weak.lock();
                if (!living) return;
                living->setContentMode(image ? UIViewContentMode::scaleAspectFill : UIViewContentMode::center);
                living->setTintColor(UIColor::white());
                living->setImage(image ? image : UIImage::system("shippingbox"));
            });
        });
}

void UIActivityViewController::addActivities() {
    const double width = view()->bounds().width();
    const std::vector<Activity> rows = activities();
    const auto group =
        make<UIView>(CGRect(margin, top + pictureSize + margin, width - 2 * margin, rowHeight * double(rows.size())));
    group->setBackgroundColor(UIColor::named("toolbarItemBackgroundColor"));
    group->layer()->setCornerRadius(16);
    group->layer()->setMasksToBounds(true);
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const auto row = make<ActivityRow>(CGRect(0, rowHeight * double(i), group->bounds().width(), rowHeight),
                                           rows[i], i + 1 < rows.size());
        row->on(UIControlEvents::touchUpInside,
                weakly(this, [type = rows[i].type](UIActivityViewController& self) { self.perform(type); }));
        group->addSubview(row);
    }
    view()->addSubview(group);
}

bool UIActivityViewController::run(UIActivityType activity) const {
    try {
        switch (activity) {
        case UIActivityType::saveToDownloads:
            std::for_each(files.begin(), files.end(), saveToDownloads);
            return true;
        case UIActivityType::copyToPasteboard:
            UIPasteboard::general().setFiles(files);
            return true;
        case UIActivityType::openInOtherProgram:
            return std::all_of(files.begin(), files.end(), openFile);
        }
    } catch (const Error&) {
        // The disk is full, or the folder belongs to somebody else.
    }
    return false;
}

void UIActivityViewController::perform(UIActivityType activity) {
    isPerforming = true;
    dismiss(true, [self = Ref(this), activity] { self->finish(activity, self->run(activity)); });
}

void UIActivityViewController::finish(std::optional<UIActivityType> activity, bool completed) {
    if (const auto told = std::exchange(completion, nullptr)) told(activity, completed);
}

void UIActivityViewController::viewDidDisappear(bool) {
    if (!isPerforming) finish({}, false);
}
