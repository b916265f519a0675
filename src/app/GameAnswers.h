#pragma once

// Lets the rules and the connections ask the running game, and the game its table.
void AnswerForGame();
