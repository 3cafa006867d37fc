#include "PhotoEditorKit/model/EditState.h"

#include "platform/foundation/Coder.h"

bool EditState::isEmpty() const {
    return values == AdjustmentValues() && !cropState && !bakedBasePNG && !cropBasePNG && !bakedBaseFile &&
           !cropBaseFile;
}

void EditState::fields(Coder& c) {
    c.required("values", values);
    c.optional("cropState", cropState);
    c.optional("bakedBasePNG", bakedBasePNG);
    c.optional("cropBasePNG", cropBasePNG);
    c.optional("bakedBaseFile", bakedBaseFile);
    c.optional("cropBaseFile", cropBaseFile);
}
