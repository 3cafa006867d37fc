#include "platform/declarative/FormSheet.h"

#include "platform/declarative/Button.h"
#include "platform/declarative/Controls.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/List.h"
#include "platform/declarative/ListRow.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/Text.h"
#include "platform/foundation/Localized.h"

namespace {

constexpr double headerHeight = 68, grabberHeight = 16, disc = 36;

struct Sheet {
    QString title;
    bool canSave;
    std::function<Task<bool>()> save;
    Views sections;
    bool isBusy;

    struct State : ObservableObject {
        Published<bool> isSaving = false;

        Task<> run(std::function<Task<bool>()> work, SharedAction close) {
            if (isSaving) co_return;
            isSaving = true;
            bool isDone = false;
            try {
                isDone = co_await work();
            } catch (const Error&) {
                // Whoever saves says why it did not work.
            }
            isSaving = false;
            if (isDone) close();
        }
    };

    View body(const Ref<State>& s) const {
        const SharedAction close = env().dismiss;
        const bool isSaving = isBusy || s->isSaving, isReady = canSave && !isSaving;
        const View mark = isSaving ? ProgressView()
                                   : Symbol(QStringLiteral("checkmark")).font(UIFont::system(15, UIFontWeight::bold));
        const auto done = [&] {
            return Button(mark.foreground(isReady ? UIColor::black() : UIColor::named(QStringLiteral("secondaryLabel")))
                              .frame(disc, disc)
                              .background(Circle().fill(
                                  isReady ? env().tint : UIColor::named(QStringLiteral("toolbarItemBackgroundColor")))),
                          [s, save = save, close] { return s->run(save, close); })
                .buttonStyle(ButtonStyle::plain)
                .disabled(!isReady)
                .accessibilityLabel(localized(QStringLiteral("common.save_button")));
        };
        const View cancel = Button("common.cancel_button", [close] { close(); }).disabled(isSaving);
        const View header = ZStack({Text(title).font(Headline).lineLimit(1).minimumScaleFactor(0.8).padding(88, 0),
                                    HStack({cancel, Spacer(), when(bool(save), done)})})
                                .padding(16, 0)
                                .frame({}, headerHeight - grabberHeight)
                                .padding({grabberHeight, 0, 0, 0});
        const View grabber = Capsule().fill(UIColor::gray(1, 0.3)).frame(64, 4).padding({8, 0, 0, 0});
        const View rows = SheetList(sections)
                              .environment(rowSurface, UIColor::named(QStringLiteral("toolbarItemBackgroundColor")))
                              .disabled(isSaving);
        return VStack(0, {header.overlay(grabber, Top), rows})
            .background(View(UIColor::named(QStringLiteral("toolbarBackgroundColor"))).ignoresSafeArea())
            .navigationBarHidden()
            .interactiveDismissDisabled(isSaving);
    }
};

} // namespace

View FormSheet(const Words& title, bool canSave, std::function<Task<bool>()> save, Views sections, bool isBusy) {
    return Sheet{title.text, canSave, std::move(save), std::move(sections), isBusy};
}
