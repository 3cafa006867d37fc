#pragma once

#include "platform/graphics/UIColor.h"

#include <QString>

#include <optional>

using namespace Qt::StringLiterals;

// Tell how something ended, over whatever a person sees, and go by themselves. Texts may be keys.

namespace DeleteAlert {
// Words in [brackets] stand out.
void show(const QString& text = {});
} // namespace DeleteAlert

namespace DoneAlert {
void show(const QString& text = {}, const std::optional<UIColor>& textColor = {});
}

// The following notices also go at a touch.

namespace ErrorAlertAnimation {
void show(const QString& text = {}, const std::optional<UIColor>& textColor = {});
}

namespace NoInternetAlert {
void show(const QString& text = u"main.noInternet"_s, const std::optional<UIColor>& textColor = {});
}
