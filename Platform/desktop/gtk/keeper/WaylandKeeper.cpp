/*
 * Hands clipboard data to other programs of a Wayland session through libwayland's generic
 * proxies, with the data control messages described in tables here. KeepOnWayland connects, lets
 * TakeGlobal find the seat and the manager during one round trip, then offers a source and makes
 * it the selection. From there the event loop drives everything: Send answers each request for
 * data, and Cancel ends the loop once the source has been replaced. The callbacks share one
 * WaylandKeeper, which must live until the connection is closed.
 */
#include "Platform/desktop/gtk/keeper/WaylandKeeper.h"

#include "Platform/desktop/gtk/GtkClipboard.h"

#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <poll.h>
#include <unistd.h>
#include <wayland-client.h>

namespace platform {

// ---- The protocol ----

// Its first name and its later one stand for the same messages, in this order.
static constexpr const char* kManagerNames[] = {"ext_data_control_manager_v1", "zwlr_data_control_manager_v1"};

// The values are positions in the request tables below, which is how a message is numbered on the
// wire; reordering either side alone would send the wrong request.
enum ManagerRequest { kCreateSource, kGetDevice };
enum DeviceRequest { kSetSelection };
enum SourceRequest { kOffer };

// libwayland looks up a type for each argument, even for strings and files, so there are as many
// nulls as the longest such message has arguments.
static const wl_interface* kNoTypes[] = {nullptr, nullptr};

static const wl_message kSourceRequests[] = {{"offer", "s", kNoTypes}, {"destroy", "", kNoTypes}};
static const wl_message kSourceEvents[] = {{"send", "sh", kNoTypes}, {"cancelled", "", kNoTypes}};
static const wl_interface kSource = {"data_control_source", 1, 2, kSourceRequests, 2, kSourceEvents};

// What others have copied, which the device tells of.
static const wl_message kForeignRequests[] = {{"receive", "sh", kNoTypes}, {"destroy", "", kNoTypes}};
static const wl_message kForeignEvents[] = {{"offer", "s", kNoTypes}};
static const wl_interface kForeign = {"data_control_offer", 1, 2, kForeignRequests, 1, kForeignEvents};

static const wl_interface* kSourceType[] = {&kSource};
static const wl_interface* kForeignType[] = {&kForeign};
static const wl_message kDeviceRequests[] = {{"set_selection", "?o", kSourceType}, {"destroy", "", kNoTypes}};
// Nobody listens to the device, but libwayland reads its events by this table and makes a proxy
// for each new offer, so the signatures and their order must still be right.
static const wl_message kDeviceEvents[] = {{"data_offer", "n", kForeignType},
                                           {"selection", "?o", kForeignType},
                                           {"finished", "", kNoTypes},
                                           {"primary_selection", "?o", kForeignType}};
static const wl_interface kDevice = {"data_control_device", 1, 2, kDeviceRequests, 4, kDeviceEvents};

static const wl_interface* kDeviceTypes[] = {&kDevice, &wl_seat_interface};
static const wl_message kManagerRequests[] = {{"create_data_source", "n", kSourceType},
                                              {"get_data_device", "no", kDeviceTypes}};

// ---- The keeper ----

struct WaylandKeeper {
    const Flavours& flavours;
    // Its name is filled in by TakeGlobal, since binding sends that name and it must be the one
    // announced. The manager's proxy points to this description, so both stay together here.
    wl_interface managerType{nullptr, 1, 2, kManagerRequests, 0, nullptr};
    wl_proxy* manager = nullptr;
    wl_seat* seat = nullptr;
    bool isOver = false;
};

static void TakeGlobal(void* inKeeper, wl_registry* inRegistry, uint32_t inNumber, const char* inName, uint32_t) {
    auto& keeper = *static_cast<WaylandKeeper*>(inKeeper);
    if (!keeper.seat && !std::strcmp(inName, wl_seat_interface.name))
        keeper.seat = static_cast<wl_seat*>(wl_registry_bind(inRegistry, inNumber, &wl_seat_interface, 1));
    for (const char* name : kManagerNames) {
        // The first manager announced under either name is kept; later ones are passed over.
        if (keeper.manager || std::strcmp(inName, name)) continue;
        keeper.managerType.name = name;
        keeper.manager = static_cast<wl_proxy*>(wl_registry_bind(inRegistry, inNumber, &keeper.managerType, 1));
    }
}

// Whoever asks and doesn't read is left alone after a while.
static void Write(int inFile, std::span<const uint8_t> inData) {
    constexpr int kPatience = 5000; // milliseconds
    fcntl(inFile, F_SETFL, O_NONBLOCK);
    pollfd file{inFile, POLLOUT, 0};
    // The patience counts for each wait, not for the whole transfer: a slow reader that keeps
    // taking some bytes gets them all. Without O_NONBLOCK a large write could block despite the
    // poll.
    while (!inData.empty() && poll(&file, 1, kPatience) > 0) {
        const ssize_t written = write(inFile, inData.data(), inData.size());
        if (written < 0) break;
        inData = inData.subspan(size_t(written));
    }
    close(inFile);
}

static void Send(void* inKeeper, wl_proxy*, const char* inTarget, int32_t inFile) {
    const Flavours& flavours = static_cast<WaylandKeeper*>(inKeeper)->flavours;
    const auto found = flavours.find(FindFlavour(inTarget));
    // An unknown target still goes through Write, which closes the file, so the one who asked sees
    // an end instead of waiting.
    Write(inFile, found == flavours.end() ? std::vector<uint8_t>() : ToTarget(found->first, found->second, inTarget));
}

static void Cancel(void* inKeeper, wl_proxy*) { static_cast<WaylandKeeper*>(inKeeper)->isOver = true; }

static wl_proxy* Create(WaylandKeeper& inKeeper, ManagerRequest inRequest, const wl_interface& inType) {
    // The null stands for the new object's id. Creating a source has no further argument, so the
    // seat is read just for the device.
    return wl_proxy_marshal_constructor(inKeeper.manager, inRequest, &inType, nullptr, inKeeper.seat);
}

bool KeepOnWayland(const Flavours& inFlavours) {
    wl_display* const display = wl_display_connect(nullptr);
    if (!display) return false;
    WaylandKeeper keeper{inFlavours};
    static constexpr wl_registry_listener kRegistry = {TakeGlobal, [](void*, wl_registry*, uint32_t) {}};
    wl_registry_add_listener(wl_display_get_registry(display), &kRegistry, &keeper);
    // The globals are announced before the round trip ends, so afterwards a missing manager or
    // seat is really missing.
    wl_display_roundtrip(display);
    const bool isPossible = keeper.manager && keeper.seat;
    if (isPossible) {
        // A reader that closes its end early would otherwise kill the process; now write fails and
        // Write gives up.
        std::signal(SIGPIPE, SIG_IGN);
        wl_proxy* const source = Create(keeper, kCreateSource, kSource);
        for (const auto& [type, data] : inFlavours)
            for (const std::string& target : GetTargets(type, true)) wl_proxy_marshal(source, kOffer, target.c_str());
        // libwayland calls these by event number, so they stand in the order of kSourceEvents.
        void (*listener[])() = {reinterpret_cast<void (*)()>(Send), reinterpret_cast<void (*)()>(Cancel)};
        wl_proxy_add_listener(source, listener, &keeper);
        wl_proxy_marshal(Create(keeper, kGetDevice, kDevice), kSetSelection, source);
        while (!keeper.isOver && wl_display_dispatch(display) >= 0) {
        }
    }
    wl_display_disconnect(display);
    return isPossible;
}

} // namespace platform
