import { node, part } from "#kit/build";
import { badgedButton } from "#kit/buttons";
import { featureButton } from "#kit/feature_buttons";
import { slotRow, wornButton, wornPage } from "#kit/gear";

const slotNames = [1, 2, 3, 4, 5].map((slot) => `battle_item${slot}`);

const bondsButton = featureButton("bonds", "images/icon/fetters", "i18n_65", {
  x: 286,
  top: 70,
  pinned: true,
  color: "orange",
  components: [part("partner_type_com")],
});

const page = wornPage(
  "bg_node",
  "i18n_351",
  [slotRow("battle_content", slotNames, { x: -42 }), bondsButton],
  [
    badgedButton("btn_enhance", "green", "i18n_98", wornButton(-1)),
    badgedButton("btn_onekey", "blue", "i18n_8000274", wornButton(1)),
  ],
  "partner_cell",
);

/** The pets, as a page of the personal screen. */
export default () =>
  node("partner_view", { width: page.width, height: page.height, components: page.components }, [page]);
