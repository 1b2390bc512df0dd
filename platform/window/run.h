#pragma once
// Real windows on a screen. Programs load this library by name when a person wants to look, and call its one function.

// Shows the main window with all that is open, and works for the user until he closes it; answers the exit code.
extern "C" int RunWindows();
