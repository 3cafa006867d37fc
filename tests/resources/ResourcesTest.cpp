// What the program ships in resources/, against itself and against the code that asks for it by name.

#include "platform/graphics/FontFace.h"
#include "tests/support/SourceTree.h"

#include <QDirIterator>
#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QPainter>
#include <QRegularExpression>
#include <QSvgRenderer>

#include <set>

using namespace Qt::StringLiterals;

namespace {

const QString root = inSourceTree({});
const QString resources = root + u"resources/"_s;

// How code asks for a resource by its name, which follows each of these.
const struct {
    // A regular expression for what stands right before the quoted name. It must not contain a
    // capturing group, because the test takes group 1 of the joined expression as the name. For a
    // choice of two, one pattern finds the first name and another the second.
    const char* call;
    const char* kind;
} waysToAsk[] = {
    {R"(\bUIImage::system\(\s*)", "symbol"},
    {R"(\bsystem(?:Image|Name|Symbol)\(\s*)", "symbol"},
    {R"(\bUIImage::named\(\s*)", "image"},
    {R"(\bZqImage::named\(\s*)", "image"},
    {R"(\bUIColor::named\(\s*)", "colour"},
    // With a choice of two: symbol(isOn ? "heart.fill" : "heart").
    {R"re(\bsymbol\((?:[^",;(){}]+\?\s*)?(?="[a-z]))re", "symbol"},
    {R"re(\bsymbol\([^",;(){}]+\?\s*"[^"]+"\s*:\s*)re", "symbol"},
};
// Accepts a bare literal, one with the prefix u, or one inside a Qt string wrapper, and captures
// the text between the quotes. Names put together at run time are not seen.
const char* const name = R"re((?:QStringLiteral\(|QLatin1String(?:View)?\()?u?"([^"\\\n]+)")re";

// A file that cannot be opened fails the test but does not stop it; the caller goes on with empty
// contents.
QByteArray contents(const QString& path) {
    QFile file(path);
    EXPECT_TRUE(file.open(QIODevice::ReadOnly)) << path.toStdString();
    return file.readAll();
}

QJsonObject json(const QString& path) {
    return QJsonDocument::fromJson(contents(resources + path)).object();
}

QList<QByteArray> symbolRows() {
    // Trimming drops the final line break, which would otherwise give an empty last row.
    return contents(resources + u"symbols.tsv"_s).trimmed().split('\n');
}

// Symbols come from the first column of their table, images from file names, and any other kind is
// looked up among the colours.
std::set<QString> namesOf(const std::string& kind) {
    std::set<QString> names;
    if (kind == "symbol") {
        for (const auto& row : symbolRows()) {
            names.insert(QString::fromUtf8(row.left(row.indexOf('\t'))));
        }
    } else if (kind == "image") {
        for (const auto& file : QDir(resources + u"images"_s).entryInfoList(QDir::Files)) {
            names.insert(file.completeBaseName().remove(u"@2x"_s));
        }
    } else {
        const auto colors = json(u"colors.json"_s);
        for (const auto& part : colors) {
            for (const auto& color : part.toObject().keys()) {
                names.insert(color);
            }
        }
    }
    return names;
}

} // namespace

TEST(Resources, CodeAsksOnlyForWhatIsThere) {
    for (const auto& way : waysToAsk) {
        const QRegularExpression call(QString::fromLatin1(way.call) + QString::fromLatin1(name));
        const auto known = namesOf(way.kind);
        QDirIterator files(root, {u"*.cpp"_s, u"*.h"_s}, QDir::Files, QDirIterator::Subdirectories);
        while (files.hasNext()) {
            // Cuts off the root, so that the folders to skip are matched at the start of the path
            // only.
            const QString path = files.next().mid(root.size());
            static const QRegularExpression notOurs(u"^(build|tests|bench|tools)/"_s);
            if (notOurs.match(path).hasMatch()) continue;
            for (const auto& match : call.globalMatch(QString::fromUtf8(contents(root + path)))) {
                EXPECT_TRUE(known.count(match.captured(1)))
                    << path.toStdString() << ": no " << way.kind << " is named " << match.captured(1).toStdString();
            }
        }
    }
}

TEST(Resources, SymbolsAreFoundBySearchingAndHaveSimplePaths) {
    const auto rows = symbolRows();
    const auto known = namesOf("symbol");
    // A row is a name followed by one or more layers, each after a tab: a sign, s or f, two
    // numbers, then paths. Each path begins with M; L, Q and C take exactly 2, 4 and 6 numbers,
    // and Z none. Relative commands and commas are not allowed.
    static const QRegularExpression form(
        uR"(^[^\t]+(\t[+-][sf] -?[\d.]+ -?[\d.]+( M( -?[\d.]+){2}(( L( -?[\d.]+){2})|( Q( -?[\d.]+){4})|( C( -?[\d.]+){6})|( Z))*)+)+$)"_s);
    QByteArray before;
    for (const auto& row : rows) {
        const QByteArray symbol = row.left(row.indexOf('\t'));
        // Names must rise strictly by their bytes, which a binary search relies on and which also
        // rules out duplicates. The first row is compared with an empty name.
        EXPECT_LT(before.toStdString(), symbol.toStdString());
        EXPECT_TRUE(form.match(QString::fromUtf8(row)).hasMatch()) << symbol.toStdString();
        if (symbol.endsWith(".fill")) {
            // Dropping the five characters of ".fill" turns "heart.fill" into "heart", which must
            // be a symbol too.
            EXPECT_TRUE(known.count(QString::fromUtf8(symbol.chopped(5))))
                << symbol.toStdString() << " has no outlined twin";
        }
        before = symbol;
    }
}

TEST(Resources, EverySymbolToChooseFromIsThere) {
    const auto known = namesOf("symbol");
    const auto catalogue = json(u"AppleSF_26.json"_s);
    // A missing or broken file reads as an empty object, and the loop below would then pass
    // without checking anything.
    EXPECT_FALSE(catalogue.isEmpty());
    for (const auto& category : catalogue) {
        for (const auto& symbol : category.toArray()) {
            EXPECT_TRUE(known.count(symbol.toString())) << symbol.toString().toStdString();
        }
    }
}

TEST(Resources, DrawingsPaintWithinTheirSize) {
    QDirIterator files(resources, {u"*.svg"_s}, QDir::Files, QDirIterator::Subdirectories);
    while (files.hasNext()) {
        QSvgRenderer drawing(files.next());
        ASSERT_TRUE(drawing.isValid()) << files.filePath().toStdString();

        // With a margin that has to stay empty.
        constexpr int margin = 4;
        const QSize size = drawing.defaultSize();
        // The picture is larger than the drawing by the margin on each side, so that paint beyond
        // the edge lands somewhere visible.
        QImage picture(size + QSize(2 * margin, 2 * margin), QImage::Format_ARGB32_Premultiplied);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        drawing.render(&painter, QRectF(QPointF(margin, margin), size));
        painter.end();

        bool isInside = false, isOutside = false;
        for (int y = 0; y < picture.height(); ++y) {
            for (int x = 0; x < picture.width(); ++x) {
                if (qAlpha(picture.pixel(x, y)) < 8) continue;
                // One pixel around the drawing is tolerated for smooth edges. A drawing of 24 by
                // 24 fills pixels 4 to 27 of 32; paint is accepted from 3 to 28. Traces with an
                // alpha below 8 are ignored altogether.
                const bool isIn = QRect(QPoint(margin - 1, margin - 1), size + QSize(2, 2)).contains(x, y);
                (isIn ? isInside : isOutside) = true;
            }
        }
        EXPECT_TRUE(isInside) << files.fileName().toStdString() << " paints nothing";
        EXPECT_FALSE(isOutside) << files.fileName().toStdString() << " is cut off at its edge";
    }
}

TEST(Resources, FontsAreWhatTheirTableSays) {
    const QString folder = resources + u"fonts/"_s;
    const auto table = json(u"fonts/fonts.json"_s);
    const auto withoutRussian = table[u"cyrillic"].toObject();

    std::set<QString> faces, families, files;
    for (const auto& entry : table[u"faces"].toArray()) {
        const QString name = entry[u"postScriptName"].toString();
        const QString file = entry[u"file"].toString();
        const auto face = FontFace::fromFile(folder + file);
        ASSERT_TRUE(face) << file.toStdString();
        EXPECT_EQ(face->postScriptName(), name);
        if (name != table[u"emoji"].toString()) {
            // Holds in both directions: a face without the letter must be listed under "cyrillic",
            // and a listed one must really lack it. The emoji face is exempt.
            EXPECT_EQ(face->glyph(U'ж') != 0, !withoutRussian.contains(name)) << name.toStdString();
        }
        faces.insert(name);
        families.insert(entry[u"family"].toString());
        files.insert(file);
    }

    for (const auto& file : QDir(folder).entryList({u"*.ttf"_s})) {
        // The other direction: above, each entry needs its file; here, each TTF file needs an
        // entry.
        EXPECT_TRUE(files.count(file)) << file.toStdString() << " is shipped for nothing";
    }
    // Both parts map to faces by PostScript name, while the designs below map to families, hence
    // the two sets.
    for (const char* part : {"aliases", "cyrillic"}) {
        for (const auto& face : table[QLatin1String(part)].toObject()) {
            EXPECT_TRUE(faces.count(face.toString())) << part << ": " << face.toString().toStdString();
        }
    }
    for (const auto& family : table[u"designs"].toObject()) {
        EXPECT_TRUE(families.count(family.toString())) << family.toString().toStdString();
    }
}
