import { label, node, part, sprite } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { plate, row } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { DISH_IMAGES } from "./territory_parts";

export const ROW_SIZE = { width: 620, height: 128 };
const RANK_SIZE = { width: 62, height: 62 };
const MIDDLE_SIZE = { width: 392, height: 116 };

/** A player in the list of camps to visit. */
export default () =>
  node("territory_neighbor_item", ROW_SIZE, [
    row("back", ROW_SIZE),
    node(
      "layout",
      {
        x: -78,
        ...ROW_SIZE,
        width: ROW_SIZE.width - 172,
        components: [part("Layout", { type: "row", alignX: "left" })],
      },
      [
        node("left", { ...RANK_SIZE, height: ROW_SIZE.height }, [
          ...[1, 2, 3].map((rank) =>
            sprite(`rank_${rank}`, `images/icon/rank_${rank}`, { x: 4, ...RANK_SIZE }),
          ),
          plate("rank_4", { x: 4, width: 52, height: 44 }, [
            label("rank:lab", "", outlined(24), { width: 46, height: 34 }),
          ]),
        ]),
        node("middle", MIDDLE_SIZE, [
          node("btn", { right: 0, width: MIDDLE_SIZE.width - 100, height: 112, components: [pressable(1)] }),
          node("icon:spr", { left: 8, width: 92, height: 92, components: [part("Sprite")] }),
          node("icon_other_m", { left: 66, bottom: 4, width: 44, height: 44 }, [
            sprite("disc", "images/kit/round_purple", { width: 52, height: 52 }),
            node("mask", { width: 44, height: 44 }, [
              node("m_icon:spr", { width: 44, height: 44, components: [part("Sprite")] }),
            ]),
          ]),
          label("n_name:lab", "", textStyles.strong, { left: 116, y: 32, width: 268, height: 36 }),
          sprite("power", "images/icon/weapon", { left: 116, y: -18, width: 34, height: 34 }),
          label("fp:lab", "", textStyles.quiet, { left: 154, y: -18, width: 82, height: 32 }),
          ...DISH_IMAGES.map((path, index) =>
            sprite(`icon_meat_${index + 1}`, path, { left: 238, y: -20, width: 76, height: 54 }),
          ),
          sprite("state", "images/icon/clock", { left: 292, y: -38, width: 34, height: 34 }),
          sprite("spcrop:spr", "", { left: 326, y: -20, width: 62, height: 62 }),
        ]),
      ],
    ),
    button("btn_go", "green", "i18n_440", { right: 14, width: 146, height: 74, size: 28 }),
  ]);
