#pragma once
#include "ui.h"

#define id_drivers 100

#define id_live_group 401
#define id_camera_preview 100
#define id_overlay 101
#define id_driver 104
#define id_camera_format 102
#define id_source 103
#define id_photo 105
#define id_photo_group 400
#define id_brightness_label 510
#define id_brightness 500
#define id_contrast_label 610
#define id_contrast 600
#define id_in_color 201
#define id_camera_left 301
#define id_up 300
#define id_camera_down 303
#define id_camera_right 302
#define id_camera_size 123
#define id_camera_copy 200
#define id_frame 334

#define id_crop_all 123

#define id_recording_folder 222
#define id_recording_name 1003
#define id_rate 1000
#define id_reserved_mb 1001
#define id_limited 301
#define id_seconds 1002
#define id_with_sound 305
#define id_recording_stop 3
#define id_recording_format 102
#define id_compression 201
#define id_recording_browse 202

#define id_film_load 200
#define id_play 100
#define id_film_stop 101
#define id_film_copy 102
