#pragma once

#include "platform/ui/UINavigationController.h"

#include <QStringList>
#include <QUrl>

class UIDocumentPickerViewController;

class UIDocumentPickerDelegate {
public:
    // The picker has closed by then.
    virtual void documentPickerDidPickDocuments(UIDocumentPickerViewController&, const std::vector<QUrl>&) = 0;
    virtual void documentPickerWasCancelled(UIDocumentPickerViewController&) {}

protected:
    ~UIDocumentPickerDelegate() = default;
};

// Lets a person choose files, folder by folder. Each folder is a screen of the stack.
class UIDocumentPickerViewController final : public UINavigationController {
public:
    // The types are names such as "public.font" or "public.image", or "public.data" for any file; a type of the app's
    // own ends in the extension of its files.
    explicit UIDocumentPickerViewController(const QStringList& documentTypes);

    Weak<UIDocumentPickerDelegate> delegate;
    bool allowsMultipleSelection = false;
    // Hands out copies in the temporary folder, which the receiver may keep or change.
    bool asCopy = true;
    // Where it opens: at home, if nobody says otherwise.
    QUrl directoryURL;

    bool accepts(const QUrl& file) const;
    const std::vector<QUrl>& chosen() const { return files; }
    // A tap on a file: takes it, or with several to choose, marks it or not.
    void toggle(const QUrl& file);
    // Closes the picker with this answer.
    void choose(const std::vector<QUrl>& urls);

    void viewDidDisappear(bool animated) override;

protected:
    void viewDidLoad() override;

private:
    const QStringList types, extensions;
    std::vector<QUrl> files;
    bool isDone = false;
};
