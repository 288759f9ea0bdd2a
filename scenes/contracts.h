// contracts.h: finds offers of contracts, and plays accepted contracts without flying: reports events, such
// as the loss of a ship, that haven't really happened. The game must have been started.
#pragma once
#include <functional>
#include <string>

#include "career/contracts/mission.h"

// Begins a new game on this date and jumps to the star. With `explored`, every system counts as visited,
// which makes more offers possible.
void scene_arrive_for_offers(int star, int64_t date, bool explored = false);

using Offer_test = std::function<bool(const MIT_mission&)>;
bool scene_suits_any(const MIT_mission&);
// Returns the first offer of this type that suits, or null if there is none.
MIT_mission* scene_find_offer(uint32_t type, const Offer_test& suits = scene_suits_any);
// Returns the first offer of this type that suits. If there is none, lets seconds pass, each of which brings
// other offers.
MIT_mission& scene_await_offer(uint32_t type, const Offer_test& suits = scene_suits_any);
// Returns whether the body to which the documents must be delivered has a station. (Some have only cities.)
bool scene_leads_to_station(const MIT_mission& delivery);
// Accepts the offer with this id, whatever the player's rank is, and jumps to its destination. Returns null
// if there is no such offer.
MIT_mission* scene_start_contract(int id);

// Tells the accepted contracts that this event has happened, and lets them react as in the game. No frame
// runs, and no ship is deleted. Events:
//   kill:N        the player has destroyed target N of the contract
//   other:N       target N was destroyed, but not by the player
//   tow:N         the player has handed in target N as a wreck
//   dock:BODY     the player has docked at this body's station
//   visit:BODY    the player has visited this body
//   city:N        the player has visited city N of the contract's planet
//   wait:SECONDS  this time has passed
// `contract` is a copy of the contract, made before the first event, because an event can end and delete the
// contract itself. Returns false if there is no such event or target.
bool scene_report_event(const MIT_mission& contract, const std::string& event);

int scene_count_contract_ships(int id);
// Returns the subject of the newest message from the police or the navy, or "-" if there is none.
const char* scene_det_last_subject();
