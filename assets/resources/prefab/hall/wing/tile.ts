import { label, nineSlice, node, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge } from "#kit/panels";
import { outlined } from "#kit/text";

export const CARD_SIZE = { width: 146, height: 173 };

/** A pair of wings on its card, for "personal_wing_item" and similar components to fill. */
export const wingCard = (name: string) =>
  node(name, CARD_SIZE, [
    nineSlice("select", "images/kit/chosen", { width: CARD_SIZE.width + 14, height: CARD_SIZE.height + 14 }),
    sprite("quality", "images/hall/wing/quality_1", CARD_SIZE),
    sprite("light", "", { y: 20, width: 116, height: 116 }),
    sprite("icon", "", { y: 24, width: 108, height: 108 }),
    nineSlice("mask", "images/kit/dark", { y: 19, width: CARD_SIZE.width - 28, height: 116, opacity: 120 }),
    label("state:lab", "", outlined(20), { y: 44, width: 116, height: 30 }),
    nineSlice("debris", "images/kit/level_tag", { y: -24, width: 92, height: 34 }, [
      label("num:lab", "", outlined(19), { width: 82, height: 26 }),
    ]),
    label("name:lab", "", outlined(20), { y: -58, width: 138, height: 28 }),
    label("level:lab", "", outlined(20), { x: -26, y: -26, width: 76, height: 28 }),
    node("wearer", { x: 46, y: -22, width: 46, height: 46 }, [
      sprite("back", "images/kit/round_green", { width: 46, height: 46 }),
      sprite("icon", "", { width: 38, height: 38 }),
    ]),
    nineSlice("senior", "images/kit/badge", { x: 14, y: 80, width: 100, height: 32 }, [
      label("text", "i18n_8001792", outlined(18), { y: 1, width: 88, height: 26 }),
    ]),
    badge("redpoint", { right: -4, top: -4, width: 36, height: 36 }),
    node("btn", { ...CARD_SIZE, components: [pressable()] }),
  ]);
