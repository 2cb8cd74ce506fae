#pragma once
#include <windows.h>

#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "database/chosen_records.h"
#include "doc/document.h"
#include "doc/named_files.h"
#include "print_jobs/found_again.h"
#include "support/bytes.h"

// Print jobs: what the user has chosen to print, kept in files so that he can print it again. They name label files and
// tables; those are read when the job is opened.

constexpr size_t longest_job_text = 511;  // of those that files hold with their length

enum class JobKind { labels, records };  // stored labels or records of a table; each has a folder of its own

struct JobNote {  // what the user tells about a job
    std::string date, user, remark;
};

struct LabelJob {
    struct Row {  // of the grid of stored labels
        int design = 0;
        std::string path;
        int copies = 0;
        std::string back = {};   // the file that is printed behind it; empty = none
        std::string label = {};  // its place on the sheet and what stands on it; empty in jobs of older programs
    };
    JobNote note = {};
    FormatCode format = {};
    std::vector<Row> rows = {};
};

struct RecordJob {
    JobNote note = {};
    FormatCode format = {};
    std::string label_file, table_file;
    std::vector<ChosenRecord> records = {};
    int label = -1;                       // of the file, from 0; -1 in jobs of older programs
    std::vector<std::string> names = {};  // of the records, to tell which are gone; all that others can read of them
    TableFingerprint table = {};          // as it was then; without fields in jobs of older programs
};
// "12 Meier Ulm": by what the label shows of it. Tables often begin with columns that are alike in many records.
std::string prt_record_name(const Document& label, const TableRows& table, int record);

std::vector<std::string> prt_list_job_files(JobKind kind);  // names as the user gave them
std::string prt_job_file(JobKind kind, const std::string& name);

// Nothing for a file that is missing or damaged.
std::optional<LabelJob> prt_read_job_file(const std::string& name);
std::optional<RecordJob> prt_read_db_job_file(const std::string& name);
// Lets a job name the place where a label file of it is now; empty for one that is nowhere.
void prt_find_job_label(FileFinder& search, const std::string& job_file, std::string& path);

// What the user should know before he prints labels again; each text is empty when there is nothing to say.
// Since the job was saved: which of the files, and besides them these records.
std::string prt_what_has_changed(JobKind kind, const std::string& name, std::span<const std::string> paths,
                                 const std::vector<std::string>& records = {});
// Labels keep the measures that their own format had when they were saved. Who has corrected it since expects the new.
std::string prt_old_measures(const FormatCode& format, std::span<const std::string> paths);
void prt_tell_together(HWND owner, std::initializer_list<std::string> texts);  // in one message

Bytes prt_build_job_file(const LabelJob& job);
Bytes prt_build_job_file(const RecordJob& job);

// Ask for the job's name and save it.
void prt_show_job_save_dialog(HWND owner, LabelJob job);
struct RecordRun;
void prt_show_db_job_save_dialog(HWND owner, const RecordRun& wanted);  // its label is the open document
