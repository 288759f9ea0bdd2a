// galaxy_edit_pages.h: the pages of the star-system editor. Each fills the page pane for the selected body.
// Their controls change copies of its settings, until "APPLY SETTINGS".
#pragma once

void gledwn_show_description_page();  // edits the record itself
void gledwn_show_nebula_page();       // so does this one
void gledwn_show_add_planet_page();
void gledwn_show_details_page();
void gledwn_show_texture_page();
void gledwn_show_ring_page();
void gledwn_show_atmos_page();
void gledwn_show_add_moon_page();

// Slots of their controls.
enum { GLEDWN_APPLY = 0, GLEDWN_LIST = 10 };
enum { GLEDWN_NAME = 11, GLEDWN_RADIUS = 20 };                       // details
enum { GLEDWN_HAS_RING = 1, GLEDWN_INNER = 10, GLEDWN_OUTER = 11 };  // ring
enum { GLEDWN_FIRST_COLOUR = 40, GLEDWN_COLOUR_SLOTS = 5 };          // red, green, blue, swatch, frame
enum { GLEDWN_TYPE = 10, GLEDWN_FIRST_PLACE = 20 };                  // of a new body
