/*
 * Fills a home folder with ready-made projects, pictures and videos, using the program's own model
 * classes to write the projects. makeProjects first makes one set of photos and films, then builds
 * each project with a Maker, which puts files from that set into the project's folder and adds
 * elements to its current page. A project is written when its Maker is destroyed, so whatever
 * belongs in it has to be added before then. The steps in main.cpp look for the same project names
 * on the screen, so both have to change together.
 */
#include "bench/real/Projects.h"

#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "bench/export/Camera.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

#include <QDir>
#include <QFile>

#include <cstdlib>
#include <filesystem>
#include <vector>

using namespace Qt::StringLiterals;

namespace {

// Each element has a file of its own, as if each photo were another one. Clips are copied, since what is known of one
// file isn't found out again.
class Material {
public:
    explicit Material(const QString& folder)
        : folder(folder) {
        QDir().mkpath(folder);
        constexpr int photos = 4, quality = 93;
        for (int i = 0; i < photos; ++i)
            cameraPicture({6000, 4000}, i * 20).save(path(photo(i)), "JPEG", quality);
        recordFilm(QUrl::fromLocalFile(path("clip.mov")), {1080, 1920}, 4, 30);
        recordFilm(QUrl::fromLocalFile(path("large.mov")), {3840, 2160}, 3, 30);
        // Takes clip.mov as its source, so that film has to be recorded before.
        longFilm(QUrl::fromLocalFile(path("clip.mov")), QUrl::fromLocalFile(path("long.mov")), 600);
    }

    // Goes round the four pictures made above, so 5 gives photo1.jpg again. The 4 has to stay
    // equal to `photos`.
    static QString photo(int number) { return u"photo%1.jpg"_s.arg(number % 4); }
    void put(const QString& name, const QString& target) const {
        // Neither call overwrites: both throw when the target exists, so a name can be used once.
        // A hard link also needs both ends on one file system, which holds since everything lies
        // below the same home.
        const auto from = path(name).toStdString(), to = target.toStdString();
        name == "clip.mov"_L1 ? std::filesystem::copy(from, to) : std::filesystem::create_hard_link(from, to);
    }

private:
    QString path(const QString& name) const { return folder + '/' + name; }

    const QString folder;
};

// A temporary Maker lives until the end of its statement, so the outline of "One photo" is still
// set before the destructor saves.
class Maker {
public:
    Maker(const Material& material, const QString& name)
        : material(material)
        , project(make<Project>(name, Clock::current().now())) {
        FileManager::createDirectory(project->url());
        project->name = name;
    }
    ~Maker() {
        QImage grey(300, 533, QImage::Format_RGB32);
        grey.fill(QColor(90, 100, 120));
        for (const auto& page : project->madeModels()) {
            page->pageThumbnail = make<UIImage>(make<CGImage>(grey));
            page->pageThumbnailDirty = true;
        }
        grey.save(project->url().toLocalFile() + "/thumbnail.png");
        // A true result ends the whole run at once, since an exception may not leave a destructor.
        if (project->saveAtOnce()) std::abort();
        project->finishSaving();
    }
    Maker(const Maker&) = delete;
    Maker& operator=(const Maker&) = delete;

    void addPage() const { project->addPage(); }
    Ref<EditorPreviewModel> addPhoto(const CGRect& frame) {
        // Photos and clips share one counter, so names don't repeat within a project, whatever is
        // mixed in it.
        const QString name = u"%1.jpg"_s.arg(++files);
        put(Material::photo(files), name);
        return add(Sticker::withPicture(StickerKind::photo, name, project->url()), frame);
    }
    void addPhotos(int count) {
        // Three columns and four rows, then the places repeat: i = 10 gives column 1 and row 3, at
        // 0.35 and 0.65, while i = 12 would cover the first photo.
        for (int i = 0; i < count; ++i)
            addPhoto({0.05 + 0.3 * (i % 3), 0.05 + 0.2 * (i / 3 % 4), 0.3, 0.1125});
    }
    void addTexts(int count) {
        // Eighteen words to a row: i = 18 starts the second at 0.1 and 0.13, and i = 189 stands at
        // 0.46 and 0.85. Steps of 0.04 are less than the width of 0.12, so neighbours overlap.
        for (int i = 0; i < count; ++i) {
            const auto font = as<FontModel>(ItemsManager::shared()->item("Montserrat-ExtraBold"));
            const auto text = add(make<Font>(font, font->tintColor(), NSTextAlignment::center, 0),
                                  {0.1 + 0.04 * (i % 18), 0.05 + 0.08 * (i / 18), 0.12, 0.03});
            text->additionalInfo->currentText = u"Word %1"_s.arg(i);
        }
    }
    void addClips(const QString& film, int count) {
        for (int i = 0; i < count; ++i) {
            const QString name = u"%1.mov"_s.arg(++files);
            put(film, name);
            const auto clip = make<VideoItem>(name);
            clip->projectURL = project->url();
            // The first clip of a call becomes the page's background, and those after it are
            // appended to the page.
            if (i > 0) {
                page().appendClip(clip);
            } else {
                page().setBackground(
                    make<EditorPreviewModel>(clip, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0, 0, 1, 1)));
            }
        }
    }

private:
    EditorModel& page() const { return *project->currentModel.get(); }
    void put(const QString& from, const QString& name) const {
        material.put(from, project->url().toLocalFile() + '/' + name);
    }
    Ref<EditorPreviewModel> add(const Ref<ItemIdentifiable>& item, const CGRect& frame) const {
        const auto element = make<EditorPreviewModel>(item, make<ItemAdditionalInfo>(), CATransform3D(), frame);
        page().addModel(element);
        return element;
    }

    // Only a reference, so the material has to outlive each Maker.
    const Material& material;
    const Ref<Project> project;
    int files = 0;
};

} // namespace

void makeProjects(const QString& home) {
    // The program is started with this home and without XDG_DATA_HOME, so it looks for its data in
    // this default place.
    FileManager::useRoot(home + "/.local/share/vantile");
    ItemsManager::replaceShared(make<ItemsManager>());
    FileManager::createDirectory(ProjectManager::projectsDirectory());
    const Material material(home + "/material");

    Maker(material, "Ten clips").addClips("clip.mov", 10);
    Maker(material, "Eleven photos").addPhotos(11);
    Maker(material, "One photo").addPhoto({0.1, 0.2, 0.8, 0.3})->additionalInfo->outlineEnabled = true;
    // The ten photos count too, which gives the names "50 elements" and "200 elements".
    for (const int texts : {40, 190}) {
        Maker full(material, u"%1 elements"_s.arg(texts + 10));
        full.addTexts(texts);
        full.addPhotos(10);
    }
    {
        Maker film(material, "Ten minutes");
        film.addClips("long.mov", 1);
        film.addTexts(20);
    }
    // Lives until the function returns, so this project is saved last, after the pictures and
    // videos below.
    Maker pages(material, "Twenty pages");
    for (int page = 0; page < 20; ++page) {
        // The first round fills the page that is already there, so 19 calls make 20 pages.
        if (page > 0) pages.addPage();
        pages.addPhoto({0.05, 0.1, 0.9, 0.34});
        pages.addPhoto({0.05, 0.5, 0.9, 0.34});
    }

    QDir().mkpath(home + "/Pictures");
    QDir().mkpath(home + "/Videos");
    for (int i = 0; i < 20; ++i)
        material.put(Material::photo(i), home + u"/Pictures/photo %1.jpg"_s.arg(i));
    for (int i = 0; i < 12; ++i)
        material.put("clip.mov", home + u"/Videos/clip %1.mov"_s.arg(i));
    material.put("large.mov", home + "/Videos/large.mov");
}
