#pragma once
// The small settings of the player, by key, kept across runs. What a frame writes is on disk at its end.
//
// A damaged file is kept aside under another name and reported, and the app starts with the defaults. One that can't be
// read at all is left alone: then nothing is kept in this run.

#include <string>
#include <string_view>

namespace engine::Settings {

// A key written with one kind is read with the same kind; the default stands for a missing one.
std::string Text(std::string_view key, std::string_view other = "");
int Int(std::string_view key, int other = 0);
float Float(std::string_view key, float other = 0);

void SetText(std::string_view key, std::string_view value);
void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);

bool Has(std::string_view key);
void Delete(std::string_view key);
void DeleteAll();

void Save();  // at once

}  // namespace engine::Settings
