import { node, sprite } from "#kit/build";
import { payable, pressable } from "#kit/buttons";
import { halo } from "#kit/gear";
import { TILE_SIZE } from "#kit/items";
import { starMarks } from "./parts";

/** Round button that equips or unequips the mount. Payable, so that a double tap doesn't undo it. */
export const roundIconButton = (name: string, iconName: "plus" | "minus") =>
  sprite(name, `images/kit/${iconName}`, {
    y: -66,
    width: 48,
    height: 48,
    components: [payable(0.9)],
  });

export default () =>
  node("personal_mount_equip_item", TILE_SIZE, [
    { ...halo("select"), name: "select" },
    sprite("quality", "", TILE_SIZE),
    sprite("icon", "", { y: 4, width: 78, height: 78 }),
    sprite("type", "", { x: 36, y: 36, width: 40, height: 40 }),
    starMarks("stars", { y: -32, size: 20 }),
    sprite("lock", "images/icon/lock", { width: 56, height: 56 }),
    node("btn", { ...TILE_SIZE, components: [pressable()] }),
    roundIconButton("add", "plus"),
    roundIconButton("sub", "minus"),
  ]);
