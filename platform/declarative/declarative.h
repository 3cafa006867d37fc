#pragma once

// Everything that a screen is written with.

#include "platform/declarative/Animation.h"
#include "platform/declarative/Button.h"
#include "platform/declarative/Charts.h"
#include "platform/declarative/Choice.h"
#include "platform/declarative/Controls.h"
#include "platform/declarative/DragGesture.h"
#include "platform/declarative/ForEach.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/Lazy.h"
#include "platform/declarative/List.h"
#include "platform/declarative/Navigation.h"
#include "platform/declarative/Presenting.h"
#include "platform/declarative/ScrollProxy.h"
#include "platform/declarative/ScrollView.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/TabView.h"
#include "platform/declarative/Text.h"
#include "platform/declarative/TextField.h"
#include "platform/declarative/View.h"
