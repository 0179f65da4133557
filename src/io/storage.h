#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "io/stream.h"

// Reads and writes whole files in one of several places, called media. Names may contain folders; a
// name that leads out of its medium throws.
namespace morvo::Storage {

enum { MEDIA_MEMORY, MEDIA_DATAFOLDER, MEDIA_HEAP, MEDIA_RESOURCE, MEDIA_RECORDSTORE };

// Sets the folder of saves and settings. Records lie in its "rs", other files in its "files".
void Setup(const std::filesystem::path& dataFolder);
// Locks that folder until the program ends. False if another running game has locked it: then
// nothing may be written there.
bool TakeFolder();

std::optional<Bytes> Read(int media, std::string_view filename);
void Write(int media, std::string_view filename, std::span<const uint8_t> data);
bool Exists(int media, std::string_view filename);
void Delete(int media, std::string_view filename);  // with "/" at its end a folder and all in it
int GetSize(int media, std::string_view filename);  // −1 if there is none
std::vector<std::string> GetFiles(int media);

}  // namespace morvo::Storage
