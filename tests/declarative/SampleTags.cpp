/*
 * Shows a list of tags that loads page by page, with a detail screen and an editing sheet, all
 * working on one TagsModel. The list's State makes the model and hands it down by Ref, while the
 * tags themselves travel as copies. The editor keeps a draft in its own State, and saving writes
 * it back through store, which finds the tag by id. Search text and the hidden filter only take
 * effect while a page is built, so a change to either has to be followed by reload.
 */
#include "platform/declarative/parts.h"
#include "tests/declarative/Samples.h"

#include <array>

using namespace Qt::StringLiterals;

namespace {

struct Tag {
    int id = 0;
    QString name;
    int uses = 0;
    bool isHidden = false;
};

// Hands out pages after a moment, as a server would.
struct TagsModel : ObservableObject {
    Published<std::vector<Tag>> tags;
    Published<Paging> paging;
    Published<QString> query;
    Published<bool> showsHidden = false;
    int pages = 0;

    Task<> reload() {
        pages = 0;
        co_await loadMore();
    }
    Task<> loadMore() {
        // One load at a time. A reload that comes during the wait returns here, but it has already
        // set pages to 0, so the load under way builds the first page, with the query as it then
        // stands.
        if (paging->isLoading || pages == 8) co_return;
        paging.modify([](Paging& p) { p.isLoading = true; });
        co_await Task<>::sleepQuietly(0.4);
        // The first page starts from an empty list, later ones add to what is there. The old rows
        // stay until the new list is assigned.
        std::vector<Tag> next = pages == 0 ? std::vector<Tag>() : tags.get();
        // With pages at 2 this makes tags 50 to 74. The filter comes afterwards, so a page may add
        // fewer than 25 rows, or none.
        for (int i = pages * 25; i < (pages + 1) * 25; ++i) {
            const Tag tag = made(i);
            if (tag.name.contains(query.get(), Qt::CaseInsensitive) && (showsHidden || !tag.isHidden))
                next.push_back(tag);
        }
        ++pages;
        tags = next;
        paging.modify([](Paging& p) { p.isLoading = false; });
    }
    // A tag that is no longer in the list is passed over. Reloading makes the tags afresh from
    // their numbers, so an edit lasts until then.
    void store(const Tag& changed) {
        tags.modify([&](std::vector<Tag>& all) {
            for (Tag& tag : all) {
                if (tag.id == changed.id) tag = changed;
            }
        });
    }

    // The same number gives the same tag: 10 is "First snow 2" with 370 uses, and hidden, since 10
    // % 7 is 3. The 8 has to match the count of names, as with fewer names two numbers could share
    // one.
    static Tag made(int number) {
        static const std::array names{"Wind",    "Rain",     "First snow", "Market",
                                      "Harbour", "Old town", "Breakfast",  "Night drive"};
        return {number,
                u"%1 %2"_s.arg(QString::fromUtf8(names[std::size_t(number) % names.size()])).arg(number / 8 + 1),
                (number * 37) % 400, number % 7 == 3};
    }
};

struct TagRow {
    Tag tag;

    View body() const {
        Views chips{StatusChip(tag.isHidden ? u"Hidden"_s : u"In use"_s,
                               UIColor::named(tag.isHidden ? u"systemGray"_s : u"systemGreen"_s))};
        if (tag.uses > 300) chips.push_back(StatusChip(u"Often"_s, UIColor::named(u"systemBlue"_s)));
        return VStack(
            Leading, 6,
            {Text(tag.name).font(UIFont::system(15, UIFontWeight::semibold)).lineLimit(1), ChipRow(std::move(chips)),
             Text(u"%1 templates"_s.arg(tag.uses)).font(Caption).foreground(UIColor::named(u"secondaryLabel"_s))});
    }
};

struct TagEditor {
    Tag tag;
    Ref<TagsModel> model;

    struct State : ObservableObject {
        // A draft of its own, so that typing leaves the list alone until save.
        explicit State(const TagEditor& editor)
            : name(editor.tag.name)
            , isHidden(editor.tag.isHidden) {}
        Published<QString> name;
        Published<bool> isHidden;
        Published<int> place = 1;
        Published<Date> since = Date{757382400};

        Task<bool> save(Tag tag, Ref<TagsModel> model) {
            co_await Task<>::sleepQuietly(0.5);
            tag.name = name;
            tag.isHidden = isHidden;
            model->store(tag);
            co_return true;
        }
    };
    View body(const Ref<State>& s) const {
        return FormSheet(
            "Edit tag", !s->name->isEmpty(), [s, tag = tag, model = model] { return s->save(tag, model); },
            {Section("Name", {TextField("Name", s->name)}),
             Section("Place",
                     {Toggle("Hidden", s->isHidden), Stepper(u"Place %1"_s.arg(s->place.get()), s->place, 1, 9),
                      DatePicker("Since", s->since), Button("Choose", [] {}).buttonStyle(ButtonStyle::bordered)})},
            AnyValue(std::tuple(s->name.get(), s->isHidden.get(), s->place.get(), s->since.get())));
    }
};

struct TagDetail {
    Tag tag;
    Ref<TagsModel> model;

    struct State : ObservableObject {
        Published<bool> isEditing = false;
    };
    View body(const Ref<State>& s) const {
        std::vector<std::pair<Date, double>> days;
        // Day 0 of a tag with 37 uses is 40 + 0 + 3 + 0 = 43, as uses / 10 drops the rest; the
        // last term adds 0, 6 or 12 in turn.
        for (int day = 0; day < 30; ++day)
            days.push_back(
                {Date{757382400.0 + day * 86400}, 40 + 30 * std::sin(day / 4.0) + tag.uses / 10 + day % 3 * 6});
        std::vector<std::pair<Date, double>> fewer = days;
        for (auto& [day, value] : fewer)
            value /= 3;
        return List({Section("Tag", {LabeledContent("Name", tag.name),
                                     LabeledContent("Templates", QString::number(tag.uses))}),
                     Section("Shown", {LineChart({{{}, UIColor::named(u"systemBlue"_s), days, true},
                                                  {{}, UIColor::named(u"systemPink"_s), fewer}})}),
                     Section(
                         "Most used with",
                         {BarChart({{u"Evening"_s, 21012}, {u"Friends"_s, 14020}, {u"Sea"_s, 3500, u"3500 times"_s}}),
                          BarChart({{u"Evening"_s, 210}, {u"Sea"_s, 35}}, {UIColor::named(u"systemOrange"_s), true})})})
            .navigationTitle(tag.name)
            .toolbar(Trailing, {Button("Edit", [s] { s->isEditing = true; })})
            .sheet(s->isEditing, [tag = tag, model = model] { return TagEditor{tag, model}; });
    }
};

struct TagList {
    struct State : ObservableObject {
        Ref<TagsModel> model = make<TagsModel>();
    };
    View body(const Ref<State>& s) const {
        const Ref<TagsModel> model = s->model;
        // A copy to add the texts and the loader to; setting them on the model would announce a
        // change from within a body.
        Paging paging = model->paging;
        paging.emptyText = "Nothing found";
        paging.emptySymbol = u"magnifyingglass"_s;
        paging.loadMore = [model] { return model->loadMore(); };
        const View filters =
            FilterBar({filterTile("Shown", model->showsHidden,
                                  std::vector<TaggedOption<bool>>{{false, "Without hidden tags", "eye"},
                                                                  {true, "Hidden tags too", "eye.slash"}},
                                  false),
                       {"Order", u"arrow.up.arrow.down"_s, false, [] { return Views{}; }, {}, false}});
        // The number beside the title counts the tags loaded so far. When the list appears, an
        // empty one is reloaded and a filled one gets its next page.
        return List({Section(SectionTitle("Filters", model->showsHidden ? QString("Hidden tags too") : QString()),
                             {filters.listRowInsets({})}),
                     Section(SectionTitle("Tags", QString::number(model->tags->size())),
                             {PagedRows(model->tags.get(), paging,
                                        [model](const Tag& tag) {
                                            return NavigationLink(TagRow{tag},
                                                                  [tag, model] { return TagDetail{tag, model}; });
                                        })})})
            .searchable(model->query, "Search", [model] { return model->reload(); })
            .refreshable([model] { return model->reload(); })
            .onChange(model->showsHidden, [model] { return model->reload(); })
            .task([model] { return model->tags->empty() ? model->reload() : model->loadMore(); })
            .navigationTitle(u"Tags"_s);
    }
};

} // namespace

View SampleTags::body() const {
    return NavigationStack(TagList());
}
