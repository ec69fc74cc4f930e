import { label, nineSlice, node, part, sprite } from "#kit/build";
import { rowLayout } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";
import { claimButton } from "../welfares/parts";

const WIDTH = 640;
const INNER_WIDTH = WIDTH - 56;
const BLOCK_SIZE = { width: (INNER_WIDTH - 12) / 2, height: 236 };

const block = (name: string, title: string, side: number) =>
  inner(name, { ...BLOCK_SIZE, x: (side * (BLOCK_SIZE.width + 12)) / 2, top: 372, tone: "peach" }, [
    label("title:lab", title, "strong", { top: 14, width: BLOCK_SIZE.width - 24, height: 34 }),
    node("items", {
      y: 14,
      width: BLOCK_SIZE.width,
      height: 112,
      components: [part("Layout", { type: "row", spacing: 8 })],
    }),
    label("count:lab", "", "text", { bottom: 8, width: BLOCK_SIZE.width - 24, height: 64 }),
  ]);

export default () =>
  popUp(
    "draw_role_privilege_card_window",
    "",
    { width: WIDTH, height: 800, ribbon: "purple", titleName: "title:lab" },
    [
      inner("stage", { top: 60, width: INNER_WIDTH, height: 236, tone: "violet" }, [
        sprite("rays", "images/kit/rays", { x: -170, width: 230, height: 230 }),
        sprite("banner", "images/hall/shop/gift/gift_1", { x: -170, width: 190, height: 190 }),
        node(
          "promise",
          { x: 110, y: 50, width: 330, height: 90, components: [part("Layout", { type: "column" })] },
          [
            label("more:lab", "i18n_12059", "title", { width: 330, height: 46 }),
            label("save:lab", "i18n_12060", "title", { width: 330, height: 46 }),
          ],
        ),
        nineSlice("value", "images/kit/ribbon_red", { x: 110, y: -50, width: 250, height: 58 }, [
          label("text:lab", "600% i18n_290", "bright", { y: 4, width: 170, height: 34 }),
        ]),
      ]),
      label("draws:lab", "i18n_88", "gain", { top: 316, width: INNER_WIDTH, height: 36 }),
      block("reward", "i18n_409", -1),
      block("reward_day", "i18n_673", 1),
      node("leftcount", { bottom: 136, width: INNER_WIDTH, height: 34, components: [rowLayout()] }, [
        label("count:lab", "", "strong"),
      ]),
      claimButton("buyPass", "green", { bottom: 34, width: 300, height: 96 }),
    ],
  );
