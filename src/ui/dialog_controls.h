#pragma once
#include <algorithm>
#include <array>

#include "ui/dialog_look.h"

// The controls of a look, of which some are a group that other dialogs have too
template <size_t GroupSize, size_t Count>
constexpr std::array<DialogControl, GroupSize + Count> with_group(const std::array<DialogControl, GroupSize>& group,
                                                                  const DialogControl (&own)[Count])
{
    std::array<DialogControl, GroupSize + Count> all;
    std::copy(std::begin(own), std::end(own), std::copy(group.begin(), group.end(), all.begin()));
    return all;
}
