#pragma once

#include <exception>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// Lines for developers. Print, Println and Info are silent unless Config::PRINT is on.
namespace morvo::Log {

void Print(std::string_view text);
void Println(std::string_view text);
void DebugLog(std::string_view text);  // always

// Info and Error return the line: "IllegalFile:load" for an IllegalFileException and the text
// "load".
std::string Info(std::string_view text);
std::string Info(std::string_view text, const std::exception& error);
std::string Info(const std::exception& error);

// For every error that is caught: counted, and always written.
std::string Error(std::string_view text);
std::string Error(std::string_view text, const std::exception& error);
std::string Error(const std::exception& error);
int ErrorCount();
std::vector<std::string> FirstErrors();  // the lines of the first hundred

using Sink = void (*)(const std::string& line);
void SetSink(Sink sink);          // where lines go; at first to standard error
void SetListener(Sink listener);  // also gets the line of each Error

std::string GetThrowableName(const std::exception& error);  // "IllegalFile"

// ---- How often each picture is drawn. After StartLogDrawCall the next frame is counted and
// logged.
inline bool IsLoggingDrawCall = false;  // drawing checks this before it counts
void StartLogDrawCall();
void AddLogDrawCall(const std::string& name, int count = 1);
std::map<std::string, int> EndLogDrawCall();

}  // namespace morvo::Log
