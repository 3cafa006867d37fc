#pragma once

#include "platform/photos/NSItemProvider.h"
#include "platform/ui/UINavigationController.h"

class PHPickerViewController;
class PhotoGridController;

enum class PHPickerFilter { any, images, videos };

struct PHPickerConfiguration {
    // 0 stands for no limit. With 1, a tap is the choice.
    int selectionLimit = 1;
    PHPickerFilter filter = PHPickerFilter::any;
    std::vector<QString> preselectedAssetIdentifiers;
    // Where there is nothing to choose: in place of the folder that is looked through.
    QString emptyHint = {};
    // Where they cannot be taken now: videos are dimmed, and a click on one says this.
    QString whyNoVideos = {};
};

struct PHPickerResult {
    // None for files that lie outside of the library.
    std::optional<QString> assetIdentifier;
    NSItemProvider itemProvider;
};

class PHPickerViewControllerDelegate {
public:
    // In the order of choice; nothing when the person has closed the picker. Who is told also dismisses it.
    virtual void pickerDidFinishPicking(PHPickerViewController& picker, const std::vector<PHPickerResult>& results) = 0;

protected:
    ~PHPickerViewControllerDelegate() = default;
};

// Lets a person choose photos and videos of the library.
class PHPickerViewController final : public UINavigationController {
public:
    explicit PHPickerViewController(const PHPickerConfiguration& configuration);

    const PHPickerConfiguration configuration;
    Weak<PHPickerViewControllerDelegate> delegate;

    void viewDidDisappear(bool animated) override;

protected:
    void viewDidLoad() override;

private:
    friend class PhotoGridController;
    void finish(const std::vector<Ref<PHAsset>>& assets, const std::vector<Ref<PHAsset>>& others = {});

    bool isDone = false;
};
