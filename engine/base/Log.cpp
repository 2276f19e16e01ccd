/*
 * Sends each line to the console, if that is on, and then to the sinks in the order they were
 * added. The level functions and Exception all end in Write.
 */
#include "engine/base/Log.h"

#include "engine/object/Callback.h"

#include <cstdio>
#include <map>

namespace {
std::map<int, Log::Sink> sinks;
int nextSink = 1;
bool toConsole = true;

void Write(LogLevel level, std::string_view text) {
    if (toConsole) {
        std::FILE* out = level == LogLevel::Error ? stderr : stdout;
        // The length is passed along because a string_view needn't end in a zero.
        std::fprintf(out, "%.*s\n", int(text.size()), text.data());
    }
    const std::map<int, Log::Sink> heard = sinks;        // a sink may remove itself
    for (const auto& [number, sink] : heard) sink(level, text);
}
}

void Log::Info(std::string_view text) { Write(LogLevel::Info, text); }
void Log::Warning(std::string_view text) { Write(LogLevel::Warning, text); }
void Log::Error(std::string_view text) { Write(LogLevel::Error, text); }

void Log::Exception(std::string_view where, const std::exception& error) { Error("[" + std::string(where) + "] " + error.what()); }

int Log::AddSink(Sink sink) {
    // Numbers only count up, so an old one can't remove a newer sink.
    sinks.emplace(nextSink, std::move(sink));
    return nextSink++;
}
void Log::RemoveSink(int number) { sinks.erase(number); }
void Log::SetConsole(bool on) { toConsole = on; }

void LogListenerError(std::string_view list, const std::exception& error) { Log::Exception(list, error); }
