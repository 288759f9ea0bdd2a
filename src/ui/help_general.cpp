// help_general.cpp: the texts of the help screen.
#include <iterator>

#include "ui/help_local.h"

const HLT_page hl_general_pages[] = {
    {"FIRST STEPS", kb_tactical_keys,
     R"(You begin docked at a space station of our sun, in a small ship, the Tern, with £10,000. These
steps earn your first money without a fight, with ore from the rings of Saturn.

 1  <ESCAPE>, PREFERENCES: tick Passive Aliens and Passive Pirates, so that they leave you alone, and click SAVE.

 2  <Undock or Takeoff> launches your ship. When the station stops shrinking, you have the controls: the mouse steers,
and <Accelerate> and <Decelerate> change the speed. Hold <Suppress Mouse as Ship control> to free the pointer.

 3  <Solar System Map> opens the map. Double-click Saturn, click Stations, then AUTO PILOT TO SPACE STATION.
<Solar System Map> brings you back to your ship.

 4  The autopilot leaves you flying towards the station. At a RANGE of 3,500 press <Dock or Land>, once.

 5  Buy a DEBRIS COLLECTOR C-2 <Heavy Cannons>, and have it fitted in place of your plasma cannon <Weapon Fitters>.

 6  Launch. Hold <Select Nearest> and press <Target Planet>, then <Engage/ Disengage Autopilot> to fly into the
ring. Stop with <Decelerate>. <Select Nearest> with <Target Asteroid> targets a rock.

 7  Stop about 500 from the rock and hold the left mouse button. The collector pulls in the pieces, until your hold is
full.

 8  <Select Nearest> with <Target Space Station> and the autopilot take you back. Sell the ore at the
stock exchange <Stock Exchange>.

<Help Menus> opens this help on every screen. <Pause Game> pauses. <Save Game> saves the game. <ESCAPE> opens the
menu: LOAD GAME loads a saved game, and QUIT ends the game at once.)"},

    {"WINDOWS", kb_main_keys,
     R"(Drag a window by its caption, and its lower right corner to change its size. The
arrow in the caption rolls it up to a small bar, and the cross or its key closes it. The key, or the bar at the
top of the screen, brings it back.

Values with three arrows on either side change by 1, 10 or 100 steps. Keep the button down and they run on.

A click into a text field lets you type. It then takes every key until you press Return, Escape or the F key
that saves the game, or click elsewhere.

In flight the mouse steers your ship. Hold <Suppress Mouse as Ship control> to free the pointer. The wheel scrolls lists
and texts.

Colours, text and time-outs of the windows are yours to change: <ESCAPE>, WINDOWS.)"},

    {"KEYS: EVERYWHERE", kb_main_keys,
     R"(The F keys change the screen. Most bring you back when pressed again.

@MAIN CONTROLS

F7 opens the station designer, and <ESCAPE> the options. Hold <Show Labels> on a map to see the names.

The keys in the lists of these pages can be changed: <ESCAPE>, KEYBOARD MAPPINGS. Two commands on one key are
marked there as a CLASH.)"},

    {"KEYS: FLIGHT", kb_tactical_keys, R"(@MAIN/ TACTICAL

The left mouse button fires your guns, the right one frees the pointer, and the wheel turns the view.)"},

    {"KEYS: MAPS", kb_galaxy_keys,
     R"(On both maps the middle mouse button turns the view, the wheel zooms, and the right
button clears your selection.

SOLAR SYSTEM MAP

@SOLAR SYSTEM MAP

GALACTIC MAP

@GALACTIC MAP

GALACTIC MAP, LOCKED TO A SYSTEM

@LOCKED MODE

GALACTIC MAP, MOVING FREELY

@UNLOCKED MODE)"},

    {"KEYS: DOCK AND SHIP", kb_dock_keys, R"(DOCK SCREEN

@DOCK SCREEN

SPACECRAFT STATUS

@INFO SCREEN)"},

    {"FLYING", kb_tactical_keys,
     R"(Move the mouse to steer: sideways rolls the ship, forwards and back moves its nose.
<Yaw/ Roll anticlockwise> and <Yaw/ Roll clockwise> turn it without a roll. Other ways to steer, and joysticks,
are found under <ESCAPE>, INPUT.

<Accelerate> and <Decelerate> change your speed. Decelerating beyond a standstill moves you backwards. If you have an
Afterburner, hold <Afterburner> and <Accelerate> together to go faster: it feeds on your shields.

After a launch you have the controls when the station stops shrinking.

The INSTRUMENTS show your velocity and, below 10,000, your altitude, and the state of shields, engines and wings.
CRITICAL is the state of the worst part of your hull.

<Tactical Screen> shows your ship from outside. There the middle button turns the view and the wheel zooms. Click on a
ship or on debris to make it your target. Only a joystick steers there.

A joystick's third axis is its twist and the fourth its throttle; with only three, the third is the throttle.)"},

    {"AUTOPILOT", kb_tactical_keys,
     R"(The autopilot flies you to your target: a station, a planet, a city, a town or
another ship.

 1  Choose the target: a station with <Target Space Station>, a planet with <Target Planet>, a ship with
<Target Spacecraft>. <Target City> chooses a city or town of the planet that you are near.
 2  Press <Engage/ Disengage Autopilot>.

It doesn't dock or land, and gives the ship back at full speed, heading for the target. <Decelerate> brakes.

While it flies, the same key ends the flight, and so do the AUTO PILOT buttons of the map. For a new target press the
key, wait until the ship stands still, and press it again.

While it flies close to a planet, <Gain Altitude ( Autopilot Mode)> makes it climb first.

On the solar system map <Solar System Map> you can choose any point of a planet: click on the body, then on the
place, and press <Engage/ Disengage Autopilot>. With a double click you see what is known of the body,
and can send the autopilot to it, or to its station.)"},

    {"DOCKING AND LANDING", kb_tactical_keys,
     R"(Near a space station <Dock or Land> asks for a bay. Press it once: at a Velocity of 0.0 the station has you.
When a menu bar appears above, you are docked. At all stations of our sun <Dock or Land> works from a RANGE of 3,500
down to 2,600, which the TARGET window shows. Farther away or closer, some of them refuse.

BELOW AN ALTITUDE OF 10,000 A SHIP NEEDS ITS WINGS. Large freighters, warships and ships that have lost a wing fall
there and are destroyed. A wreck in tow drags any ship down: let it go at once with <Deactivate Tractor Beam>.
Nothing warns you: the instruments show an altitude of 0 until that very height, and the autopilot takes you there, too,
when it follows a ship that lands.

To land, fly down until the instruments show an altitude. Slow down to a velocity of 7 or less, and press
<Dock or Land>. Above a city you are taken to a landing pad, and find a market and shops as on a station. In open
country go below 4,000, and look for ground that is level and dry.

<Undock or Takeoff> lets you leave. You can buy more than your ship can carry, but you can't undock with it.)"},

    {"JUMPING TO OTHER STARS", kb_galaxy_keys,
     R"(The galactic map <Galactic Map> holds every star around Sol. Click on one to see its
bodies, and on a body for its details. FIND SYSTEM in the window OPTIONS <Options Window> looks for a star by its
name or number: delete what is there, type, and click FIND. Some stars share a name, so for a contract enter the number
that it gives, such as Hi104214.

<Open Wormhole> takes you to the star that you have chosen. You must be in space, not docked or landed.

 -  A wormhole reaches at most 8 parsecs.
 -  It burns Deuterium from your hold: about 2 tons a parsec in the Tern, and 35 to 50 in large freighters. Hold
<Show Fuel Range>: upright lines mark the stars that your fuel reaches.

Buy enough for the way back: outside settled space no star sells any.)"},

    {"TRADING", kb_dock_keys,
     R"(At the STOCK EXCHANGE <Stock Exchange> the arrows on the left sell, and those on the
right buy: 1, 10 or 100 units at a time. HOLD is what your ship carries.

A place buys and sells at the same price, so the profit lies in the difference between two places: buy where there is
plenty, and sell where there is need. Markets change while you are away, and other traders work them too.

Precious Metals from Earth's station sell well at Luna's.

A Trading Computer lists prices on the maps: those of a planet's cities or, where there are none, of its station.
The station of such a planet asks a tenth more for what the planet has to spare, and a tenth less for everything else.
On the solar map <Solar System Map> the tab Stations shows the station's own prices.

Pirates hunt traders, even at Earth, and one repair costs more than dozens of trips bring: see COMBAT.

Watch FREE HOLD CAPACITY. You can't launch with more on board than your ship can carry.

Keep some Deuterium. It is your fuel for wormholes.)"},

    {"SHIP AND EQUIPMENT", kb_dock_keys,
     R"(WORKSHOP <Workshop>: repairs everything, or only what you tick. If a part hangs on a lost
one, tick both. Guns that were shot off have to be bought again.

SHIPYARD <Shipyard>: ships for sale. Your own is taken in part exchange. The new one has no guns:
your old guns lie in its hold.

EQUIPMENT <Equipment>: you begin with two shield units. More of them stop more lasers, but no other weapon.

 Enhanced SR Scanners   show who is attacking you
 Enhanced LR Scanners   see ships at any distance
 Signal Interpreter     shows what other ships carry
 Tracking Computer      marks your target ship on the solar map
 Trading Computer       shows this system's prices on the maps;
the enhanced one also shows those of other systems
 Afterburner            more speed while you hold <Afterburner> and <Accelerate>
 Trajectory Computer    shows where to aim at a moving ship
 Observation Camera     <Toggle Observation Camera> shows your ship in a window
 Debris Analyser        lists debris in the scanner
 Asteroid Analyser      lists asteroids in the scanner

Cannons and missiles that you buy lie in your hold at first. The WEAPON FITTERS <Weapon Fitters> mount the
cannons, and the MISSILE LOADERS <Missile Loaders> fill your magazines.)"},

    {"TARGETS AND SCANNERS", kb_tactical_keys, R"(PICTURE textures/radar.bmp
These keys target the next object of their kind. With <Select Nearest> held they target the nearest.

 Space station          <Target Space Station>
 Ship                   <Target Spacecraft>
 Debris                 <Target Debris>
 Asteroid               <Target Asteroid>
 Planet or moon         <Target Planet>
 City or town           <Target City>, of the planet that you are near

With <Suppress Mouse as Ship control> held, a click targets a ship or debris.

An arrowhead near your sight points towards the target, and brackets close in on it when it is in view.

The radar shows what is around you. LONG RANGE SCANNERS <Long Range Scanner> list the ships within their reach by
range, activity or type, and find one by its registration. A click on a row makes that ship your target.
<Target Spacecraft Status> shows the ship that you have targeted, <Spacecraft Status> your own.)"},

    {"COMBAT", kb_tactical_keys, R"(PICTURE textures/t_i_rng.bmp
Pirates find you everywhere, even at Earth. Until you can fight, tick Passive Pirates and Passive Aliens under <ESCAPE>,
PREFERENCES: they leave you alone unless you fire at them.

The left mouse button fires your guns. The mark at your target shows whether it is within their range.

<Fire Missile - Magazine 1> launches the lowest missile in magazine 1, and so on up to <Fire Missile - Magazine 5> for
magazine 5. The missile follows the target if the brackets around the target have turned yellow.

The nearest ship may be police. The scanner <Long Range Scanner> shows what each ship does: fire only at PIRACY,
PRIVATEER and whatever begins with A, such as A-RAIDER. Click ACTIVITY to sort by it: by RANGE, the rows change places
under the pointer.

Shields stop only lasers. One missile can make a wreck of a Tern with full shields.

There are several kinds of missile, and their shop <Ordnance> names their kind. Destructive ones harm the hull. EM
Shockwave only drains the shield, and six of your first eight missiles are of that kind. An Anti-Missile costs little
and stops a missile that comes at you, if you launch it early.

The larger your ship, the more repairs cost: one fight can cost more than a whole contract pays. A pirate that you
tow home brings far more than one that you destroy.

The window WEAPON MANAGEMENT shows your magazines and switches kinds of cannons off. Its tab TURRETS sets whom your
turrets fire at. They begin switched off, and spare honest wrecks and the ships of your squadron.

If your ship loses its cockpit or too many engines, it tumbles on. Wait: usually somebody tows you to a station
within ten minutes, free of charge. Or open the galactic map <Galactic Map>, click the star in the middle, which is the
one that you are at, and press <Open Wormhole>. This jump costs no fuel, and you have your controls back. You can fly on
unrepaired, but the next hit makes a wreck of your ship again.)"},

    {"SALVAGE AND MINING", kb_tactical_keys,
     R"(A disabled ship is a prize, worth more than many trips of a trader. <Long Range Scanner> lists it as WRECKAGE.
Stop in front of it, in a Tern at a RANGE of some 200. Lift your nose until the wreck has left the picture below, and
press <Activate Tractor Beam>. Your ship must not be much smaller than the wreck: a fighter can only tow fighters.

Tow it to a space station, stop at a RANGE of some 3,000, and let it go with <Deactivate Tractor Beam> before you
dock. The station takes it in and pays you for ship and cargo, with a reward if the ship was wanted.
Keep away from planets: below an altitude of 10,000 a wreck drags you to the ground, faster than you can climb.

Destroyed ships spill their cargo, and asteroids break into pieces when you shoot at them. A debris collector, sold
with the heavy cannons, pulls in loose pieces ahead of and below your ship by itself. Larger collectors take larger
pieces. Stop at a RANGE of some 400 from a rock of Saturn's ring and fire until your hold is full: that takes seconds.
There is no need to chase the pieces.)"},

    {"CONTRACTS AND RANKS", kb_dock_keys, R"(The Police <Police Contracts> and the Royal Navy <Navy Contracts>
offer contracts on stations and in cities:

 Deliver Documents   fly to a planet and dock there. Only these need no rank.
 Seek & Destroy      stop a wanted ship.
 Rescue Spacecraft   or Rescue Ship from Alien Space: tow a stranded ship to a station. Fighters can rescue only
Fighters.
 Purge System        clear a system of pirates or aliens, with a squadron that you are lent.
 Reconnoitre         visit all planets of a system, or all cities of a planet.

If Earth's station has nothing that suits you, ask at those of Mars, Titan, Ganymede, Triton and Venus.

A jump reaches 8 parsecs, so look at the distance first. The clock runs from the moment you accept, and you can't give a
contract back. <Contracts Window> shows your contracts, and <Message Window> tells you when you are paid.

Wanted and stranded ships are far away: buy Enhanced LR Scanners, and find the ships by their registration.

Success earns points, and points earn ranks. Higher ranks open better contracts. Fail three times in a row and
your employer takes points off.

 Points   Police            Royal Navy
 5        Constable         Able-Spaceman
 15       Sergeant          Midshipman
 30       Inspector         Sub-Lieutenant
 60       Chief Inspector   Lieutenant
 100      Superintendent    Sub-Commander

In a purge the COMMAND CONSOLE of your squadron is on the tactical screen <Tactical Screen>: target a ship, select ships
of the squadron, then click an order. SALVAGE pays: they tow the wreck that you have targeted to a station. ATTACK and
SALVAGE work only if the target is within 20,000 of the ship that gets the order. Aliens count only if the scanner lists
them as A-RAIDER.)"},

    {"CRIME", kb_dock_keys,
     R"(Firing at ships that the law protects is a crime: criminal damage and assault first, then piracy when you disable
them, and murder when you destroy them. A stray shot is forgiven; it takes some damage to be reported.
Disabling one honest ship costs £1,000,700.

Pirates, wanted ships and aliens are fair game, and wanted ships carry a reward. A missile that you launch at one of
them within 10,000 is forgiven, whomever it strikes on its way.

After piracy or murder the Police hunt you, and the Navy helps them. The Police give no contracts to criminals. Pay your
fines in their contracts window <Police Contracts>, and your record is clean again.)"},

    {"EDITOR AND DESIGNERS", kb_main_keys,
     R"(<Star System Editor> opens the galactic map with the editor's window. Click on a star, then on its sun or on
one of its bodies, and choose a page. Description takes a text: click into it and type. APPLY SETTINGS changes the
body, and SAVE keeps the whole system for the next time you jump there. What you haven't saved is lost when
you choose another star there, or jump.

Your systems lie in the folder galaxy/systems. If you delete a file there, its star is as it was from the next start on.
That means: after you have quit the program and started it again.

<Fauna Editor> opens the design screen. Its menu DESIGNERS leads to the title's letters, to this system's
buildings and to the animals. RUN SEQUENCE in the window ANIMATION lets them move. You can change their animations: load
one by its name, fr_leg_walk1 for animations/sdan_fr_leg_walk1.anim. What you save under that name plays from the next
start on. C shows the cylinder window, which draws a profile.

<Spacecraft Editor> opens the ship designer. Choose a type and click GENERATE; change its parts in the windows of the
menus, and press Return to see them. The ship begins with the Tern's speeds: scroll down in the main options to change
them. Give it a name and click SAVE, and it flies in the galaxy from the next start on. M, S and V show the main
options, the details and the views.

<Texture Design Screen> opens the texture designer. 1 to 4 show a layer, and Noise paints it; B blends the layers that
you tick, and APPLY puts them on the sphere. F shows the files, V the views, A all windows and N none. Copy a file from
textures/templates into the folder of textures/planets for your type of planet: from the next start on the star-system
editor offers it to such planets, on the page Texture. For those with ground the first layer must be Terrain.

F7 shows the types of stations, <Flora Editor> the types of trees.

The game goes on while you design. The key of any other screen closes the designer.)"},

    {"SAVED GAMES", kb_main_keys,
     R"(<Save Game> saves the game wherever you are, each time into a new file. It shows nothing when it works,
and the game doesn't save by itself. To load a saved game, press <ESCAPE>, click LOAD GAME, choose a file, and click:

 LOAD     brings back the whole world as it was
 JUMP     brings back your ship, contracts and messages only; you arrive in that star system anew
 ASSETS   lets you keep your present ship, and gives you that game's ranks and the rest of its wealth as cash
 DELETE   moves the file into the RECYCLE BIN. There RESTORE brings it back, and PURGE ALL deletes all for good

Then RESUME continues that game.

After you have changed the bodies or stations of a system with the editor, games that you saved there before need JUMP.

Changed settings are lost when you quit, unless you click SAVE in their window.)"},
};

const int hl_general_page_count = int(std::size(hl_general_pages));
