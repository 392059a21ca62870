// A print server with one printer, which has A4 paper and what a test adds. It answers as late as a test wants.
//
//     PrintServer server;
//     server.WaitBefore(IPP_OP_CREATE_JOB, std::chrono::minutes(1));
#pragma once

#include <cups/cups.h>

#include <chrono>
#include <condition_variable>
#include <cstdlib>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

class PrintServer {
public:
    PrintServer(); // this program prints on it
    PrintServer(const PrintServer&) = delete;
    PrintServer& operator=(const PrintServer&) = delete;
    ~PrintServer();

    void WaitBefore(ipp_op_t inRequest, std::chrono::seconds inTime);
    void SetSides(const char* inSides) { fSides = inSides; }
    void AddPapers(std::initializer_list<const char*> inPapers) { fPapers.insert(fPapers.end(), inPapers); }

    struct Job {
        std::map<std::string, std::string> options;
        std::string document; // when all of it has come
    };
    Job TakeJob(); // the last one

private:
    void Accept();
    void Serve(http_t* inClient);
    ipp_t* Answer(ipp_t* inRequest);

    const std::string fUsual = getenv("CUPS_SERVER");
    int fSocket;
    std::string fPrinter; // its address
    std::vector<const char*> fPapers{"iso_a4_210x297mm"}; // the first is the usual one
    const char* fSides = nullptr;                         // it doesn't tell
    Job fJob;
    std::map<ipp_op_t, std::chrono::seconds> fWaits;
    std::vector<http_t*> fClients;
    std::vector<std::thread> fServing; // one a client
    bool fEnds = false;
    std::condition_variable fEnd;
    std::mutex fMutex; // of all these
    std::thread fAccepting;
};
