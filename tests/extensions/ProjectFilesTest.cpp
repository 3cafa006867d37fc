/*
 * Tests what the desktop gets to see of project files: thumbnails from a separate program, the
 * preview both as a view and as a program, and the desktop entries. The fixture writes pictures
 * and archives into a temporary folder, and the tests hand their paths to the code under test. The
 * pictures are plain dark cyan, so one pixel is enough to tell whether the right one arrived.
 */
#include "extensions/preview/PreviewViewController.h"
#include "extensions/project/PellamProject.h"
#include "platform/foundation/Bundle.h"
#include "platform/ui/UIImageView.h"
#include "platform/zip/ZipWriter.h"
#include "tests/support/ScreenDriver.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QImage>
#include <QProcess>
#include <QTemporaryDir>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

struct ProjectFiles : testing::Test {
    QString path(const QString& name) const { return folder.filePath(name); }
    // ASSERT_TRUE leaves the function with a plain return and therefore needs one that returns
    // void; the helpers that return values use EXPECT instead.
    void write(const QString& name, const QByteArray& bytes) const {
        QFile file(path(name));
        ASSERT_TRUE(file.open(QFile::WriteOnly));
        file.write(bytes);
    }
    // A project with its picture at this place.
    QString project(const QString& name, const QString& picture, const char* entry = "thumbnail.png") const {
        // Takes the path of a picture, not its bytes, and finishes the archive before its path is
        // given out.
        ZipWriter writer(path(name).toStdString());
        writer.add(entry, picture.toStdString());
        writer.finish();
        return path(name);
    }
    QString picture(QSize size) const {
        QImage image(size, QImage::Format_RGB32);
        image.fill(Qt::darkCyan);
        // Named after the width alone, so a second picture of the same width in one test replaces
        // the first.
        const QString name = path(u"%1.png"_s.arg(size.width()));
        image.save(name);
        return name;
    }
    // The size of what it writes; none when it fails.
    QSize thumbnail(const QString& file, int size) const {
        const QString result = path(u"result.png"_s);
        // A result from an earlier call would otherwise pass for that of a run that wrote nothing.
        QFile::remove(result);
        const int code = QProcess::execute(QCoreApplication::applicationDirPath() + u"/../vantile-thumbnailer"_s,
                                           {file, result, QString::number(size)});
        const QImage image(result);
        // The exit code has to agree with the file: zero exactly when there is a readable picture.
        // A null image has the size 0 × 0, which is what callers see as none.
        EXPECT_EQ(code == 0, !image.isNull());
        if (!image.isNull()) EXPECT_EQ(image.pixelColor(0, 0), QColor(Qt::darkCyan));
        return image.size();
    }

    const QTemporaryDir folder;
};

} // namespace

TEST_F(ProjectFiles, FileManagersGetThePictureInTheirSize) {
    const QString tall = project(u"tall.pellamproj"_s, picture({300, 600}));
    // The longer side sets the scale: 600 becomes 128, and 300 × 128 / 600 is 64. A small picture
    // is not enlarged to 1024, and a side that would shrink to 0.128 pixels stays one pixel long.
    EXPECT_EQ(thumbnail(tall, 128), QSize(64, 128));
    EXPECT_EQ(thumbnail(tall, 1024), QSize(300, 600));
    EXPECT_EQ(thumbnail(project(u"thin.pellamproj"_s, picture({2000, 2})), 128), QSize(128, 1));
}

TEST_F(ProjectFiles, DamagedAndHostileFilesGiveNone) {
    const QString sound = picture({64, 64});
    project(u"damaged"_s, sound);
    QFile damaged(path(u"damaged"_s));
    ASSERT_TRUE(damaged.open(QFile::ReadWrite));
    // Five bytes are overwritten a third of the way in, so the archive keeps its length.
    damaged.seek(damaged.size() / 3);
    damaged.write("?????");
    damaged.close();
    write(u"empty"_s, {});
    write(u"text"_s, "no archive");
    write(u"words.png"_s, "no picture");
    project(u"words"_s, path(u"words.png"_s));
    // The entry counts only at the top level and in lower case, so this one and the next are
    // intact archives without a thumbnail.
    project(u"deep"_s, sound, "folder/thumbnail.png");
    project(u"loud"_s, sound, "THUMBNAIL.png");
    // It says that it is larger than any screen and any memory.
    QByteArray head = QByteArray::fromHex("89504e470d0a1a0a0000000d49484452");
    write(u"huge.png"_s, head + QByteArray::fromHex("0007ffff0007ffff0806000000c85839c60000000049454e44ae426082"));
    project(u"huge"_s, path(u"huge.png"_s));
    // The last name was never written and stands for a file that does not exist.
    for (const QString& name :
         {u"damaged"_s, u"empty"_s, u"text"_s, u"words"_s, u"deep"_s, u"loud"_s, u"huge"_s, u"missing"_s})
        EXPECT_TRUE(thumbnail(path(name), 128).isEmpty()) << name.toStdString();
}

TEST_F(ProjectFiles, OneLookShowsThePicture) {
    ScreenDriver screen;
    const auto preview = make<PreviewViewController>();
    screen.window().setRootViewController(preview);
    preview->preparePreviewOfFile(project(u"story.pellamproj"_s, picture({300, 600})));
    // Twice the picture plus 48 each way: 2 × 300 + 48 and 2 × 600 + 48.
    EXPECT_EQ(preview->preferredContentSize(), CGSize(648, 1248));
    screen.wait(0.1);
    const CGRect bounds = screen.window().bounds();
    // Takes a new picture of the screen at each call, so the same lambda serves before and after
    // the second file.
    const auto color = [&](double x, double y) { return screen.picture(1).pixelColor(int(x), int(y)); };
    const QColor floor = color(2, 2);
    EXPECT_EQ(color(bounds.midX(), bounds.midY()), QColor(Qt::darkCyan));
    // Still the ground at 20 points from the top, so the picture keeps a distance from the edge.
    EXPECT_EQ(color(bounds.midX(), 20), floor);
    write(u"words.png"_s, "no picture");
    // A file without a readable picture must also take away the one shown before, while a missing
    // file throws.
    preview->preparePreviewOfFile(project(u"words"_s, path(u"words.png"_s)));
    screen.wait(0.1);
    EXPECT_EQ(color(bounds.midX(), bounds.midY()), floor);
    EXPECT_THROW(preview->preparePreviewOfFile(path(u"missing"_s)), PellamProjectError);
}

// Desktops ask those who can open a kind of file in the order of their names.
TEST(ProjectFilesOfTheDesktop, OpenInTheEditor) {
    const QDir entries(QDir(Bundle::main().path()).filePath(u"sign"_s), u"*.desktop"_s, QDir::Name);
    // The editor has to sort first: after the common "vantile." the "d" comes before the "p". The
    // whole list is compared, so a further entry fails too.
    EXPECT_EQ(entries.entryList(), (QStringList{u"vantile.desktop"_s, u"vantile.preview.desktop"_s}));
}

// The app may be running, and its settings are written as a whole.
TEST_F(ProjectFiles, OneLookLeavesTheSettingsAlone) {
    QProcess look;
    QProcessEnvironment surroundings = QProcessEnvironment::systemEnvironment();
    // Points the program to a data folder that does not exist yet; if it appears, the preview has
    // written something.
    surroundings.insert(u"XDG_DATA_HOME"_s, path(u"home"_s));
    look.setProcessEnvironment(surroundings);
    look.start(QCoreApplication::applicationDirPath() + u"/../vantile-preview"_s,
               {project(u"story.pellamproj"_s, picture({300, 600}))});
    EXPECT_FALSE(look.waitForFinished(600)) << "it stays open";
    EXPECT_FALSE(QFile::exists(path(u"home"_s)));
    look.kill();
    // Waits for the killed process to end before the temporary folder is removed.
    look.waitForFinished();
}
