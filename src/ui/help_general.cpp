// help_general.cpp: the texts of the help screen.
#include <iterator>

#include "ui/help_local.h"

const HLT_page hl_general_pages[] = {
    {"FIRST STEPS", kb_tactical_keys,
     R"(You begin docked at a space station of our sun, in a small ship, with £10,000. The rings of
Saturn bring the first money, without a fight.

 1  <ESCAPE>, PREFERENCES: tick Passive Aliens and Passive Pirates, and nobody attacks you first. SAVE keeps it.

 2  <Undock or Takeoff> launches your ship. It is yours when the station stops shrinking: the mouse steers it, and
<Accelerate> and <Decelerate> change its speed.

 3  <Solar System Map> opens the map. Double-click Saturn, click Stations, then AUTO PILOT TO SPACE STATION.
<Solar System Map> brings you back to your ship.

 4  The autopilot leaves you flying towards the station. At a RANGE of 3,500 press <Dock or Land>, once.

 5  Buy a DEBRIS COLLECTOR C-2 <Heavy Cannons>, and have it fitted in place of your plasma cannon <Weapon Fitters>.

 6  Launch. Hold <Select Nearest> and press <Target Planet>, then <Engage/ Disengage Autopilot>: it flies you into the
ring. Stop with <Decelerate>. <Select Nearest> with <Target Asteroid> targets a rock.

 7  Stop about 500 from the rock and hold the left mouse button. The collector pulls in the pieces, until your hold is
full.

 8  <Select Nearest> with <Target Space Station> and the autopilot take you back. Sell the ore at the
stock exchange <Stock Exchange>.

<Help Menus> brings this help on every screen. <Pause Game> stops the world. <Save Game> saves it, and LOAD GAME in the
options <ESCAPE> brings it back.)"},

    {"WINDOWS", kb_main_keys,
     R"(Drag a window by its caption, and its lower right corner to change its size. The
arrow in the caption rolls it up to a small bar, and the cross or its key closes it. The key, or the bar at the
top of the screen, brings it back.

Values with three arrows on either side change by 1, 10 or 100 steps. Keep the button down and they run on.

A click into a text field lets you type. It then takes every key until you press Return, Escape or the F key
that saves the game, or click elsewhere.

In flight the mouse steers your ship. Hold its right button or <Suppress Mouse as Ship control> to use it for the
windows. The wheel scrolls lists and texts.

Colours, text and time-outs of the windows are yours to change: <ESCAPE>, WINDOWS.)"},

    {"KEYS: EVERYWHERE", kb_main_keys,
     R"(The F keys change the screen. Most bring you back when pressed again.

@MAIN CONTROLS

F7 opens the station designer, and <ESCAPE> the options. Hold <Show Labels> on a map to see the names.

The keys in the lists of these pages can be changed: <ESCAPE>, KEYBOARD MAPPINGS. Two commands on one key are
marked there as a CLASH.)"},

    {"KEYS: FLIGHT", kb_tactical_keys, R"(@MAIN/ TACTICAL

The left mouse button fires your guns, the right one frees the mouse, and the wheel looks aside.)"},

    {"KEYS: MAPS", kb_galaxy_keys,
     R"(On both maps the middle mouse button turns the view, the wheel zooms, and the right
button lets go of what you have chosen.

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

After a launch the ship is yours once it has backed out and the station no longer shrinks.

The INSTRUMENTS show your velocity and, below 10,000, your altitude, and the state of shields, engines and wings.
CRITICAL is that of the worst part of your hull.

<Tactical Screen> shows your ship from outside. There the middle button turns the view and the wheel zooms. Click on a
ship or on debris to make it your target. Only a joystick steers there.

A joystick's third axis is taken as its twist and the fourth as its throttle; of only three, the third is the
throttle.)"},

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
     R"(Near a space station <Dock or Land> asks for a bay. Press it once: a velocity of 0.0 means that you are being
taken in. At all stations of our sun it works from a RANGE of 3,500 down to 2,600. The TARGET window shows that.
Farther away or nearer you are refused.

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
name or number: type it in place of the last one. Some stars share a name, so for a contract type the number that it
tells, such as Hi104214.

<Open Wormhole> takes you to the star that you have chosen. You must be in space, not docked or landed.

 -  A wormhole reaches at most 8 parsecs.
 -  It burns Deuterium from your hold: about 2 tons a parsec in your first ship, more in larger ones. Hold
<Show Fuel Range> to see how far yours will take you.

Buy enough for the way back. Outside settled space no star sells any.)"},

    {"EDITOR AND DESIGNERS", kb_main_keys,
     R"(<Star System Editor> opens the galactic map with the editor's window. Click on a star, then on its sun or on
one of its bodies, and choose a page. Description takes a text: click into it and type. APPLY SETTINGS changes the
body, and SAVE keeps the whole system: you find it so when you next jump there. What you haven't saved is lost when
you choose another star there, or jump.

Your systems lie in the folder galaxy/systems. Delete a file there, and from the next start on its star is as it was.

<Fauna Editor> opens the design screen. Its menu DESIGNERS leads to the title's letters, to this system's
buildings and to the animals, whose animations you can change: load one by its name, fr_leg_walk1 for
animations/sdan_fr_leg_walk1.anim. What you save under that name plays from the next start on. C shows the cylinder
window, which draws a profile.

<Spacecraft Editor> opens the ship designer. Choose a type and click GENERATE; change its parts in the windows of the
menus, and press Return to see them. It begins with the Tern's speeds: scroll the main options down to change them.
Give it a name, and SAVE: from the next start on it flies in the galaxy. M, S and V show the main options, the details
and the views.

<Texture Design Screen> opens the texture designer. 1 to 4 show a layer, and Noise paints it; B blends the layers that
you tick, and APPLY puts them on the sphere. F shows the files, V the views, A all windows and N none. Copy a file from
textures/templates into the folder of textures/planets for your type of planet: from the next start on the star-system
editor offers it to such planets, on the page Texture. For those with ground the first layer must be Terrain.

F7 shows the types of stations, <Flora Editor> those of trees.

The world goes on while you design. The key of any screen leads out again.)"},

    {"TRADING", kb_dock_keys,
     R"(At the STOCK EXCHANGE <Stock Exchange> the arrows on the left sell, and those on the
right buy: 1, 10 or 100 units at a time. HOLD is what your ship carries.

You buy and sell at the same price. The profit lies in the difference between two places: buy where there is
plenty, and sell where there is need. Markets change while you are away, and other traders work them too.

Precious Metals from Earth's station sell well at Luna's.

A Trading Computer lists prices on the maps: those of a planet's cities or, where there are none, of its station.
The station of a planet with cities is a tenth dearer in what the planet has to spare, and a tenth cheaper in all else.
On the solar map <Solar System Map> the tab Stations tells its own prices.

Pirates hunt traders, also at Earth, and one repair costs more than dozens of trips bring: see COMBAT.

Watch FREE HOLD CAPACITY. With too much on board you can't undock.

Keep some Deuterium. It is your fuel for wormholes.)"},

    {"SHIP AND EQUIPMENT", kb_dock_keys,
     R"(WORKSHOP <Workshop>: repairs what was damaged, all of it or only the parts
that you tick. A part that hangs on a lost one needs that one ticked, too. Cannons that were shot off are gone: buy new
ones.

SHIPYARD <Shipyard>: ships for sale. Your own is taken in part exchange. The new one has no guns: yours lie in the
hold then.

EQUIPMENT <Equipment>: you begin with two shield units. More of them stop more lasers, but no other weapon.

 Enhanced SR Scanners   show who is attacking you
 Enhanced LR Scanners   see ships at any distance
 Signal Interpreter     tells what other ships carry
 Tracking Computer      marks your target ship on the solar map
 Trading Computer       shows this system's prices on the maps;
the enhanced one those of others too
 Afterburner            more speed while you hold <Afterburner> and <Accelerate>
 Trajectory Computer    shows where to aim at a moving ship
 Observation Camera     <Toggle Observation Camera> shows your ship in a window
 Debris Analyser        lists debris in the scanner
 Asteroid Analyser      lists asteroids in the scanner

Cannons and missiles that you buy lie in your hold at first. The WEAPON FITTERS <Weapon Fitters> mount the
cannons, and the MISSILE LOADERS <Missile Loaders> fill your magazines.)"},

    {"TARGETS AND SCANNERS", kb_tactical_keys, R"(PICTURE textures/radar.bmp
With <Select Nearest> held these keys target the nearest of their kind, without it the next one.

 Space station          <Target Space Station>
 Ship                   <Target Spacecraft>
 Debris                 <Target Debris>
 Asteroid               <Target Asteroid>
 Planet or moon         <Target Planet>
 City or town           <Target City>, of the planet that you are near

With the right mouse button held, a click on a ship or on debris does it too.

An arrowhead near your sight points towards the target, and brackets close in on it when it is in view.

The radar shows what is around you. LONG RANGE SCANNERS <Long Range Scanner> list the ships within their reach by
range, activity or type, and find one by its registration. A click on a row makes that ship your target.
<Target Spacecraft Status> looks at the ship that you have targeted, <Spacecraft Status> at your own.)"},

    {"COMBAT", kb_tactical_keys, R"(PICTURE textures/t_i_rng.bmp
Pirates find you everywhere, also at Earth. Until you can fight, tick Passive Pirates and Passive Aliens under <ESCAPE>,
PREFERENCES: they leave you alone unless you fire at them.

The left mouse button fires your guns. The mark at your target tells whether it is within their range.

<Fire Missile - Magazine 1> to <Fire Missile - Magazine 5> launch a missile from that magazine, the lowest in its list.
It follows the ship that you have targeted if the brackets have closed on it and turned yellow.

The nearest ship may be police. <Long Range Scanner> tells what each one does: fire at PIRACY, PRIVATEER and whatever
begins with A, such as A-RAIDER. Sort its list by ACTIVITY: by range, the rows change places under the pointer.

Shields stop lasers. Missiles and all other shots go through them, and one missile can make a wreck of a small ship.

There are several kinds of missile, and their shop <Ordnance> tells which is which. Destructive ones harm the hull. EM
Shockwave drains the shield alone, and six of the eight that you begin with are of that kind. An Anti-Missile costs
little and stops one that comes at you, if you launch it while that is still far away.

Repairs cost the more, the larger your ship is: one fight can cost more than a whole contract pays. A pirate that you
tow home brings far more than one that you destroy.

In WEAPON MANAGEMENT you look into your magazines, switch kinds of cannons off, and tell your turrets whom to fire at.
They begin switched off, and spare honest wrecks and the ships that you lead.

If your ship loses its cockpit or too many engines, it tumbles on. Mostly somebody tows you in within ten
minutes, for nothing. Or choose the star that you are at in the middle of the galactic map <Galactic Map>, and press
<Open Wormhole>: that costs no fuel and gives you the ship back. You can fly it on unrepaired, but the next hit makes
a wreck of it again.)"},

    {"SALVAGE AND MINING", kb_tactical_keys,
     R"(A disabled ship is a prize, worth more than many trips of a trader. <Long Range Scanner> lists it as WRECKAGE.
Fly slowly over it, and press <Activate Tractor Beam> while it lies close below your ship. Yours must not be much
smaller: a fighter can only tow fighters.

Tow it to a space station, stop at a RANGE of some 3,000, and let it go with <Deactivate Tractor Beam> before you
dock. The station takes it in and pays you for ship and cargo, with a reward if the ship was wanted.
Keep away from planets: below an altitude of 10,000 it drags you to the ground, faster than you can climb.

Destroyed ships spill their cargo, and asteroids break into pieces when you shoot at them. A debris collector, sold
with the heavy cannons, pulls in loose pieces ahead of and below your ship by itself. Larger collectors take larger
pieces. Stop at a RANGE of some 400 from a rock of Saturn's ring and fire until your hold is full: that takes seconds.
There is no need to chase the pieces.)"},

    {"CONTRACTS AND RANKS", kb_dock_keys, R"(The Police <Police Contracts> and the Royal Navy <Navy Contracts>
offer contracts on stations and in cities. You may be asked to stop a wanted ship, to clear a system of pirates or
aliens, to bring home a stranded ship, to deliver documents or to explore.

Your accepted contracts stand under <Contracts Window>. The clock runs from the moment you accept, and you can't give
a contract back. That you were paid is told under <Message Window>.

A jump reaches 8 parsecs, so look at the distance first. Wanted and stranded ships are far away: buy Enhanced LR
Scanners, and find them by their registration. In a fighter rescue only a Fighter.

Success earns points, and points earn ranks. Higher ranks open better contracts. Fail three times in a row and
your employer takes points off.

 Points   Police            Royal Navy
 5        Constable         Able-Spaceman
 15       Sergeant          Midshipman
 30       Inspector         Sub-Lieutenant
 60       Chief Inspector   Lieutenant
 100      Superintendent    Sub-Commander

To clear a system you are lent a squadron. Its COMMAND CONSOLE is on the tactical screen
<Tactical Screen>: select ships, then give them an order. SALVAGE has them tow the wreck that you have targeted
to a station, which pays you. Of aliens only those count that the scanner lists as A-RAIDER.)"},

    {"CRIME", kb_dock_keys,
     R"(Firing at ships that the law protects is a crime: criminal damage and assault first, then piracy when you disable
them, and murder when you destroy them. A stray shot is forgiven; it takes some damage to be reported.
Disabling one honest ship costs £1,000,700.

Pirates, wanted ships and aliens are fair game, and wanted ships carry a reward. A missile that you launch at one of
them within 10,000 is forgiven, whomever it strikes on its way.

After piracy or murder the Police hunt you, and the Navy helps them. The Police gives no contracts to criminals. Pay your
fines in their contracts window <Police Contracts>, and your record is clean again.)"},

    {"SAVED GAMES", kb_main_keys,
     R"(<Save Game> saves the game wherever you are, each time into a new file. It shows nothing when it has worked.
The game doesn't save by itself while you play. Under <ESCAPE>, LOAD GAME choose a file and click:

 LOAD     brings back the whole world as it was
 JUMP     brings back your ship, contracts and messages only; you arrive in that star system anew
 ASSETS   lets you keep your present ship, and gives you that game's ranks and the rest of its wealth as cash
 DELETE   moves the file into the RECYCLE BIN. There RESTORE brings it back, and PURGE ALL deletes all for good

Then RESUME takes you into the game.

After you have changed the bodies or stations of a system with the editor, games that you saved there before need JUMP.

Settings hold until you quit. SAVE in their window keeps them.)"},
};

const int hl_general_page_count = int(std::size(hl_general_pages));
