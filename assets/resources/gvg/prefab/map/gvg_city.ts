import { bar } from "#kit/bars";
import { label, nineSlice, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { plate } from "#kit/panels";
import { outlined } from "#kit/text";

const MAP_FOLDER = "gvg/images/map/";

/** Number of armies in the city, on the color of their side. */
const armyCount = (name: string, color: "blue" | "red", x: number) =>
  nineSlice(name, `images/kit/fill_${color}`, { x, y: 14, width: 62, height: 32, active: false }, [
    sprite("icon", "images/icon/weapon", { x: -14, width: 24, height: 24 }),
    label("count:lab", "", outlined(22), { x: 13, width: 30, height: 28 }),
  ]);

/** A city on the map of the guild war. Its gate is at the center of its tile. */
export default () =>
  node("gvg_city", { width: 170, height: 190, anchorY: 0.42, components: [pressable(1)] }, [
    sprite("ring:spr", `${MAP_FOLDER}ring`, { y: -12, width: 212, height: 128 }),
    sprite("building:spr", `${MAP_FOLDER}build_1`, { y: -16, anchorY: 0.12 }),
    sprite("banner:spr", `${MAP_FOLDER}flag_pole`, {
      x: 66,
      y: -14,
      anchorX: 0.26,
      anchorY: 0.08,
      scale: 0.56,
    }),
    sprite("swords", `${MAP_FOLDER}crossed_swords`, { y: 44, width: 84, height: 76, active: false }),
    { ...bar("hp", { y: 96, width: 110, height: 22, color: "green", progress: 1 }), active: false },
    // The city's sign grows when the map is zoomed out, so that it stays readable.
    node("info", { y: -44, width: 170, height: 92, anchorY: 0.65 }, [
      sprite("home", "images/icon/hall", { x: -92, y: -18, width: 44, height: 44, active: false }),
      armyCount("own", "blue", -36),
      armyCount("others", "red", 36),
      plate("plate", { y: -18, width: 156, height: 36 }, [
        label("name:lab", "", outlined(22), { y: 1, width: 140, height: 30 }),
      ]),
      label("guild:lab", "", outlined(19), { y: -46, width: 170, height: 26 }),
    ]),
  ]);
