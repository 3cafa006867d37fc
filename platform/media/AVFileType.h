#pragma once

// What is written, whatever the file is called.
enum class AVFileType { mov, m4a };
