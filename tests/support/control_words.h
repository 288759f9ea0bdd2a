// control_words.h: for tests that use the controls of a window. scene_use_control takes a short text that
// says what to do: "0:10" presses control 10 of pane 0, and "0:10=3" sets this control to 3. If a test has a
// constant FRAME = "0:10", it can write set(FRAME, 3).
#pragma once
#include <string>

inline std::string set(const std::string& control, const std::string& value) {
    return control + "=" + value;
}
inline std::string set(const std::string& control, int value) {
    return set(control, std::to_string(value));
}
