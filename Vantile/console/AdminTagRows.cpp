/*
 * Makes the form rows for chosen tags: a button that leads to the choice and shows the count, then
 * a row for each tag or a note that there are none. It holds no state; choosing and removing are
 * left to the caller's callbacks.
 */
#include "Vantile/console/AdminTagRows.h"

#include "Vantile/console/AdminParts.h"
#include "Vantile/console/AdminTitles.h"
#include "platform/foundation/Format.h"

using namespace Qt::StringLiterals;

View AdminTagRows(const std::vector<qint64>& identifiers, const AdminTagCache& known, const Action& choose,
                  const std::function<void(qint64)>& remove) {
    const UIColor quiet = UIColor::named(u"secondaryLabel"_s);
    // Captures copies, so the row builder does not depend on the caller's arguments.
    const auto row = [known, remove, quiet](qint64 identifier) {
        const auto found = known.find(identifier);
        // A tag not yet looked up is stood in for by its bare number, so both lines read, say, #12
        // and it can still be removed.
        const V2Tag tag = found == known.end() ? V2Tag{.identifier = identifier} : found->second;
        const View name = VStack(
            Leading, 4,
            {Text(adminDisplayTitle(tag)).font(Subheadline), Text(numberText(tag)).font(Caption).foreground(quiet)});
        return HStack({name, Spacer(), AdminRemoveButton([remove, identifier] { remove(identifier); })});
    };
    const View count = when(!identifiers.empty(), [&] {
        return Text(format(localized("admin.projects.upload.tagsSelectedCount"), {QString::number(identifiers.size())}))
            .font(Footnote)
            .foreground(quiet);
    });
    const View chosen = identifiers.empty() ? Note("admin.projects.upload.tagsEmpty")
                                            : ForEach(identifiers, [](qint64 identifier) { return identifier; }, row);
    return Group({Button(HStack({Text("admin.projects.upload.tagsPickerButton"), Spacer(), count}), choose), chosen});
}
