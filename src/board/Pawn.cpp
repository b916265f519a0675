#include "board/Pawn.h"

#include "engine/Template.h"

COMPONENT(Pawn)

void Pawn::OnChoiceClicked(int choice) {}
void Pawn::OnSingleChoiceClicked() {}
void Pawn::OnTooltipClicked(int move1, int move2, bool isComposite) {}
