import { label, node, part, skeleton, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { featureButton } from "#kit/feature_buttons";
import { bottomSheet, inner, plate } from "#kit/panels";
import { fightScenery } from "#kit/scenery";
import { outlined, textStyles } from "#kit/text";
import { page } from "#kit/windows";
import guildItem from "./worldboss_rank_guild_item";
import playerItem, { ROW_SIZE } from "./worldboss_rank_list_item";

/** Distance from the top of the screen to the sheet. The boss is visible above it. */
const SHEET_TOP = 730;

const BUTTON_POSITION = { bottom: 32, pinned: true };
const buttons = [
  featureButton("ranking", "images/icon/ranking", "i18n_11552", {
    x: -300,
    ...BUTTON_POSITION,
    color: "purple",
  }),
  featureButton("reward", "images/icon/gift", "i18n_376", { x: -202, ...BUTTON_POSITION, color: "green" }),
  featureButton("team", "images/icon/line_up", "i18n_31460003", {
    x: -104,
    ...BUTTON_POSITION,
    color: "blue",
  }),
];

/** The rewards of the first fight each day. */
const daily = inner("daily", { y: 107, width: ROW_SIZE.width, height: 116, tone: "peach" }, [
  label("text:lab", "", textStyles.strong, { left: 20, width: 380, height: 70, lineHeight: 32 }),
  node("items", {
    x: 176,
    width: 200,
    height: 90,
    components: [part("Layout", { type: "row", spacing: 12 })],
  }),
  sprite("done", "images/kit/check", { x: 306, width: 56, height: 56 }),
]);

export default () =>
  page("worldboss_detail_window", "i18n_11578", { background: "images/kit/white", ribbon: "red" }, [
    fightScenery({ top: -10, pinned: true, scale: 1.36 }, "worldboss"),
    sprite("rays", "images/kit/rays", { top: 130, pinned: true, width: 640, height: 640, opacity: 90 }),
    skeleton("boss", "", { top: SHEET_TOP - 80, pinned: true, scale: 1.5 }),
    plate("sign", { top: 122, pinned: true, width: 470, height: 84 }, [
      label("name:lab", "", outlined(30), { y: 16, width: 440, height: 40 }),
      label("hours:lab", "", textStyles.brightTiny, { y: -20, width: 440, height: 28 }),
    ]),
    plate("skills", { top: SHEET_TOP - 54, pinned: true, width: 688, height: 44 }, [
      label("text:lab", "", textStyles.brightTiny, { width: 664, height: 30 }),
    ]),
    bottomSheet("sheet", { left: 0, right: 0, top: SHEET_TOP }, [
      node("middle", { top: 18, bottom: 162, pinned: true, width: ROW_SIZE.width, height: 370 }, [
        daily,
        { ...playerItem(), name: "player_item", y: -10 },
        { ...guildItem(), name: "guild_item", y: -116 },
      ]),
      ...buttons,
      button("fight:but", "green", "i18n_513", {
        x: 160,
        bottom: 28,
        pinned: true,
        width: 366,
        height: 112,
        cost: { icon: "images/item/item_11021008", text: "" },
      }),
    ]),
  ]);
