#include "platform/foundation/Bundle.h"
#include "platform/graphics/SvgPath.h"
#include "platform/graphics/ToQt.h"
#include "platform/graphics/UIImage.h"
#include "platform/graphics/VectorImage.h"
#include "platform/graphics/symbolBox.h"

#include <QFile>
#include <QPainter>
#include <QPen>
#include <QUrl>

using namespace Qt::StringLiterals;

namespace {

// A part of a symbol, drawn on 24 × 24 units.
struct Layer {
    CGPath path;
    double lineWidth;
    bool isFilled;
    // Cut out of all that lies below.
    bool isHole;
};

// The line of a symbol in `symbols.tsv`, without its name. The file is sorted by the bytes of the names.
QByteArrayView recordOf(const QByteArray& name) {
    static const QByteArray all = [] {
        const auto url = Bundle::main().url(u"symbols"_s, u"tsv"_s);
        QFile file(url ? url->toLocalFile() : QString());
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }();
    qsizetype low = 0, high = all.size();
    while (low < high) {
        const qsizetype begin = all.lastIndexOf('\n', (low + high) / 2 - 1) + 1;
        const qsizetype end = all.indexOf('\n', begin);
        const QByteArrayView line = QByteArrayView(all).sliced(begin, (end < 0 ? all.size() : end) - begin);
        const QByteArrayView found = line.first(std::max<qsizetype>(line.indexOf('\t'), 0));
        if (found == name) return line.sliced(found.size() + 1);
        if (found < QByteArrayView(name)) {
            low = begin + line.size() + 1;
        } else {
            high = begin;
        }
    }
    return {};
}

double strokeOf(UIImageSymbolWeight weight) {
    switch (weight) {
        using enum UIImageSymbolWeight;
    case ultraLight:
        return 0.6;
    case thin:
        return 0.9;
    case light:
        return 1.25;
    case medium:
        return 1.9;
    case semibold:
        return 2.2;
    case bold:
        return 2.6;
    case heavy:
        return 3.0;
    case black:
        return 3.5;
    case unspecified:
    case regular:
        break;
    }
    return 1.6;
}

// "+s 1 0 M 10 10 L 14 14": what it does, how its line follows the weight, its path.
std::vector<Layer> layersOf(const QByteArray& record, double stroke) {
    std::vector<Layer> layers;
    for (const QByteArray& field : record.split('\t')) {
        const auto path = pathFromSvg(QByteArrayView(field).sliced(field.indexOf('M')));
        const auto factors = field.sliced(2, field.indexOf('M') - 2).simplified().split(' ');
        if (!path || factors.size() != 2) continue;
        const double width = std::max(factors[0].toDouble() * stroke + factors[1].toDouble(), 0.0);
        layers.push_back({*path, width, field[1] == 'f', field[0] == '-'});
    }
    return layers;
}

void paint(QPainter& painter, const std::vector<Layer>& layers) {
    for (const auto& [path, lineWidth, isFilled, isHole] : layers) {
        painter.setCompositionMode(isHole ? QPainter::CompositionMode_DestinationOut
                                          : QPainter::CompositionMode_SourceOver);
        painter.setBrush(isFilled ? QBrush(Qt::black) : QBrush());
        painter.setPen(lineWidth > 0 ? QPen(Qt::black, lineWidth, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin)
                                     : QPen(Qt::NoPen));
        // One of its own: a path of Qt keeps notes while it is drawn, and several threads may paint this symbol.
        painter.drawPath(toQt(path));
    }
}

} // namespace

std::shared_ptr<const VectorImage> systemSymbol(const QString& name, const UIImageSymbolConfiguration& configuration) {
    const QByteArrayView record = recordOf(name.toUtf8());
    if (record.isEmpty()) return nullptr;
    auto layers = layersOf(record.toByteArray(), strokeOf(configuration.weight));

    QRectF ink;
    for (const Layer& layer : layers) {
        const double reach = layer.lineWidth / 2;
        if (!layer.isHole) ink |= toQt(layer.path).boundingRect().adjusted(-reach, -reach, reach, reach);
    }
    // A letter's height is about two thirds of its point size; symbols stand a little higher.
    using enum UIImageSymbolScale;
    const double scale = configuration.scale == small ? 0.8 : configuration.scale == large ? 1.28 : 1;
    const double unit = configuration.pointSize * scale * symbolBoxPerPoint / 24;
    // Whole pixels, so that the image is shown as it was drawn.
    const auto whole = [](double length) { return std::ceil(length * 2 - 0.001) / 2; };
    const CGSize size{whole(ink.width() * unit), whole(ink.height() * unit)};
    return std::make_shared<const VectorImage>(size, [=, layers = std::move(layers)](QPainter& painter) {
        painter.translate(size.width / 2, size.height / 2);
        painter.scale(unit, unit);
        painter.translate(-ink.center());
        paint(painter, layers);
    });
}
