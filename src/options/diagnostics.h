// diagnostics.h: a report on the machine and the game: memory, where the time goes, how full the pools are.
// It takes no memory and no locks, so the crash handler can ask for it too.
#pragma once

constexpr int OP_REPORT_SIZE = 150'000;  // the ending zero included; the lists are cut there
extern char op_report[OP_REPORT_SIZE];   // as it was built last

enum OPT_lists { OP_WITHOUT_LISTS, OP_WITH_LISTS };  // of all models in use
void op_det_diagnostics(OPT_lists lists);
void op_write_diag_dump();  // builds it with lists and appends it to diag_dump_fl.txt
void op_log_diagnostics();  // builds it without and writes it to diag_fl.txt
