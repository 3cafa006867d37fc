/*
 * Reads the description of a test page from JSON and turns it into the same film in three forms: a
 * tree of animated layers, arguments for ffmpeg and arguments for melt. All three draw on the same
 * fields and on picture(), so a change to movement, fading or stacking in one of them has to be
 * made in the others, or the programs no longer do equal work. The two argument lists expect
 * savePictures() to have filled the folder before they are run.
 */
#include "bench/export/Page.h"

#include "platform/graphics/CGImage.h"
#include "platform/layers/CAAnimation.h"
#include "platform/layers/CALayer.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QPainter>
#include <QPainterPath>

#include <cmath>
#include <numbers>
#include <stdexcept>

namespace {

QPoint point(const QJsonValue& value) {
    return {value[0].toInt(), value[1].toInt()};
}

// Up to ten significant digits with no trailing zeros, and a point whatever the locale: 30 becomes
// "30" and 0.5 becomes "0.5".
QString text(double number) {
    return QString::number(number, 'g', 10);
}

} // namespace

// A page that cannot be opened throws. A missing or mistyped number reads as zero.
Page::Page(const QString& path) {
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) throw std::runtime_error("no page");
    const QJsonObject page = QJsonDocument::fromJson(file.readAll()).object();
    size = {page["width"].toInt(), page["height"].toInt()};
    seconds = page["seconds"].toDouble();
    framesPerSecond = page["framesPerSecond"].toInt();
    for (const QJsonValue element : page["elements"].toArray()) {
        elements.push_back(
            {element["size"].toInt(), point(element["from"]), point(element["to"]), element["appears"].toDouble()});
    }
}

// A star with a soft colour change and a rim, as stickers are.
QImage Page::picture(std::size_t element, int size) {
    QImage image(size, size, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    // Scale and shift together put the origin in the middle and the edges at -1 and 1, so the star
    // is drawn in the same numbers at any size.
    painter.scale(size / 2.0, size / 2.0);
    painter.translate(1, 1);
    QPainterPath star;
    // Element 0 has five points, and each later element one more.
    const int corners = 5 + int(element);
    for (int i = 0; i < 2 * corners; ++i) {
        // Even steps are the tips and odd ones the notches between them. Step 0 has the angle 0
        // and so lies straight above the middle.
        const double angle = std::numbers::pi * i / corners, radius = i % 2 ? 0.6 : 0.92;
        const QPointF corner(std::sin(angle) * radius, -std::cos(angle) * radius);
        i == 0 ? star.moveTo(corner) : star.lineTo(corner);
    }
    star.closeSubpath();
    QLinearGradient colors(0, -1, 0, 1);
    // A hue has to stay below 360. Element 7 gets 301 and 341.
    colors.setColorAt(0, QColor::fromHsv(int(element) * 43, 200, 250));
    colors.setColorAt(1, QColor::fromHsv(int(element) * 43 + 40, 220, 180));
    painter.fillPath(star, colors);
    // Half of the rim lies outside the path, so the tips reach to about 0.96 and are not cut off
    // at 1.
    painter.strokePath(star, QPen(Qt::white, 0.08));
    return image;
}

// The caller's clip layer becomes the lowest sublayer and is stretched over the page; the elements
// follow in order, so later ones cover earlier ones.
Ref<CALayer> Page::layers(const Ref<CALayer>& clip) const {
    const auto page = make<CALayer>();
    page->setFrame({0, 0, double(size.width()), double(size.height())});
    clip->setFrame(page->bounds());
    page->addSublayer(clip);
    for (std::size_t i = 0; i < elements.size(); ++i) {
        const Element& element = elements[i];
        const auto layer = make<CALayer>();
        layer->setContents(make<CGImage>(picture(i, element.size)));
        layer->setBounds({0, 0, double(element.size), double(element.size)});
        // The page gives the upper left corner, but a layer's position is its middle. A corner at
        // 100, 200 with size 300 becomes 250, 350.
        const auto middle = [&](QPoint corner) {
            return CGPoint{corner.x() + element.size / 2.0, corner.y() + element.size / 2.0};
        };
        layer->setPosition(middle(element.to));

        CABasicAnimation move("position");
        // Core Animation reads a begin time of zero as "now", so the start of the film has a
        // constant of its own.
        move.beginTime = AVCoreAnimationBeginTimeAtZero;
        move.duration = seconds;
        move.fromValue = middle(element.from);
        move.toValue = middle(element.to);
        layer->add(move, "move");
        if (element.appears > 0) {
            CABasicAnimation fade("opacity");
            fade.beginTime = element.appears;
            fade.duration = fadeTime;
            // Holds the first value before the fade starts. Without it the element would be seen
            // from the beginning, then vanish and fade in.
            fade.fillMode = CAMediaTimingFillMode::both;
            fade.fromValue = 0.0;
            fade.toValue = 1.0;
            layer->add(fade, "fade");
        }
        page->addSublayer(layer);
    }
    return page;
}

void Page::savePictures(const QString& folder) const {
    for (std::size_t i = 0; i < elements.size(); ++i)
        picture(i, elements[i].size).save(folder + QString("/%1.png").arg(i));
}

// Every element becomes a looped still picture as an input, and a chain of overlays lays them on
// the clip one after the other.
QStringList Page::ffmpeg(const QString& clip, const QString& folder, const QString& target) const {
    QStringList arguments{"-v", "error", "-y", "-i", clip};
    QString filters, last = "0:v";
    for (std::size_t i = 0; i < elements.size(); ++i) {
        const Element& element = elements[i];
        // The clip is input 0, so the picture of element i is input i + 1. The length is limited
        // here because a looped picture has no end.
        arguments << "-loop" << "1" << "-framerate" << text(framesPerSecond) << "-t" << text(seconds) << "-i"
                  << folder + QString("/%1.png").arg(i);
        const auto place = [&](int from, int to) {
            // A formula in the time t that the overlay works out for each frame. From 100 to 40 in
            // 8 s it reads 100+-60*t/8.
            return QString("%1+%2*t/%3").arg(from).arg(to - from).arg(text(seconds));
        };
        // The null filter passes pictures through unchanged, which keeps the chain the same for
        // elements that are there from the start.
        const QString fade = element.appears > 0
                                 ? QString("fade=in:st=%1:d=%2:alpha=1").arg(text(element.appears), text(fadeTime))
                                 : "null";
        // For element 0 this gives [1:v]format=rgba,null[e1];[0:v][e1]overlay=...[v1]; and the
        // label v1 is then what element 1 is laid on. The last label is the finished picture.
        filters +=
            QString("[%1:v]format=rgba,%2[e%1];[%3][e%1]overlay=x='%4':y='%5'[v%1];")
                .arg(i + 1)
                .arg(fade, last, place(element.from.x(), element.to.x()), place(element.from.y(), element.to.y()));
        last = QString("v%1").arg(i + 1);
    }
    // Takes off the semicolon after the last overlay.
    filters.chop(1);
    return arguments << "-filter_complex" << filters << "-map" << "[" + last + "]" << "-map" << "0:a" << "-t"
                     << text(seconds) << "-c:v" << "libx264" << "-preset" << "veryfast" << "-crf" << "17"
                     << "-profile:v" << "high" << "-pix_fmt" << "yuv420p" << "-g" << text(framesPerSecond) << "-c:a"
                     << "aac" << "-b:a" << "192k" << target;
}

QStringList Page::melt(const QString& clip, const QString& folder, const QString& target) const {
    // Frames count from zero and "out" is the last one shown, so 8 s at 30 frames a second end at
    // 239.
    const int last = int(seconds * framesPerSecond) - 1;
    QStringList arguments{"-silent", clip, "out=" + text(last)};
    for (std::size_t i = 0; i < elements.size(); ++i)
        arguments << "-track" << folder + QString("/%1.png").arg(i) << "out=" + text(last);
    for (std::size_t i = 0; i < elements.size(); ++i) {
        const Element& element = elements[i];
        const auto key = [&](double time, int opacity) {
            // Each key carries a place as well as an opacity. Working out the place on the
            // straight line for that moment keeps the extra keys of the fade from bending the
            // movement: from 0 to 400 in 8 s, the key at 2 s is at 100.
            const QPointF place = QPointF(element.from) + QPointF(element.to - element.from) * (time / seconds);
            // A key reads frame=x y width height opacity. The limit matters for the key at the
            // end, which would otherwise fall on frame 240 of a film that ends at 239.
            return QString("%1=%2 %3 %4 %4 %5")
                .arg(std::min(int(time * framesPerSecond), last))
                .arg(place.x())
                .arg(place.y())
                .arg(element.size)
                .arg(opacity);
        };
        QStringList keys{key(0, element.appears > 0 ? 0 : 1)};
        // Two more keys hold the element invisible until it appears and then let it fade in.
        if (element.appears > 0) keys << key(element.appears, 0) << key(element.appears + fadeTime, 1);
        keys << key(seconds, 1);
        // Track 0 is the clip, so element i is on track i + 1.
        arguments << "-transition" << "qtblend" << "a_track=0" << "b_track=" + text(double(i + 1))
                  << "rect=" + keys.join(";") << "out=" + text(last);
    }
    return arguments << "-consumer" << "avformat:" + target << "width=" + text(size.width())
                     << "height=" + text(size.height()) << "frame_rate_num=" + text(framesPerSecond)
                     << "frame_rate_den=1" << "sample_aspect_num=1" << "sample_aspect_den=1" << "progressive=1"
                     << "colorspace=709" << "vcodec=libx264" << "preset=veryfast" << "crf=17" << "vprofile=high"
                     << "g=" + text(framesPerSecond) << "acodec=aac" << "ab=192k" << "real_time=-8" << "threads=0";
}
