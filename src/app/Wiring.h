#pragma once

// Joins the storeys: answers what the lower ones ask, and names the scenes.
void JoinStoreys();
