import type { NodeData } from "#engine/prefab";
import { label, type NodeOptions, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge, plate } from "#kit/panels";

/** The way into the mine, for the page of the player's land: its node is "mine" there. */
export const mineEntrance = (name: string, options: NodeOptions = {}): NodeData =>
  node(name, { width: 200, height: 190, ...options, components: [part("mine_entrance")] }, [
    node("mine:but", { width: 200, height: 190, components: [pressable(0.96)] }, [
      sprite("disc", "images/kit/round_orange", { top: 0, width: 124, height: 124 }),
      sprite("picture", "images/icon/mine", { top: 8, width: 104, height: 104 }),
    ]),
    plate("title", { y: -52, width: 190, height: 48 }, [
      label("name:lab", "i18n_154", "button", { width: 166, height: 44 }),
      badge("redpoint", { x: 58, y: 118, width: 42, height: 42, active: false }),
    ]),
    sprite("icon:spr", "", { x: -28, y: -94, width: 44, height: 44 }),
    label("num:lab", "", "button", { x: 28, y: -94, width: 68, height: 42 }),
  ]);

export default () => mineEntrance("mine_entrance");
