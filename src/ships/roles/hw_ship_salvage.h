// hw_ship_salvage.h: tractor beams, tugs that tow wrecks to a station, and what the station pays for a wreck.
//
// A tug is any ship that tows a wreck. The tug flies above the wreck, catches it with its tractor beam and
// carries it below its belly. Meanwhile the wreck's mode is HWSH_TOWED, and the wreck's order A (order_a_id)
// holds the slot of the tug. If the tug lets go, the wreck drifts on and keeps this order until it stands
// still. If the wreck reaches a station before it stands still, the tug counts as the ship that has brought
// the wreck.
#pragma once
#include "ships/hw_ship.h"

// ---- the tractor beam
enum : int32_t {  // state of a ship's tractor beam
    HWSHSV_OFF = 0,
    HWSHSV_PULLING = 10,  // pulls the wreck to the point below the tug
    HWSHSV_HOLDING = 11,  // holds the wreck at that point
    HWSHSV_FADING = 15,   // the tug has let go of the wreck, but the beam can still be seen
};
constexpr int32_t HWSHSV_FULL_STRENGTH = 100;  // ticks until a new beam looks as bright as it can
inline bool hwshsv_is_towing(const HWSHT_ship& ship) {
    return ship.tractor.state == HWSHSV_PULLING || ship.tractor.state == HWSHSV_HOLDING;
}
// Returns whether the ship is a wreck that drifts freely: neither towed nor docked.
inline bool hwshsv_is_adrift(const HWSHT_ship& ship) {
    return ship.purpose == HWSH_WRECK && hwsh_mode_within(ship.mode, HWSH_TUMBLING_PITCH, HWSH_DRIFTING);
}
// Returns whether the tug is large enough for the wreck. The wreck can be up to 1.4 times as large.
inline bool hwshsv_can_tow(const HWSHT_ship& tug, const HWSHT_ship& wreck) {
    return 0.7 * wreck.radius < tug.radius;
}
MTT_vector hwshsv_det_towing_point(const HWSHT_ship& tug);  // the point below the tug where it holds a wreck

// Catches the ship that is nearest to the tug, if this ship is a wreck. Returns SC_SUCCESS, or the reason why
// the beam can't catch it.
int hwshsv_engage_tractor_beam(HWSHT_ship& tug);
void hwshsv_release_salvage(HWSHT_ship& tug);     // lets go of the wreck; no effect if the tug tows none
void hwshsv_dislodge_salvage(HWSHT_ship& wreck);  // frees a wreck from its tug; no effect if it isn't towed
void hwshsv_move_tractor_beams();                 // moves all towed wrecks and fades all beams by one tick

// The beam is drawn as a row of rings. This is the model of one ring: its row in the Poly Table, or
// INT_NO_MODEL.
extern uint16_t hwshsv_tractor_beam;
void hwshsv_create_tractor_beam();  // makes the model hwshsv_tractor_beam, at start-up

// ---- fetching a wreck: the modes HWSH_SALVAGING to HWSH_SALVAGE_LAST. The tug remembers the wreck's slot in
// order_b_id.
void hwshsv_start_salvage(HWSHT_ship& ship, const HWSHT_ship& wreck);
void hwshsv_salvage_mode(HWSHT_ship& ship);  // moves the ship to the wreck, or both to a station
// Moves a distant ship that fetches a wreck. Nobody sees this ship, so it skips most steps: it catches the
// wreck immediately, wherever the wreck is, flies to the nearest station and docks the wreck there.
void hwshsv_skip_salvage_mode(HWSHT_ship& ship);

// ---- handing a wreck in

// Settles what happens to a wreck that has reached a station (`wreck.station`). The player is paid for wrecks
// that the player or a ship of the squadron has brought, but not for the player's own ship. If the wreck is a
// ship of the squadron, the player isn't paid, but the ship is repaired and returns to the squadron.
void hwshsv_hand_in_salvage(HWSHT_ship& wreck);
// Text of the latest salvage statement, which says what the station has paid for a wreck, and how it has
// computed the sum.
extern char hwshsv_statement_text[10'000];
// Function that shows the text of a salvage statement in a window, after the player has towed a wreck in. The
// flight screen sets this pointer.
extern void (*hwshsv_show_statement)(int wreck, const char* text);
