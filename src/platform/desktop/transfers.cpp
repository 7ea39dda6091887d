/*
 * Runs HTTP requests side by side with curl's multi interface. CurlTransfers::poll() moves the
 * bytes, which reach their CurlTransfer through take(), and passes completed ones to finished(),
 * which fills the reply or follows a redirect by putting the same handle back in. A shared count
 * of stored bytes limits the work between two such polls: a long transfer over the limit pauses
 * itself, and its own poll() wakes it. The multi handle is shared too, so a transfer may outlive
 * the CurlTransfers that started it.
 */
#include <curl/curl.h>

#include <csignal>
#include <stdexcept>
#include <utility>

#include "platform/addresses.h"
#include "platform/transfer.h"

namespace quennary {
namespace {

constexpr int kMostRedirects = 5;
// A near server sends faster than a frame can store. Short answers never wait for long ones.
constexpr size_t kBytesPerPoll = 1 << 20, kShortAnswer = 64 << 10;

struct FreeEasy {
  void operator()(CURL* easy) const noexcept { curl_easy_cleanup(easy); }
};
struct FreeMulti {
  void operator()(CURLM* multi) const noexcept { curl_multi_cleanup(multi); }
};
struct FreeList {
  void operator()(curl_slist* list) const noexcept { curl_slist_free_all(list); }
};
using Multi = std::shared_ptr<CURLM>;

class CurlTransfer final : public Transfer {
 public:
  /// `taken` counts the bytes that all transfers have stored in this poll.
  CurlTransfer(Multi multi, std::shared_ptr<size_t> taken, const HttpRequest& request)
      : multi_(std::move(multi)),
        taken_(std::move(taken)),
        easy_(curl_easy_init()),
        mostBytes_(request.mostBytes),
        body_(request.body) {
    if (!easy_) throw std::bad_alloc();
    for (const auto& [name, value] : request.headers) addHeader(name + ": " + value);
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_ERRORBUFFER, problem_);
    set(
        CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t one, size_t count, void* self) {
          return static_cast<CurlTransfer*>(self)->take({bytes, one * count});
        });
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);       // cancelling must not wait for a name look-up
    set(CURLOPT_ACCEPT_ENCODING, "");  // accept every compression that curl knows
    set(CURLOPT_USERAGENT, "Quennary");
    if (!body_.empty()) {
      addHeader("Content-Type: " +
                (request.contentType.empty() ? "application/x-www-form-urlencoded" : request.contentType));
      addHeader("Expect:");  // or curl waits a second before it sends a long body
      set(CURLOPT_POSTFIELDS, body_.data());
      set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body_.size()));
    }
    set(CURLOPT_HTTPHEADER, headers_.get());
    go(request.address);
  }
  // The handle must leave the multi handle before easy_ is cleaned up with the members.
  ~CurlTransfer() override { curl_multi_remove_handle(multi_.get(), easy_.get()); }

  void poll() override {
    // Resuming may deliver the held bytes at once, so take() can run inside this call and pause
    // again. The flag is therefore cleared before it, not after.
    if (std::exchange(paused_, false)) curl_easy_pause(easy_.get(), CURLPAUSE_CONT);
  }

  void finished(CURLcode code) {
    long status = 0;
    curl_easy_getinfo(easy_.get(), CURLINFO_RESPONSE_CODE, &status);
    if (code != CURLE_OK) {
      // Bytes refused by take() show up here as a mere write error, so tooLong_ gives the real
      // reason. Otherwise curl's detailed text goes before its general one.
      reply = {0, {}, tooLong_ ? "the answer is too long" : *problem_ ? problem_ : curl_easy_strerror(code)};
    } else if (const char* next = nullptr;
               status / 100 == 3 &&
               curl_easy_getinfo(easy_.get(), CURLINFO_REDIRECT_URL, &next) == CURLE_OK && next) {
      // After a redirect the transfer is under way again, so done stays false.
      if (redirect(next, int(status))) return;
      reply = {0, {}, "refused redirect"};
    } else {
      reply.status = int(status);
    }
    done = true;
  }

 private:
  template <class Setting>
  void set(CURLoption option, Setting setting) {
    curl_easy_setopt(easy_.get(), option, setting);
  }
  void addHeader(const std::string& line) {
    if (curl_slist* list = curl_slist_append(headers_.get(), line.c_str())) {
      // An append returns the head of the list, which is the same pointer from the second line on.
      // Without the release, reset() would free the very list it is given.
      headers_.release();
      headers_.reset(list);
    }
  }

  void go(const std::string& address) {
    address_ = address;
    set(CURLOPT_URL, address.c_str());
    // A proxy would take "localhost" to mean itself.
    const auto read = WebAddress::read(address);
    set(CURLOPT_PROXY, read && isLoopback(read->host) ? "" : nullptr);
    curl_multi_add_handle(multi_.get(), easy_.get());
  }

  /// Redirects are followed here and not by the library, since each address must pass the same check.
  bool redirect(const std::string& next, int status) {
    if (++redirects_ > kMostRedirects || !mayRequest(next)) return false;
    curl_multi_remove_handle(multi_.get(), easy_.get());
    // The redirect's own page must not end up in front of the real answer.
    reply.body.clear();
    received = total = 0;
    // 307 and 308 ask for the same method and body again; after the others a GET follows.
    if (status != 307 && status != 308) set(CURLOPT_HTTPGET, 1L);
    // What was meant for one host (a token, say) is not shown to another.
    if (!(*WebAddress::read(next) == *WebAddress::read(address_))) set(CURLOPT_HTTPHEADER, nullptr);
    go(next);
    return true;
  }

  size_t take(std::string_view bytes) {
    // curl keeps the refused bytes and offers them again after the pause, so nothing is lost. An
    // answer of up to 64 KiB goes on even when the limit of 1 MiB is passed.
    paused_ = *taken_ > kBytesPerPoll && reply.body.size() > kShortAnswer;
    if (paused_) return CURL_WRITEFUNC_PAUSE;
    *taken_ += bytes.size();
    if (reply.body.empty()) {
      curl_off_t length = 0;
      // An unknown length comes as -1 and leaves total at 0. Nothing is reserved for a length
      // above the limit, whatever the server announces.
      curl_easy_getinfo(easy_.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
      if (length > 0) total = size_t(length);
      if (total <= mostBytes_) reply.body.reserve(total);
    }
    // The stored body is at most mostBytes_ long, so the subtraction cannot wrap: with a limit of
    // 100 and 90 stored, 11 more bytes are refused.
    tooLong_ = total > mostBytes_ || bytes.size() > mostBytes_ - reply.body.size();
    // Taking fewer bytes than offered makes curl end the transfer with an error.
    if (tooLong_) return 0;
    reply.body.append(bytes);
    // Counted as sent, before unpacking, to match the Content-Length in total.
    curl_off_t packed = 0;
    curl_easy_getinfo(easy_.get(), CURLINFO_SIZE_DOWNLOAD_T, &packed);
    received = size_t(packed);
    return bytes.size();
  }

  Multi multi_;
  const std::shared_ptr<size_t> taken_;
  std::unique_ptr<CURL, FreeEasy> easy_;
  std::unique_ptr<curl_slist, FreeList> headers_;
  const size_t mostBytes_;
  // curl reads the body from here without a copy, so it must stay in place while it is sent.
  const std::string body_;
  std::string address_;
  int redirects_ = 0;
  bool tooLong_ = false, paused_ = false;
  char problem_[CURL_ERROR_SIZE] = {};
};

class CurlTransfers final : public Transfers {
 public:
  std::unique_ptr<Transfer> start(const HttpRequest& request) override {
    return std::make_unique<CurlTransfer>(multi_, taken_, request);
  }

  void poll() override {
    int running = 0, left = 0;
    curl_multi_perform(multi_.get(), &running);
    *taken_ = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi_.get(), &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      // The message is no longer valid once its handle is removed, as a redirect does within
      // finished(), so the result is copied out first.
      const CURLcode result = message->data.result;
      CurlTransfer* transfer = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
      transfer->finished(result);
    }
  }

 private:
  static CURLM* make() {
    std::signal(SIGPIPE, SIG_IGN);  // a server that hangs up is an error to read, not a reason to die
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    CURLM* multi = ready == CURLE_OK ? curl_multi_init() : nullptr;
    if (!multi) throw std::runtime_error("HTTP cannot be used");
    return multi;
  }
  Multi multi_{make(), FreeMulti()};
  const std::shared_ptr<size_t> taken_ = std::make_shared<size_t>();
};

}  // namespace

std::unique_ptr<Transfers> Transfers::open() { return std::make_unique<CurlTransfers>(); }

}  // namespace quennary
