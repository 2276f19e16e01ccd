// The log. Every line begins with its area in brackets, as in "[资源][包][开始]".
#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

enum class LogLevel { Info, Warning, Error };

namespace Log {
void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text);
// What went wrong inside a callback, `where` naming the callback.
void Exception(std::string_view where, const std::exception& error);

using Sink = std::function<void(LogLevel, std::string_view)>;
// Hears every line beside the console. The returned number removes it.
int AddSink(Sink sink);
void RemoveSink(int number);
void SetConsole(bool on);
}
