#pragma once

class QString;

enum class AdminPublishedFilter { all, published, unpublished };

QString title(AdminPublishedFilter filter);
