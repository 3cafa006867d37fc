#pragma once

#include "platform/foundation/Error.h"
#include "platform/photos/PHAsset.h"

#include <QByteArray>

#include <functional>
#include <optional>

enum class PHAuthorizationStatus { notDetermined, restricted, denied, authorized };

// Why nothing could be saved. The numbers are looked for.
namespace PHPhotosError {
constexpr char domain[] = "PHPhotosErrorDomain";
enum Code { notEnoughSpace = 3302, missingResource = 3303, accessRestricted = 3310 };
} // namespace PHPhotosError

// The pictures and videos of a person: those in the folders that the setting "photoLibraryFolders" names, or in the
// desktop's folders for pictures and videos. Belongs to the main thread and answers there, later.
class PHPhotoLibrary {
public:
    static PHPhotoLibrary& shared();

    // What is new in the folders is found each time. Newest first; without a type all of them.
    using Assets = std::vector<Ref<PHAsset>>;
    void fetchAssets(std::optional<PHAssetMediaType> type, std::function<void(const Assets&)> completion);

    PHAuthorizationStatus authorizationStatus() const { return status; }
    void setAuthorizationStatus(PHAuthorizationStatus next) { status = next; }
    void requestAuthorization(std::function<void(PHAuthorizationStatus)> completion);

    // Gathers what is to be saved.
    class Changes {
    public:
        void addAsset(PHAssetResourceType type, const QUrl& file);
        void addAsset(PHAssetResourceType type, const QByteArray& data);

    private:
        friend class PHPhotoLibrary;
        struct Addition {
            QUrl file;
            QByteArray data;
            QString name;
        };
        std::vector<Addition> additions;
    };
    // All that `block` adds is saved, or nothing.
    void performChanges(const std::function<void(Changes&)>& block,
                        std::function<void(bool success, const std::optional<Error>& error)> completion);
    // Waits for it. A film takes a while to be copied, and the program may end meanwhile.
    static void finishSaving();

    // Where new things go.
    static QString ownFolder();

private:
    PHPhotoLibrary() = default;
    static void save(const std::vector<Changes::Addition>& additions, const QString& folder);

    PHAuthorizationStatus status = PHAuthorizationStatus::authorized;
};
