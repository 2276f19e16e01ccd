#include "engine/net/Http.h"

#include <curl/curl.h>

namespace {
// All requests that are under way. They go on whenever somebody asks whether one is done.
class CurlTransport : public HttpTransport {
public:
    CurlTransport() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi = curl_multi_init();
    }
    ~CurlTransport() override { curl_multi_cleanup(multi); }
    std::unique_ptr<HttpCall> Send(const HttpRequest& request) override;
    void Work();

    CURLM* multi;
};

class CurlCall : public HttpCall {
public:
    CurlCall(CurlTransport& transport, const HttpRequest& request) : transport(transport), body(request.body), easy(curl_easy_init()) {
        for (const auto& [name, value] : request.headers) headers = curl_slist_append(headers, (name + ": " + value).c_str());
        headers = curl_slist_append(headers, "Expect:");                     // else a large body waits a second for permission
        Set(CURLOPT_URL, request.address.c_str());
        Set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
        if (request.method == "HEAD") Set(CURLOPT_NOBODY, 1L);
        if (!body.empty() || request.method == "POST" || request.method == "PUT") {
            Set(CURLOPT_POSTFIELDS, body.c_str());
            Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body.size()));
        }
        Set(CURLOPT_HTTPHEADER, headers);
        Set(CURLOPT_PROTOCOLS_STR, "https");             // also holds for redirects
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_MAXREDIRS, 5L);
        Set(CURLOPT_TIMEOUT_MS, long(request.seconds * 1000));
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_ERRORBUFFER, error);
        Set(CURLOPT_PRIVATE, this);
        Set(CURLOPT_WRITEDATA, this);
        Set(CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, void* call) {
            static_cast<CurlCall*>(call)->answer.body.append(data, size);
            return size;
        });
        Set(CURLOPT_HEADERDATA, this);
        Set(CURLOPT_HEADERFUNCTION, +[](char* data, size_t, size_t size, void* call) {
            static_cast<CurlCall*>(call)->TakeHeader({data, size});
            return size;
        });
        curl_multi_add_handle(transport.multi, easy);
    }
    ~CurlCall() override {
        curl_multi_remove_handle(transport.multi, easy);
        curl_easy_cleanup(easy);
        curl_slist_free_all(headers);
    }

    bool IsDone() const override {
        if (!isDone) transport.Work();
        return isDone;
    }
    const HttpAnswer& Answer() const override { return answer; }

    void Finish(CURLcode result) {
        isDone = true;
        answer.arrived = result == CURLE_OK;
        if (!answer.arrived) answer.error = error[0] ? error : curl_easy_strerror(result);
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        answer.status = int(status);
    }

private:
    template <class T> void Set(CURLoption option, T value) { curl_easy_setopt(easy, option, value); }

    void TakeHeader(std::string_view line) {
        if (line.starts_with("HTTP/")) return answer.headers.clear();        // that of the last redirect counts
        const size_t colon = line.find(':');
        if (colon == std::string_view::npos) return;
        std::string_view value = line.substr(colon + 1);
        while (!value.empty() && std::isspace(static_cast<unsigned char>(value.front()))) value.remove_prefix(1);
        while (!value.empty() && std::isspace(static_cast<unsigned char>(value.back()))) value.remove_suffix(1);
        answer.headers.emplace_back(line.substr(0, colon), value);
    }

    CurlTransport& transport;
    const std::string body;
    CURL* easy;
    curl_slist* headers = nullptr;
    char error[CURL_ERROR_SIZE] = "";
    HttpAnswer answer;
    bool isDone = false;
};

std::unique_ptr<HttpCall> CurlTransport::Send(const HttpRequest& request) {
    auto call = std::make_unique<CurlCall>(*this, request);
    Work();
    return call;
}

void CurlTransport::Work() {
    int count = 0;
    curl_multi_perform(multi, &count);
    while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
        if (message->msg != CURLMSG_DONE) continue;
        CurlCall* call = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &call);
        call->Finish(message->data.result);
    }
}

std::shared_ptr<HttpTransport> chosen;
}

std::unique_ptr<HttpCall> Http::Send(const HttpRequest& request) {
    static HttpTransport& real = *new CurlTransport;     // calls that are left at the end still need it
    return (chosen ? *chosen : real).Send(request);
}

void Http::SetTransport(std::shared_ptr<HttpTransport> transport) { chosen = std::move(transport); }
