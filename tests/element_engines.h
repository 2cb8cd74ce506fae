#pragma once
#include "doc/complete_elements.h"

// For a test that gives elements other engines: at its end they have those of before.
class KeptEngines {
public:
    KeptEngines() = default;
    ~KeptEngines() { g_element_engines = before_; }
    KeptEngines(const KeptEngines&) = delete;
    KeptEngines& operator=(const KeptEngines&) = delete;

private:
    const ElementEngines before_ = g_element_engines;
};
