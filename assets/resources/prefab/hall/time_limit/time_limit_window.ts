import { Prefab } from "#engine/prefab";
import { DESIGN_SIZE, label, node, part } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { ribbon } from "#kit/panels";
import { scrollArea } from "#kit/windows";
import card, { CARD_SIZE } from "./time_limit_item";

const layout = part("Layout", { type: "row", alignX: "left", fits: true });

/** Cards with limited offers in front of the dimmed hall, without a panel. */
export default () =>
  node(
    "time_limit_window",
    { ...DESIGN_SIZE, components: [part("time_limit_window", { itemPre: new Prefab(card()) })] },
    [
      node("window", CARD_SIZE, [scrollArea("list", { ...CARD_SIZE, horizontal: true, layout })]),
      ribbon("ribbon", "i18n_349", { y: 214, width: 460, color: "orange" }),
      roundButton("l", "back", { x: -250, y: -210 }),
      roundButton("r", "next", { x: 250, y: -210 }),
      label("tip:lab", "i18n_350", "brightSmall", { y: -210, width: 380, height: 34 }),
    ],
  );
