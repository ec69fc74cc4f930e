import { bar } from "#kit/bars";
import { label, nineSlice, node, part, skeleton, sprite } from "#kit/build";
import { button, pressable, roundButton } from "#kit/buttons";
import { inner, row } from "#kit/panels";
import { framedScenery } from "#kit/scenery";
import { outlined, textStyles } from "#kit/text";
import { popUp, table } from "#kit/windows";

const PANEL_SIZE = { width: 700, height: 1140 };
const INNER_WIDTH = 648;
const SCENERY_SIZE = { width: INNER_WIDTH, height: 360 };
const ROW_SIZE = { width: INNER_WIDTH - 20, height: 96 };
const LIST_BOX = { top: 436, width: INNER_WIDTH - 12, height: 410 };
const ROW_LEFT = -ROW_SIZE.width / 2;

const medal = (index: number) =>
  sprite(`rank${index}`, `images/icon/rank_${index}`, {
    x: ROW_LEFT + 46,
    width: 62,
    height: 62,
    active: false,
  });

const cellParts = [
  medal(1),
  medal(2),
  medal(3),
  label("rank:lab", "", "heading", { x: ROW_LEFT + 46, width: 70, height: 44 }),
  node("info", ROW_SIZE, [
    node("head", { x: ROW_LEFT + 124, width: 70, height: 70 }),
    label("name:lab", "", "strong", { left: 174, y: 18, width: 220, height: 34 }),
    sprite("power", "images/icon/weapon", { x: ROW_LEFT + 190, y: -20, width: 32, height: 32 }),
    label("fp:lab", "", "quiet", { left: 212, y: -20, width: 160, height: 30 }),
    sprite("boss", "images/icon/boss", { x: ROW_LEFT + 428, width: 44, height: 44 }),
    label("damage:lab", "", outlined(28), { left: 456, width: 160, height: 40 }),
  ]),
  label("none", "i18n_31710037", "quiet", { width: ROW_SIZE.width - 40, height: 36, active: false }),
];

const CELL_NAME = "guild_boss_main_cell";
const cell = row(CELL_NAME, ROW_SIZE, cellParts);
/** The player's own row is below the list, on another background. */
const ownCell = inner(CELL_NAME, { ...ROW_SIZE, y: -342, tone: "leaf" }, cellParts);

const challengeButton = button("click:but", "green", "", {
  bottom: 30,
  width: 350,
  height: 116,
  fixed: [label("name:lab", "", outlined(32), { y: 5, width: 310, height: 92, lineHeight: 40 })],
});

const top = node("top", { top: 58, ...SCENERY_SIZE }, [
  framedScenery(
    { ...SCENERY_SIZE, top: 0 },
    [sprite("rays", "images/kit/rays", { width: 340, height: 340, opacity: 110 })],
    "worldboss",
  ),
  skeleton("boss", "", { y: -142, scale: 0.92 }),
  nineSlice("name_back", "images/kit/dark", { y: 146, width: 400, height: 50 }),
  label("bossName:lab", "", outlined(28), { y: 147, width: 370, height: 40 }),
  node("guild_boss_index_bg", { x: -264, y: 134, width: 104, height: 78, components: [pressable()] }, [
    sprite("back", "images/kit/round_purple", { width: 84, height: 84 }),
    label("stage", "i18n_12", textStyles.brightTiny, { y: 16, width: 80, height: 26 }),
    label("bossId:lab", "", outlined(30), { y: -12, width: 70, height: 40 }),
  ]),
  roundButton("click:but", "yellow", { x: 270, y: 134, width: 84, icon: "images/icon/gift" }),
  node("pro_bg", { y: -146, width: 560, height: 48 }, [
    bar("pro_bar:pro", { width: 560, height: 48, color: "red", progress: 1 }),
  ]),
  label("pro_value:lab", "", outlined(26), { y: -146, width: 200, height: 40 }),
]);

const barImages = { spFbarYellow: "images/kit/fill_yellow", spFbarRed: "images/kit/fill_red" };

export default () =>
  popUp(
    "guild_boss_main_window",
    "i18n_626",
    {
      ...PANEL_SIZE,
      ribbon: "red",
      panelName: "windowNode",
      components: [part("guild_boss_main_window", barImages)],
    },
    [
      top,
      inner("back", { top: 430, width: INNER_WIDTH, height: LIST_BOX.height + 12 }),
      node("empty", { y: -70, width: 520, height: 200, active: false }, [
        sprite("picture", "images/icon/guild_boss", { y: 40, width: 130, height: 130, opacity: 150 }),
        label("text", "i18n_508", "quiet", { y: -56, width: 520, height: 40 }),
      ]),
      table("common_table_view", cell, LIST_BOX),
      ownCell,
      challengeButton,
      roundButton("help_btn", "info", { x: -292, bottom: 54, width: 60 }),
    ],
  );
