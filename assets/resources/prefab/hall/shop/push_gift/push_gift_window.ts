import { Prefab, ref } from "#engine/prefab";
import { DESIGN_SIZE, label, node, part } from "#kit/build";
import { button, roundButton } from "#kit/buttons";
import { inner, panel, ribbon, tagRibbon } from "#kit/panels";
import { packImage } from "../cards";

const WIDTH = 600;
const GIFT_SIZE = { width: WIDTH - 48, height: 442 };
const REWARDS_SIZE = { width: 400, height: 104 };

const gift = node("push_gift_item", GIFT_SIZE, [
  ...packImage(180, { top: 4 }),
  tagRibbon("tag", "", { left: 0, top: 6 }),
  label("name:lab", "", "heading", { top: 186, width: GIFT_SIZE.width - 40, height: 40 }),
  inner("shelf", { top: 230, ...REWARDS_SIZE }),
  node("rewards", {
    top: 230,
    ...REWARDS_SIZE,
    components: [part("Layout", { type: "row", spacing: 12, countsScale: true })],
  }),
  label("limit:lab", "", "quiet", { right: 8, top: 12, width: 150, height: 30, align: "right" }),
  button("buy:but", "orange", "$0.99", { bottom: 8, width: 260, height: 88 }),
]);

/**
 * Offers packs that have just become available. The window is as high as one or two packs. Further ones can
 * be reached by scrolling.
 */
export default () =>
  node(
    "push_gift_window",
    { ...DESIGN_SIZE, components: [part("push_gift_window", { itemPre: new Prefab(gift) })] },
    [
      panel("window", { width: WIDTH, height: GIFT_SIZE.height + 84 }, [
        node(
          "list",
          { ...GIFT_SIZE, y: -10, components: [part("ScrollView", { content: ref("view.content") })] },
          [
            node("view", { ...GIFT_SIZE, top: 0, bottom: 0, pinned: true, components: [part("Mask")] }, [
              node("content", {
                ...GIFT_SIZE,
                top: 0,
                pinned: true,
                anchorY: 1,
                components: [part("Layout", { type: "column", fits: true })],
              }),
            ]),
          ],
        ),
        node("head", { top: -40, pinned: true, width: WIDTH, height: 80 }, [
          ribbon("ribbon", "i18n_125", { width: 440, color: "orange" }),
        ]),
        roundButton("close:but", "close", { x: WIDTH / 2 - 22, top: -12, pinned: true }),
      ]),
    ],
  );
