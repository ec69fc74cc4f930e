import { type NodeData, Prefab, ref } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, part, sprite } from "#kit/build";
import { button, pressable, roundButton, rowLayout } from "#kit/buttons";
import { dressedGloop } from "#kit/figures";
import { palette } from "#kit/palette";
import { inner, panel, ribbon, row } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { table } from "#kit/windows";

const WIDTH = 700;
const HEIGHT = 1180;
const INNER_WIDTH = WIDTH - 48;
const ROW_SIZE = { width: INNER_WIDTH - 12, height: 108 };
const TAB_HEIGHT = 112;
/** Width of the panel's outline, which continues around the tab bar below it. */
const OUTLINE_WIDTH = 5;
const PODIUM_HEIGHT = 392;
const COLUMN_WIDTH = INNER_WIDTH / 3;

/** Steps of the podium, from the left. The first rank is in the middle. */
const steps = [
  { index: 1, x: -COLUMN_WIDTH, height: 96 },
  { index: 0, x: 0, height: 128 },
  { index: 2, x: COLUMN_WIDTH, height: 72 },
];

const progressLabels = (x: number, y: number, size: number) =>
  node("layout", { x, y, width: 190, height: 34, components: [rowLayout(6)] }, [
    label("colorProgress", "", outlined(size)),
    label("progress", "", outlined(size)),
  ]);

/**
 * One of the best three players or guilds: a step with the name on its front, a gloop on it, and the avatar
 * or emblem above.
 */
const podiumStep = ({ index, x, height }: (typeof steps)[number]): NodeData => {
  const ground = -PODIUM_HEIGHT / 2 + height;
  return node(`rank_item${index}`, { x, width: COLUMN_WIDTH, height: PODIUM_HEIGHT }, [
    row("step", { y: ground - height / 2 - 8, width: COLUMN_WIDTH - 10, height: height + 16 }),
    node("rolebase", { y: ground + 8, scale: 0.64 }, [dressedGloop("role")]),
    sprite("medal", `images/icon/rank_${index + 1}`, {
      x: -COLUMN_WIDTH / 2 + 22,
      y: ground + 12,
      width: 54,
      height: 54,
    }),
    node("none", { y: ground + 58, width: 120, height: 120, active: false }, [
      sprite("empty", "images/icon/question", { width: 84, height: 84, opacity: 130 }),
    ]),
    sprite("title", "", { y: ground + 242, width: 130, height: 33 }),
    label("name", "", outlined(20), { y: ground - 26, width: COLUMN_WIDTH - 30, height: 30 }),
    progressLabels(0, ground - 54, 18),
    sprite("head", "", { y: ground + 198, width: 62, height: 62 }, [
      node("player", { width: 62, height: 62 }),
    ]),
    node("icon", { y: ground + 198, width: 62, height: 62 }, [
      nineSlice("head_level", "images/kit/level_tag", { y: -32, width: 50, height: 28 }, [
        label("level", "", "brightTiny", { width: 44, height: 24 }),
      ]),
      node("btn_detail", { width: 70, height: 70, components: [pressable()] }),
    ]),
  ]);
};

const rowBackgrounds = [row("normalBg", ROW_SIZE), inner("selfBg", { ...ROW_SIZE, tone: "leaf" })];

const player = () =>
  node("rank_list_item", ROW_SIZE, [
    ...rowBackgrounds,
    label("rank", "", textStyles.heading, { x: -272, width: 84, height: 44 }),
    node("head", { x: -180, width: 84, height: 84 }),
    sprite("title", "", { x: -109, y: 28, anchorX: 0, width: 130, height: 32 }),
    label("name", "", "strong", { left: 215, width: 210, height: 34 }),
    progressLabels(212, 0, 22),
  ]);

const guild = () =>
  node("guild_rank_list_item", ROW_SIZE, [
    ...rowBackgrounds,
    label("rank:lab", "", textStyles.heading, { x: -272, width: 84, height: 44 }),
    sprite("icon:spr", "", { x: -180, width: 78, height: 78 }, [
      nineSlice("head_level", "images/kit/level_tag", { y: -34, width: 56, height: 28 }, [
        label("g_level:lab", "", "brightTiny", { width: 50, height: 24 }),
      ]),
    ]),
    label("g_name:lab", "", "strong", { left: 200, width: 200, height: 34 }),
    label("g_fp:lab", "", "bright", { x: 150, width: 120, height: 36 }),
    roundButton("btn_detail", "info", { x: 274, width: 58 }),
    label("none", "i18n_149", "quiet", { width: 400, height: 40 }),
  ]);

const toggle = (name: string, text: string, x: number, isChecked: boolean) =>
  node(
    name,
    { x, width: 150, height: TAB_HEIGHT, components: [part("Toggle", { mark: ref("chosen"), isChecked })] },
    [
      label("off", text, outlined(26), { width: 116, height: 40 }),
      nineSlice("chosen", "images/kit/bottom_tab", { y: 8, width: 150, height: TAB_HEIGHT + 18 }, [
        label("on", text, outlined(28), { width: 116, height: 44 }),
      ]),
    ],
  );

const bottomBar = nineSlice(
  "bottom_bg",
  "images/kit/bottom_bar",
  { bottom: OUTLINE_WIDTH, width: WIDTH - 2 * OUTLINE_WIDTH, height: TAB_HEIGHT },
  [
    node("toggleGroup", { x: -180, width: 300, height: TAB_HEIGHT, components: [part("ToggleContainer")] }, [
      toggle("Toggle1", "i18n_300002", -78, true),
      toggle("Toggle2", "i18n_141", 78, false),
    ]),
    button("location", "blue", "", {
      x: 110,
      y: 2,
      width: 190,
      height: 84,
      extra: [label("title", "i18n_160", outlined(24), { width: 160, height: 62, lineHeight: 29 })],
    }),
    roundButton("close", "close", { x: 286, y: 2 }),
  ],
);

const listTop = 62 + PODIUM_HEIGHT + 10;
const listHeight = HEIGHT - listTop - TAB_HEIGHT - ROW_SIZE.height - 46;

export default () =>
  node(
    "rank_list_window",
    {
      ...DESIGN_SIZE,
      components: [
        part("rank_list_window", {
          rankItemPrefab: new Prefab(player()),
          guildRankItemPrefab: new Prefab(guild()),
        }),
      ],
    },
    [
      node("window", { width: WIDTH, height: HEIGHT }, [
        panel("board", { top: 0, width: WIDTH, height: HEIGHT - TAB_HEIGHT + 30 }),
        inner("content", { top: 52, width: INNER_WIDTH, height: PODIUM_HEIGHT, tone: "sky" }, [
          sprite("rays", "images/kit/rays", {
            y: 30,
            width: PODIUM_HEIGHT - 12,
            height: PODIUM_HEIGHT - 12,
            opacity: 110,
          }),
          ...steps.map(podiumStep),
        ]),
        inner("rows", { top: listTop, width: INNER_WIDTH, height: listHeight }),
        table("common_table_view", player(), {
          top: listTop + 6,
          width: INNER_WIDTH,
          height: listHeight - 12,
          values: { spacing: 6 },
        }),
        sprite("none", "images/icon/ranking", {
          top: listTop + listHeight / 2 - 65,
          width: 130,
          height: 130,
          opacity: 90,
        }),
        node("self_item", { bottom: TAB_HEIGHT + 18, ...ROW_SIZE }, [player()]),
        node("self", { bottom: TAB_HEIGHT + 18, ...ROW_SIZE }, [guild()]),
        sprite("outline", "images/kit/white", {
          bottom: 0,
          width: WIDTH,
          height: TAB_HEIGHT,
          color: palette.ink,
        }),
        bottomBar,
        ribbon("ribbon", "i18n_423", { y: HEIGHT / 2 - 2, width: 400, color: "purple" }),
        roundButton("help", "info", { x: -WIDTH / 2 + 42, y: HEIGHT / 2 - 26, width: 60 }),
      ]),
    ],
  );
