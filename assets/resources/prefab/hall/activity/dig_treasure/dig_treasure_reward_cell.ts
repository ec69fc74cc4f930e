import { node, richText, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge } from "#kit/panels";
import { outlined } from "#kit/text";

const CHEST_AREA = { y: 10, width: 84, height: 84 };

/** The chest for a layer of the dig. */
export default () =>
  node("dig_treasure_reward_cell", { width: 96, height: 104 }, [
    node("root", { width: 96, height: 104 }, [
      sprite("box", "", { ...CHEST_AREA, components: [pressable()] }),
      sprite("mask", "", { ...CHEST_AREA, color: "#3b2418", opacity: 150 }),
      sprite("lock", "images/icon/lock", { x: 26, y: -4, width: 38, height: 38 }),
      sprite("receive", "images/kit/check", { y: 10, width: 56, height: 56 }),
      badge("red", { x: 32, y: 40, width: 32, height: 32 }),
      node("level", { y: -42, width: 110, height: 30 }, [richText("text:ric", outlined(21))]),
    ]),
  ]);
