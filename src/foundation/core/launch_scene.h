#pragma once

// Asks for the first scene. The game is the same from here on, with a window or without.
void StartApplication();
