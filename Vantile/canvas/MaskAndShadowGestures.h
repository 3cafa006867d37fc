#pragma once

class PreviewView;
struct CGPoint;
class UIPanGestureRecognizer;
class UIPinchGestureRecognizer;
class UIRotationGestureRecognizer;

// Fingers on the canvas that move the shadow of an item, or its mask, in place of the item. Each call applies what has
// changed since the last one; a whole gesture is one step of undo.

void shadowPanGesture(PreviewView& view, UIPanGestureRecognizer& pan);

void maskPanGesture(PreviewView& view, UIPanGestureRecognizer& pan);
void maskRotationGesture(PreviewView& view, UIRotationGestureRecognizer& rotation);
void maskPinchGesture(PreviewView& view, UIPinchGestureRecognizer& pinch);

// The same by keys, from one point of the item to another.
void moveMask(PreviewView& view, CGPoint from, CGPoint to);
void turnMask(PreviewView& view, double degrees);
void resizeMask(PreviewView& view, double factor);
