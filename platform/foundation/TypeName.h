#pragma once

#include <QString>

#include <typeinfo>

// The name as people say it: "Project", not "store::Project".
QString unqualifiedName(const std::type_info& type);
