#pragma once

#include "tests/support/TemporaryHome.h"

#include <QDir>
#include <QSize>
#include <QTemporaryDir>

// A person's folder of pictures and videos, which is the library during its life.
class Pictures {
public:
    Pictures();

    QString path(const QString& name) const { return folder.filePath(name); }
    // Their names end in the kind of file.
    QString photo(const QString& name, QSize size = {400, 300}, const char* color = "steelblue") const;
    QString video(const QString& name, double seconds, QSize size = {320, 180}) const;
    // Visible ones.
    QStringList saved() const;

private:
    const TemporaryHome home;
    const QTemporaryDir folder;
};
