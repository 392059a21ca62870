/*
 * Plays a print server on a local port inside the test program and points CUPS_SERVER at it, so
 * that this process talks to it. One thread accepts connections and starts a serving thread for
 * each. A serving thread reads a request, keeps the options or the data of a job for TakeJob, and
 * writes the answer. One mutex guards the job, the waits and the lists of clients and threads. The
 * destructor has to stop the accepting thread before the serving ones, because that thread adds to
 * both lists.
 */
#include "support/PrintServer.h"

#include <arpa/inet.h>
#include <array>
#include <sys/socket.h>
#include <unistd.h>
#include <utility>

PrintServer::PrintServer() : fSocket(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    listen(fSocket, 8); // takes a free port
    // The system picks the port in listen, so it can be asked for only now.
    getsockname(fSocket, reinterpret_cast<sockaddr*>(&address), &size);
    const std::string name = "127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    fPrinter = "ipp://" + name + "/printers/Office"; // elsewhere, it would be asked without the server
    setenv("CUPS_SERVER", name.c_str(), 1);
    fAccepting = std::thread(&PrintServer::Accept, this);
}

PrintServer::~PrintServer() {
    setenv("CUPS_SERVER", fUsual.c_str(), 1);
    // Wakes the accepting thread: httpAcceptConnection then gives null, which ends its loop.
    shutdown(fSocket, SHUT_RDWR);
    fAccepting.join(); // nobody comes any more
    {
        // Set under the mutex, so that a thread about to wait in Serve can't miss the call that
        // follows.
        const std::lock_guard lock(fMutex);
        fEnds = true;
        for (http_t* client : fClients) shutdown(httpGetFd(client), SHUT_RDWR);
    }
    fEnd.notify_all();
    // The connections are closed after this, as the threads use them until they end.
    for (std::thread& serving : fServing) serving.join();
    for (http_t* client : fClients) httpClose(client);
    close(fSocket);
}

void PrintServer::WaitBefore(ipp_op_t inRequest, std::chrono::seconds inTime) {
    const std::lock_guard lock(fMutex);
    fWaits[inRequest] = inTime;
}

PrintServer::Job PrintServer::TakeJob() {
    const std::lock_guard lock(fMutex);
    // Answer adds options without clearing old ones, so those of several jobs pile up until this
    // empties them.
    return std::exchange(fJob, {});
}

void PrintServer::Accept() {
    while (http_t* client = httpAcceptConnection(fSocket, 1)) {
        const std::lock_guard lock(fMutex);
        fClients.push_back(client);
        fServing.emplace_back(&PrintServer::Serve, this, client);
    }
}

void PrintServer::Serve(http_t* inClient) {
    std::array<char, 1024> buffer;
    while (httpReadRequest(inClient, buffer.data(), buffer.size()) == HTTP_STATE_POST) {
        while (httpUpdate(inClient) == HTTP_STATUS_CONTINUE) {
        }
        // A client that asks for this holds its data back until it comes.
        if (httpGetExpect(inClient) == HTTP_STATUS_CONTINUE) httpWriteResponse(inClient, HTTP_STATUS_CONTINUE);
        ipp_t* request = ippNew();
        while (httpGetState(inClient) != HTTP_STATE_WAITING && ippRead(inClient, request) == IPP_STATE_ATTRIBUTE) {
        }
        std::string document;
        ssize_t count = 0;
        while (httpGetState(inClient) == HTTP_STATE_POST_RECV &&
               (count = httpRead2(inClient, buffer.data(), buffer.size())) > 0)
            document.append(buffer.data(), size_t(count));
        ipp_t* answer = nullptr;
        {
            std::unique_lock lock(fMutex);
            // A negative count means that the connection broke, so half a document isn't kept. A
            // request without data leaves the document before it alone.
            if (count >= 0 && !document.empty()) fJob.document = document;
            // An operation without an entry gets a wait of zero. The mutex is free during the
            // wait, and the destructor cuts it short.
            fEnd.wait_for(lock, fWaits[ippGetOperation(request)], [this] { return fEnds; });
            if (!fEnds) answer = Answer(request);
        }
        ippDelete(request);
        if (!answer) return;
        httpClearFields(inClient);
        httpSetField(inClient, HTTP_FIELD_CONTENT_TYPE, "application/ipp");
        httpSetLength(inClient, ippLength(answer));
        httpWriteResponse(inClient, HTTP_STATUS_OK);
        ippWrite(inClient, answer);
        httpFlushWrite(inClient);
        ippDelete(answer);
    }
}

// Needs the mutex, as it writes to fJob. The caller deletes the answer.
ipp_t* PrintServer::Answer(ipp_t* inRequest) {
    ipp_t* answer = ippNewResponse(inRequest);
    if (ippGetOperation(inRequest) == IPP_OP_CREATE_JOB) {
        for (ipp_attribute_t* option = ippFirstAttribute(inRequest); option; option = ippNextAttribute(inRequest)) {
            std::array<char, 1024> text;
            ippAttributeString(option, text.data(), text.size());
            // CUPS also steps over separators between groups, which have no name.
            if (ippGetName(option)) fJob.options[ippGetName(option)] = text.data();
        }
        ippAddInteger(answer, IPP_TAG_JOB, IPP_TAG_INTEGER, "job-id", 1);
        return answer;
    }
    ippAddString(answer, IPP_TAG_PRINTER, IPP_TAG_NAME, "printer-name", nullptr, "Office");
    ippAddString(answer, IPP_TAG_PRINTER, IPP_TAG_TEXT, "printer-info", nullptr, "Laser");
    ippAddString(answer, IPP_TAG_PRINTER, IPP_TAG_URI, "printer-uri-supported", nullptr, fPrinter.c_str());
    ippAddInteger(answer, IPP_TAG_PRINTER, IPP_TAG_ENUM, "printer-type", 0);
    if (ippGetOperation(inRequest) != IPP_OP_GET_PRINTER_ATTRIBUTES) return answer; // lists of printers tell no more
    ippAddString(answer, IPP_TAG_PRINTER, IPP_TAG_KEYWORD, "media-default", nullptr, fPapers[0]);
    if (fSides) ippAddString(answer, IPP_TAG_PRINTER, IPP_TAG_KEYWORD, "sides-default", nullptr, fSides);
    ippAddStrings(answer, IPP_TAG_PRINTER, IPP_TAG_KEYWORD, "media-supported", int(fPapers.size()), nullptr,
                  fPapers.data());
    return answer;
}
