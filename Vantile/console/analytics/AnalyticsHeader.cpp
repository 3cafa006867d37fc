/*
 * Draws the card at the head of a project's numbers: picture, names and chips, then the counted
 * period if there is one, then the buttons. body() puts it together from the free functions above
 * it, which hold no state. The buttons work through the shared actions view model: one sets the
 * project to be edited there, the other offers a menu. With an update date the buttons go through
 * LastMayBreak, whose measuring and placing both rest on the same Plan and so agree.
 */
#include "Vantile/console/analytics/AnalyticsHeader.h"

#include "Vantile/console/AdminParts.h"
#include "Vantile/console/AdminProjectThumbnailView.h"
#include "Vantile/console/numbers/ProjectActions.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Format.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

UIColor white(double alpha) {
    return UIColor::gray(1, alpha);
}

QString text(const char* key, const std::vector<FormatArgument>& arguments) {
    return format(localized(QString::fromUtf8(key)), arguments);
}

View chip(const QString& text, const UIColor& color) {
    return Text(text)
        .font(UIFont::system(12))
        .lineLimit(1)
        .padding(8, 0)
        .frame({}, 22)
        .background(Capsule().fill(color.withAlphaComponent(0.3)));
}

// The type needs a value and the test mark a true one to appear. Published and paid always give a
// chip, and an absent flag counts as false: a project without either shows as unpublished and
// free.
Views chips(const V2Project& project) {
    Views all;
    if (project.projectType) all.push_back(chip(title(*project.projectType), UIColor::white()));
    all.push_back(project.published.value_or(false)
                      ? chip(localized("admin.projects.published"), AdminColor::green())
                      : chip(localized("admin.projects.unpublished"), AdminColor::gray()));
    all.push_back(project.paid.value_or(false) ? chip(localized("admin.projects.paid"), AdminColor::orange())
                                               : chip(localized("admin.projects.free"), AdminColor::blue()));
    if (project.test.value_or(false)) all.push_back(chip(localized("admin.projects.upload.test"), AdminColor::pink()));
    return all;
}

// The height is fixed and the width follows the ratio, held between 88 and 140. A ratio of 1 gives
// 124, 1.5 would give 186 and is cut to 140, 0.5 would give 62 and is raised to 88. The size of
// the project counts only if both sides are above zero; otherwise 0.72 gives about 89. The border
// lets taps through to the picture.
View picture(const V2Project& project) {
    constexpr double height = 124, radius = 16, usualRatio = 0.72;
    const bool isMeasured = project.width.value_or(0) > 0 && project.height.value_or(0) > 0;
    const double ratio = isMeasured ? thumbnailAspectRatio(project) : usualRatio;
    return AdminProjectPicture(project, 22)
        .frame(std::clamp(height * ratio, 88.0, 140.0), height)
        .clipShape(RoundedRectangle(radius))
        .overlay(RoundedRectangle(radius).strokeBorder(white(0.16)).allowsHitTesting(false));
}

View identity(const V2Project& project) {
    // An absent author and an empty one are treated alike: the id then takes the headline.
    const QString author = project.author.value_or(QString());
    Views lines{Text(author.isEmpty() ? project.id : author).font(Headline).foreground(UIColor::white()),
                Text(project.id).font(Caption).foreground(white(0.84)), ChipRow(chips(project))};
    if (!author.isEmpty()) lines.push_back(Text(author).font(Subheadline).foreground(white(0.92)));
    return HStack(Top, 14, {picture(project), VStack(Leading, 8, std::move(lines)).fillWidth(Leading)});
}

View period(const AdminStatsAPI::ProjectDetailResponse::AppliedFilters& counted) {
    const auto& range = counted.timeRange;
    // The mode's raw value completes the key, so each mode needs its own text under
    // "admin.stats.time.".
    const QString name = localized(u"admin.stats.time."_s + rawValue(range.mode));
    return VStack(Leading, 6,
                  {Text(text("%@ • %@ — %@",
                             {name, dateText(range.from, DateStyle::Medium), dateText(range.to, DateStyle::Medium)}))
                       .font(Caption)
                       .foreground(white(0.9)),
                   Text(text("admin.projectAnalytics.header.recentOpsWindow", {counted.recentActivityDays}))
                       .font(Caption2)
                       .foreground(white(0.72))});
}

View buttonLabel(const char* title, const QString& symbol, double ground) {
    return HStack(6, {Symbol(symbol), Text(title).lineLimit(1)})
        .font(UIFont::system(13, UIFontWeight::semibold))
        .foreground(UIColor::white())
        .padding(9, 0)
        .frame({}, 32)
        .background(RoundedRectangle(10).fill(white(ground)));
}

// Views in a line. The last one may break into two lines there, or it stands below.
class LastMayBreak final : public Layout {
public:
    // Say the first items take 200 by 32 and the last one 90 by 15. In one line that makes 300 by
    // 32, below it 200 by 57, gaps included.
    CGSize sizeThatFits(const Proposal& proposal, LayoutItems items) const override {
        const Plan plan(proposal, items);
        const double width = plan.isBelow ? std::max(plan.used, plan.last.width) : plan.used + gap + plan.last.width;
        return {width, plan.isBelow ? plan.height + gap + plan.last.height : std::max(plan.height, plan.last.height)};
    }
    void place(const CGRect& bounds, const Proposal& proposal, LayoutItems items) const override {
        const Plan plan(proposal, items);
        // With the last view below, the others are centred in their own line only, not in the
        // whole bounds, which also hold the last view.
        const double height = plan.isBelow ? plan.height : bounds.height();
        double x = bounds.minX();
        // The last item is left out here and placed after the loop. There must be at least one
        // item, or size() - 1 would wrap around.
        for (LayoutItem* const item : items.first(items.size() - 1)) {
            const CGSize size = item->size({});
            item->place({x, bounds.minY() + (height - size.height) / 2}, {});
            x += size.width + gap;
        }
        // After the loop x already includes the gap behind the last placed item, so nothing is
        // added to it.
        const CGPoint origin = plan.isBelow ? CGPoint{bounds.minX(), bounds.minY() + plan.height + gap}
                                            : CGPoint{x, bounds.minY() + (height - plan.last.height) / 2};
        items.back()->place(origin, plan.last);
    }

private:
    static constexpr double gap = 10;

    struct Plan {
        // Measures all but the last item at their natural size, then decides where the last one
        // goes. A gap is counted only between items, so the first adds none.
        Plan(const Proposal& proposal, LayoutItems items) {
            for (LayoutItem* const item : items.first(items.size() - 1)) {
                const CGSize size = item->size({});
                used += size.width + (used > 0 ? gap : 0);
                height = std::max(height, size.height);
            }
            const CGSize line = items.back()->size({});
            // Without a proposed width the room comes out as the last item's natural width, so it
            // stays in the line. With 300 proposed and 210 used, 80 are left.
            const double room = proposal.width.value_or(used + gap + line.width) - used - gap;
            if (room > 0) last = items.back()->size({room, {}});
            // Two lines pass and three don't: if one line is 14 high, the limit is 35, which 28
            // keeps and 42 exceeds. An item that stays wider than its room also goes below.
            isBelow = room <= 0 || last.width > room || last.height > 2.5 * line.height;
            // Below, the whole width is free again, so the size measured for the narrow room no
            // longer holds.
            if (isBelow) last = items.back()->size({proposal.width, {}});
        }
        double used = 0, height = 0;
        CGSize last;
        bool isBelow = false;
    };
};

} // namespace

View AnalyticsHeader::body() const {
    // Both closures hold their own copies of the view model reference and the project, because
    // they run after body() has returned.
    const auto open = [actions = actions, project = project] { actions->projectEditorTarget = project; };
    const auto items = [actions = actions, project = project] { return projectChangesMenuItems(actions, project); };
    Views buttons{Button(buttonLabel("admin.stats.action.openEditor", u"slider.horizontal.3"_s, 0.2), open)
                      .buttonStyle(ButtonStyle::plain),
                  Menu(buttonLabel("admin.projectAnalytics.actions", u"ellipsis.circle"_s, 0.16), items)
                      .buttonStyle(ButtonStyle::plain)
                      .disabled(actions->isPerforming)};
    // The date must be added last, since LastMayBreak treats the last view as the one that may
    // break. Without a date the menu would be in that place, so a plain HStack is used instead.
    if (project.updatedAt) {
        const QString date = dateTimeText(*project.updatedAt, DateStyle::Medium);
        buttons.push_back(
            Text(text("admin.projectAnalytics.header.updated", {date})).font(Caption).foreground(white(0.82)));
    }
    const View actionRow = project.updatedAt ? Arranged(std::make_shared<LastMayBreak>(), std::move(buttons))
                                             : HStack(10, std::move(buttons));

    const GradientFill ground{
        .colors = {UIColor(0.09, 0.18, 0.32), UIColor(0.13, 0.42, 0.55)}, .start = {0, 0}, .end = {1, 1}};
    const Shape shape = RoundedRectangle(20);
    // The period is read inside a lambda, because an empty counted must not be dereferenced while
    // the list is being built.
    return VStack(Leading, 14,
                  {identity(project), when(counted.has_value(), [&] { return period(*counted); }), actionRow})
        .padding(16)
        .fillWidth(Leading)
        .background(shape.fill(ground))
        .overlay(shape.strokeBorder(white(0.14)).allowsHitTesting(false));
}
