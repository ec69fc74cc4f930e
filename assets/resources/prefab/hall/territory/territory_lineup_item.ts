import { label, nineSlice, node, skeleton, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { card, inner } from "#kit/panels";
import { outlined } from "#kit/text";

export const SLOT_SIZE = { width: 108, height: 132 };
const FRAME_OPTIONS = { ...SLOT_SIZE, opacity: 225 };
const PLATE_OPTIONS = { bottom: 0, width: 102, height: 32 };

/** A slot in a line-up for fights in camps. */
export default () =>
  node("territory_lineup_item", SLOT_SIZE, [
    card("f_main", FRAME_OPTIONS),
    inner("f_aid", { tone: "sky", ...FRAME_OPTIONS, active: false }),
    skeleton("wing:ske", "", { y: 0, scale: 0.5 }),
    skeleton("spine:ske", "", { y: -32, scale: 0.5 }),
    nineSlice("txt_bg_main", "images/hall/role/role_pos_bg0", PLATE_OPTIONS),
    nineSlice("txt_bg_aid", "images/hall/role/role_pos_bg1", { ...PLATE_OPTIONS, active: false }),
    label("des:lab", "i18n_5", outlined(18), { bottom: 3, width: 94, height: 26 }),
    sprite("lock", "images/icon/lock", { y: 14, width: 56, height: 56, active: false }),
    node("click", { ...SLOT_SIZE, components: [pressable(1)] }),
  ]);
