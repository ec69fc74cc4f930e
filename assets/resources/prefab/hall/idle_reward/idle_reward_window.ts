import { label, node, richText, skeleton, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";
import { coins, items, REWARDS_WIDTH } from "./reward_parts";

const WIDTH = 640;
const HEIGHT = 700;
const BUTTON_SIZE = { width: 274, height: 108 };

const traveler = skeleton("traveller", "animation/gloop/dollop", {
  x: -196,
  y: HEIGHT / 2 - 18,
  scale: 1.15,
  animation: "stand",
});

export default () =>
  popUp(
    "idle_reward_window",
    "i18n_218",
    { width: WIDTH, height: HEIGHT, ribbon: "orange", hideClose: true, behind: [traveler] },
    [
      richText("time", "strong", { y: HEIGHT / 2 - 92, maxWidth: WIDTH - 80, align: "center" }),
      inner("winnings", { top: 126, width: REWARDS_WIDTH + 16, height: 118, tone: "sand" }, [
        sprite("chest", "images/icon/idle_reward", { left: 18, width: 92, height: 92 }),
      ]),
      coins({ x: 0, y: HEIGHT / 2 - 185 }),
      node("minute", { x: 208, y: HEIGHT / 2 - 185, width: 120, height: 50 }, [
        label("count", "", "gain", { width: 120, height: 40 }),
      ]),
      ...items(260, 2),
      button("btn_extra", "orange", "", {
        x: -144,
        bottom: 34,
        ...BUTTON_SIZE,
        extra: [
          label("title", "", "smallButton", { width: BUTTON_SIZE.width - 36, height: 76, lineHeight: 36 }),
        ],
      }),
      button("btn_close", "green", "i18n_27", { x: 144, bottom: 34, ...BUTTON_SIZE, size: 34 }),
    ],
  );
