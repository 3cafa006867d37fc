/*
 * Offers all measurements of the template wall as a single call.
 */
#pragma once

void measureTemplates();
