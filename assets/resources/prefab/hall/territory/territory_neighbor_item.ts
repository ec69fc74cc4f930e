import { label, node, part, sprite } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { plate, row } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { DISHES } from "./territory_parts";

export const ROW = { width: 620, height: 128 };
const RANK = { width: 62, height: 62 };
const MIDDLE = { width: 392, height: 116 };

/** A player in the list of camps to visit. */
export default () =>
  node("territory_neighbor_item", ROW, [
    row("back", ROW),
    node(
      "layout",
      {
        x: -78,
        ...ROW,
        width: ROW.width - 172,
        components: [part("Layout", { type: "row", alignX: "left" })],
      },
      [
        node("left", { ...RANK, height: ROW.height }, [
          ...[1, 2, 3].map((rank) => sprite(`rank_${rank}`, `images/icon/rank_${rank}`, { x: 4, ...RANK })),
          plate("rank_4", { x: 4, width: 52, height: 44 }, [
            label("rank:lab", "", outlined(24), { width: 46, height: 34 }),
          ]),
        ]),
        node("middle", MIDDLE, [
          node("btn", { right: 0, width: MIDDLE.width - 100, height: 112, components: [pressable(1)] }),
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
          ...DISHES.map((path, index) =>
            sprite(`icon_meat_${index + 1}`, path, { left: 238, y: -20, width: 76, height: 54 }),
          ),
          sprite("state", "images/icon/clock", { left: 292, y: -38, width: 34, height: 34 }),
          sprite("spcrop:spr", "", { left: 326, y: -20, width: 62, height: 62 }),
        ]),
      ],
    ),
    button("btn_go", "green", "i18n_440", { right: 14, width: 146, height: 74, size: 28 }),
  ]);
