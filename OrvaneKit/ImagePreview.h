#pragma once

class UIButton;
class UIImageView;

// A tap shows the picture alone on the screen, if there is one.
void previewImageOnTap(UIImageView& view);
void previewImageOnTap(UIButton& button);
