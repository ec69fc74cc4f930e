import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { blocker } from "#kit/panels";
import { scrollArea } from "#kit/windows";

const LIST_SIZE = { width: 640, height: 600 };

const firework = (name: string, x: number) => node(name, { x, y: 250, components: [part("gravity_comp")] });

export default () =>
  node("dig_treasure_reward_window", { ...DESIGN_SIZE, components: [part("dig_treasure_reward_window")] }, [
    node("windowNode", DESIGN_SIZE, [
      sprite("light", "images/common/glow", { width: 900, height: 900, opacity: 90, color: palette.yellow }),
      nineSlice("ribbon", "images/kit/ribbon_orange", { y: 354, width: 480, height: 88 }),
      label("title", "i18n_123", "title", { y: 358, width: 350, height: 60 }),
      node("content_4", {
        width: 640,
        height: 130,
        components: [part("Layout", { type: "row", spacing: 24 })],
      }),
      scrollArea("scroll_view", {
        ...LIST_SIZE,
        layout: part("Layout", { type: "grid", columns: 4, spacing: [26, 22], padding: 14, fits: true }),
        active: false,
      }),
      firework("left_yanhua", -210),
      firework("right_yanhua", 210),
      blocker("block_node", DESIGN_SIZE),
      node("layout", { y: -460, width: 640, height: 110 }, [
        button("btn_ok", "green", "i18n_27", { width: 300, height: 100 }),
      ]),
    ]),
  ]);
