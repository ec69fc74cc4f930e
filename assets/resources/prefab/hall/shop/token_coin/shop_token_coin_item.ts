import { label, node, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { card, inner } from "#kit/panels";

const WIDTH = 168;

export default () =>
  card("shop_token_coin_item", { width: WIDTH, height: 430 }, [
    sprite("rays", "images/kit/rays", { y: 88, width: 160, height: 160, opacity: 140 }),
    label("name:lab", "", "strong", { top: 8, width: WIDTH - 20, height: 60 }),
    sprite("picture:spr", "", { y: 88, width: 150, height: 120 }),
    label("amount:lab", "", "bright", { y: 8, width: WIDTH - 20, height: 36 }),
    node("bonus", { y: -66, width: WIDTH - 20, height: 84 }, [
      inner("plate", { tone: "peach", width: WIDTH - 20, height: 84 }),
      label("first", "i18n_31120003", "label", { y: 22, width: WIDTH - 36, height: 28 }),
      sprite("icon:spr", "", { x: -48, y: -14, width: 42, height: 42 }),
      label("count:lab", "", "gain", { x: 20, y: -14, width: 86, height: 32 }),
    ]),
    button("buy:but", "orange", "$0.99", { bottom: 16, width: WIDTH - 20, height: 80, size: 28 }),
  ]);
