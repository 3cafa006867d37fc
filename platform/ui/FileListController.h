#pragma once

#include "platform/foundation/FileManager.h"
#include "platform/ui/UIViewController.h"

class UIDocumentPickerViewController;

// A folder in the document picker: its folders, then the files that can be chosen.
class FileListController final : public UIViewController {
public:
    FileListController(UIDocumentPickerViewController& picker, const QUrl& folder);

    // After a change of what is chosen.
    void update();

protected:
    void viewDidLoad() override;

private:
    class List;

    const Weak<UIDocumentPickerViewController> picker;
    const QUrl folder;
    Ref<List> list;
};
