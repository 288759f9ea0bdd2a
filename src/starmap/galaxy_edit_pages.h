// galaxy_edit_pages.h: the pages of the system editor. Each function fills the page's pane for the selected
// body. Pages with a button "APPLY SETTINGS" change copies of the body's settings, which only take effect
// with this button.
#pragma once

// On these two pages, what the player changes takes effect immediately.
void gledwn_show_description_page();
void gledwn_show_nebula_page();

void gledwn_show_add_planet_page();
void gledwn_show_details_page();
void gledwn_show_texture_page();
void gledwn_show_ring_page();
void gledwn_show_atmos_page();
void gledwn_show_add_moon_page();

// Indices of the controls on the pages of the system editor
enum { GLEDWN_APPLY = 0, GLEDWN_LIST = 10 };                         // on several pages
enum { GLEDWN_NAME = 11, GLEDWN_RADIUS = 20 };                       // on the page "Details"
enum { GLEDWN_HAS_RING = 1, GLEDWN_INNER = 10, GLEDWN_OUTER = 11 };  // on the page "Ring"
// Each colour that can be changed has five controls, which follow each other: sliders for red, green and
// blue, a box that shows the colour, and a frame around them.
enum { GLEDWN_FIRST_COLOUR = 40, GLEDWN_COLOUR_SLOTS = 5 };
// On the pages "Add Planet" and "Add Moon": the list of types for the new body, and the first of the option
// buttons that choose its place among the planets or moons.
enum { GLEDWN_TYPE = 10, GLEDWN_FIRST_PLACE = 20 };
