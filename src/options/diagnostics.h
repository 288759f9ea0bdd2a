// diagnostics.h: a report on the machine and the game: memory, where the time goes, how full the pools are.
// Building it allocates no memory and takes no locks, so the crash handler can do it too.
#pragma once

constexpr int OP_REPORT_SIZE = 150'000;  // characters; a longer report is cut off
extern char op_report[OP_REPORT_SIZE];   // the report that was built last

enum OPT_lists { OP_WITHOUT_LISTS, OP_WITH_LISTS };  // whether the report lists all models in use
void op_det_diagnostics(OPT_lists lists);            // builds the report
void op_write_diag_dump();  // builds the report with lists, and appends it to diag_dump_fl.txt
void op_log_diagnostics();  // builds the report without lists, and writes it to diag_fl.txt
