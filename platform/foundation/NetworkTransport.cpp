/*
 * Carries out URL requests with libcurl. Each request becomes an Exchange, which sets up a curl
 * handle and turns libcurl's callbacks into calls on the receiver. Network owns the one thread
 * that drives these handles through a multi handle; other threads only leave arrivals and
 * departures under a lock and wake it. An exchange ends when its transfer does, when it is called
 * off or when the program ends, and only in the first case does the thread tell the receiver that
 * it has finished.
 */
#include "platform/foundation/Localized.h"
#include "platform/foundation/NetworkPathMonitor.h"
#include "platform/foundation/URLError.h"
#include "platform/foundation/URLRequest.h"
#include "platform/foundation/URLTransport.h"

#include <QFile>

#include <curl/curl.h>

#include <algorithm>
#include <cstdlib>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <utility>
#include <vector>

using namespace Qt::StringLiterals;

// libcurl and not Qt's own HTTP classes: these take a QUrl, which rewrites signed addresses.

namespace {

// The bytes of a request's body, from memory or from disk.
class BodyReader {
public:
    // A file's size is taken once, on opening, and becomes the promised length of the body. If the
    // file cannot be opened, isReadable turns false and networkTransport reports that instead of
    // starting.
    explicit BodyReader(const URLBody& body) {
        if (const auto* onDisk = std::get_if<BodyFile>(&body)) {
            file.setFileName(onDisk->url.toLocalFile());
            isReadable = file.open(QIODevice::ReadOnly);
            size = file.size();
        } else {
            bytes = std::get<QByteArray>(body);
            size = bytes.size();
        }
    }

    // Returns the number of bytes copied, 0 at the end and -1 on failure. A file that has grown is
    // cut off at the promised size: with a size of 100 and a position of 90, at most 10 more bytes
    // are read, however much room there is.
    qint64 read(char* target, qint64 room) {
        if (file.isOpen()) {
            const qint64 count = file.read(target, std::min(room, size - file.pos()));
            // The size is promised already: a file that has become shorter cannot be sent.
            return count == 0 && file.pos() < size ? -1 : count;
        }
        const qint64 count = std::min<qint64>(room, bytes.size() - position);
        std::copy_n(bytes.constData() + position, count, target);
        position += count;
        return count;
    }

    bool seek(qint64 target) {
        if (file.isOpen()) return file.seek(target);
        position = target;
        return target <= bytes.size();
    }

    bool isReadable = true;
    qint64 size = 0;

private:
    QFile file;
    QByteArray bytes;
    qint64 position = 0;
};

// Serves two moments: a file that cannot be opened at the start, and one that fails while it is
// being sent.
URLError unreadableBody() {
    return URLError(URLError::other, localized("network.unreadableFile"));
}

URLError errorFor(CURLcode code, const char* details) {
    switch (code) {
    case CURLE_URL_MALFORMAT:
        return URLError(URLError::badURL);
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_RESOLVE_PROXY:
        return URLError(URLError::cannotFindHost);
    case CURLE_COULDNT_CONNECT:
        return URLError(URLError::cannotConnectToHost);
    case CURLE_OPERATION_TIMEDOUT:
        return URLError(URLError::timedOut);
    case CURLE_GOT_NOTHING:
    case CURLE_PARTIAL_FILE:
    case CURLE_SEND_ERROR:
    // Comes from a seek callback that refuses: the connection broke, and the body may not or
    // cannot be sent again.
    case CURLE_SEND_FAIL_REWIND:
    case CURLE_RECV_ERROR:
    case CURLE_HTTP2:
    case CURLE_HTTP2_STREAM:
        return URLError(URLError::networkConnectionLost);
    // Of the callbacks in Exchange only the one that reads the body ever aborts, so this code
    // stands for a body that could not be read to its end.
    case CURLE_ABORTED_BY_CALLBACK:
        return unreadableBody();
    default:
        // The buffer is still empty if libcurl had nothing particular to say; its general text for
        // the code is used then.
        return URLError(URLError::other, QString::fromUtf8(*details ? details : curl_easy_strerror(code)));
    }
}

// One request under way.
class Exchange {
public:
    // Sets all options before the exchange is handed over, because after that the handle belongs
    // to the network thread. libcurl keeps the object's address for its callbacks, so an Exchange
    // must stay where it was made.
    Exchange(const URLRequest& request, Ref<URLReceiver> listener)
        : handle(curl_easy_init())
        , receiver(std::move(listener))
        , body(request.body) {
        response.url = request.url();
        const QString host = response.url.host();
        // A server on this computer needs no network, so a failure to connect to it is not put
        // down to a missing one in finish.
        isLocal = host == QLatin1String("localhost") || host.startsWith(QLatin1String("127."));
        const QByteArray method = request.method.toUtf8();
        // POST, PUT and PATCH take the upload path even with an empty body, which then has the
        // size 0.
        const bool hasBody = body.size > 0 || method == "POST" || method == "PUT" || method == "PATCH";
        // A POST or PATCH that arrives twice may do its work twice. Such a request is not sent
        // again after a broken connection, and it does not reuse one that has been idle for more
        // than 4 seconds.
        isRepeatable = method != "POST" && method != "PATCH";

        set(CURLOPT_PRIVATE, this);
        set(CURLOPT_ERRORBUFFER, details);
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_URL, request.address.constData());
        set(CURLOPT_PATH_AS_IS, 1L);
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
        set(CURLOPT_USERAGENT, "Vantile");
        // All kinds of packing that libcurl can undo.
        set(CURLOPT_ACCEPT_ENCODING, "");
        set(CURLOPT_BUFFERSIZE, 128L * 1024);
        // Calling off a request whose server is still being looked up must not hold up all the others.
        set(CURLOPT_QUICK_EXIT, 1L);
        if (isLocal) set(CURLOPT_PROXY, "");
        // Servers close what has been idle for some seconds, and a sleeping computer doesn't hear of it.
        if (!isRepeatable) set(CURLOPT_MAXAGE_CONN, 4L);

        // The upload option alone would mean PUT, and the one without a body HEAD.
        // CURLOPT_CUSTOMREQUEST afterwards only puts the real method's name in the request line
        // and leaves the handling of the body alone.
        if (hasBody) {
            set(CURLOPT_UPLOAD, 1L);
            set(CURLOPT_INFILESIZE_LARGE, static_cast<curl_off_t>(body.size));
            set(CURLOPT_UPLOAD_BUFFERSIZE, 128L * 1024);
            set(CURLOPT_READFUNCTION, &Exchange::read);
            set(CURLOPT_READDATA, this);
            set(CURLOPT_SEEKFUNCTION, &Exchange::seek);
            set(CURLOPT_SEEKDATA, this);
        } else if (method == "HEAD") {
            set(CURLOPT_NOBODY, 1L);
        }
        set(CURLOPT_CUSTOMREQUEST, method.constData());
        setHeaders(request);

        set(CURLOPT_HEADERFUNCTION, &Exchange::header);
        set(CURLOPT_HEADERDATA, this);
        set(CURLOPT_WRITEFUNCTION, &Exchange::write);
        set(CURLOPT_WRITEDATA, this);
        set(CURLOPT_NOPROGRESS, 0L);
        set(CURLOPT_XFERINFOFUNCTION, &Exchange::progress);
        set(CURLOPT_XFERINFODATA, this);
    }
    Exchange(const Exchange&) = delete;
    Exchange& operator=(const Exchange&) = delete;
    // libcurl does not copy the header list, so the handle that points to it goes first.
    ~Exchange() {
        curl_easy_cleanup(handle);
        curl_slist_free_all(lines);
    }

    bool canBegin() const { return body.isReadable; }

    // The last call to the receiver. If the host was not found or not reached while the monitor
    // sees no network, the missing network is reported as the cause; other failures keep their own
    // error.
    void finish(CURLcode code) {
        const bool isUnreached = code == CURLE_COULDNT_RESOLVE_HOST || code == CURLE_COULDNT_CONNECT;
        if (isUnreached && !isLocal && !NetworkPathMonitor::shared().isSatisfied()) {
            return receiver->didFinish(URLError(URLError::notConnectedToInternet));
        }
        receiver->didFinish(code == CURLE_OK ? std::nullopt : std::optional(errorFor(code, details)));
    }

    CURL* const handle;
    std::uint64_t number = 0;

private:
    // curl_easy_setopt is variadic and cannot convert its argument. The value is passed on in the
    // very type it came in, so callers must give a long, a curl_off_t or a pointer as the option
    // demands, hence the suffixes and casts.
    template <class Value>
    void set(CURLoption option, Value value) {
        curl_easy_setopt(handle, option, value);
    }

    // A line given here replaces the one that libcurl would send under the same name, and a name
    // with nothing after the colon removes it. The value 1 for X becomes "X: 1", an empty value
    // becomes "X;".
    void setHeaders(const URLRequest& request) {
        // Otherwise large bodies wait a second for a "100 Continue" that few servers send.
        add("Expect:");
        if (request.ignoresCaches) add("Cache-Control: no-cache");
        for (const auto& [name, value] : request.headers) {
            // The size is that of the very body which is read here.
            if (name.compare(QLatin1String("Content-Length"), Qt::CaseInsensitive) == 0) continue;
            // libcurl's way to say that a header is there and empty.
            add(value.isEmpty() ? name.toUtf8() + ';' : name.toUtf8() + ": " + value.toUtf8());
        }
        set(CURLOPT_HTTPHEADER, lines);
    }
    // curl_slist_append copies the text, so a temporary will do.
    void add(const QByteArray& line) { lines = curl_slist_append(lines, line.constData()); }

    // A failure must not come back as 0, which libcurl takes for the end of the body. The abort
    // stops the transfer and leads to the error for an unreadable file.
    static std::size_t read(char* target, std::size_t size, std::size_t count, void* self) {
        const qint64 taken = static_cast<Exchange*>(self)->body.read(target, static_cast<qint64>(size * count));
        return taken < 0 ? CURL_READFUNC_ABORT : static_cast<std::size_t>(taken);
    }

    // Asked when a connection that had served before broke without a reply: libcurl would send everything again.
    static int seek(void* pointer, curl_off_t position, int) {
        // A plain failure and not CURL_SEEKFUNC_CANTSEEK, which would leave libcurl free to look
        // for another way to rewind.
        auto* self = static_cast<Exchange*>(pointer);
        return self->isRepeatable && self->body.seek(position) ? CURL_SEEKFUNC_OK : CURL_SEEKFUNC_FAIL;
    }

    // libcurl calls this again and again, even when nothing moves, so the receiver hears of it
    // only when the count of sent bytes has changed. Returning 0 lets the transfer go on.
    static int progress(void* pointer, curl_off_t, curl_off_t, curl_off_t, curl_off_t sent) {
        auto* self = static_cast<Exchange*>(pointer);
        if (std::exchange(self->sent, sent) != sent) self->receiver->didSend(sent);
        return 0;
    }

    // libcurl passes one complete header line for each call. Trimming takes off the line break, so
    // the blank line that closes a head arrives in readHeader empty.
    static std::size_t header(char* text, std::size_t size, std::size_t count, void* pointer) {
        auto* self = static_cast<Exchange*>(pointer);
        self->readHeader(QByteArray(text, static_cast<qsizetype>(size * count)).trimmed());
        // Any other number would make libcurl break off the transfer.
        return size * count;
    }

    // Collects one head after another until a final one is complete. If a 103 comes before the
    // 200, the blank line after the 103 is passed over, the next status line clears its headers,
    // and the receiver gets the response once, with those of the 200 only.
    void readHeader(const QByteArray& line) {
        if (isAnswered) return; // what comes after the body
        if (line.startsWith("HTTP/")) {
            response.headers = {};
        } else if (const auto colon = line.indexOf(':'); colon > 0) {
            // Split at the first colon, so a value such as 12:30 keeps its own.
            response.headers.append(QString::fromUtf8(line.left(colon)),
                                    QString::fromUtf8(line.mid(colon + 1).trimmed()));
        } else if (line.isEmpty()) {
            long status = 0;
            curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
            if (status < 200) return;
            isAnswered = true;
            // No option asks libcurl to follow redirects, so a 302 reaches the receiver like any
            // other response.
            response.status = static_cast<int>(status);
            receiver->didReceive(response);
        }
    }

    // The bytes are libcurl's and last only for this call. The receiver gets a mere view of them
    // and has to copy what it wants to keep.
    static std::size_t write(char* bytes, std::size_t size, std::size_t count, void* pointer) {
        static_cast<Exchange*>(pointer)->receiver->didReceive(
            QByteArrayView(bytes, static_cast<qsizetype>(size * count)));
        return size * count;
    }

    Ref<URLReceiver> receiver;
    BodyReader body;
    bool isLocal = false;
    bool isRepeatable = false; // whether it may reach the server twice
    URLResponse response;
    bool isAnswered = false;
    curl_off_t sent = 0;
    curl_slist* lines = nullptr;
    // libcurl writes into this during the transfer, so it has to live as long as the handle.
    char details[CURL_ERROR_SIZE] = "";
};

// The thread on which all exchanges run. It sleeps while there is nothing to do.
class Network {
public:
    static Network& shared() {
        // Never destroyed: others may still call off their requests while the program ends.
        static Network& only = *[] {
            // Static, because the function given to atexit cannot capture anything and still has
            // to reach it.
            static auto* const made = new Network;
            std::atexit([] { made->end(); });
            return made;
        }();
        return only;
    }

    // Numbers begin with 1 and are not given out again. A caller holds just the number, so calling
    // off a request that has long finished finds nothing, where a pointer might lead to a
    // destroyed exchange.
    std::uint64_t start(std::unique_ptr<Exchange> exchange) {
        const std::lock_guard guard(lock);
        exchange->number = ++lastNumber;
        arrivals.push_back(std::move(exchange));
        curl_multi_wakeup(multi);
        return lastNumber;
    }

    // Returns before the exchange is gone. The thread removes it on its next pass, so the receiver
    // may still get calls for a moment.
    void stop(std::uint64_t number) {
        const std::lock_guard guard(lock);
        departures.push_back(number);
        curl_multi_wakeup(multi);
    }

private:
    Network()
        : multi((curl_global_init(CURL_GLOBAL_DEFAULT), curl_multi_init()))
        , thread([this] { run(); }) {}

    // The lock is released before the join, because the thread needs it in takeChanges to see that
    // it should end.
    void end() {
        {
            const std::lock_guard guard(lock);
            isEnding = true;
            curl_multi_wakeup(multi);
        }
        thread.join();
    }

    // Each pass takes in the changes, lets libcurl move the transfers on, reports those that are
    // done and sleeps until a socket is ready, a timeout is due or somebody wakes it. A wakeup
    // that comes before the poll is not lost: the poll then returns at once.
    void run() {
        while (takeChanges()) {
            int count = 0;
            curl_multi_perform(multi, &count);
            while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
                // Copied first, because the message is no longer valid once its handle is removed.
                const CURLcode result = message->data.result;
                Exchange* exchange = nullptr;
                curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &exchange);
                // The returned pointer keeps the exchange alive during finish and destroys it at
                // the end of this statement.
                remove(exchange->number)->finish(result);
            }
            curl_multi_poll(multi, nullptr, 0, 60'000, nullptr);
        }
        // What still runs at the end of the program is dropped without a word to its receiver.
        while (!running.empty())
            remove(running.begin()->first);
    }

    // Only the swaps happen under the lock. libcurl and the receivers run without it, so a
    // receiver may start or stop requests from within its own calls.
    bool takeChanges() {
        std::vector<std::unique_ptr<Exchange>> started;
        std::vector<std::uint64_t> stopped;
        {
            const std::lock_guard guard(lock);
            if (isEnding) return false;
            started.swap(arrivals);
            stopped.swap(departures);
        }
        for (auto& exchange : started) {
            curl_multi_add_handle(multi, exchange->handle);
            running.emplace(exchange->number, std::move(exchange));
        }
        // Done after the arrivals, so that a request which was started and called off between two
        // passes is already in `running` and can be found.
        for (const auto number : stopped)
            remove(number);
        return true;
    }

    // Gives null for a number that is no longer running. The handle has to leave the multi handle
    // before the exchange is destroyed and cleans it up.
    std::unique_ptr<Exchange> remove(std::uint64_t number) {
        auto node = running.extract(number);
        if (!node) return nullptr;
        curl_multi_remove_handle(multi, node.mapped()->handle);
        return std::move(node.mapped());
    }

    std::mutex lock;
    std::vector<std::unique_ptr<Exchange>> arrivals;
    std::vector<std::uint64_t> departures;
    std::uint64_t lastNumber = 0;
    bool isEnding = false;

    CURLM* const multi;
    std::unordered_map<std::uint64_t, std::unique_ptr<Exchange>> running; // only on the thread
    // The last member, since the thread starts at once and uses the ones above, which must be
    // ready by then.
    std::thread thread;
};

// A line break in a name or a value would smuggle in further lines.
bool hasSoundHead(const URLRequest& request) {
    const auto isControl = [](QChar character) { return character < u' ' && character != u'\t'; };
    const auto isWord = [](const QString& text) {
        return !text.isEmpty() && std::all_of(text.begin(), text.end(), [](QChar character) {
            return character > u' ' && character < u'\x7f' && !u"()<>@,;:\\\"/[]?={}"_s.contains(character);
        });
    };
    return isWord(request.method) &&
           std::all_of(request.headers.begin(), request.headers.end(), [&](const auto& field) {
               return isWord(field.first) && std::none_of(field.second.begin(), field.second.end(), isControl);
           });
}

} // namespace

URLTransport networkTransport() {
    return [](const URLRequest& request, Ref<URLReceiver> receiver) -> std::function<void()> {
        std::optional<URLError> obstacle;
        // Made before the checks, because opening the body shows whether it can be read. A refused
        // exchange never gets to the network thread; its receiver hears of the error on the
        // calling thread, before the caller has the function for calling off.
        auto exchange = std::make_unique<Exchange>(request, receiver);
        if (!exchange->canBegin()) obstacle = unreadableBody();
        if (!hasSoundHead(request)) obstacle = URLError(URLError::other, u"The request has an unusable header."_s);
        if (obstacle) {
            receiver->didFinish(obstacle);
            return [] {};
        }
        return [number = Network::shared().start(std::move(exchange))] { Network::shared().stop(number); };
    };
}
