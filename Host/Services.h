// The host's services by selector. Each part of the host offers its own here. A call of one that nobody offers fails,
// and is remembered, because it shows a plug-in that relies on what this host doesn't have.
#pragma once

#include "Interface/QoForms.h"

#include <exception>
#include <functional>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

namespace host {

// What a plug-in may ask for in vain: it reads an error, and nobody complains.
class NotFound : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

class Services {
public:
    void Offer(QoCallSelector selector, std::function<void(QoCallBlock&)> service) {
        fCall[selector] = std::move(service);
    }
    void Offer(QoCallExSelector selector, std::function<void(QoCallExBlock&)> service) {
        fCallEx[selector] = std::move(service);
    }

    void Offer(QoFormTextSelector selector, std::function<void(QoCallBlock&)> service) {
        fCall[selector] = std::move(service);
    }
    void Offer(QoFormSelector selector, std::function<void(QoCallExBlock&)> service) {
        fCallEx[selector] = std::move(service);
    }

    void Run(int16_t selector, QoCallBlock& block) { Run(fCall, selector, block); }
    void Run(int16_t selector, QoCallExBlock& block) { Run(fCallEx, selector, block); }

    std::vector<std::string> TakeProblems() { return std::exchange(fProblems, {}); }

private:
    template <typename Block>
    using Table = std::unordered_map<int16_t, std::function<void(Block&)>>;

    // Whatever goes wrong in the host ends here: the plug-in reads an error.
    template <typename Block>
    void Run(const Table<Block>& table, int16_t selector, Block& block) {
        try {
            const auto found = table.find(selector);
            if (found != table.end()) return found->second(block);
            fProblems.push_back("the host has no service " + std::to_string(selector));
        } catch (const NotFound&) {
        } catch (const std::exception& error) {
            fProblems.push_back("service " + std::to_string(selector) + ": " + error.what());
        }
        block.error = -1;
    }

    Table<QoCallBlock> fCall;
    Table<QoCallExBlock> fCallEx;
    std::vector<std::string> fProblems;
};

} // namespace host
