// hw_ship_salvage.h: tractor beams, the ships that fetch wrecks with them, and what a station pays for one.
//
// A tug comes in above a wreck and carries it below its belly. The wreck is in HWSH_TOWED meanwhile, and
// its order A names the tug until its next drift has run out: that is who gets paid.
#pragma once
#include "ships/hw_ship.h"

// ---- the beam
enum : int32_t {  // tractor.state
    HWSHSV_OFF = 0,
    HWSHSV_PULLING = 10,  // the wreck to the towing point
    HWSHSV_HOLDING = 11,
    HWSHSV_FADING = 15,
};
constexpr int32_t HWSHSV_FULL_STRENGTH = 100;  // tractor.ticks, from which on it is seen so
inline bool hwshsv_is_towing(const HWSHT_ship& ship) {
    return ship.tractor.state == HWSHSV_PULLING || ship.tractor.state == HWSHSV_HOLDING;
}
inline bool hwshsv_is_adrift(const HWSHT_ship& ship) {
    return ship.purpose == HWSH_WRECK && hwsh_mode_within(ship.mode, HWSH_TUMBLING_PITCH, HWSH_DRIFTING);
}
inline bool hwshsv_can_tow(const HWSHT_ship& tug, const HWSHT_ship& wreck) {  // by their sizes
    return 0.7 * wreck.radius < tug.radius;
}
MTT_vector hwshsv_det_towing_point(const HWSHT_ship& tug);

int hwshsv_engage_tractor_beam(HWSHT_ship& tug);  // on its nearest ship: SC_SUCCESS, or why not
void hwshsv_release_salvage(HWSHT_ship& tug);     // nothing when it tows none
void hwshsv_dislodge_salvage(HWSHT_ship& wreck);  // nothing when it isn't in tow
void hwshsv_move_tractor_beams();                 // a tick of all

extern uint16_t hwshsv_tractor_beam;  // one ring of it: row of the Poly Table, or INT_NO_MODEL
void hwshsv_create_tractor_beam();    // start-up

// ---- one tick of the modes from HWSH_SALVAGING to HWSH_SALVAGE_LAST; order B names the wreck
void hwshsv_start_salvage(HWSHT_ship& ship, const HWSHT_ship& wreck);
void hwshsv_salvage_mode(HWSHT_ship& ship);
void hwshsv_skip_salvage_mode(HWSHT_ship& ship);  // of a distant ship

// ---- at the wreck's `station`
// The player is paid for what he or his squadron has brought, but never for his own ship. A wreck that was
// lent to him is rescued.
void hwshsv_hand_in_salvage(HWSHT_ship& wreck);
extern char hwshsv_statement_text[10'000];  // the last statement
// Set by the windows of flight: he has brought this wreck himself, and that is its statement.
extern void (*hwshsv_show_statement)(int wreck, const char* text);
