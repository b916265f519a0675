#pragma once
// Steps for voice and video at a table.

#include <cstdint>
#include <string>

#include "actions/IAction.h"
#include "engine/Event.h"
#include "foundation/Enums.h"

// A guest sees himself before he comes to a table with video.
namespace ActionShowVideoPreview {
ActionPtr Create(bool isHost, const std::string& privateKey, std::int64_t betAmount, bool reconnected);
}
// He can no longer be seen, and his gifts go.
namespace ActionPlayerChannelLeave {
ActionPtr Create(const std::string& userId);
}
// Presses both switches of the local player twice in one frame.
namespace ActionMuteMyAudioVideo {
ActionPtr Create();
}
// Why neither camera nor microphone can be used. Closing it goes on with what is given, if that is applicable.
namespace ActionShowGrantAccessPopup {
ActionPtr Create(const engine::Callback<>& checkAction, bool actionApplicability);
}
// Shows nothing yet.
namespace ActionShowVideoInvitePopup {
ActionPtr Create(RuleType ruleType, GameType gameType, bool showInviteButton);
}
