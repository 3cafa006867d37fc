#pragma once

// Whether a desktop session is there to talk to. Asking D-Bus itself would start one, or hang.
bool hasSessionBus();
