#pragma once
// What the player sends to others, by the device's share sheet.

#include <string>
#include <string_view>

#include "engine/Device.h"
#include "engine/Routine.h"

using ShareListener = engine::Callback<engine::ShareResult, const std::string&>;

// A text with a picture that ships with the app, "social/invite_image_1.png". An app that is named takes it if it is
// there; else the player chooses.
void SharePicture(const std::string& text, std::string_view picture, ShareListener done = {},
                  const std::string& app = "");

// The popup by which the player invites others, after a tap. He is told when there is no network.
bool OpenInvitation();
// His code, for those who don't play yet.
void ShareInvitation();
std::string ReferralGrantText();  // the coins that it brings each of the two, "2K"

// By which others come to the game for his sake.
std::string LinkOfPlayer();

// A picture of the screen, with the player's link. The type of content stands in the analytics.
engine::Routine ShareScreen(std::string contentType);
// The same with a result; the other word stands in what the servers are told.
engine::Routine ShareResult(const char* contentType, const char* reported);
