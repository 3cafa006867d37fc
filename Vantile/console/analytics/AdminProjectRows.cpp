#include "Vantile/console/analytics/AdminProjectRows.h"

#include "Vantile/console/AdminProjectThumbnailView.h"
#include "Vantile/console/analytics/AdminProjectAnalyticsView.h"
#include "Vantile/console/numbers/AdminStatsParts.h"
#include "platform/foundation/Format.h"

using namespace Qt::StringLiterals;

namespace {

using Actions = Ref<AdminStatsActionsViewModel>;

UIColor quiet() {
    return UIColor::named(u"secondaryLabel"_s);
}

V2Project knownProject(const ProjectRankedLine& line) {
    V2Project project = line.project;
    if (project.id.isEmpty()) project.id = line.request.projectId;
    return project;
}

// What it has opened stays with its project when the rows come anew in another order.
View link(const View& label, const V2Project& project, const ProjectRankedLine& line) {
    return NavigationLink(label,
                          [project, request = line.request] { return AdminProjectAnalyticsView{project, request}; })
        .buttonStyle(ButtonStyle::plain)
        .id(project.id);
}

View chevron() {
    return Symbol(u"chevron.right"_s)
        .font(UIFont::system(11, UIFontWeight::semibold))
        .foreground(UIColor::named(u"tertiaryLabel"_s));
}

View name(const V2Project& project) {
    const QString author = project.author.value_or(QString());
    return Text(author.isEmpty() ? project.id : author).font(UIFont::system(15, UIFontWeight::medium)).lineLimit(1);
}

// The sign can be hit beyond what is seen of it, and the row gets no higher.
View accessories(const Actions& actions, const V2Project& project) {
    return HStack(0, {projectActionsMenu(actions, project).padding(-8, -8), chevron().padding({0, 6, 0, 0})});
}

View rankedRow(std::size_t index, const ProjectRankedLine& line, const Actions& actions) {
    const V2Project project = knownProject(line);
    const View texts =
        VStack(Leading, 2, {name(project), Text(line.detail).font(Caption2).foreground(quiet()).lineLimit(2)});
    const View end = VStack(
        Trailing, 4, {Text(line.value).font(Caption).foreground(quiet()).lineLimit(1), accessories(actions, project)});
    return link(HStack(Top, 10, {rankText(index), texts, Spacer(), end}), project, line);
}

View sampleRow(const ProjectRankedLine& line, const Actions& actions) {
    const V2Project project = knownProject(line);
    return link(HStack(10, {name(project), Spacer(), Text(line.value).font(Caption2).foreground(quiet()).lineLimit(1),
                            accessories(actions, project)}),
                project, line);
}

View badge(const QString& text, const UIColor& color) {
    return Text(text)
        .font(Caption2)
        .foreground(onOwnTint(color))
        .padding(6, 2)
        .background(Capsule().fill(color.withAlphaComponent(0.12)));
}

View picture(const V2Project& project) {
    constexpr double width = 80, radius = 8;
    const bool isMeasured = project.width.value_or(0) > 0 && project.height.value_or(0) > 0;
    const double ratio = isMeasured ? thumbnailAspectRatio(project) : 1;
    return AdminProjectPicture(project)
        .frame(width, width / ratio)
        .clipShape(RoundedRectangle(radius))
        .overlay(RoundedRectangle(radius).strokeBorder(quiet().withAlphaComponent(0.2)).allowsHitTesting(false));
}

} // namespace

View projectRankedList(const Words& title, const std::vector<ProjectRankedLine>& lines, const Actions& actions) {
    Views rows{statsCaption(title)};
    for (std::size_t i = 0; i < lines.size(); ++i)
        rows.push_back(rankedRow(i, lines[i], actions));
    return VStack(Leading, 8, std::move(rows));
}

View projectSampleList(const Words& title, const std::vector<ProjectRankedLine>& lines, const Actions& actions) {
    Views rows{statsCaption(title)};
    for (const ProjectRankedLine& line : lines)
        rows.push_back(sampleRow(line, actions));
    return VStack(Leading, 8, std::move(rows));
}

View projectRankRow(std::size_t index, const ProjectRankedLine& line, const QStringList& lines,
                    const Actions& actions) {
    const V2Project project = knownProject(line);
    const QString title = format(localized("#%lld • %@"), {index + 1, project.id});
    Views texts{Text(title).font(UIFont::system(15, UIFontWeight::medium)).lineLimit(1)};
    for (const QString& text : lines)
        texts.push_back(Text(text).font(texts.size() == 1 ? Caption : Caption2).foreground(quiet()));
    Views badges;
    if (project.projectType) badges.push_back(badge(::title(*project.projectType), AdminColor::blue()));
    if (project.paid.value_or(false)) badges.push_back(badge(localized("admin.projects.paid"), AdminColor::orange()));
    texts.push_back(ChipRow(std::move(badges)));
    const bool hasPicture = project.previewUrl || project.imageUrl;
    return link(HStack(Top, 10,
                       {when(hasPicture, [&] { return picture(project); }), VStack(Leading, 4, std::move(texts)),
                        Spacer(), projectActionsMenu(actions, project).padding(-8, -8)}),
                project, line)
        .contextMenu([actions, project] { return projectRowContextMenu(actions, project); })
        .listRowLine({});
}
