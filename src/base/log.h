#pragma once

#include <exception>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// Messages for developers. Print, Println and Info only write if Config::PRINT is on.
namespace morvo::Log {

void Print(std::string_view text);
void Println(std::string_view text);
void DebugLog(std::string_view text);  // always

// Info and Error return the line, for instance "IllegalFile:load" for an IllegalFileException and
// the text "load".
std::string Info(std::string_view text);
std::string Info(std::string_view text, const std::exception& error);
std::string Info(const std::exception& error);

// Call it for every error that is caught. It counts the error and always writes it.
std::string Error(std::string_view text);
std::string Error(std::string_view text, const std::exception& error);
std::string Error(const std::exception& error);
int ErrorCount();
std::vector<std::string> FirstErrors();  // the lines of the first hundred

using Sink = void (*)(const std::string& line);
void SetSink(Sink sink);          // receives all lines; default: standard error
void SetListener(Sink listener);  // also receives the line of each Error

std::string GetThrowableName(const std::exception& error);  // "IllegalFile"

// ---- Counts how often each picture is drawn. StartLogDrawCall counts and logs the next frame.
inline bool IsLoggingDrawCall = false;  // drawing functions check this first
void StartLogDrawCall();
void AddLogDrawCall(const std::string& name, int count = 1);
std::map<std::string, int> EndLogDrawCall();

}  // namespace morvo::Log
