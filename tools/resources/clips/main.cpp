// Makes the sample clip: an evening cut out of paper, with soft chords. make-clips <file.mov>

#include "platform/foundation/Semaphore.h"
#include "platform/layers/CAGradientLayer.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/media/AVAssetExportSession.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVVideoComposition.h"
#include "platform/media/MediaOutput.h"
#include "platform/media/VideoEncoder.h"

#include <QCoreApplication>
#include <QDataStream>
#include <QFile>
#include <QImage>
#include <QTemporaryDir>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

namespace {

// Both the size of the finished film and the space in which the layers are placed. y grows
// downwards: the sun sinks by adding to it.
constexpr CGRect page{0, 0, 1080, 1920};
constexpr double seconds = 6;
constexpr int framesPerSecond = 30;
constexpr double turn = 2 * std::numbers::pi;

// Takes red, green and blue from the high byte down: 0xF2994A gives 242, 153 and 74, each divided
// by 255.
UIColor color(unsigned number, double alpha = 1) {
    return {(number >> 16 & 255) / 255.0, (number >> 8 & 255) / 255.0, (number & 255) / 255.0, alpha};
}

// Spreads the values evenly over one run and fits the runs into the film: 8 runs last 0.75 seconds
// each. The key path is also the key, so a second animation of the same path on a layer takes the
// place of the first.
void animate(CALayer& layer, const char* path, const std::vector<AnimationValue>& values, double runs = 1) {
    CAKeyframeAnimation animation(QString::fromLatin1(path));
    // A plain 0 would mean "now" to Core Animation, not the start of the film.
    animation.beginTime = AVCoreAnimationBeginTimeAtZero;
    animation.duration = seconds / runs;
    animation.repeatCount = runs;
    animation.fillMode = CAMediaTimingFillMode::both;
    animation.values = values;
    layer.add(animation, animation.keyPath());
}

// Reads where the layer is at the time of the call, so a position has to be set before, as sun,
// cloud, bird and house do. The way is a straight line over the whole film.
void move(CALayer& layer, CGPoint by) {
    const CGPoint from = layer.position();
    animate(layer, "position", {from, CGPoint{from.x + by.x, from.y + by.y}});
}

// Paper throws its shadow up onto the sheet behind it.
Ref<CAShapeLayer> paper(const CGPath& path, unsigned fill) {
    auto layer = make<CAShapeLayer>();
    layer->setPath(path);
    layer->setFillColor(color(fill));
    layer->setShadowColor(UIColor::black());
    layer->setShadowOpacity(0.4);
    layer->setShadowOffset({0, -8});
    layer->setShadowRadius(22);
    return layer;
}

// A ridge made of two sine waves, the second weaker and 2.3 times as frequent, so that the hills
// do not look regular. It stays within 1.35 heights of top: with top 1130 and height 60, between
// 1049 and 1211.
struct Hills {
    double top, height, length, phase;

    double at(double x) const {
        return top - height * (std::sin(x / length * turn + phase) + 0.35 * std::sin(x / length * turn * 2.3 + phase));
    }

    // The sheet reaches 160 past the sides and the bottom. The front row drifts 124 to the left,
    // so its right end goes from 1240 to 1116 and still lies outside the page, which ends at 1080.
    CGPath path() const {
        constexpr double beyond = 160;
        CGPath path;
        path.move({-beyond, page.maxY() + beyond});
        for (double x = -beyond; x <= page.maxX() + beyond; x += 8)
            path.addLine({x, at(x)});
        path.addLine({page.maxX() + beyond, page.maxY() + beyond});
        path.closeSubpath();
        return path;
    }
};

// The gradient runs from the middle of the square outwards. The light falls quickly at first and
// slowly at the end, down to the same colour at alpha 0, so no rim shows: strength 0.5 becomes
// 0.25, 0.09, 0.02 and 0.
Ref<CALayer> glow(CGPoint middle, double radius, unsigned light, double strength) {
    auto layer = make<CAGradientLayer>();
    layer->setFrame({middle.x - radius, middle.y - radius, 2 * radius, 2 * radius});
    layer->setType(CAGradientLayerType::radial);
    layer->setStartPoint({0.5, 0.5});
    layer->setEndPoint({1, 1});
    layer->setColors({color(light, strength), color(light, strength * 0.5), color(light, strength * 0.18),
                      color(light, strength * 0.04), color(light, 0)});
    return layer;
}

Ref<CALayer> sky() {
    auto sky = make<CAGradientLayer>();
    sky->setFrame(page);
    sky->setStartPoint({0.5, 0});
    sky->setEndPoint({0.5, 1});
    sky->setColors({color(0x1A2028), color(0x3A2A33), color(0x8A4F3C), color(0xF2994A), color(0xFFDE54)});
    // Shares of the page's height: the orange at 0.62 lies at about 1190, near the first ridge.
    sky->setLocations({0, 0.22, 0.42, 0.62, 0.8});
    return sky;
}

// Glow and disc are drawn around {0, 0}, so that moving the parent takes both along, from 800 down
// to 950. The glow is added first and lies behind the disc.
Ref<CALayer> sun() {
    auto sun = make<CALayer>();
    sun->setPosition({660, 800});
    sun->addSublayer(glow({0, 0}, 620, 0xFFDE54, 0.55));
    auto disc = make<CAShapeLayer>();
    disc->setPath(CGPath::oval({-150, -150, 300, 300}));
    disc->setFillColor(color(0xFFE98A));
    sun->addSublayer(disc);
    move(*sun, {0, 150});
    return sun;
}

// Three shapes in one path make one sheet with one shadow. The size is in the transform and the
// drift in the position, so the drift counts in points of the page whatever the size.
Ref<CALayer> cloud(CGPoint place, double size, double drift) {
    CGPath path = CGPath::roundedRect({-190, -40, 380, 80}, 40);
    path.append(CGPath::oval({-110, -110, 150, 150}));
    path.append(CGPath::oval({-10, -80, 120, 120}));
    auto cloud = paper(path, 0xEBC199);
    cloud->setShadowOpacity(0.2);
    cloud->setPosition(place);
    cloud->setOpacity(0.85);
    cloud->setTransform(CATransform3D::scale(size, size, 1));
    move(*cloud, {drift, 0});
    return cloud;
}

// Two layers share the work: the inner one flaps by its vertical scale, the outer one carries size
// and flight. The way grows with the size, so a small bird also seems farther off: at 0.65 it
// flies about 280 to the right and 111 up.
Ref<CALayer> bird(CGPoint place, double size, double beats) {
    CGPath wings;
    wings.move({-60, -6});
    wings.addQuadCurve({0, 10}, {-26, -34});
    wings.addQuadCurve({60, -6}, {26, -34});
    wings.addQuadCurve({0, 22}, {24, -14});
    wings.addQuadCurve({-60, -6}, {-24, -14});
    wings.closeSubpath();
    auto shape = make<CAShapeLayer>();
    shape->setPath(wings);
    shape->setFillColor(color(0x1A1917));
    std::vector<AnimationValue> flap;
    // One beat is a full cosine between 1.1 and 0.2. Its 17 values end where they began, so the
    // beats join without a jump; 8 beats take 0.75 seconds each.
    for (int i = 0; i <= 16; ++i)
        flap.emplace_back(0.65 + 0.45 * std::cos(turn * i / 16));
    animate(*shape, "transform.scale.y", flap, beats);

    auto bird = make<CALayer>();
    bird->setPosition(place);
    bird->setTransform(CATransform3D::scale(size, size, 1));
    bird->addSublayer(shape);
    move(*bird, {430 * size, -170 * size});
    return bird;
}

// Three triangles, each 0.24 of the height lower and wider than the last, so they overlap. The
// lowest ends 0.06 of the height above the foot. They run clockwise on the screen like the ridge
// they are appended to, so under a nonzero fill rule the overlaps stay filled.
CGPath fir(CGPoint foot, double height) {
    CGPath fir;
    for (int i = 0; i < 3; ++i) {
        const double top = foot.y - height * (1 - 0.24 * i), half = height * (0.13 + 0.05 * i);
        fir.move({foot.x, top});
        fir.addLine({foot.x + half, top + height * 0.46});
        fir.addLine({foot.x - half, top + height * 0.46});
        fir.closeSubpath();
    }
    return fir;
}

// The one lamp of the evening goes on when the sun has almost gone.
Ref<CALayer> house(CGPoint foot) {
    // Drawn around the foot of the house as {0, 0}. The walls go 40 below it, into the hill that
    // is laid over them.
    auto house = make<CALayer>();
    house->setPosition(foot);
    CGPath walls = CGPath::rect({-70, -90, 140, 130});
    walls.append(CGPath::rect({28, -170, 24, 70}));
    walls.move({-92, -86});
    walls.addLine({0, -168});
    walls.addLine({92, -86});
    walls.closeSubpath();
    house->addSublayer(paper(walls, 0x231D1A));
    // Glow and window share a parent, so that one opacity switches both.
    auto lamp = make<CALayer>();
    lamp->addSublayer(glow({0, -46}, 230, 0xFFB347, 0.5));
    auto window = make<CAShapeLayer>();
    window->setPath(CGPath::roundedRect({-20, -68, 40, 44}, 4));
    window->setFillColor(color(0xFFDE54));
    lamp->addSublayer(window);
    // Seven values over six seconds are one a second: dark until second 2, fully lit from second
    // 3.
    animate(*lamp, "opacity", {0.0, 0.0, 0.0, 1.0, 1.0, 1.0, 1.0});
    house->addSublayer(lamp);
    return house;
}

// Builds the whole picture from back to front: each layer added covers those before it. The film
// has to be in this tree because the animation tool puts the video's frames into it, and the sky
// then covers it.
Ref<CALayer> evening(const Ref<CALayer>& film) {
    auto root = make<CALayer>();
    root->setFrame(page);
    root->setMasksToBounds(true);
    film->setFrame(page);
    root->addSublayer(film);
    root->addSublayer(sky());
    root->addSublayer(sun());
    root->addSublayer(cloud({250, 560}, 0.9, 70));
    root->addSublayer(cloud({900, 390}, 0.65, 45));
    root->addSublayer(cloud({520, 250}, 0.45, 28));

    // From far to near: each row lies lower, is darker and drifts faster than the one before,
    // which gives depth.
    const struct {
        Hills hills;
        unsigned color;
        double drift;
    } rows[] = {
        {{1130, 60, 900, 0.4}, 0xC9743F, -16},   {{1250, 70, 1100, 2.6}, 0x9A5636, -32},
        {{1400, 62, 1250, 4.4}, 0x68402F, -54},  {{1560, 58, 1500, 0.9}, 0x3F2C25, -84},
        {{1740, 44, 1300, 3.5}, 0x1F1A17, -124},
    };
    for (std::size_t i = 0; i < std::size(rows); ++i) {
        const Hills& hills = rows[i].hills;
        CGPath path = hills.path();
        if (i == 2 || i == 4) {
            for (int number = 0; number < 11; ++number) {
                // Remainders make the firs irregular without chance, so each run gives the same
                // picture. On the middle row, number 3 stands at 640 + 141 + 36 = 817 and is 90 +
                // 10 = 100 high. The front row starts at -60 and ends at 1250, so the drift to the
                // left does not leave its right side bare.
                const double x = i == 2 ? 640 + number * 47 + number * number % 5 * 9 : number * 131 - 60;
                const double height = (i == 2 ? 90 : 210) + number * 7 % 5 * (i == 2 ? 10 : 26);
                // Puts the foot a quarter of the height below the ridge; otherwise the gap under
                // the lowest triangle would show, and more so on a slope.
                path.append(fir({x, hills.at(x) + height * 0.25}, height));
            }
        }
        std::vector<Ref<CALayer>> row{paper(path, rows[i].color)};
        // First in the row means behind its hill. It gets the same drift below, so it stays in its
        // place on the ridge.
        if (i == 3) row.insert(row.begin(), house({380, hills.at(380)}));
        for (const Ref<CALayer>& layer : row) {
            move(*layer, {rows[i].drift, 0});
            root->addSublayer(layer);
        }
        // Added here, the birds fly in front of the farthest hills and behind the nearer ones.
        if (i == 0) {
            root->addSublayer(bird({180, 860}, 1, 7));
            root->addSublayer(bird({60, 930}, 0.8, 8));
            root->addSublayer(bird({320, 960}, 0.65, 9));
        }
    }
    return root;
}

// Two chords that come and go, and a few drops above them.
void writeSound(const QString& path) {
    constexpr int rate = 48000, count = int(rate * seconds);
    // Pitch in hertz, start and rise in seconds. After the rise the note sinks to about 37% in
    // each further span of fall.
    struct Note {
        double pitch, start, rise, fall, loudness;
    };
    std::vector<Note> notes;
    for (const double pitch : {87.31, 130.81, 220.0, 329.63})
        notes.push_back({pitch, 0, 0.7, 1.5, 0.11});
    for (const double pitch : {65.41, 130.81, 196.0, 293.66, 329.63})
        notes.push_back({pitch, 2.7, 0.8, 1.7, 0.1});
    const std::pair<double, double> drops[] = {{659.26, 0.8}, {783.99, 1.5}, {523.25, 2.3},
                                               {587.33, 3.4}, {783.99, 4.0}, {659.26, 4.7}};
    for (const auto& [pitch, start] : drops)
        notes.push_back({pitch, start, 0.03, 0.5, 0.05});

    QFile file(path);
    if (!file.open(QFile::WriteOnly)) qFatal("The sound cannot be written");
    QDataStream stream(&file);
    stream.setByteOrder(QDataStream::LittleEndian);
    const auto word = [&](const char* letters) { stream.writeRawData(letters, 4); };
    // The header of a WAV file: plain 16-bit samples in two channels, so 4 bytes for each moment.
    // The sizes have to agree with what the loop below writes: 288,000 moments are 1,152,000
    // bytes. The first size also counts the 36 bytes of header that follow it.
    word("RIFF"), stream << quint32(36 + count * 4), word("WAVE");
    word("fmt "), stream << quint32(16) << quint16(1) << quint16(2) << quint32(rate) << quint32(rate * 4);
    stream << quint16(4) << quint16(16), word("data"), stream << quint32(count * 4);
    for (int i = 0; i < count; ++i) {
        // Fades everything out in the last 1.2 seconds: full until 4.8, half at 5.4, nothing at 6.
        const double time = double(i) / rate, end = std::clamp((seconds - time) / 1.2, 0.0, 1.0);
        // Left and right take turns in the file. They are tuned slightly apart, 219.67 and 220.33
        // for a note of 220, which makes the sound wide.
        for (const double detuned : {0.9985, 1.0015}) {
            double sum = 0;
            for (const Note& note : notes) {
                const double age = time - note.start;
                if (age < 0) continue;
                // The rise is curved, flat at both ends, so that a note starts without a click.
                const double rise = std::min(age / note.rise, 1.0), soft = rise * rise * (3 - 2 * rise);
                const double wave = turn * note.pitch * detuned * age;
                sum += note.loudness * soft * std::exp(-std::max(age - note.rise, 0.0) / note.fall) *
                       (std::sin(wave) + 0.2 * std::sin(2 * wave));
            }
            // Notes may add up to more than 1, which would not fit into 16 bits.
            stream << qint16(std::clamp(sum * end, -1.0, 1.0) * 32767);
        }
    }
}

// Film for the layers to lie on; they hide it.
void writeGround(const QUrl& url) {
    const QSize size(64, 64);
    QImage black(size, QImage::Format_RGB32);
    black.fill(Qt::black);
    MediaOutput output(url, AVFileType::mov);
    VideoEncoder encoder(output, size, {1, framesPerSecond}, framesPerSecond);
    const EncoderFrames frames(size);
    output.begin(false);
    // 180 frames, as long as the sound and the animations.
    for (int i = 0; i < int(seconds * framesPerSecond); ++i)
        encoder.encode(frames.make(black).get(), i, 1);
    encoder.finish();
    output.finish();
}

} // namespace

int main(int count, char** arguments) {
    const QCoreApplication application(count, arguments);
    if (count != 2) qFatal("Into which file?");
    // Removes the folder with both files when main returns, so it has to live until the export is
    // done.
    const QTemporaryDir folder;
    const QUrl ground = QUrl::fromLocalFile(folder.filePath("ground.mov"));
    const QUrl sound = QUrl::fromLocalFile(folder.filePath("sound.wav"));
    writeGround(ground);
    writeSound(sound.toLocalFile());

    const auto film = make<AVMutableComposition>();
    for (const QUrl& url : {ground, sound}) {
        // Each track starts at zero, so picture and sound run side by side.
        for (const Ref<AVAssetTrack>& track : make<AVURLAsset>(url)->tracks())
            film->addMutableTrack(track->mediaType())->insertTimeRange(track->timeRange(), *track, CMTime::zero);
    }
    const auto composition = make<AVMutableVideoComposition>(*film);
    composition->renderSize = page.size;
    composition->frameDuration = {1, framesPerSecond};
    const auto filmLayer = make<CALayer>();
    // The same layer goes to the tool and into the tree; with two different ones the frames would
    // not reach the picture.
    composition->animationTool = make<AVVideoCompositionCoreAnimationTool>(filmLayer, evening(filmLayer));

    const auto session = AVAssetExportSession::create(film, AVAssetExportPreset::highestQuality);
    session->outputURL = QUrl::fromLocalFile(QString::fromLocal8Bit(arguments[1]));
    session->videoComposition = composition;
    session->shouldOptimizeForNetworkUse = true;
    // An export session does not write over a file that exists.
    QFile::remove(session->outputURL.toLocalFile());
    Semaphore isDone(0);
    // The callback uses the semaphore on this stack, so main must not go on before the signal. The
    // error is read only after it.
    session->exportAsynchronously([&] { isDone.signal(); });
    isDone.wait();
    if (const auto error = session->error()) qFatal("%s", qPrintable(error->localizedDescription()));
    return 0;
}
