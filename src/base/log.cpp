/*
 * Writes messages for developers to one replaceable sink and keeps a record of errors. The Error
 * functions build a line and pass it to Count, which stores, writes and forwards it. The Info
 * functions return their line even if Config::PRINT stops the output. Worker threads share the
 * error state through atomics and a lock, but the picture and mesh logs are plain containers
 * without one.
 */
#include "base/log.h"

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <typeinfo>
#include <utility>

#include "base/class_name.h"
#include "base/config.h"
#include "base/log_details.h"

namespace morvo::Log {
namespace {

std::atomic<int> errors = 0;
std::mutex firstErrorsLock;  // worker threads log errors, too
std::vector<std::string> firstErrors;
std::atomic<Sink> listener = nullptr;
std::atomic<LogListener*> listenerObject = nullptr;
void WriteToErrors(const std::string& line) { std::fputs((line + "\n").c_str(), stderr); }
std::atomic<Sink> sink = WriteToErrors;

std::string Count(std::string line) {
    // The atomic increment gives each caller its own number, so just the errors numbered 0 to 99
    // are stored. The lock ends before the receivers run, so they can call FirstErrors without a
    // deadlock.
    if (errors++ < 100) {
        std::lock_guard guard(firstErrorsLock);
        firstErrors.push_back(line);
    }
    DebugLog(line);
    // Reads the pointer once, so another thread can set it to null between the test and the call.
    if (Sink receive = listener) receive(line);
    if (LogListener* object = listenerObject) object->OnRecvLog(line);
    return line;
}

}  // namespace

void DebugLog(std::string_view text) { sink.load()(std::string(text)); }
void Print(std::string_view text) {
    if (Config::PRINT) DebugLog(text);
}
void Println(std::string_view text) { Print(text); }

std::string Info(std::string_view text) { return Print(text), std::string(text); }
std::string Info(std::string_view text, const std::exception& error) {
    return Info(GetThrowableLog(text, error));
}
std::string Info(const std::exception& error) { return Info("", error); }

std::string Error(std::string_view text) { return Count(std::string(text)); }
std::string Error(std::string_view text, const std::exception& error) {
    return Count(GetThrowableLog(text, error));
}
std::string Error(const std::exception& error) { return Error("", error); }
int ErrorCount() { return errors; }
std::vector<std::string> FirstErrors() {
    std::lock_guard guard(firstErrorsLock);
    return firstErrors;
}

// The sink must not be null, because DebugLog calls it without a test.
void SetSink(Sink newSink) { sink = newSink; }
void SetListener(Sink newListener) { listener = newListener; }
void SetListener(LogListener* newListener) { listenerObject = newListener; }

std::string GetThrowableName(const std::exception& error) {
    std::string name = ClassName(typeid(error));
    // The order matters: a name that ends in "ErrorException" loses both endings, one that ends in
    // "ExceptionError" only the last.
    for (std::string_view ending : {"Exception", "Error"})
        if (name.ends_with(ending)) name.erase(name.size() - ending.size());
    return name;
}

std::string GetThrowableLog(std::string_view text, const std::exception& error) {
    std::string line = GetThrowableName(error) + ":" + std::string(text);
    // With the text "load" and the message "no file" the line ends in ":load (no file)". An empty
    // message, or one equal to the text, is left out.
    if (*error.what() && text != error.what()) line += std::string(" (") + error.what() + ")";
    return line;
}

static std::map<std::string, int> drawCalls;
void StartLogDrawCall() {
    drawCalls.clear();
    IsLoggingDrawCall = true;
}
void AddLogDrawCall(const std::string& name, int count) { drawCalls[name] += count; }
std::map<std::string, int> EndLogDrawCall() {
    IsLoggingDrawCall = false;
    return std::exchange(drawCalls, {});
}

static std::vector<MeshLog> meshes;
void StartLogMesh() {
    meshes.clear();
    IsLoggingMesh = true;
}
void AddLogMesh(const std::string& image, float x, float y, float z) {
    meshes.push_back({image, x, y, z});
}
std::vector<MeshLog> EndLogMesh() {
    IsLoggingMesh = false;
    return std::exchange(meshes, {});
}

}  // namespace morvo::Log
