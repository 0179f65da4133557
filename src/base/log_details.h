#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <vector>

// Less common parts of base/log.h.
namespace morvo::Log {

// The line that Info and Error write and return.
std::string GetThrowableLog(std::string_view text, const std::exception& error);

// Receives the line of each error, in addition to the function of Log::SetListener. Null removes
// it.
struct LogListener {
    virtual ~LogListener() = default;
    virtual void OnRecvLog(const std::string& log) = 0;
};
void SetListener(LogListener* listener);

// ---- A list of all drawn pictures with their positions, in drawing order.
struct MeshLog {
    std::string Image;
    float X, Y, Z;
};
inline bool IsLoggingMesh = false;  // drawing functions check this first
void StartLogMesh();
void AddLogMesh(const std::string& image, float x, float y, float z);
std::vector<MeshLog> EndLogMesh();

}  // namespace morvo::Log
