import { Prefab, ref } from "#engine/prefab";
import { label, nineSlice, node, part, skeleton, sprite } from "#kit/build";
import { button, pressable, roundButton, rowLayout } from "#kit/buttons";
import { bottomSheet, row } from "#kit/panels";
import { iconWithNumber } from "#kit/rows";
import { fightScenery } from "#kit/scenery";
import { outlined, textStyles } from "#kit/text";
import { page } from "#kit/windows";
import { gloopList } from "../personal/role/personal_role_cell";
import guildItem from "./worldboss_rank_guild_item";
import playerItem, { ROW_SIZE } from "./worldboss_rank_list_item";

/** Distance from the top of the screen to the sheet. The podium is visible above it. */
const SHEET_TOP = 530;
const TAB_HEIGHT = 112;
const COLUMN_WIDTH = 222;
const PODIUM_HEIGHT = 400;
/** Height of the part of the podium's boards that is hidden behind the sheet. */
const HIDDEN_HEIGHT = 100;

/** Horizontal positions by rank. The first rank is in the middle. */
const columnPositions = [0, -COLUMN_WIDTH, COLUMN_WIDTH];
/** Heights to which the window moves the boards. */
const boardHeights = [57, 41, 29];

const amount = (name: string, icon: string, y: number) =>
  iconWithNumber(name, icon, outlined(20), { x: -44, y, width: 142, size: 26 });

/** Position of the avatar, below the name and beside the numbers. */
const AVATAR_POSITION = { x: -76, y: -48 };

/** The board below one of the best three players or guilds, with the name and the results. */
const board = () =>
  node("btm", { width: COLUMN_WIDTH - 8, height: 190 }, [
    row("back", { y: -94, width: COLUMN_WIDTH - 8, height: 230 }),
    label("name:lab", "", textStyles.strong, { y: 0, width: 196, height: 30 }),
    sprite("head", "", { ...AVATAR_POSITION, width: 56, height: 56 }),
    node("icon", { ...AVATAR_POSITION, width: 56, height: 56 }, [
      nineSlice("head_level", "images/kit/level_tag", { y: -26, width: 46, height: 26 }, [
        label("level:lab", "", textStyles.brightTiny, { width: 40, height: 24 }),
      ]),
      node("btn_detail", { width: 70, height: 70, components: [pressable()] }),
    ]),
    node("damageNode", { y: -36, width: COLUMN_WIDTH, height: 30 }, [
      node("bg", { width: COLUMN_WIDTH, height: 30 }, amount("damage:lab", "boss", 0)),
    ]),
    node("fbNd", { y: -66, width: COLUMN_WIDTH, height: 30 }, amount("fb:lab", "weapon", 0)),
    node("layout", { x: 28, y: -66, width: 136, height: 30, components: [rowLayout(4)] }, [
      label("colorProgress:lab", "", textStyles.quiet),
      label("progress:lab", "", textStyles.quiet),
    ]),
  ]);

const podiumStep = (x: number, index: number) => {
  const ground = boardHeights[index] + 18;
  return node(`rank_item${index}`, { x, width: COLUMN_WIDTH, height: PODIUM_HEIGHT }, [
    { ...board(), y: boardHeights[index] },
    skeleton("wing", "", { y: ground + 56, scale: 0.62 }),
    skeleton("role", "", { y: ground }),
    sprite("medal", `images/icon/rank_${index + 1}`, { x: 84, y: ground + 34, width: 56, height: 56 }),
    sprite("none", "images/icon/question", { y: ground + 52, width: 84, height: 84, opacity: 150 }),
    sprite("title:spr", "", { y: ground + 150, width: 130, height: 33 }),
  ]);
};

const toggle = (name: string, text: string, x: number, isChecked: boolean) =>
  node(
    name,
    { x, width: 150, height: TAB_HEIGHT, components: [part("Toggle", { mark: ref("chosen"), isChecked })] },
    [
      label("off", text, outlined(26), { width: 134, height: 40 }),
      nineSlice("chosen", "images/kit/bottom_tab", { y: 8, width: 150, height: TAB_HEIGHT + 18 }, [
        label("on", text, outlined(28), { width: 134, height: 44 }),
      ]),
    ],
  );

const bar = nineSlice(
  "bottom_bg",
  "images/kit/bottom_bar",
  { left: 0, right: 0, bottom: 0, pinned: true, width: 720, height: TAB_HEIGHT },
  [
    node("toggleGroup", { x: -186, width: 300, height: TAB_HEIGHT, components: [part("ToggleContainer")] }, [
      toggle("Toggle1", "i18n_9952", -78, true),
      toggle("Toggle2", "i18n_9950", 78, false),
    ]),
    button("location", "blue", "", {
      x: 110,
      y: 2,
      width: 190,
      height: 84,
      active: false,
      extra: [label("title", "i18n_160", outlined(24), { width: 160, height: 62, lineHeight: 29 })],
    }),
    button("reward", "green", "i18n_376", { x: 110, y: 2, width: 210, height: 84 }),
    roundButton("close", "close", { x: 296, y: 2 }),
  ],
);

/** The row of the player or of their guild, above the bar. */
const ownRow = (name: string, item: ReturnType<typeof playerItem>) =>
  node(name, { bottom: TAB_HEIGHT + 10, pinned: true, width: ROW_SIZE.width, height: ROW_SIZE.height }, [
    item,
  ]);

const emptyTextOptions = { width: 300, height: 40, active: false };
const rows = gloopList(
  "common_table_view",
  playerItem(),
  { top: SHEET_TOP + 16, bottom: TAB_HEIGHT + 116 },
  8,
);
const list = {
  ...rows,
  children: [...(rows.children ?? []), label("none", "i18n_498", "quiet", emptyTextOptions)],
};

const components = [
  part("worldboss_rank_window", {
    rankItemPrefab: new Prefab(playerItem()),
    guildRankItemPrefab: new Prefab(guildItem()),
  }),
];

/** Leave out the page's back button, because there is one in the bar below. */
const pageOptions = { background: "images/kit/white", ribbon: "purple", hideBack: true, components } as const;

export default () =>
  page("worldboss_rank_window", "i18n_11552", pageOptions, [
    fightScenery({ top: 0, pinned: true }, "worldboss"),
    node(
      "content",
      {
        top: SHEET_TOP - PODIUM_HEIGHT + HIDDEN_HEIGHT,
        pinned: true,
        width: 3 * COLUMN_WIDTH,
        height: PODIUM_HEIGHT,
      },
      columnPositions.map(podiumStep),
    ),
    bottomSheet("sheet", { left: 0, right: 0, top: SHEET_TOP }),
    list,
    label("none", "i18n_498", "quiet", { y: -120, ...emptyTextOptions }),
    ownRow("player", { ...playerItem(), name: "player_item" }),
    ownRow("guild", { ...guildItem(), name: "guild_item" }),
    bar,
    roundButton("help", "info", { x: 304, y: 580, active: false }),
  ]);
