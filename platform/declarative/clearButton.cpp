#include "platform/declarative/clearButton.h"

#include "platform/declarative/declarative.h"

View clearButton(const View& field, const Binding<QString>& text) {
    return HStack(8, {field, when(!text.get().isEmpty(), [text] {
                          return Button(Symbol(QStringLiteral("multiply.circle.fill"))
                                            .font(UIFont::system(13))
                                            .foreground(UIColor::named(QStringLiteral("secondaryLabel")))
                                            .padding(8),
                                        [text] { text.set({}); })
                              .accessibilityLabel(QStringLiteral("multiply.circle.fill"));
                      })});
}
