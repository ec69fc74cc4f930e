import { Prefab, ref } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, part, richText, sprite } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { inner, panel, ribbon } from "#kit/panels";

const WIDTH = 640;
const HEIGHT = 760;
const TEXT_SIZE = { width: WIDTH - 100, height: 230 };
const REWARDS_SIZE = { width: WIDTH - 76, height: 172 };

const item = node("mail_detail_item", { width: 104, height: 104 }, [
  sprite("quality", "images/kit/slot", { width: 104, height: 104 }),
  sprite("icon", "", { y: 3, width: 84, height: 84 }),
  label("num", "", "brightTiny", { y: -38, width: 98, height: 28 }),
  sprite("mask", "images/kit/check", { width: 62, height: 62 }),
]);

const rewards = node("reward", { bottom: 138, width: REWARDS_SIZE.width, height: 230 }, [
  label("title", "i18n_248", "strong", { top: 0, width: 300, height: 36 }),
  inner("board", { bottom: 0, ...REWARDS_SIZE }),
  node(
    "ScrollView",
    {
      bottom: 20,
      width: REWARDS_SIZE.width - 40,
      height: 132,
      components: [part("ScrollView", { content: ref("view.itemV"), horizontal: true, vertical: false })],
    },
    [
      node("view", { width: REWARDS_SIZE.width - 40, height: 132, components: [part("Mask")] }, [
        node("itemV", {
          x: -(REWARDS_SIZE.width - 40) / 2,
          anchorX: 0,
          width: REWARDS_SIZE.width - 40,
          height: 132,
          components: [part("Layout", { type: "row", spacing: 14, fits: true })],
        }),
      ]),
    ],
  ),
]);

const text = node(
  "des_ScrollView",
  {
    y: HEIGHT / 2 - 76,
    anchorY: 1,
    ...TEXT_SIZE,
    components: [part("ScrollView", { content: ref("view.content") })],
  },
  [
    // Put a dark background behind the text, which is white.
    nineSlice("ground", "images/kit/pill", { left: -16, right: -16, top: -12, bottom: -12, pinned: true }),
    node("view", { anchorY: 1, ...TEXT_SIZE, components: [part("Mask")] }, [
      node(
        "content",
        { anchorY: 1, ...TEXT_SIZE, components: [part("Layout", { type: "column", fits: true })] },
        [
          richText("des:ric", "bright", {
            anchorY: 1,
            maxWidth: TEXT_SIZE.width,
            lineHeight: 38,
            components: [part("mail_content")],
          }),
        ],
      ),
    ]),
  ],
);

export default () =>
  node(
    "mail_detail_window",
    { ...DESIGN_SIZE, components: [part("mail_detail_window", { itemPre: new Prefab(item) })] },
    [
      panel("window", { width: WIDTH, height: HEIGHT }, [
        text,
        rewards,
        node("title_bg", { y: HEIGHT / 2, width: 460, height: 80 }, [
          ribbon("ribbon", "", { width: 460, color: "orange", labelName: "shade" }),
          label("title:lab", "", "title", { y: 4, width: 330, height: 60 }),
        ]),
        button("btn_rec", "green", "i18n_201", { bottom: 38 }),
        // This button replaces "Claim". `pays` prevents a double tap on "Claim" from deleting the mail.
        button("btn_del", "red", "i18n_249", { bottom: 38, pays: true }),
        roundButton("btn_close", "close", { x: WIDTH / 2 - 22, y: HEIGHT / 2 - 22 }),
      ]),
    ],
  );
