#pragma once

// Listing, opening and saving projects.
void measureStore();
