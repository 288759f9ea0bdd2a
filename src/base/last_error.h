// last_error.h: the last logged error, for screens that tell the player why something has failed.
#pragma once

const char* ut_last_error();  // message of the last error that was logged; empty if there was none
