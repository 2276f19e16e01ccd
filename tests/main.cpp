/*
 * Gives each of several chosen tests a process of its own; a lone test runs in the process that
 * was started. Before gtest begins its run, a listener forks a child for each chosen test, sends
 * the child's output to a temporary file and, when the child ends, prints a short report and adds
 * it to the XML results. The child calls RUN_ALL_TESTS with a filter for its one test, so it comes
 * through OnTestProgramStart again and goes straight on to gtest. The parent leaves through
 * std::exit and doesn't reach gtest's own run.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <thread>

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

// What Mesa doesn't give back when a window closes is no leak of ours.
extern "C" const char* __lsan_default_suppressions() { return "leak:libEGL_mesa\nleak:libgallium\n"; }

namespace {
// There is one game in a process. ./check starts one for each test; who starts several at once, by hand or from an editor, gets
// the same from here, as many at a time as there are cores. With --gtest_break_on_failure all run in this one, for a debugger.
class OneEach : public testing::EmptyTestEventListener {
    using Clock = std::chrono::steady_clock;
    struct Run {
        const testing::TestInfo* test;
        std::FILE* output;
        Clock::time_point start;
        std::string Name() const { return std::string(test->test_suite_name()) + "." + test->name(); }
    };

public:
    void OnTestProgramStart(const testing::UnitTest& all) override {
        const int times = GTEST_FLAG_GET(repeat);        // -1: until somebody ends it
        // A child gets here with one test and a repeat of 1, and returns, so it doesn't fork
        // again.
        if ((all.test_to_run_count() < 2 && times == 1) || GTEST_FLAG_GET(break_on_failure)) return;
        // Drops the four letters of the prefix: xml:out.xml opens out.xml. Without the prefix the
        // stream stays closed and what is written to it goes nowhere.
        if (const std::string output = GTEST_FLAG_GET(output); output.starts_with("xml:")) results.open(output.substr(4));
        results << "<testsuites>" << std::endl;
        for (int turn = 0; turn != times; turn++)
            for (int i = 0; i < all.total_test_suite_count(); i++)
                for (int k = 0; k < all.GetTestSuite(i)->total_test_count(); k++)
                    if (const testing::TestInfo* test = all.GetTestSuite(i)->GetTestInfo(k); test->should_run()) Start(test);
        while (!running.empty()) Finish();
        results << "</testsuites>" << std::endl;
        std::printf("[==========] %d tests ran.\n[  PASSED  ] %d tests.\n", ended, ended - int(failed.size()));
        for (const std::string& name : failed) std::printf("[  FAILED  ] %s\n", name.c_str());
        std::exit(failed.empty() ? 0 : 1);
    }

    void OnTestStart(const testing::TestInfo&) override {
        namespace fs = std::filesystem;                  // editors start it anywhere
        // The program lies two folders below the one it goes to: /p/build/debug/tests leads to /p.
        if (!fs::exists("CMakePresets.json")) fs::current_path(fs::canonical("/proc/self/exe").parent_path() / "../..");
    }

    // Null where gtest's own printer is still listening, so a failure isn't printed twice.
    void OnTestPartResult(const testing::TestPartResult& result) override { if (printer) printer->OnTestPartResult(result); }

private:
    void Start(const testing::TestInfo* test) {
        if (running.size() >= std::thread::hardware_concurrency()) Finish();
        const Run run{test, std::tmpfile(), Clock::now()};
        const pid_t child = run.output ? fork() : -1;
        if (child < 0) {
            std::perror("a test can't be started");
            std::exit(1);
        }
        if (child > 0) {
            running[child] = run;
            return;
        }
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        // gtest would count the one test as number 0, so with two shards and index 1 the child
        // would skip it.
        for (const char* other : {"GTEST_TOTAL_SHARDS", "GTEST_SHARD_INDEX"}) unsetenv(other);   // this one was chosen
        dup2(fileno(run.output), STDOUT_FILENO);
        dup2(fileno(run.output), STDERR_FILENO);
        testing::TestEventListeners& listeners = testing::UnitTest::GetInstance()->listeners();
        printer = listeners.Release(listeners.default_result_printer());
        // Released too, or each child would write its own report to the file that the parent is
        // filling.
        listeners.Release(listeners.default_xml_generator());
        GTEST_FLAG_SET(filter, run.Name());
        GTEST_FLAG_SET(repeat, 1);
        std::exit(RUN_ALL_TESTS());
    }

    void Finish() {
        int status = 0;
        // Takes whichever child ends first, so reports come in the order of ending, not of
        // starting. Leaving the map makes room for the next Start.
        const Run run = running.extract(wait(&status)).mapped();
        const std::chrono::duration<double> seconds = Clock::now() - run.start;
        const std::string name = run.Name();
        std::printf("[ RUN      ] %s\n", name.c_str());
        results << "<testsuite name='" << run.test->test_suite_name() << "'><testcase classname='" << run.test->test_suite_name()
                << "' name='" << run.test->name() << "' time='" << seconds.count() << "'>";
        // Zero means a normal exit with code 0; a failing exit code and a signal both give
        // something else. What a passed test printed is dropped.
        if (status != 0) {
            std::string text;
            // Parent and child share one file position, and the child has left it at the end.
            std::rewind(run.output);
            for (int letter; (letter = std::getc(run.output)) != EOF;) text += char(letter);
            if (WIFSIGNALED(status)) text.append("\nIt ended with: ").append(strsignal(WTERMSIG(status))).append("\n");
            std::fputs(text.c_str(), stdout);
            results << "<failure><![CDATA[" << text << "]]></failure>";
            failed.push_back(name);
        }
        results << "</testcase></testsuite>" << std::endl;
        std::printf("%s %s (%.0f ms)\n", status == 0 ? "[       OK ]" : "[  FAILED  ]", name.c_str(), seconds.count() * 1000);
        // A fork copies whatever still waits in the buffer, and the child would write it out once
        // more when it exits.
        std::fflush(stdout);
        std::fclose(run.output);
        ended++;
    }

    std::map<pid_t, Run> running;
    std::vector<std::string> failed;
    int ended = 0;
    std::ofstream results;                               // as far as editors read gtest's own
    testing::TestEventListener* printer = nullptr;       // of failures, in a process for one test
};
}

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(new OneEach);
    return RUN_ALL_TESTS();
}
