import { label, node, part, skeleton, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { entrance } from "#kit/entrances";
import { inner, plate, sheet } from "#kit/panels";
import { outlined, texts } from "#kit/text";
import { page } from "#kit/windows";
import { grounds } from "../arena/arena_parts";
import guildItem from "./worldboss_rank_guild_item";
import playerItem, { ROW } from "./worldboss_rank_list_item";

/** Down to here the boss is seen. */
const SHEET = 730;
const BOARD = 1280 - SHEET;

const doors = [
  entrance("ranking", "images/icon/ranking", "i18n_11552", { x: -300, color: "purple" }),
  entrance("reward", "images/icon/gift", "i18n_376", { x: -202, color: "green" }),
  entrance("team", "images/icon/line_up", "i18n_31460003", { x: -104, color: "blue" }),
].map((door) => ({ ...door, y: 74 - BOARD / 2, components: [part("Align", { bottom: 32 })] }));

/** What the first fight of a day brings. */
const daily = inner("daily", { y: 107, width: ROW.width, height: 116, tone: "peach" }, [
  label("text:lab", "", texts.strong, {
    x: -324,
    anchorX: 0,
    width: 380,
    height: 70,
    align: "left",
    lineHeight: 32,
  }),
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
    grounds({ y: 270, scale: 1.36, components: [part("Align", { top: -10 })] }, "worldboss"),
    sprite("rays", "images/kit/rays", {
      y: 190,
      width: 640,
      height: 640,
      opacity: 90,
      components: [part("Align", { top: 130 })],
    }),
    skeleton("boss", "", { y: 20, scale: 1.5, components: [part("Align", { top: SHEET - 80 })] }),
    plate("sign", { y: 476, width: 470, height: 84, components: [part("Align", { top: 122 })] }, [
      label("name:lab", "", outlined(30), { y: 16, width: 440, height: 40 }),
      label("hours:lab", "", texts.brightTiny, { y: -20, width: 440, height: 28 }),
    ]),
    plate("skills", { y: -30, width: 688, height: 44, components: [part("Align", { top: SHEET - 54 })] }, [
      label("text:lab", "", texts.brightTiny, { width: 664, height: 30 }),
    ]),
    sheet(
      "sheet",
      {
        y: -SHEET / 2,
        width: 720,
        height: BOARD,
        components: [part("Align", { left: 0, right: 0, top: SHEET, bottom: 0 })],
      },
      [
        node(
          "middle",
          { y: 67, width: ROW.width, height: 370, components: [part("Align", { top: 18, bottom: 162 })] },
          [
            daily,
            { ...playerItem(), name: "player_item", y: -10 },
            { ...guildItem(), name: "guild_item", y: -116 },
          ],
        ),
        ...doors,
        button("fight:but", "green", "i18n_513", {
          x: 160,
          y: 78 - BOARD / 2,
          width: 366,
          height: 112,
          cost: { icon: "images/item/item_11021008", text: "" },
          components: [part("Align", { bottom: 28 })],
        }),
      ],
    ),
  ]);
