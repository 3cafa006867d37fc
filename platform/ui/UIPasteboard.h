#pragma once

#include "platform/foundation/Date.h"
#include "platform/foundation/Object.h"

#include <QString>

#include <memory>
#include <optional>
#include <vector>

class QByteArray;
class QMimeData;
class QUrl;
class UIImage;

// The clipboard that the programs of the desktop share. Without a desktop the program has one of its own.
class UIPasteboard {
public:
    static UIPasteboard& general();

    bool hasStrings() const;
    QString string() const;
    void setString(const QString& text);

    // Files of pictures count too.
    bool hasImages() const;
    Ref<UIImage> image() const;
    // How a picture is offered, such as "public.png", for `data`. Empty without one; files don't count.
    QString imageType() const;
    void setImage(const Ref<UIImage>& image);

    // The bytes of a type such as "com.compuserve.gif", unchanged.
    std::optional<QByteArray> data(const QString& type) const;
    void setData(const QByteArray& data, const QString& type);

    // Several types of one thing. After the date the clipboard is empty again, unless somebody copied anything since.
    void setItem(const std::vector<std::pair<QString, QByteArray>>& dataByType,
                 std::optional<Date> expirationDate = {});

    // The copied files of this computer.
    std::vector<QUrl> files() const;
    // For file managers, and as a picture or film if it is a single one.
    void setFiles(const std::vector<QUrl>& files);

    // Grows with every change, whoever makes it.
    int changeCount() const { return changes; }

private:
    UIPasteboard();
    ~UIPasteboard();
    const QMimeData* contents() const;
    void setContents(std::unique_ptr<QMimeData> contents);

    std::unique_ptr<QMimeData> own;
    int changes = 0;
};
