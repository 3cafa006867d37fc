#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"

class BaseAdditionalInfo;
class CADisplayLink;
class EditorModel;

// Lets the time of a page go by where an item comes, moves or goes, as in the film that the page will be. Then the page
// rests at a moment at which the whole item is there.
class AnimationPreview final {
public:
    enum class Part { entrance, exit, between };

    explicit AnimationPreview(const Ref<EditorModel>& page);
    ~AnimationPreview();

    void play(const BaseAdditionalInfo& item, Part part);

private:
    void rest();

    const Ref<EditorModel> page;
    Ref<CADisplayLink> link;
    CMTime restingTime;
};
