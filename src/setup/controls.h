#pragma once
// Numbers of the controls of the installer and of the uninstaller, for the code and for the .rc files

#define id_side_picture 999  // of every page

#define id_install 200
#define id_play_movie 100
#define id_leave 300

#define id_welcome 100
#define id_program_name 117

#define id_licence 100
#define id_agree 500
#define id_refuse 501

#define id_user_name 200
#define id_company 201

#define id_program_folder 600
#define id_other_folder 200
#define id_installed_note 610
#define id_update 611
#define id_this_computer 612

#define id_group 601
#define id_other_group 201

#define id_summary 100
#define id_begin_note 103
#define id_copied_file 112
#define id_copied_strip 108

#define id_finished_group 100
#define id_finished_program 1040
#define id_first_movie_note 1030
#define id_last_movie_note 1034
#define id_engine 1036
#define id_engine_note 1037
#define id_first_steps 1038

#define id_goes_on 501

#define id_copy_to 600
#define id_browse_copy 200
#define id_share 601
#define id_copy_strip 2222

#define id_entry 200
#define id_entry_browse 999

#define id_removed_program 100
#define id_removed_folder_label 301
#define id_removed_folder 1015
#define id_removed_file 105
#define id_removed_strip 104
