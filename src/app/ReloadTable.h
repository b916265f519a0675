#pragma once

// Tells the app which controllers begin anew when the game is loaded anew.
void JoinReloadTable();
