import { type NodeData, ref } from "#engine/prefab";
import { label, nineSlice, node, part, sprite } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { TILE_SIZE } from "#kit/items";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 600;
const HEIGHT = 560;

const step = (name: string, picture: "minus" | "plus", x: number) =>
  roundButton(name, picture, { x, y: -58, width: 60, components: [part("touch_count_node")] });

/** A window in which the player chooses how many items to exchange or buy. `extra` nodes are on its panel. */
export const exchangeWindow = (name: string, extra: NodeData[] = []) =>
  popUp(name, "i18n_31070001", { width: WIDTH, height: HEIGHT }, [
    inner("board", { top: 70, width: WIDTH - 56, height: 168 }),
    node("cost", { x: -150, y: 126, ...TILE_SIZE }),
    sprite("arrow", "images/icon/arrow_right", { y: 126, width: 76, height: 76 }),
    node("gain", { x: 150, y: 126, ...TILE_SIZE }),
    label("count:lab", "1", "heading", { y: 12, width: 200 }),
    step("less", "minus", -242),
    nineSlice(
      "slider",
      "images/kit/bar",
      {
        x: -52,
        y: -58,
        width: 240,
        height: 34,
        components: [part("Slider", { handle: ref("knob") })],
      },
      [sprite("knob", "images/kit/slider_knob", { width: 58, height: 62 })],
    ),
    step("more", "plus", 138),
    button("max:but", "blue", "i18n_31070002", { x: 226, y: -58, width: 96, height: 72, size: 26 }),
    button("cancel:but", "blue", "i18n_136", { x: -134, bottom: 34, width: 246, height: 92 }),
    button("sure:but", "green", "i18n_27", { x: 134, bottom: 34, width: 246, height: 92, pays: true }),
    ...extra,
  ]);

export default () => exchangeWindow("common_exchange_window");
