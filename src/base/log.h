#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <vector>

// Lines for developers. Print, Println and Info are silent unless Config::PRINT is on.
namespace morvo::Log {

void Print(std::string_view text);
void Println(std::string_view text);
void DebugLog(std::string_view text);  // always

// Both return the line: "IllegalFile:load" for an IllegalFileException and the text "load".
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
void SetSink(Sink sink);          // where lines go; standard error until then
void SetListener(Sink listener);  // also gets the line of each Error

std::string GetThrowableName(const std::exception& error);  // "IllegalFile"

}  // namespace morvo::Log
