#pragma once

// Gives `complete_elements` the engines for texts, barcodes and pictures. Once at start.
void start_element_engines();
