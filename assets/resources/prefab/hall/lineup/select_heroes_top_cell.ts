import { KIT_FOLDER, label, nineSlice, node, skeleton, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { card } from "#kit/panels";
import { outlined } from "#kit/text";

export const SLOT_SIZE = { width: 212, height: 176 };

/**
 * A line-up slot. The `text` on the plate at its bottom is the kind of slot (fighter or supporter), or its
 * number in a race.
 */
export function lineupSlot(name: string, plateImage: string, text: string, fontSize = 22) {
  return node(name, { ...SLOT_SIZE, components: [pressable(0.96)] }, [
    card("board", { ...SLOT_SIZE, opacity: 225 }),
    sprite("plus", `${KIT_FOLDER}plus`, { y: 14, width: 56, height: 56 }),
    skeleton("wing:ske", "", { y: -46, scale: 0.78 }),
    skeleton("role:ske", "", { y: -46, scale: 0.78 }),
    nineSlice("plate", plateImage, { bottom: 2, width: 128, height: 40 }, [
      label("text:lab", text, outlined(fontSize), { y: 1, width: 108, height: 38 }),
    ]),
    sprite("lock", "images/icon/lock", { y: 14, width: 72, height: 72, active: false }),
    sprite("captain", "images/icon/crown", { left: 6, top: 4, width: 52, height: 52, active: false }, [
      label("text:lab", "i18n_411", outlined(fontSize - 4), { x: 6, y: -34, width: 68, height: 24 }),
    ]),
  ]);
}

export default () => lineupSlot("select_heroes_top_cell", "images/hall/role/role_pos_bg0", "i18n_5");
