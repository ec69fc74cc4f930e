import { type NodeData, Prefab, ref } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { badgedButton, pressable, roundButton, rowLayout } from "#kit/buttons";
import { inner, panel, ribbon } from "#kit/panels";
import { outlined } from "#kit/text";
import { scrollArea } from "#kit/windows";
import { wingCard } from "../tile";
import { LINE_WIDTH } from "./parts";
import skillInfoItem from "./wing_skill_info_item";

const PANEL_AREA = { width: 704, height: 1120, y: -10 };
const BOARD_SIZE = { width: PANEL_AREA.width - 56, height: 466 };
const BAR_WIDTH = 520;

const bonusLabels = (index: number, name: string) => [
  label(`caption${index}`, name, "text"),
  label(`prop${index}:lab`, "", "gain"),
];

const progressDot = (index: number): NodeData =>
  sprite(
    `num_bg${index}`,
    "images/hall/wing/progress_dot_0",
    { x: ((index - 3) * BAR_WIDTH) / 4, width: 46, height: 46 },
    [label("num:lab", "", outlined(21), { y: 1, width: 40, height: 28 })],
  );

/** Progress to the next level that improves the skills. A tap on the icon at its end explains this. */
const progressBar = nineSlice(
  "progress_bg",
  "images/kit/bar",
  {
    bottom: 212,
    width: BAR_WIDTH + 12,
    height: 30,
    components: [part("ProgressBar", { bar: ref("filling", "Sprite"), totalLength: BAR_WIDTH })],
  },
  [
    nineSlice("filling", "images/kit/fill_green", {
      x: -BAR_WIDTH / 2,
      anchorX: 0,
      width: BAR_WIDTH,
      height: 18,
    }),
    ...[1, 2, 3, 4].map(progressDot),
    sprite(
      "btn_num5",
      "images/kit/round_yellow",
      { x: BAR_WIDTH / 2, width: 66, height: 66, components: [pressable()] },
      [sprite("sign", "images/icon/skills", { width: 44, height: 44 })],
    ),
  ],
);

export default () =>
  node(
    "wing_detail_window",
    {
      ...DESIGN_SIZE,
      components: [part("wing_detail_window", { skillInfoItemPrefab: new Prefab(skillInfoItem()) })],
    },
    [
      panel("windowNode", PANEL_AREA, [
        inner("stage", { top: 52, width: BOARD_SIZE.width, height: 292, tone: "sky" }, [
          sprite("rays", "images/hall/role/light", { width: 284, height: 284, opacity: 140 }),
        ]),
        { ...wingCard("wing_item"), y: PANEL_AREA.height / 2 - 198, scaleX: 1.34, scaleY: 1.34 },
        roundButton("left:but", "back", { left: 44, top: 164 }),
        roundButton("right:but", "next", { right: 44, top: 164 }),
        inner("middle_bg", { top: 356, ...BOARD_SIZE, tone: "violet" }, [
          inner(
            "own_bg",
            { top: 10, width: BOARD_SIZE.width - 20, height: 56, tone: "leaf", components: [rowLayout(10)] },
            [
              label("caption", "i18n_50", "strong"),
              ...bonusLabels(1, "i18n_17"),
              ...bonusLabels(2, "i18n_120"),
            ],
          ),
          label("title", "i18n_10423", "heading", { left: 24, top: 76, width: 330 }),
          nineSlice(
            "senior_skill",
            "images/kit/fill_purple",
            { right: 80, top: 74, width: 220, height: 44 },
            [label("text", "i18n_15713", outlined(21), { width: 200, height: 32 })],
          ),
          roundButton("skill_help_btn", "info", { right: 16, top: 70, width: 50 }),
          scrollArea("ScrollView", {
            bottom: 12,
            width: LINE_WIDTH + 12,
            height: BOARD_SIZE.height - 138,
            layout: part("Layout", { type: "column", spacing: 6, alignY: "top", fits: true }),
          }),
          label("none", "i18n_498", "quiet", { bottom: 130, width: 300 }),
        ]),
        progressBar,
        roundButton("btn_pub", "orange", {
          left: 44,
          bottom: 50,
          width: 96,
          icon: "images/icon/wing_summon",
        }),
        badgedButton("upgrade", "green", "i18n_10420", {
          bottom: 42,
          width: 340,
          height: 116,
          size: 36,
          labelName: "title:lab",
          cost: { icon: "", text: "", labelName: "num:lab" },
        }),
        label("max", "i18n_67", "heading", { bottom: 76, width: 340 }),
        ribbon("ribbon", "i18n_10417", {
          y: PANEL_AREA.height / 2 + 2,
          width: 460,
          color: "blue",
          labelName: "title:lab",
        }),
        roundButton("close", "close", { x: PANEL_AREA.width / 2 - 22, y: PANEL_AREA.height / 2 - 22 }),
      ]),
    ],
  );
