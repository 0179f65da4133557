#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <vector>

// Less common parts of base/log.h.
namespace morvo::Log {

// The line that Info and Error write and return.
std::string GetThrowableLog(std::string_view text, const std::exception& error);

// Gets the line of each error, beside the function that Log::SetListener has set; null ends it.
struct LogListener {
    virtual ~LogListener() = default;
    virtual void OnRecvLog(const std::string& log) = 0;
};
void SetListener(LogListener* listener);

// ---- Each picture that is drawn, with its place, in the order of drawing.
struct MeshLog {
    std::string Image;
    float X, Y, Z;
};
inline bool IsLoggingMesh = false;  // drawing checks this before it adds one
void StartLogMesh();
void AddLogMesh(const std::string& image, float x, float y, float z);
std::vector<MeshLog> EndLogMesh();

}  // namespace morvo::Log
