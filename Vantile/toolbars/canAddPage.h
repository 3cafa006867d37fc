#pragma once

class Project;

// Tells the person when there are too many pages already.
bool canAddPage(const Project& project);
