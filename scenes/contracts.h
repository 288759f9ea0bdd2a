// contracts.h: offers, and what becomes of a contract, without flying for it. In the started game.
#pragma once
#include <functional>
#include <string>

#include "career/contracts/mission.h"

// A new game jumps to that star on that date. Explored: the sun of every system counts as seen.
void scene_arrive_for_offers(int star, int64_t date, bool explored = false);

using Offer_test = std::function<bool(const MIT_mission&)>;
bool scene_suits_any(const MIT_mission&);
// The first offer of that type that suits; null when there is none.
MIT_mission* scene_find_offer(uint32_t type, const Offer_test& suits = scene_suits_any);
// The same, but seconds pass, each with other offers, until there is one.
MIT_mission& scene_await_offer(uint32_t type, const Offer_test& suits = scene_suits_any);
bool scene_leads_to_station(const MIT_mission& delivery);  // not to a planet that has only cities
// Accepts the offer whatever the rank, and jumps to its destination. Null when there is no such offer.
MIT_mission* scene_start_contract(int id);

// Tells the contracts of an event; no frame runs, and no ship is deleted. "kill:N" and "other:N": target N of
// the contract is destroyed by the player, by nobody; "tow:N": he hands it in; "dock:BODY"; "visit:BODY";
// "city:N" of its planet; "wait:SECONDS". `contract` is a copy from its arrival. False when the word makes no
// sense.
bool scene_tell_contracts(const MIT_mission& contract, const std::string& event);

int scene_count_contract_ships(int id);
const char* scene_det_last_subject();  // of the newest message from either employer; "-" none
