#include "Vantile/browser/FolderCell.h"

#include "Vantile/browser/ProjectThumbnails.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectFolder.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CABackdropLayer.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

namespace {

constexpr double cornerRadius = 16, pictureRadius = 9;
// In a cell as wide as this. The front picture stands furthest to the left and highest.
constexpr double usualWidth = 171;
constexpr CGRect frontPicture{11.5, 11, 66.5, 110};
constexpr CGPoint step{27, 5};
constexpr double margin = 12, titleHeight = 20, countHeight = 17, bottomMargin = 15;

Ref<UIView> glass() {
    const auto pocket = make<UIView>(CGRect(), make<CABackdropLayer>()), surface = make<UIView>(),
               edge = make<UIView>();
    pocket->layer()->setFilters({CAFilter::gaussianBlur(14)});
    surface->setBackgroundColor(UIColor(0x34 / 255.0, 0x30 / 255.0, 0x2B / 255.0, 0.74));
    surface->pinToEdges();
    edge->setBackgroundColor(UIColor::gray(1, 0.24));
    edge->pin(Anchor::left);
    edge->pin(Anchor::right);
    edge->pin(Anchor::top);
    edge->pin(Anchor::height, 0.5);
    pocket->setUserInteractionEnabled(false);
    pocket->addSubview(surface);
    pocket->addSubview(edge);
    return pocket;
}

Ref<UILabel> line(double size, UIFont::Weight weight, const char* color) {
    const auto label = make<UILabel>();
    label->setFont(UIFont::system(size, weight));
    label->setTextColor(UIColor::named(color));
    return label;
}

} // namespace

FolderCell::FolderCell()
    : pocket(glass())
    , titleLabel(line(15, UIFont::Weight::semibold, "label"))
    , countLabel(line(13, UIFont::Weight::regular, "secondaryLabel")) {
    const auto& content = contentView();
    content->setClipsToBounds(true);
    content->layer()->setCornerRadius(cornerRadius);
    content->layer()->setBorderWidth(0.5);
    content->layer()->setBorderColor(UIColor::gray(1, 0.12));
    content->setBackgroundColor(UIColor::named("toolbarItemBackgroundColor"));
    for (auto& picture : pictures) {
        picture = make<UIImageView>();
        picture->setContentMode(UIViewContentMode::scaleAspectFill);
        picture->setClipsToBounds(true);
        picture->setBackgroundColor(UIColor::named("fontBackground"));
        picture->layer()->setBorderWidth(0.5);
        picture->layer()->setBorderColor(UIColor::gray(1, 0.12));
        content->insertSubview(picture, 0);
    }
    content->addSubview(pocket);
    content->addSubview(titleLabel);
    content->addSubview(countLabel);
}

void FolderCell::show(const Ref<ProjectFolder>& folder) {
    subscriptions.clear();
    const auto& main = DispatchQueue::main();
    subscriptions.add(folder->name.publisher().receive(main).sink(
        weakly(this, [](FolderCell& self, const QString& name) { self.titleLabel->setText(name); })));
    subscriptions.add(folder->projects.publisher().receive(main).sink(
        weakly(this, [](FolderCell& self, const auto& projects) { self.showProjects(projects); })));
}

void FolderCell::showProjects(const std::vector<Ref<Project>>& projects) {
    countLabel->setText(projects.empty() ? localized("projects.folder_empty")
                                         : localizedCount("%lld projects", std::int64_t(projects.size())));
    ++showing;
    for (std::size_t place = 0; place < pictures.size(); ++place) {
        pictures[place]->setHidden(place >= projects.size());
        if (place >= projects.size()) continue;
        loadProjectThumbnail(projects[place],
                             weakly(this, [place, number = showing](FolderCell& self, const Ref<UIImage>& image) {
                                 if (self.showing == number) self.pictures[place]->setImage(image);
                             }));
    }
}

void FolderCell::layoutSubviews() {
    UICollectionViewCell::layoutSubviews();
    contentView()->setFrame({0, 0, bounds().width(), bounds().height() - roomBelow});
    const CGRect room = contentView()->bounds();
    const double scale = room.width() / usualWidth;
    for (std::size_t place = 0; place < pictures.size(); ++place) {
        const CGPoint corner = frontPicture.origin + step * double(place);
        pictures[place]->setFrame(
            {corner.x * scale, corner.y * scale, frontPicture.size.width * scale, frontPicture.size.height * scale});
        pictures[place]->layer()->setCornerRadius(pictureRadius * scale);
    }
    pocket->setFrame({0, room.height() / 2, room.width(), room.height() / 2});
    const double width = room.width() - 2 * margin, countTop = room.height() - bottomMargin - countHeight;
    countLabel->setFrame({margin, countTop, width, countHeight});
    titleLabel->setFrame({margin, countTop - titleHeight, width, titleHeight});
}
