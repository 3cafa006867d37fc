/*
 * Whether the text is empty is read while the view is built, so the button comes or goes with the
 * next building. The closures hold their own copies of the binding and may outlive this call.
 */
#include "platform/declarative/clearButton.h"

#include "platform/declarative/declarative.h"

using namespace Qt::StringLiterals;

View clearButton(const View& field, const Binding<QString>& text) {
    return HStack(8, {field, when(!text.get().isEmpty(), [text] {
                          return Button(Symbol(u"multiply.circle.fill"_s)
                                            .font(UIFont::system(13))
                                            .foreground(UIColor::named(u"secondaryLabel"_s))
                                            .padding(8),
                                        [text] { text.set({}); })
                              .accessibilityLabel(u"multiply.circle.fill"_s);
                      })});
}
