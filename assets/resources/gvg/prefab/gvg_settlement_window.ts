import { label, node, part, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { palette } from "#kit/palette";
import { inner, plate, row } from "#kit/panels";
import { iconWithNumber } from "#kit/rows";
import { outlined, textStyles } from "#kit/text";
import { popUp } from "#kit/windows";

const WIDTH = 656;
const HEIGHT = 980;
const INNER_WIDTH = WIDTH - 56;
const GUILD_ROW_SIZE = { width: INNER_WIDTH, height: 92 };

const guildRow = (index: number) =>
  node(`guild${index}`, { ...GUILD_ROW_SIZE, top: 150 + (index - 1) * (GUILD_ROW_SIZE.height + 8) }, [
    row("back", GUILD_ROW_SIZE),
    inner("own", { ...GUILD_ROW_SIZE, tone: "sky", active: false }),
    sprite("medal", `images/icon/rank_${index}`, { left: 14, width: 64, height: 64 }),
    sprite("icon:spr", "images/hall/guild/icon1", { left: 92, width: 70, height: 70 }),
    label("name:lab", "", "strong", { left: 176, width: 230, height: 36 }),
    ...iconWithNumber("score:lab", "medal", textStyles.heading, { x: 126, width: 164, size: 42 }),
  ]);

const statistic = (name: string, icon: string, text: string, x: number) => [
  sprite(`${name}_icon`, icon, { x, y: 12, width: 60, height: 60 }),
  label(`${name}:lab`, "0", outlined(36), { x, y: -34, width: 150, height: 44 }),
  label(`${name}_text`, text, "label", { x, y: -66, width: 172, height: 26 }),
];

export default () =>
  popUp(
    "gvg_settlement_window",
    "i18n_31610050",
    { width: WIDTH, height: HEIGHT, ribbon: "purple", hideClose: true },
    [
      label("guild:lab", "", "heading", { top: 52, width: INNER_WIDTH, height: 38 }),
      label("place:lab", "", outlined(48, palette.brightYellow), { top: 86, width: INNER_WIDTH, height: 60 }),
      ...[1, 2, 3].map(guildRow),
      inner("own", { top: 462, width: INNER_WIDTH, height: 200, tone: "sky" }, [
        plate("head", { top: 6, width: INNER_WIDTH - 14, height: 44 }, [
          label("text", "i18n_31610052", textStyles.brightSmall, { left: 16, width: 260 }),
        ]),
        label("place:lab", "", textStyles.gold, { top: 12, right: 22, width: 240, align: "right" }),
        ...statistic("score", "images/icon/medal", "i18n_21000026", -196),
        ...statistic("teams", "gvg/images/map/crossed_swords", "i18n_31610054", 0),
        ...statistic("cities", "images/icon/city", "i18n_31610055", 196),
      ]),
      node("prizes", { top: 676, width: INNER_WIDTH, height: 162 }, [
        label("text", "i18n_31610053", "quiet", { top: 0, width: INNER_WIDTH, height: 34 }),
        node("items", {
          bottom: 0,
          width: INNER_WIDTH,
          height: 118,
          components: [part("Layout", { spacing: 10, countsScale: true })],
        }),
      ]),
      button("btn_rank", "blue", "i18n_9933", { x: -150, bottom: 26, width: 276, height: 88 }),
      button("btn_leave", "green", "i18n_31030003", { x: 150, bottom: 26, width: 276, height: 88 }),
    ],
  );
