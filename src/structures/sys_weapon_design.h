// sys_weapon_design.h: the models of guns, plasma cannons, debris collectors and missiles.
//
// structures/ builds what people made and is no ship: weapons, stations, buildings, cities. Begin here
// for the first, and with station/station_design.h, buildings/building.h or cities/city.h.
//
// Each weapon is built once, at start-up; its row of the weapon tables (weapons/weapon_tables.h) then names
// the model. z runs ahead, towards the muzzle or the nose.
#pragma once

void sdwd_init();
