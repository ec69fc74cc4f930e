import { node, part } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import { featureButton } from "#kit/feature_buttons";
import { inner } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import { BOARD_SIZE, guildHead, member } from "./guild_head";

const PANEL_BOX = { width: 700, height: 1150, y: -10 };
const { width: INNER_WIDTH } = BOARD_SIZE;
const LIST_BOX = { top: 432, width: INNER_WIDTH - 12, height: 590 };

const windowButtons = node(
  "doors",
  {
    top: 306,
    width: INNER_WIDTH,
    height: 110,
    components: [part("Layout", { type: "row", spacing: 62, countsScale: true })],
  },
  [
    featureButton("sign", "images/icon/sign_in", "i18n_31710008", { color: "green", labelWidth: 140 }),
    featureButton("applications", "images/icon/guild_members", "i18n_31710010", {
      color: "orange",
      labelWidth: 140,
    }),
    featureButton("log", "images/icon/guild_log", "i18n_31710011", { color: "purple", labelWidth: 140 }),
    featureButton("settings", "images/icon/settings", "i18n_31710012", { labelWidth: 140 }),
  ].map((buttonData) => ({ ...buttonData, scaleX: 1.16, scaleY: 1.16 })),
);

export default () =>
  popUp("guild_details_window", "i18n_141", { ...PANEL_BOX, ribbon: "blue" }, [
    ...guildHead,
    windowButtons,
    inner("back", { top: 426, width: INNER_WIDTH, height: LIST_BOX.height + 12 }),
    table("list", member, LIST_BOX),
    node("ends", { bottom: 28, width: INNER_WIDTH, height: 86, components: [rowLayout(30)] }, [
      button("leave", "red", "i18n_31710013", { width: 260, height: 78 }),
      button("disband", "red", "i18n_31710014", { width: 260, height: 78, active: false }),
      button("impeach", "orange", "i18n_31710021", { width: 290, height: 78, active: false }),
    ]),
  ]);
