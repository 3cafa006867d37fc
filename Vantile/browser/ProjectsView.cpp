#include "Vantile/browser/ProjectsView.h"

#include "Vantile/catalogue/PickerViewButton.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIStackView.h"

#include <algorithm>

ProjectsView::ProjectsView(const std::vector<CreateNewEntry>& entries)
    : stackView(make<UIStackView>()) {
    using Delegate = ProjectsViewDelegate;
    stackView->setSpacing(6);
    stackView->setDistribution(UIStackView::Distribution::fillEqually);
    stackView->pinToEdges();
    addSubview(stackView);
    const auto offers = [&](CreateNewEntry entry) { return std::ranges::find(entries, entry) != entries.end(); };
    if (offers(CreateNewEntry::projects)) add("mainview.projects", "folder", &Delegate::openProjects);
    if (offers(CreateNewEntry::templates)) add("mainview.templates", "square.grid.2x2", &Delegate::openTemplates);
    if (offers(CreateNewEntry::captions)) {
        add("mainview.captions", "captions.bubble.fill", &Delegate::newSubtitlesProject);
    }
    if (offers(CreateNewEntry::newProject)) {
        add("mainview.new_project", "plus.app.fill", [](Delegate& delegate) { delegate.newProject(nullptr); });
    }
    if (offers(CreateNewEntry::ar)) add("mainview.ar", "arkit", &Delegate::newARProject);
}

void ProjectsView::add(const char* title, const char* symbol, std::function<void(ProjectsViewDelegate&)> open) {
    const auto button = make<PickerViewButton>(QString::fromLatin1(title));
    button->setIcon(UIImage::system(QString::fromLatin1(symbol), {.pointSize = 20}));
    button->on(UIControlEvents::touchUpInside, weakly(this, [open](ProjectsView& self) {
                   if (const auto opener = self.delegate.lock()) open(*opener);
               }));
    stackView->addArrangedSubview(button);
}
