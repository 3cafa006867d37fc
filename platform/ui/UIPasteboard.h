#pragma once

#include <QString>

#include <memory>

class QMimeData;

// The clipboard that the programs of the desktop share. Without a desktop the program has one of its own.
class UIPasteboard {
public:
    static UIPasteboard& general();

    bool hasStrings() const;
    QString string() const;
    void setString(const QString& text);

private:
    UIPasteboard();
    ~UIPasteboard();
    const QMimeData* contents() const;
    void setContents(std::unique_ptr<QMimeData> contents);

    std::unique_ptr<QMimeData> own;
};
