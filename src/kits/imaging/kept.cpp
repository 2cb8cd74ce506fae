#include "kits/imaging/kept.h"

#include <windows.h>

#include <algorithm>

static size_t share_of_memory()
{
    MEMORYSTATUSEX memory = {};
    memory.dwLength = sizeof memory;
    GlobalMemoryStatusEx(&memory);
    constexpr DWORDLONG most = 1 << 30;  // some twenty photos of today's cameras
    return static_cast<size_t>(std::min({memory.ullTotalPhys / 4, memory.ullTotalVirtual / 4, most}));
}

size_t most_kept_bytes = share_of_memory();
static size_t kept_bytes;

static KeptThings& things()  // the last one used first
{
    static KeptThings& all = *new KeptThings;  // pictures that live until the program ends still use it then
    return all;
}

KeptThings::iterator keep_thing(KeptThing thing)
{
    kept_bytes += thing.bytes;
    things().push_front(std::move(thing));
    while (kept_bytes > most_kept_bytes && things().size() > 1)
        give_up_thing(std::prev(things().end()));
    return things().begin();
}

void use_thing(KeptThings::iterator place) { things().splice(things().begin(), things(), place); }

void give_up_thing(KeptThings::iterator place)
{
    const KeptThing thing = std::move(*place);  // with a picture goes what was made of it: it stands in the list, too
    kept_bytes -= thing.bytes;
    things().erase(place);
}
