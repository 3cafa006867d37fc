/*
 * Shows the form that creates a project or changes one, depending on whether the mode has a
 * project id. For a change, begin first fetches the project, and until then the form is only a
 * loading row or a retry button. The user's entries live in the state beside the values they
 * started from, so that an update can be reduced to what differs. The same update decides whether
 * sending is allowed and is what gets sent. The model does the sending, and its outcome goes to
 * the caller or its error into an alert here.
 */
#include "Vantile/console/projects/AdminProjectUploadSheet.h"

#include "Vantile/console/AdminLookups.h"
#include "Vantile/console/AdminParts.h"
#include "Vantile/console/AdminTagRows.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/URL.h"

#include <QFileInfo>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using State = AdminProjectUploadSheet::State;

UIColor quiet() {
    return UIColor::named(u"secondaryLabel"_s);
}

QString text(const char* key, const std::vector<FormatArgument>& arguments) {
    return format(localized(QString::fromLatin1(key)), arguments);
}

// Without the dot, as QFileInfo gives a suffix; the error message puts the dot in front.
QString extensionOf(V2ProjectPlatform platform) {
    return platform == V2ProjectPlatform::ios ? u"pellamproj"_s : u"apellamproj"_s;
}

// A text that cannot be read as a URL is cut after its last slash: a/b/c gives c, and a text
// without a slash stays whole.
QString lastPart(const QString& address) {
    const auto url = urlFromText(address);
    return url ? lastPathComponent(*url) : address.section(u'/', -1);
}

// Projects from before there were two platforms have one file.
std::optional<QString> currentArchiveName(const V2Project& project, V2ProjectPlatform platform) {
    // The name the file was uploaded under comes first, then the last part of its address.
    const auto files = project.projectFiles.value_or(V2ProjectBinaryMap());
    const bool isIOS = platform == V2ProjectPlatform::ios;
    if (const auto& file = isIOS ? files.ios : files.android)
        return file->originalName && !file->originalName->isEmpty() ? *file->originalName : lastPart(file->url);
    // The single old address counts for iOS only, and only if the project lists that platform as
    // available.
    const auto platforms = project.availablePlatforms.value_or(std::vector<V2ProjectPlatform>());
    if (isIOS && project.projectUrl && std::ranges::count(platforms, platform) > 0)
        return lastPart(*project.projectUrl);
    return std::nullopt;
}

// The order of the cases matters: a newly chosen file, a mark for removal, the file the backend
// has, none.
View fileStatus(const State& s, V2ProjectPlatform platform) {
    const auto& files = s.selectedFiles.get();
    if (const auto file = files.find(platform); file != files.end()) return Text(lastPathComponent(file->second));
    // Marking leaves the loaded project untouched, so this has to come before the current file or
    // its name would still be shown.
    if (s.removals->contains(platform)) return Text("admin.projects.upload.willBeRemoved").foreground(quiet());
    const auto& project = s.loadedProject.get();
    if (const auto name = project ? currentArchiveName(*project, platform) : std::nullopt) return Text(*name);
    return Text("admin.projects.upload.noFile").foreground(quiet());
}

View archive(const Ref<State>& s, V2ProjectPlatform platform) {
    const QString name = title(platform);
    // Only notes which platform the file is for; body opens the importer as soon as one is set.
    const View choose = Button("admin.projects.upload.selectFile", [s, platform] {
                            s->activeFileImporterPlatform = platform;
                        }).buttonStyle(ButtonStyle::bordered);
    Views rows{HStack({fileStatus(*s, platform).lineLimit(1), Spacer(), choose})};
    // This takes back the choice made in the form. The file the backend has is not touched by it.
    if (s->selectedFiles->contains(platform))
        rows.push_back(Button(
            "admin.projects.upload.clearFile", [s, platform] { s->selectFile(platform, {}); },
            ButtonRole::destructive));
    if (s->mode.projectId) rows.push_back(Note("admin.projects.upload.fileOptionalHint"));
    // Only a platform the project has now can be given up, so a new project never shows this
    // switch.
    if (s->currentPlatforms().contains(platform)) {
        // Writes go through setRemoved and not straight into the set, because marking a platform
        // also has to drop a file chosen for it.
        const Binding<bool> isRemoved([s, platform] { return s->removals->contains(platform); },
                                      [s, platform](bool isOn) { s->setRemoved(platform, isOn); });
        rows.push_back(Toggle(text("admin.projects.upload.removeCurrentArchive", {name}), isRemoved));
        if (isRemoved.get()) rows.push_back(Note("admin.projects.upload.removeAfterSaveHint"));
    }
    return Section(SectionTitle(text("admin.projects.upload.platformArchiveSection", {name}), {}), std::move(rows));
}

View metadataRows(const Ref<State>& s) {
    using Metadata = AdminUploadMetadataInput;
    // Each control is bound to one member of the same value, so an entry changes that member and
    // leaves the others.
    const Binding<Metadata> metadata(s->metadata);
    return Section("admin.projects.upload.metadataSection",
                   {Toggle("admin.projects.upload.paid", metadata[&Metadata::paid]),
                    Toggle("admin.projects.upload.published", metadata[&Metadata::published]),
                    Toggle("admin.projects.upload.test", metadata[&Metadata::test]),
                    TextField("admin.projects.upload.author", metadata[&Metadata::author]),
                    TextField("admin.projects.upload.authorUrl", metadata[&Metadata::authorUrl])});
}

View tagRows(const Ref<State>& s) {
    return Section("admin.projects.upload.tagsSection",
                   {AdminTagRows(
                       s->metadata->tags, s->selectedTagsByIdentifier, [s] { s->showTagPicker = true; },
                       [s](qint64 identifier) { s->removeTag(identifier); })});
}

// Nothing can be edited before the project is there, since show would overwrite it on arrival.
Views sections(const Ref<State>& s) {
    if (!s->isReady())
        return {Section(
            View(), {s->didNotCome ? Button("button.retry", [s] { return s->begin(); }) : AdminLoadingRow("title")})};
    // The setter goes through selectProjectType, as a new type also has to clear the tags.
    const Binding<V2ProjectType> type([s] { return s->selectedProjectType.get(); },
                                      [s](V2ProjectType chosen) { s->selectProjectType(chosen); });
    return {Section("admin.projects.upload.projectTypeSection",
                    {Picker("admin.settings.projectType", type, adminOptions<V2ProjectType>())}),
            archive(s, V2ProjectPlatform::ios), archive(s, V2ProjectPlatform::android), metadataRows(s), tagRows(s)};
}

View tagPicker(const Ref<State>& s) {
    return AdminTagPickerSheet("admin.projects.upload.tagsSection", s->selectedProjectType, s->metadata->tags,
                               s->selectedTagsByIdentifier,
                               [s](const std::vector<qint64>& identifiers, const std::vector<V2Tag>& tags) {
                                   // The picker hands back the full choice, so the list is
                                   // replaced and not added to.
                                   s->metadata.modify([&](auto& metadata) { metadata.tags = identifiers; });
                                   // The tags are added to those already known; one that was
                                   // deselected stays in the cache without harm, since the
                                   // metadata decides what is sent.
                                   s->selectedTagsByIdentifier.modify([&](AdminTagCache& known) {
                                       for (const V2Tag& tag : tags)
                                           known[tag.identifier] = tag;
                                   });
                               });
}

} // namespace

// Both types start out equal, so an untouched type is no change. They read the mode member, which
// therefore has to be initialized ahead of them.
State::State(const AdminProjectUploadSheet& sheet)
    : mode(sheet.mode)
    , model(sheet.model)
    , selectedProjectType(mode.defaultProjectType)
    , initialProjectType(mode.defaultProjectType) {}

// Sets the current and the initial values alike, so that right after loading the update is empty.
// A missing type reads as template on both sides and is not sent unless another is chosen.
void State::show(const V2Project& project) {
    loadedProject = project;
    selectedProjectType = initialProjectType = project.projectType.value_or(V2ProjectType::template_);
    metadata = initialMetadata = metadataOf(project);
}

// Runs when the sheet appears and again from the retry button, so each part first looks whether it
// is still needed.
Task<> State::begin() {
    const Ref alive(this);
    didNotCome = false;
    try {
        // The id is dereferenced unasked: a state that is not ready has to be one with a project
        // to load.
        if (!isReady()) show(co_await adminProjects().get(*mode.projectId));
        // The flag is set before the tags are waited for, so a second call cannot ask for them
        // again. If the project does not arrive, this line is not reached and a retry still gets
        // to the tags.
        if (std::exchange(didResolveTags, true)) co_return;
        const QString language = Locale::current().languageCodeOrDefault();
        AdminTagCache known;
        for (const V2Tag& tag : co_await fetchTags(metadata->tags, selectedProjectType, language))
            known[tag.identifier] = tag;
        selectedTagsByIdentifier = known;
    } catch (const Error& error) {
        // A task that was cancelled is no error to tell the user about.
        if (!isCancellation(error)) localErrorMessage = adminErrorMessage(error);
        // Retry is offered only if the project itself is missing. If just the tags failed, the
        // form stays usable and the alert tells of it.
        didNotCome = !isReady();
    }
}

// Each type has tags of its own.
void State::selectProjectType(V2ProjectType type) {
    // Choosing the same type again must not cost the user the tags.
    if (type == selectedProjectType) return;
    selectedProjectType = type;
    metadata.modify([](AdminUploadMetadataInput& next) { next.tags.clear(); });
}

// Without a file this clears the choice. A platform is to have a chosen file or a mark for
// removal, not both, and this method and setRemoved keep it so.
void State::selectFile(V2ProjectPlatform platform, const std::optional<QUrl>& file) {
    selectedFiles.modify([&](auto& files) {
        files.erase(platform);
        if (file) files[platform] = *file;
    });
    // A new file takes back the mark; otherwise the platform would be removed after its file had
    // been uploaded.
    if (file) removals.modify([&](auto& removed) { removed.erase(platform); });
}

void State::setRemoved(V2ProjectPlatform platform, bool isRemoved) {
    removals.modify([&](auto& removed) {
        removed.erase(platform);
        if (isRemoved) removed.insert(platform);
    });
    // Called without a file, selectFile leaves the removals alone, so the mark just set stays.
    if (isRemoved) selectFile(platform, {});
}

void State::removeTag(qint64 identifier) {
    metadata.modify([&](AdminUploadMetadataInput& next) { std::erase(next.tags, identifier); });
}

// Empty for a new project, and also for one that does not list its platforms.
std::set<V2ProjectPlatform> State::currentPlatforms() const {
    const auto& project = loadedProject.get();
    if (!project || !project->availablePlatforms) return {};
    return {project->availablePlatforms->begin(), project->availablePlatforms->end()};
}

std::vector<AdminPlatformUploadSelection> State::selections() const {
    std::vector<AdminPlatformUploadSelection> all;
    for (const auto& [platform, file] : selectedFiles.get())
        all.push_back({platform, file});
    return all;
}

// Puts the entries beside the values they started from; changedFields compares the two.
AdminProjectUpdate State::update() const {
    return {.projectId = mode.projectId.value_or(QString()),
            .initialProjectType = initialProjectType,
            .projectType = selectedProjectType,
            .initialMetadata = initialMetadata,
            .metadata = metadata,
            .currentPlatforms = currentPlatforms(),
            .selections = selections(),
            .removals = removals};
}

// Everything the user can enter, as one value. While the project is still on its way there is
// none, rather than one made of blank fields.
std::optional<AnyValue> State::typed() const {
    if (!isReady()) return std::nullopt;
    return AnyValue(std::tuple(selectedProjectType.get(), metadata.get(), selectedFiles.get(), removals.get()));
}

// A new project needs a file. A change needs a difference and a platform that is left: with only
// iOS there and marked for removal it is refused, until a file for Android is chosen.
bool State::canSubmit() const {
    if (!isReady()) return false;
    if (!mode.projectId) return !selectedFiles->empty();
    const AdminProjectUpdate next = update();
    return !next.remainingPlatforms().empty() && !next.isEmpty();
}

std::optional<QString> State::archiveValidationError() const {
    for (const auto& [platform, file] : selectedFiles.get()) {
        const QString wanted = extensionOf(platform);
        // Case does not matter, but only what follows the last dot counts: a name ending in
        // .pellamproj.zip has the suffix zip and is refused. The first wrong file ends the search.
        if (QFileInfo(lastPathComponent(file)).suffix().toLower() != wanted)
            return text("admin.projects.upload.invalidArchiveExtension", {title(platform), u'.' + wanted});
    }
    return std::nullopt;
}

// Gives true only if the model came back with an outcome.
Task<bool> State::submit(std::function<void(const AdminProjectUploadOutcome&)> onCompleted) {
    const Ref alive(this);
    // With valid files this also clears the message of an earlier attempt.
    localErrorMessage = archiveValidationError();
    if (localErrorMessage.get()) co_return false;
    isSubmitting = true;
    // A failure comes back as an empty outcome with the message in the model, so the busy flag is
    // reset on the next line either way.
    const auto outcome = mode.projectId ? co_await model->updateProject(update())
                                        : co_await model->createProject({selections(), selectedProjectType, metadata});
    isSubmitting = false;
    if (outcome) {
        // Runs before this method returns, so whoever opened the sheet has the outcome by the time
        // submit is done.
        if (onCompleted) onCompleted(*outcome);
    } else {
        // Told here, since not every owner of the model has a place for it.
        localErrorMessage = model->errorMessage;
        // Taken out of the model, so that an owner that does show its errors does not tell this
        // one again.
        model->errorMessage = std::nullopt;
    }
    co_return outcome.has_value();
}

View AdminProjectUploadSheet::body(const Ref<State>& s) const {
    // Decides only what the busy card says: without a file there is nothing to upload and the
    // details are merely saved.
    const bool isUpload = !s->selectedFiles->empty();
    const View form = FormSheet(
        mode.projectId ? "admin.projects.upload.updateTitle" : "admin.projects.upload.createTitle", s->canSubmit(),
        [s, onCompleted = onCompleted] { return s->submit(onCompleted); }, sections(s), s->typed());
    // Copied here because the binding below forgets the platform when the importer closes, and the
    // chosen file still has to find its place.
    const auto platform = s->activeFileImporterPlatform.get();
    // The importer can only be closed through this binding, whatever value it writes; opening is
    // up to the buttons, which know the platform.
    const Binding<bool> isChoosing([s] { return s->activeFileImporterPlatform.get().has_value(); },
                                   [s](bool) { s->activeFileImporterPlatform = std::nullopt; });
    return form
        .overlay(when(s->isSubmitting,
                      [&] {
                          return AdminBusyCard(isUpload ? "admin.projects.upload.uploadingProgress"
                                                        : "admin.projects.upload.savingProgress",
                                               "admin.projects.upload.submittingHint");
                      }))
        .task([s] { return s->begin(); })
        .sheet(s->showTagPicker, [s] { return tagPicker(s); })
        .fileImporter(isChoosing, {u"public.data"_s},
                      [s, platform](const std::optional<QUrl>& file) {
                          if (file && platform) s->selectFile(*platform, file);
                      })
        .alert("error.title", s->localErrorMessage);
}
