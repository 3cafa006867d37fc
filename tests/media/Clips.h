#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"
#include "platform/media/AVAssetExportSession.h"
#include "platform/media/AVAssetTrack.h"

#include <QImage>
#include <QTemporaryDir>
#include <QUrl>

#include <functional>
#include <vector>

class AVAsset;
class CGImage;

// Films and sounds made on the spot. Each picture of a film says which one it is, in stripes that survive scaling.
class Clips {
public:
    QUrl url(const QString& name) const { return QUrl::fromLocalFile(folder.filePath(name)); }
    // What lies in the folder, hidden files too.
    QStringList names() const;

    // They are numbered from `first` on.
    QUrl film(const QString& name, int pictures, int perSecond = 30, QSize size = {320, 180}, int first = 0) const;
    // `sample` gives the sound at a time, -1…1.
    QUrl sound(const QString& name, double seconds, const std::function<double(double)>& sample) const;
    QUrl file(const QString& name, const QByteArray& bytes) const;

    // The same film with another matrix in its header: a, b, c, d, x and y.
    QUrl turned(const QUrl& film, const QString& name, const std::vector<double>& matrix) const;

    // The same film in a container that counts on from a clock which has already run for some seconds, and tells no
    // length of its pictures.
    QUrl late(const QUrl& film, const QString& name, int seconds) const;

private:
    QTemporaryDir folder;
};

QImage numberedPicture(int number, QSize size);
// -1 when there are no stripes, as on black.
int numberOn(const QImage& picture);

struct Picture {
    QImage image;
    double time;
};
// All pictures of a film, as they are stored.
std::vector<Picture> pictures(const QUrl& film);
std::vector<int> numbers(const QUrl& film);

// One channel of a track, all or a part of it.
std::vector<double> samples(const Ref<AVAssetTrack>& track, const CMTimeRange* range = nullptr);
double loudness(const std::vector<double>& samples, double from, double to, int sampleRate = 48000);
// How much of one tone there is, as the height of its wave.
double toneIn(const std::vector<double>& samples, double frequency, double from, double to, int sampleRate = 48000);

Ref<AVAssetTrack> videoTrack(const AVAsset& asset);
Ref<AVAssetTrack> audioTrack(const AVAsset& asset);

// Waits for the end.
AVAssetExportSessionStatus run(const Ref<AVAssetExportSession>& session);
