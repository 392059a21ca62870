// The host's services by selector. Each part of the host offers its own here; a call of one that nobody offers fails,
// and is remembered, because it shows a plug-in that relies on what this host doesn't have.
#pragma once

#include "Interface/QoHost.h"

#include <functional>
#include <set>
#include <unordered_map>
#include <utility>

namespace host {

class Services {
public:
    void Offer(QoCallSelector selector, std::function<void(QoCallBlock&)> service) {
        fCall[selector] = std::move(service);
    }
    void Offer(QoCallExSelector selector, std::function<void(QoCallExBlock&)> service) {
        fCallEx[selector] = std::move(service);
    }

    void Run(int16_t selector, QoCallBlock& block) { Run(fCall, selector, block); }
    void Run(int16_t selector, QoCallExBlock& block) { Run(fCallEx, selector, block); }

    std::set<int16_t> TakeUnknown() { return std::exchange(fUnknown, {}); } // asked for since the last call

private:
    template <typename Block>
    using Table = std::unordered_map<int16_t, std::function<void(Block&)>>;

    template <typename Block>
    void Run(const Table<Block>& table, int16_t selector, Block& block) {
        const auto found = table.find(selector);
        if (found != table.end()) return found->second(block);
        block.error = -1;
        fUnknown.insert(selector);
    }

    Table<QoCallBlock> fCall;
    Table<QoCallExBlock> fCallEx;
    std::set<int16_t> fUnknown;
};

} // namespace host
