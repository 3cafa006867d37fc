/*
 * Runs a file picker as a stack of folder lists and delivers its result to the delegate. A tap on
 * a file reaches toggle, which either answers at once or collects marks. The answer goes through
 * choose, which closes the picker, copies the files in the background if asCopy is set, and
 * reports on the main queue. choose and viewDidDisappear share isDone, so that a picker reports
 * either a choice or a cancellation, and does so once.
 */
#include "platform/ui/UIDocumentPickerViewController.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/UTType.h"
#include "platform/foundation/UUID.h"
#include "platform/ui/FileListController.h"
#include "platform/ui/UIView.h"

#include <QDir>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

QStringList extensionsOf(const QStringList& types) {
    QStringList extensions;
    for (const QString& type : types) {
        if (type == QLatin1String("public.font")) {
            extensions << u"ttf"_s << u"otf"_s << u"ttc"_s;
        } else {
            // Takes what follows the last dot: public.png gives png, and a type of the app's own
            // such as org.sample.Theme gives theme.
            extensions << type.section(u'.', -1).toLower();
        }
    }
    return extensions;
}

// A file that cannot be copied is handed out itself: whoever reads it learns why.
std::vector<QUrl> copies(const std::vector<QUrl>& files) {
    std::vector<QUrl> result;
    for (const QUrl& file : files) {
        // Each copy gets a folder with a fresh name, so that two files called a.ttf from different
        // places keep their name without colliding.
        const QUrl folder = appendingPathComponent(FileManager::temporaryDirectory(), uuidString());
        const QUrl copy = appendingPathComponent(folder, file.fileName());
        try {
            FileManager::createDirectory(folder);
            FileManager::copyItem(file, copy);
            result.push_back(copy);
        } catch (const Error&) {
            result.push_back(file);
        }
    }
    return result;
}

// Who takes one file after the other finds them together.
QUrl& lastFolder() {
    // Empty until the first choice, then shared by all pickers of the process.
    static QUrl folder;
    return folder;
}

} // namespace

UIDocumentPickerViewController::UIDocumentPickerViewController(const QStringList& documentTypes)
    : types(documentTypes)
    , extensions(extensionsOf(documentTypes)) {}

void UIDocumentPickerViewController::viewDidLoad() {
    UINavigationController::viewDidLoad();
    view()->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    const QUrl home = QUrl::fromLocalFile(QDir::homePath());
    // The way back leads to the rest of the computer.
    std::vector<QUrl> folders{QUrl::fromLocalFile(QDir::rootPath()), directoryURL.isEmpty() ? home : directoryURL};
    // The remembered folder counts only if no directoryURL was set and it still exists. With
    // /data/fonts remembered, the stack is the root, home and /data/fonts.
    if (directoryURL.isEmpty() && lastFolder() != home && FileManager::fileExists(lastFolder()))
        folders.push_back(lastFolder());
    std::vector<Ref<UIViewController>> lists;
    for (const QUrl& folder : folders)
        lists.push_back(make<FileListController>(*this, folder));
    setViewControllers(lists, false);
}

bool UIDocumentPickerViewController::accepts(const QUrl& file) const {
    const UTType type = UTType::ofFile(file.fileName());
    return types.contains(QLatin1String("public.data")) ||
           extensions.contains(file.fileName().section(u'.', -1), Qt::CaseInsensitive) ||
           std::ranges::any_of(types, [&](const QString& wanted) { return type.conformsTo(wanted); });
}

void UIDocumentPickerViewController::toggle(const QUrl& file) {
    if (!allowsMultipleSelection) return choose({file});
    // erase returns how many it removed: 0 means the file was not marked yet, so it is added at
    // the end, and files keeps the order of the taps.
    if (std::erase(files, file) == 0) files.push_back(file);
    for (const auto& each : viewControllers()) {
        if (const auto list = as<FileListController>(each)) list->update();
    }
}

void UIDocumentPickerViewController::choose(const std::vector<QUrl>& urls) {
    // Set before dismiss, so that viewDidDisappear finds it true and does not report a
    // cancellation as well.
    if (std::exchange(isDone, true)) return;
    if (!urls.empty()) lastFolder() = urls.front().adjusted(QUrl::RemoveFilename | QUrl::StripTrailingSlash);
    dismiss(true, [self = Ref(this), urls] {
        const auto tell = [](UIDocumentPickerViewController& picker, const std::vector<QUrl>& answer) {
            if (const auto told = picker.delegate.lock()) told->documentPickerDidPickDocuments(picker, answer);
        };
        if (!self->asCopy) return tell(*self, urls);
        // The picker goes on to the main queue with the answer, so that it never ends elsewhere.
        DispatchQueue::global().async([urls, tell, picker = self]() mutable {
            // copies runs while the capture is built, still on the global queue, so that slow
            // copying does not hold up the main one.
            DispatchQueue::main().async(
                [answer = copies(urls), tell, last = std::move(picker)] { tell(*last, answer); });
        });
    });
}

void UIDocumentPickerViewController::viewDidDisappear(bool) {
    if (std::exchange(isDone, true)) return;
    if (const auto told = delegate.lock()) told->documentPickerWasCancelled(*this);
}
