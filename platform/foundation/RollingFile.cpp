#include "platform/foundation/RollingFile.h"

#include <QDir>

RollingFile::RollingFile(const QString& folder, const QString& name, qint64 largestSize, int mostFiles)
    : start(folder + u'/' + name)
    , largestSize(largestSize)
    , mostFiles(mostFiles)
    , file(path(0)) {
    QDir().mkpath(folder);
    file.open(QFile::Append | QFile::Unbuffered);
}

void RollingFile::append(QByteArray line) {
    line.truncate(largestSize - 1);
    line += '\n';
    if (file.size() + line.size() > largestSize) roll();
    file.write(line);
}

QString RollingFile::path(int age) const {
    return start + (age ? u'.' + QString::number(age) : QString()) + QLatin1String(".log");
}

void RollingFile::roll() {
    file.close();
    QFile::remove(path(mostFiles - 1));
    for (int age = mostFiles - 1; age > 0; --age)
        QFile::rename(path(age - 1), path(age));
    file.open(QFile::Append | QFile::Unbuffered);
}
