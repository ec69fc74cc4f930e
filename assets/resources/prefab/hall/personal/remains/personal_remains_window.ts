import { label, nineSlice, node, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { outlined } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 656;
const HEIGHT = 780;
const TILE_SIZE = { width: 116, height: 144 };

const relicTile = (index: number) =>
  node(`tile${index + 1}`, { ...TILE_SIZE, x: (index - 1.5) * 124, y: 250, components: [pressable()] }, [
    nineSlice("chosen", "images/kit/chosen", { y: 14, width: 126, height: 126 }),
    inner("back", { y: 14, width: 112, height: 112 }),
    sprite("icon:spr", "", { y: 14, width: 88, height: 88 }),
    sprite("worn", "images/icon/check", { x: 40, y: 54, width: 36, height: 36 }),
    label("level:lab", "", outlined(20), { y: -56, width: 112 }),
  ]);

const board = row("board", { y: -26, width: 600, height: 350 }, [
  inner("back", { x: -200, y: 76, width: 160, height: 160, tone: "sky" }),
  sprite("icon:spr", "", { x: -200, y: 76, width: 130, height: 130 }),
  label("name:lab", "", "heading", { left: 200, y: 136, width: 380 }),
  label("level:lab", "", "quiet", { left: 200, y: 98, width: 380 }),
  label("effect:lab", "", "text", { left: 200, y: 30, width: 380, height: 92, alignY: "top" }),
  label("bonus:lab", "i18n_80", "strong", { y: -56, width: 540, align: "left" }),
  label("attack:lab", "", "gain", { left: 30, y: -110, width: 260 }),
  label("health:lab", "", "gain", { left: 310, y: -110, width: 260 }),
]);

export default () =>
  popUp("personal_remains_window", "i18n_31", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    ...[0, 1, 2, 3].map(relicTile),
    roundButton("btn_prev", "back", { x: -282, y: 264, width: 50 }),
    roundButton("btn_next", "next", { x: 282, y: 264, width: 50 }),
    board,
    label("state:lab", "", "strong", { x: 130, y: -296, width: 300 }),
    button("btn_equip", "blue", "i18n_63", { x: -180, y: -296, width: 220, height: 104, size: 34 }),
    button("btn_upgrade", "green", "i18n_21", {
      x: 120,
      y: -296,
      width: 340,
      height: 108,
      size: 34,
      cost: { icon: "", text: "" },
    }),
  ]);
