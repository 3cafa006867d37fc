#pragma once

class UIViewController;

// The screen, or the stack that begins with it, lies above another one. A screen further up in a stack has a way back
// instead.
bool isModal(const UIViewController& controller);
