#include "platform/declarative/LinkedText.h"

#include "platform/declarative/LeafPlace.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/OpenURL.h"
#include "platform/graphics/NSAttributedString.h"
#include "platform/ui/UITextView.h"

#include <QRegularExpression>

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// "[the rules](https://…)" becomes words that open the address.
NSAttributedString withLinks(const QString& text) {
    static const QRegularExpression link(uR"(\[([^\]]+)\]\(([^)\s]+)\))"_s);
    NSAttributedString result;
    qsizetype from = 0;
    for (const QRegularExpressionMatch& found : link.globalMatch(text)) {
        result.append(NSAttributedString(text.mid(from, found.capturedStart() - from)));
        result.append(NSAttributedString(found.captured(1), {.link = QUrl(found.captured(2))}));
        from = found.capturedEnd();
    }
    result.append(NSAttributedString(text.mid(from)));
    return result;
}

class LinkedNode final : public Node {
public:
    LinkedNode(const NSAttributedString& text, std::function<void(const QUrl&)> open)
        : text(text)
        , open(std::move(open)) {}
    std::unique_ptr<Place> makePlace() const override;

    const NSAttributedString text;
    const std::function<void(const QUrl&)> open;
};

class Opener final : public Object, public UITextViewDelegate {
public:
    bool textViewShouldOpen(UITextView&, const QUrl& url, NSRange) override {
        if (!open) return true;
        open(url);
        return false;
    }
    std::function<void(const QUrl&)> open;
};

class LinkedPlace final : public LeafPlace<UITextView> {
public:
    LinkedPlace()
        : LeafPlace(make<UITextView>()) {
        view->setEditable(false);
        view->setScrollEnabled(false);
        view->setTextContainerInset({});
        view->UITextView::delegate = opener.get();
    }

protected:
    void show() override {
        const TextLook& look = environment().text;
        opener->open = as<LinkedNode>().open;
        NSAttributedString text = as<LinkedNode>().text;
        text.addAttributes({.font = look.font, .paragraphStyle = NSParagraphStyle{.alignment = look.alignment}});
        for (const auto& run : text.runs())
            text.addAttributes(
                {.foregroundColor = run.attributes->link ? environment().tint : environment().foreground}, run.range);
        view->setAttributedText(text);
    }
    CGSize measure(const Proposal& proposal) override {
        const CGSize own = view->intrinsicContentSize();
        if (!proposal.width || *proposal.width >= own.width) return own;
        return {*proposal.width, std::ceil(view->intrinsicHeight(*proposal.width))};
    }

private:
    const Ref<Opener> opener = make<Opener>();
};

std::unique_ptr<Place> LinkedNode::makePlace() const {
    return std::make_unique<LinkedPlace>();
}

} // namespace

View LinkedText(const char* key, std::function<void(const QUrl&)> open) {
    return LinkedText(localized(QString::fromUtf8(key)), std::move(open));
}

View LinkedText(const QString& text, std::function<void(const QUrl&)> open) {
    return View(std::make_shared<LinkedNode>(withLinks(text), std::move(open)));
}

View SelectableText(const QString& text) {
    return View(std::make_shared<LinkedNode>(NSAttributedString(text), nullptr));
}
