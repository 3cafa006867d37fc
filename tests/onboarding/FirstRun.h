#pragma once

#include "Vantile/launch/MainCoordinator.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"

#include <gtest/gtest.h>

// A person who starts the program for the first time.
class FirstRun : public testing::Test {
protected:
    FirstRun();
    ~FirstRun() override;

    void begin(const char* variant);
    // The names of what was told since the last time.
    static QStringList told();
    // A moment after the last page.
    void expectMainScreen();

    const TemporaryHome home;
    ScreenDriver screen;
    const Ref<MainCoordinator> coordinator = make<MainCoordinator>(Ref(&screen.window()));
};
