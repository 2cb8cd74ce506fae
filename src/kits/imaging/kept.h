#pragma once
#include <list>
#include <memory>

// What took long to make of pictures and may be wanted again. All of it shares one limit of memory: what was used
// longest ago is given up first.

extern size_t most_kept_bytes;

struct KeptThing {
    std::shared_ptr<const void> thing;
    size_t bytes;
};
using KeptThings = std::list<KeptThing>;
KeptThings::iterator keep_thing(KeptThing thing);
void use_thing(KeptThings::iterator place);
void give_up_thing(KeptThings::iterator place);

template <class Thing>
class Kept {
public:
    Kept(Thing thing, size_t bytes)
    {
        const auto shared = std::make_shared<const Thing>(std::move(thing));
        thing_ = shared;
        place_ = keep_thing({shared, bytes});
    }
    ~Kept()
    {
        if (!is_gone())
            give_up_thing(place_);
    }
    Kept(Kept&&) = default;  // the other is gone then

    bool is_gone() const { return thing_.expired(); }
    const Thing* use() const  // none when it is gone; valid until another thing is kept
    {
        if (!is_gone())
            use_thing(place_);
        return thing_.lock().get();
    }

private:
    std::weak_ptr<const Thing> thing_;
    KeptThings::iterator place_;
};
