import { label, node, sprite } from "#kit/build";
import { outlined } from "#kit/text";

const MAP_FOLDER = "gvg/images/map/";

export const army = node("gvg_army", { width: 120, height: 80 }, [
  sprite("banner:spr", `${MAP_FOLDER}banner_red`, {
    x: -34,
    y: -8,
    anchorX: 0.26,
    anchorY: 0.08,
    scale: 0.42,
  }),
  sprite("troop:spr", `${MAP_FOLDER}troop`, { width: 118, height: 70, anchorY: 0.2 }),
]);

/** Name of an army's owner, shown below the army. */
export const nameTag = node("gvg_army_sign", { width: 140, height: 26 }, [
  label("name:lab", "", outlined(19), { y: -32, width: 140, height: 26 }),
]);
