// last_error.h: for screens that tell the player why something has failed.
#pragma once

const char* ut_last_error();  // the message of the newest entry in the error log; empty before the first
