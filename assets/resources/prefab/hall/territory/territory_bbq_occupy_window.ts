import { Prefab } from "#engine/prefab";
import { DESIGN_SIZE, label, node, part, sprite } from "#kit/build";
import { button, pressable, roundButton, rowLayout } from "#kit/buttons";
import { inner, panel, ribbon } from "#kit/panels";
import { textStyles } from "#kit/text";
import occupierInfo from "./terriory_occupier_info";

const WIDTH = 640;
const HEIGHT = 920;
const CARD_SIZE = { width: WIDTH - 60, height: 300 };
const BUTTON_OPTIONS = { y: -HEIGHT / 2 + 76, height: 92 };
const ACTION_BUTTON_OPTIONS = { x: 142, ...BUTTON_OPTIONS, width: 272, active: false };

const reward = node("territory_bbq_reward_item", { width: 74, height: 74, components: [pressable()] }, [
  sprite("quality", "images/kit/slot", { width: 74, height: 74 }),
  sprite("icon", "", { y: 2, width: 62, height: 62 }),
]);

/** A barbecue over a fire, the player who is waiting for it, and its possible rewards. */
export default () =>
  node(
    "territory_bbq_occupy_window",
    {
      ...DESIGN_SIZE,
      components: [
        part("territory_bbq_occupy_window", {
          occupierPre: new Prefab(occupierInfo()),
          rewardPre: new Prefab(reward),
        }),
      ],
    },
    [
      panel("board", { width: WIDTH, height: HEIGHT }),
      ribbon("ribbon", "", { y: HEIGHT / 2 + 2, width: 440, labelName: "none:lab" }),
      label("title", "", "title", { y: HEIGHT / 2 + 6, width: 310, height: 56 }),
      inner("fire", { y: 312, width: WIDTH - 60, height: 190, tone: "peach" }),
      ...[0, 1, 2, 3].map((type) =>
        sprite(`bbq_${type}`, `images/farm/bbq_${type}`, { y: 320, scale: 0.84, active: false }),
      ),
      node("bbq_state", { y: 192, width: WIDTH - 60, height: 40, components: [rowLayout(12)] }, [
        label("caption", "i18n_430", textStyles.quiet),
        label("bbq_time", "", textStyles.strong),
      ]),
      node("occupy_view", { y: 16, ...CARD_SIZE }),
      inner("none", { y: 16, ...CARD_SIZE, tone: "leaf" }, [
        sprite("picture", "images/icon/question", { y: 60, width: 110, height: 110 }),
        label("title", "i18n_433", textStyles.heading, { y: -30, width: CARD_SIZE.width - 40, height: 42 }),
        label("text", "i18n_434", textStyles.text, {
          y: -84,
          width: CARD_SIZE.width - 40,
          height: 70,
          lineHeight: 32,
        }),
      ]),
      node("list", { y: -226, width: WIDTH - 60, height: 130 }, [
        label("caption", "i18n_431", textStyles.strong, { top: 0, width: 400, height: 36 }),
        inner("slots", { bottom: 0, width: WIDTH - 60, height: 88 }),
        node("content", { y: -21, width: WIDTH - 76, height: 80, components: [rowLayout(6)] }),
      ]),
      button("btn_goto", "blue", "i18n_363", { x: -142, ...BUTTON_OPTIONS, width: 272 }),
      button("btn_waive", "red", "i18n_435", { ...ACTION_BUTTON_OPTIONS, pays: true }),
      button("btn_attack", "orange", "i18n_436", ACTION_BUTTON_OPTIONS),
      button("btn_sure", "green", "i18n_437", ACTION_BUTTON_OPTIONS),
      roundButton("help_btn", "info", { x: -WIDTH / 2 + 28, y: HEIGHT / 2 - 26, width: 62 }),
      roundButton("close", "close", { x: WIDTH / 2 - 22, y: HEIGHT / 2 - 22 }),
    ],
  );
