import { Prefab } from "#engine/prefab";
import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { ribbon } from "#kit/panels";
import { cardFace } from "./linkage_card_cell_item";

const firework = (name: string, x: number) => node(name, { x, y: 300, components: [part("gravity_comp")] });

/** Shows the cards that the player has drawn or received, with rays of light but without a panel. */
export default () =>
  node(
    "linkage_card_reward_show_window",
    {
      ...DESIGN_SIZE,
      components: [
        part("linkage_card_reward_show_window", { linkage_card_cell_item: new Prefab(cardFace()) }),
      ],
    },
    [
      node("windowNode", { width: 720, height: 1000 }, [
        sprite("light", "images/common/glow", {
          width: 1180,
          height: 1180,
          color: palette.yellow,
          opacity: 115,
        }),
        firework("left_yanhua", -250),
        firework("right_yanhua", 250),
        ribbon("ribbon", "i18n_123", { y: 390, width: 460, color: "purple" }),
        node("content", { y: 20, width: 480, height: 560 }),
        label("des:lab", "", "bright", { y: -330, width: 620, height: 80, lineHeight: 36 }),
        button("btn_ok", "green", "i18n_27", { y: -430, width: 260 }),
      ]),
    ],
  );
