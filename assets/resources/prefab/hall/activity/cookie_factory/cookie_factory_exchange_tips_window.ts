import { label, node, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { TILE_SIZE } from "#kit/items";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const PANEL_SIZE = { width: 600, height: 540 };

const stepButton = (text: string, index: number) =>
  button(`step${index + 1}`, "blue", text, {
    x: [-226, -134, 134, 226][index],
    y: -42,
    width: 84,
    height: 76,
    size: 30,
  });

export default () =>
  popUp("cookie_factory_exchange_tips_window", "i18n_219", { ...PANEL_SIZE, ribbon: "orange" }, [
    inner("board", { top: 66, width: PANEL_SIZE.width - 56, height: 186, tone: "sand" }),
    sprite("rays", "images/common/glow", { y: 128, width: 190, height: 190 }),
    node("reward", { y: 128, ...TILE_SIZE }),
    label("name:lab", "", "strong", { y: 42, width: 500, height: 36 }),
    ...["-10", "-", "+", "+10"].map(stepButton),
    label("count:lab", "1", "heading", { y: -42, width: 150, height: 50 }),
    button("sure:but", "green", "i18n_27", {
      bottom: 36,
      width: 340,
      height: 108,
      size: 32,
      cost: { icon: "images/item/item_11021011", text: "0" },
    }),
  ]);
