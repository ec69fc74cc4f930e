import type { NodeData } from "#engine/prefab";
import { label, type NodeOptions, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge } from "#kit/panels";
import { outlined } from "#kit/text";

const BUTTON_SIZE = { width: 158, height: 160 };

/** Button that opens the mine. In the prefab of the player's camp, its node is called "mine". */
export const mineEntrance = (name: string, { components = [], ...nodeOptions }: NodeOptions = {}): NodeData =>
  node(name, { ...BUTTON_SIZE, ...nodeOptions, components: [part("mine_entrance"), ...components] }, [
    node("mine:but", { ...BUTTON_SIZE, components: [pressable(0.96)] }, [
      sprite("picture", "images/territory/mine", { y: 14, width: 154, height: 130 }),
      sprite("cart", "images/icon/mine", { x: 6, y: -20, width: 60, height: 60 }),
    ]),
    node("title", { y: -60, width: 120, height: 32 }, [
      label("name:lab", "i18n_154", outlined(22), { width: 120, height: 30 }),
      badge("redpoint", { x: 56, y: 116, width: 34, height: 34, active: false }),
    ]),
    sprite("icon:spr", "", { x: 44, y: -36, width: 34, height: 34 }),
    label("num:lab", "", outlined(20), { x: 66, y: -48, width: 56, height: 26 }),
  ]);

export default () => mineEntrance("mine_entrance");
