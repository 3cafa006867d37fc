#pragma once

#include <QByteArray>
#include <QFile>
#include <QString>

// Lines in a file that never outgrows its size: "name.log" is the newest, "name.1.log" the one before. The oldest goes.
class RollingFile {
public:
    RollingFile(const QString& folder, const QString& name, qint64 largestSize, int mostFiles);

    void append(QByteArray line);

private:
    QString path(int age) const;
    void roll();

    QString start;
    qint64 largestSize;
    int mostFiles;
    QFile file;
};
