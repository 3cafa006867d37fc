#include "platform/declarative/Image.h"

#include "platform/declarative/LeafPlace.h"
#include "platform/declarative/MenuContents.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"

namespace {

class ImageNode final : public Node {
public:
    ImageNode(const Ref<UIImage>& image, ImageSize size)
        : image(image)
        , size(size) {}
    std::unique_ptr<Place> makePlace() const override;
    bool equals(const Node& former) const override {
        const auto& other = static_cast<const ImageNode&>(former);
        return other.image == image && other.size == size;
    }
    void addTo(MenuContents& menu) const override { menu.image = image; }

    const Ref<UIImage> image;
    const ImageSize size;
};

class ImagePlace final : public LeafPlace<UIImageView> {
public:
    ImagePlace()
        : LeafPlace(make<UIImageView>()) {}

protected:
    void show() override {
        view->setTintColor(environment().foreground);
        view->setImage(as<ImageNode>().image);
    }
    CGSize measure(const Proposal& proposal) override {
        const auto& [image, size] = std::pair(as<ImageNode>().image, as<ImageNode>().size);
        if (!image) return {};
        const CGSize own = image->size();
        return size == ImageSize::own
                   ? own
                   : CGSize{proposal.width.value_or(own.width), proposal.height.value_or(own.height)};
    }
};

std::unique_ptr<Place> ImageNode::makePlace() const {
    return std::make_unique<ImagePlace>();
}

// Lines as strong as the letters beside them.
UIImageSymbolWeight symbolWeight(const UIFont& font) {
    for (int i = 0; i <= int(UIFontWeight::black); ++i) {
        if (UIFont::system(font.pointSize(), UIFontWeight(i)).fontName() == font.fontName())
            return UIImageSymbolWeight(int(UIImageSymbolWeight::ultraLight) + i);
    }
    return UIImageSymbolWeight::unspecified;
}

class SymbolNode final : public Node {
public:
    explicit SymbolNode(const QString& name)
        : name(name) {}
    std::unique_ptr<Place> makePlace() const override;
    bool equals(const Node& former) const override { return static_cast<const SymbolNode&>(former).name == name; }
    void addTo(MenuContents& menu) const override { menu.image = UIImage::system(name); }

    const QString name;
};

class SymbolPlace final : public LeafPlace<UIImageView> {
public:
    SymbolPlace()
        : LeafPlace(make<UIImageView>()) {}

    // A symbol stands on the line like a capital letter, a little lower.
    double firstBaseline(const Proposal& proposal) override { return size(proposal).height * 0.82; }

protected:
    void show() override {
        const UIFont& font = environment().text.font;
        view->setTintColor(environment().foreground);
        view->setImage(
            UIImage::system(as<SymbolNode>().name, {.pointSize = font.pointSize(), .weight = symbolWeight(font)}));
    }
    CGSize measure(const Proposal&) override { return view->image() ? view->image()->size() : CGSize(); }
};

std::unique_ptr<Place> SymbolNode::makePlace() const {
    return std::make_unique<SymbolPlace>();
}

} // namespace

View Symbol(const QString& name) {
    return View(std::make_shared<SymbolNode>(name));
}

View SymbolOrImage(const QString& name) {
    return UIImage::system(name) ? Symbol(name) : Image(UIImage::named(name));
}

View Image(const char* asset, ImageSize size) {
    return Image(UIImage::named(QString::fromUtf8(asset)), size);
}

View Image(const Ref<UIImage>& image, ImageSize size) {
    return View(std::make_shared<ImageNode>(image, size));
}
