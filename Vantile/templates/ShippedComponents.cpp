/*
 * Reads the bundled component list in Russian or English, keeps the projects of the wanted type
 * and converts them to ProjectModel. If the bundle has no such list, the result is empty.
 */
#include "Vantile/templates/ShippedComponents.h"

#include "Vantile/templates/TemplateConversion.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Locale.h"

using namespace Qt::StringLiterals;

std::vector<Ref<ProjectModel>> shippedComponents(V2ProjectType type) {
    const QString language = isRussianLanguage() ? u"ru"_s : u"en"_s;
    const auto list = Bundle::main().url(u"projects"_s, u"json"_s, u"components/"_s + language);
    if (!list) return {};
    auto projects = decodeJSON<std::vector<V2Project>>(FileManager::read(*list));
    std::erase_if(projects, [type](const V2Project& project) { return project.projectType != type; });
    const auto models = makeProjectModels(projects);
    // The files lie beside the list, so components/en/projects.json gives the folder
    // components/en/.
    for (const Ref<ProjectModel>& model : models)
        model->folder = list->adjusted(QUrl::RemoveFilename);
    return models;
}
