// How the bridge's operations call the host: a filled block in, the answered block out.
//     return Ask(kQoFreeStack).param2;
#pragma once

#include "host/VEngine.h"

namespace oldpack {

inline QoCallBlock Ask(QoCallSelector inSelector, QoCallBlock inBlock = {}) {
    QoCall(inSelector, &inBlock);
    return inBlock;
}

inline QoCallExBlock Ask(QoCallExSelector inSelector, QoCallExBlock inBlock = {}) {
    QoCallEx(inSelector, &inBlock);
    return inBlock;
}

// Blocks with a name in them, cut at what they hold.
inline QoCallBlock NamedBlock(const VString& inName) {
    QoCallBlock block;
    inName.ToUniChars(block.text, 256);
    return block;
}

inline QoCallExBlock NamedExBlock(const VString& inName) {
    QoCallExBlock block;
    inName.ToUniChars(block.name, 256);
    return block;
}

// Reads a text that the host made, and gives it back.
inline void TakeText(HostText inText, VString& outText) {
    VEngine::HostTextToString(inText, outText);
    gEngine->ReleaseHostText(inText);
}

} // namespace oldpack
