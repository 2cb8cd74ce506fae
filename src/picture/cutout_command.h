#pragma once

// "Freistellen" for the selected elements: a picture and a shape or polygon leave what lies inside; a picture alone
// waits for the outline that the user then draws; a picture that was cut is whole again.
void shape_cutout_command();

void shape_crop_command();  // "Bild beschneiden": the user draws a box over the selected picture
