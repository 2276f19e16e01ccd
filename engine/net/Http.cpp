/*
 * Sends HTTPS requests with libcurl on a thread of their own and lets the caller ask each frame
 * whether the answer is there. Send puts an Exchange into a locked list and wakes the thread,
 * which begins it, drives all transfers together and marks it done. Caller and thread share the
 * Exchange, so either may let go first. Two atomic flags are all they exchange while it runs:
 * isDone hands the answer over, isDropped asks for an end.
 */
#include "engine/net/Http.h"

#include "engine/base/Errors.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <mutex>
#include <thread>
#include <utility>

namespace {
std::string trusted;                                     // a file of certificates

// One request and its answer. It belongs to the network's thread until it is done.
struct Exchange {
    HttpRequest request;
    std::string authorities;                             // empty: the system's
    HttpAnswer answer;
    std::atomic<bool> isDone = false, isDropped = false;

    CURL* easy = nullptr;
    curl_slist* headers = nullptr;
    bool isTooLarge = false;

    template <class T> void Set(CURLoption option, T value) { curl_easy_setopt(easy, option, value); }

    void Begin(CURLM* multi) {
        easy = curl_easy_init();
        for (const auto& [name, value] : request.headers) headers = curl_slist_append(headers, (name + ": " + value).c_str());
        headers = curl_slist_append(headers, "Expect:");                     // else a large body waits a second for permission
        Set(CURLOPT_URL, request.address.c_str());
        Set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
        // Without this curl would wait for a body that a HEAD answer never has.
        if (request.method == "HEAD") Set(CURLOPT_NOBODY, 1L);
        if (!request.body.empty() || request.method == "POST" || request.method == "PUT") {
            // Curl doesn't copy the body, so the request must stay unchanged until End. The size
            // is given since a body may contain zeros; an empty POST or PUT sends a length of 0.
            Set(CURLOPT_POSTFIELDS, request.body.c_str());
            Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        }
        Set(CURLOPT_HTTPHEADER, headers);
        Set(CURLOPT_PROTOCOLS_STR, "https");
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
        Set(CURLOPT_FOLLOWLOCATION, request.method == "GET" && request.headers.empty() && request.body.empty() ? 1L : 0L);
        Set(CURLOPT_MAXREDIRS, 5L);
        // Covers the whole transfer, redirects included: 15 seconds become 15000.
        Set(CURLOPT_TIMEOUT_MS, long(request.seconds * 1000));
        // Signals for timeouts don't go together with threads.
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_QUICK_EXIT, 1L);                     // a silent name server holds nobody up: neither the end nor the next request
        if (!authorities.empty()) Set(CURLOPT_CAINFO, authorities.c_str());
        Set(CURLOPT_PRIVATE, this);
        Set(CURLOPT_WRITEDATA, this);
        Set(CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, void* self) {
            return static_cast<Exchange*>(self)->TakeBody({data, size});
        });
        Set(CURLOPT_HEADERDATA, this);
        Set(CURLOPT_HEADERFUNCTION, +[](char* data, size_t, size_t size, void* self) {
            static_cast<Exchange*>(self)->TakeHeader({data, size});
            return size;
        });
        curl_multi_add_handle(multi, easy);
    }

    size_t TakeBody(std::string_view part) {
        // Checked before appending, so the body never grows past the limit. Any return value other
        // than the size of the part makes curl fail the transfer, and Finish then reads the flag
        // to name the reason.
        isTooLarge = answer.body.size() + part.size() > request.largestAnswer;
        if (isTooLarge) return 0;                        // ends it
        answer.body.append(part);
        return part.size();
    }

    void TakeHeader(std::string_view line) {
        if (line.starts_with("HTTP/")) return answer.headers.clear();        // those of the last redirect count
        const size_t colon = line.find(':'), end = line.find_last_not_of(" \r\n");
        if (colon == std::string_view::npos) return;
        // An empty value such as "X-A: " would put the begin behind the end and wrap the length
        // around; the min makes it 0.
        const size_t begin = std::min(line.find_first_not_of(' ', colon + 1), end + 1);
        answer.headers.emplace_back(line.substr(0, colon), line.substr(begin, end + 1 - begin));
    }

    // The handle must leave the multi before it is cleaned up, and the headers are freed last
    // because curl only borrowed them.
    void End(CURLM* multi) {
        curl_multi_remove_handle(multi, easy);
        curl_easy_cleanup(easy);
        curl_slist_free_all(headers);
    }

    // Reads the status from the handle, so it must run before End. An answer of 404 has arrived
    // too; only a failed transfer loses its body and keeps status 0.
    void Finish(CURLcode result) {
        answer.arrived = result == CURLE_OK;
        if (!answer.arrived) {
            answer.body.clear();
            answer.error = isTooLarge ? "The answer is too large" : curl_easy_strerror(result);      // names no address
            return;
        }
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        answer.status = int(status);
    }
};

struct CurlCall : HttpCall {
    std::shared_ptr<Exchange> exchange;
    explicit CurlCall(std::shared_ptr<Exchange> exchange) : exchange(std::move(exchange)) {}
    // Only sets the flag; the network's thread ends the transfer when it next looks.
    ~CurlCall() override { exchange->isDropped = true; }
    bool IsDone() const override { return exchange->isDone; }
    const HttpAnswer& Answer() const override {
        static const HttpAnswer none;
        // Until isDone is set the thread may still be writing the answer, so an empty one is shown
        // instead.
        return exchange->isDone ? exchange->answer : none;
    }
};

// A thread of its own, since even the first handshake with its certificates takes longer than a frame.
class Network : public HttpTransport {
public:
    Network() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi = curl_multi_init();
        thread = std::thread([this] { Run(); });
    }
    ~Network() override {
        // Set before the wakeup, or the thread could go back to sleep for up to ten seconds. The
        // multi may go only after the join, since Run ends its transfers with it.
        isOver = true;
        curl_multi_wakeup(multi);
        thread.join();
        curl_multi_cleanup(multi);
    }

    std::unique_ptr<HttpCall> Send(const HttpRequest& request) override {
        const auto exchange = std::make_shared<Exchange>();
        exchange->request = request;
        // Copied on the caller's side, so a later TrustOnly changes only requests sent after it.
        exchange->authorities = trusted;
        {
            const std::lock_guard guard(mutex);
            fresh.push_back(exchange);
        }
        curl_multi_wakeup(multi);
        return std::make_unique<CurlCall>(exchange);
    }

private:
    void Run() {
        std::vector<std::shared_ptr<Exchange>> running;
        while (!isOver) {
            {
                const std::lock_guard guard(mutex);
                for (auto& exchange : std::exchange(fresh, {})) {
                    exchange->Begin(multi);
                    running.push_back(std::move(exchange));
                }
            }
            int count = 0;
            curl_multi_perform(multi, &count);
            std::vector<Exchange*> finished;
            while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
                Exchange* exchange = nullptr;
                curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &exchange);
                exchange->Finish(message->data.result);
                // Only noted here: removing a handle would make the messages not yet read invalid.
                finished.push_back(exchange);
            }
            std::erase_if(running, [&](const std::shared_ptr<Exchange>& each) {
                const bool isFinished = std::find(finished.begin(), finished.end(), each.get()) != finished.end();
                if (!isFinished && !each->isDropped) return false;
                each->End(multi);
                // Comes after Finish and End, as the caller may read the answer from this moment.
                // A dropped exchange leaves the list without being marked done.
                each->isDone = isFinished;
                return true;
            });
            // With nothing running it sleeps up to ten seconds, and Send wakes it early.
            curl_multi_poll(multi, nullptr, 0, running.empty() ? 10000 : 100, nullptr);      // looks for dropped ones now and then
        }
        for (const auto& each : running) each->End(multi);
    }

    CURLM* multi;
    std::thread thread;
    std::mutex mutex;
    std::vector<std::shared_ptr<Exchange>> fresh;
    std::atomic<bool> isOver = false;
};

std::shared_ptr<HttpTransport> chosen;

// A value from outside could end its line and begin headers of its own.
bool HasBrokenHeader(const HttpRequest& request) {
    return std::ranges::any_of(request.headers, [](const auto& header) {
        // The length is given because the 0 among the characters would otherwise end the text.
        return (header.first + header.second).find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos;
    });
}
}

std::unique_ptr<HttpCall> Http::Send(const HttpRequest& request) {
    if (HasBrokenHeader(request)) throw InvalidOperation("[Http] A header has more than one line.");
    if (chosen) return chosen->Send(request);
    // Made at the first real request, so with a chosen transport no thread is started.
    static Network network;
    return network.Send(request);
}

void Http::TrustOnly(const std::string& authorities) { trusted = authorities; }

void Http::SetTransport(std::shared_ptr<HttpTransport> transport) { chosen = std::move(transport); }
