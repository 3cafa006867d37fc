/*
 * Declares the measurement of a page that turns to dust.
 */
#pragma once

void blowAPageAway();
