#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "io/stream.h"

// Files by medium, read and written whole. Names may have folders in them; a name that leads out of
// its medium is refused.
namespace morvo::Storage {

enum { MEDIA_MEMORY, MEDIA_DATAFOLDER, MEDIA_HEAP, MEDIA_RESOURCE, MEDIA_RECORDSTORE };

// The folder of saves and settings. Records lie in its "rs", other files in its "files".
void Setup(const std::filesystem::path& dataFolder);
// Keeps that folder for this program until it ends, however it does. False if another running game
// has it: then nothing may be written there.
bool TakeFolder();

std::optional<Bytes> Read(int media, std::string_view filename);
void Write(int media, std::string_view filename, std::span<const uint8_t> data);
bool Exists(int media, std::string_view filename);
void Delete(int media, std::string_view filename);  // with "/" at its end a folder and all in it
int GetSize(int media, std::string_view filename);  // −1 if there is none
std::vector<std::string> GetFiles(int media);

}  // namespace morvo::Storage
