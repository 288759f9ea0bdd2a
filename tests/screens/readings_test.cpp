// What the windows of flight show beside what the world holds.
#include "screens/readings.h"

#include <string>
#include <vector>

#include "base/options.h"
#include "career/economy.h"
#include "frame/init.h"
#include "galaxy/star_system.h"
#include "player/screen_mode.h"
#include "player/target.h"
#include "screens/information/info_texts.h"
#include "screens/screen_win.h"
#include "support/cockpit.h"
#include "support/picture.h"
#include "weapons/debris.h"

struct readings : Cockpit {
    static void SetUpTestSuite() { play("screen 1024 768"); }
    static void TearDownTestSuite() { in_shut_down(); }
    void SetUp() override {
        Cockpit::SetUp();
        ct_paused = 1;  // so that they hold what they are given
        op_user_options.speed_multiplier = 2;
    }
    void TearDown() override {
        op_user_options.speed_multiplier = 1;
        ct_paused = 0;
    }
    static bool shows(const WNT_win* win, const std::string& text) {
        return !win->hidden && picture_shows(text, win->x, win->y, win->x + win->width, win->y + win->height);
    }
};

TEST_F(readings, the_instruments_show_the_speed_that_the_ship_designer_gave) {
    HWSHT_ship& player = hwsh_ships[0];
    player.speed = 7;
    frames(2);
    EXPECT_TRUE(shows(scwn_status_win, "3.5"));
    player.speed = -3;
    frames(2);
    EXPECT_TRUE(shows(scwn_status_win, "-1.5"));
}

TEST_F(readings, the_target_window_tells_of_each_kind_of_target) {
    constexpr int EARTH = 3;
    play("debris 18 0 0 700");
    HWSHT_ship& ship = add({0, 0, 1'500}, "Shrike");
    ship.speed = 7;
    HWEXT_debris& rock = hwex_debris[0];
    rock.thrown = {{0, 0, 1}, 3, 20, 0};
    rock.cargo = {HWEX_COMMODITY, EC_GEMSTONES, 2, 17, 34};
    const PLT_planet& earth = pl_planets[EARTH];
    const auto whole = [](double number) { return std::string(sc_write_whole(number).text); };
    const struct {
        const char* what;
        uint8_t type;
        RNT_poly_object* object;
        std::vector<std::string> texts;
    } cases[] = {
        {"ship", TG_SHIP, ship.object, {"Shrike", std::string(ship.registration, 7), "RANGE", "1500", "3.5"}},
        {"planet",
         TG_PLANET,
         earth.object,
         {whole(sc_det_range(earth.object->position)), whole(earth.radius)}},
        {"debris", TG_DEBRIS, &rock.object, {"700", "1.5", "34 Tons", "Gemstones"}},
    };
    for (const auto& c : cases) {
        tg_target_ship = int32_t(ship.index);
        tg_target_planet = EARTH;
        tg_target_debris = 0;
        tg_set_target(c.type, c.object);
        frames(2);
        for (const std::string& text : c.texts)
            EXPECT_TRUE(shows(scwn_target_win, text)) << c.what << ": " << text;
    }
}

TEST_F(readings, the_owners_page_tells_each_number_beside_its_caption) {
    HWSHT_ship& player = hwsh_ships[0];
    const std::pair<const char*, int> rows[] = {
        {"Planets Explored", HWSH_PLANETS_EXPLORED}, {"Systems Explored", HWSH_SYSTEMS_EXPLORED},
        {"Ships Destroyed", HWSH_SHIPS_DESTROYED},   {"Tonnage Destroyed", HWSH_TONS_DESTROYED},
        {"Ships Salvaged", HWSH_SHIPS_SALVAGED},     {"Tonnage Salvaged", HWSH_TONS_SALVAGED},
    };
    for (const auto& [caption, word] : rows) player.history[word] = 100 + word;
    player.cash = 12'345;
    in_create_owner_text(player);
    const auto expect_line = [](std::string line, const std::string& value) {
        line.resize(21, ' ');
        EXPECT_NE(std::string(in_owner_text).find("\n" + line + value), std::string::npos) << line;
    };
    for (const auto& [caption, word] : rows) expect_line(caption, std::to_string(100 + word));
    expect_line("Cash",
                "\xa3"
                "12345");
}
