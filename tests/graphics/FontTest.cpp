/*
 * Checks how fonts are found by name, added from bytes and asked what they can write, with the
 * font files in the main bundle as material. The helper renamed gives the bytes of such a file
 * another PostScript name, so that a test can register a font that was unknown before. Registering
 * changes what later lookups and canWrite answer, so the tests that add fonts use made-up names of
 * their own and check the state before as well as after.
 */
#include "platform/foundation/Bundle.h"
#include "platform/graphics/FontFace.h"
#include "platform/graphics/UIFont.h"
#include "tests/support/FontFiles.h"

#include <QDir>
#include <QFile>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

QString folder() {
    return Bundle::main().path() + QLatin1String("/fonts/");
}

// A file that cannot be opened fails the test but does not stop it: the caller goes on with empty
// bytes, as gtest's ASSERT cannot be used in a function that returns something.
QByteArray fontFile(const QString& name) {
    QFile file(folder() + name);
    EXPECT_TRUE(file.open(QFile::ReadOnly)) << name.toStdString();
    return file.readAll();
}

// Puts a zero byte before each character, which for ASCII is big-endian UTF-16, a usual form of
// names inside font files: "Ab" becomes 00 41 00 62.
QByteArray utf16(const char* text) {
    QByteArray bytes;
    for (; *text; ++text)
        bytes.append('\0').append(*text);
    return bytes;
}

// Both names must be equally long, like Roboto-Bold and Import-Bold with 11 letters each, because
// font files find their tables by byte offsets, which a longer or shorter name would shift.
QByteArray renamed(QByteArray font, const char* from, const char* to) {
    return font.replace(utf16(from), utf16(to));
}

} // namespace

TEST(Font, EveryShippedFileIsFoundByItsOwnName) {
    const QStringList files = QDir(folder()).entryList({u"*.ttf"_s});
    // With an empty folder the loop would check nothing and pass.
    ASSERT_GT(files.size(), 80);
    for (const QString& file : files) {
        const auto face = FontFace::fromFile(folder() + file);
        ASSERT_TRUE(face) << file.toStdString();
        const auto font = UIFont::named(face->postScriptName(), 20);
        ASSERT_TRUE(font) << file.toStdString();
        EXPECT_EQ(font->fontName(), face->postScriptName());
        EXPECT_GT(font->lineHeight(), 15) << file.toStdString();
    }
}

TEST(Font, OnlyPostScriptNamesAreKnown) {
    EXPECT_FALSE(UIFont::named(u"Inter"_s, 12));
    EXPECT_FALSE(UIFont::named(u"inter-bold"_s, 12));
    EXPECT_FALSE(UIFont::named(QString(), 12));
    // A font that projects ask for and that cannot be shipped has a stand-in, which tells its own name.
    EXPECT_EQ(UIFont::named(u"CocoGothicPro-Bold"_s, 12)->fontName(), u"Jost-Bold"_s);
}

TEST(Font, SystemFacesByWeightAndDesign) {
    using enum UIFontWeight;
    using enum UIFontDesign;
    const struct {
        UIFont font;
        const char* name;
    } cases[] = {
        {UIFont::system(17), "Inter-Regular"},
        {UIFont::system(17, ultraLight), "Inter-Thin"},
        {UIFont::system(17, thin), "Inter-ExtraLight"},
        {UIFont::system(17, black), "Inter-Black"},
        {UIFont::system(17, semibold, serif), "SourceSerif4-SemiBold"},
        {UIFont::system(17, bold).withDesign(rounded), "Nunito-Bold"},
        // The family has no thinner and no heavier one.
        {UIFont::system(17, ultraLight, rounded), "Nunito-ExtraLight"},
        {UIFont::system(17, black, monospaced), "JetBrainsMono-ExtraBold"},
        {UIFont::named(u"Lobster-Regular"_s, 17)->withDesign(rounded), "Lobster-Regular"},
        {*UIFont::ofFamily(u"Manrope"_s, 17, heavy), "Manrope-ExtraBold"},
    };
    for (const auto& [font, name] : cases)
        EXPECT_EQ(font.fontName(), QString::fromLatin1(name));
    EXPECT_FALSE(UIFont::ofFamily(u"Helvetica"_s, 17));
}

TEST(Font, ImportedFontsOfOneFamilyStayApart) {
    const QByteArray light = renamed(fontFile(u"Roboto-Regular.ttf"_s), "Roboto-Regular", "Import-Regular");
    const QByteArray heavy = renamed(fontFile(u"Roboto-Bold.ttf"_s), "Roboto-Bold", "Import-Bold");
    // The name must be unknown up to here, or finding it later would prove nothing.
    ASSERT_FALSE(UIFont::named(u"Import-Bold"_s, 12));
    // Of a collection every face becomes known; the answer is the name of the first.
    EXPECT_EQ(UIFont::registerFont(collection({light, heavy})), u"Import-Regular"_s);
    // This face is already known from the collection; adding it again still answers with its name.
    EXPECT_EQ(UIFont::registerFont(heavy), u"Import-Bold"_s);
    EXPECT_EQ(UIFont::registerFont(collection({light, heavy}), u"Import-Bold"_s), u"Import-Bold"_s);

    // Compares the drawn shape of one letter, which tells whether a name leads to the right face
    // and not just to one of the same family.
    const auto outline = [](const char* name) {
        const FontFace& face = UIFont::named(QString::fromLatin1(name), 12)->face();
        return face.outline(face.glyph(U'a')).path;
    };
    EXPECT_EQ(outline("Import-Regular"), outline("Roboto-Regular"));
    EXPECT_EQ(outline("Import-Bold"), outline("Roboto-Bold"));
    EXPECT_NE(outline("Import-Bold"), outline("Import-Regular"));
}

TEST(Font, DamagedFilesAreRefusedOrHarmless) {
    EXPECT_FALSE(UIFont::registerFont({}));
    EXPECT_FALSE(UIFont::registerFont("<html>404</html>"));
    const QByteArray whole = fontFile(u"NotoColorEmoji.ttf"_s);
    // Cuts the file off at several places. Up to 5000 bytes no outline may come out; with the
    // longer pieces it is enough that reading them ends well.
    for (const qsizetype length : {12, 300, 5000, 1'000'000, 4'900'000}) {
        for (const auto& face : FontFace::fromBytes(whole.first(length)))
            EXPECT_TRUE(face->outline(face->glyph(U'☺')).path.isEmpty() || length > 5000);
    }
}

TEST(Font, TellsWhatItCanWrite) {
    const UIFont bebas = *UIFont::named(u"BebasNeue-Regular"_s, 12);
    EXPECT_TRUE(bebas.hasGlyphs(u"Hello"_s));
    EXPECT_FALSE(bebas.hasGlyphs(u"Привет"_s));
    EXPECT_TRUE(UIFont::system(12).hasGlyphs(u"Привет"_s));
    EXPECT_FALSE(UIFont::system(12).hasGlyphs(u"Hi 👋"_s));
    // With the others it can, but for letters that nobody has drawn yet.
    EXPECT_TRUE(bebas.canWrite(u"Hi,\nПривет e\u0301 \u200C👋🏽"_s));
    EXPECT_FALSE(bebas.canWrite(u"a \U000F1234"_s));
}

TEST(Font, ThoseThatAPersonHasAddedHelpTheOthers) {
    const QByteArray own = renamed(fontFile(u"Jura-Medium.ttf"_s), "Jura-Medium", "Hand-Medium");
    const auto face = FontFace::fromBytes(own).front();
    const UIFont font = UIFont::system(12);
    char16_t rare = 0xA900; // of Burma's Kayah
    // Looks for a letter that the own font has and that the system font cannot write even with
    // help. The search ends at U+A930, one past the last letter tried.
    while (rare < 0xA930 && (!face->glyph(rare) || font.canWrite(QChar(rare))))
        ++rare;
    if (rare == 0xA930) GTEST_SKIP() << "this computer has fonts for everybody";
    EXPECT_EQ(UIFont::registerFont(own), u"Hand-Medium"_s);
    // The loop above has shown that this was false before, so the registered font must be what
    // helps.
    EXPECT_TRUE(font.canWrite(QChar(rare)));
}
