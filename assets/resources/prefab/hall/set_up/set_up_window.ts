import type { NodeData } from "#engine/prefab";
import { label, node, part, sprite } from "#kit/build";
import { type ButtonColor, pressable, roundButton } from "#kit/buttons";
import { menuEntry } from "#kit/feature_buttons";
import { badge, inner, row } from "#kit/panels";
import { outlined } from "#kit/text";
import { switchPair } from "#kit/toggles";
import { popUp } from "#kit/windows";

const WIDTH = 688;
const HEIGHT = 1040;
const INNER_WIDTH = WIDTH - 56;
const GAP = 8;
const ENTRY_HEIGHT = 132;

/** The player, and their server. */
const identity = inner("top_content", { top: 58, width: INNER_WIDTH, height: 206, tone: "sky" }, [
  node("head", { left: 22, y: 6, width: 148, height: 148 }),
  badge("redpoint", { left: 142, top: 16, width: 36, height: 36, active: false }),
  label("name:lab", "", "heading", { left: 190, top: 16, width: 330, height: 44 }),
  roundButton("rename", "blue", { right: 18, top: 12, width: 56, icon: "images/icon/edit", iconSize: 38 }),
  label("id", "ID", "quiet", { left: 190, top: 66, width: 30, height: 32 }),
  label("id:lab", "", "text", { left: 222, top: 64, width: 298, height: 34 }),
  roundButton("copy", "blue", { right: 18, top: 76, width: 56, icon: "images/icon/copy", iconSize: 38 }),
  node(
    "place",
    {
      left: 190,
      top: 102,
      width: 330,
      height: 32,
      components: [part("Layout", { type: "row", spacing: 18, alignX: "left" })],
    },
    [label("server:lab", "", "quiet"), label("region:lab", "", "quiet")],
  ),
  sprite("sword", "images/icon/weapon", { left: 186, bottom: 14, width: 48, height: 48 }),
  label("power:lab", "", "gold", { left: 240, bottom: 20, width: 200, height: 36 }),
]);

const LINE_SIZE = { width: (INNER_WIDTH - GAP) / 2, height: 80 };

function setting(name: string, text: string): NodeData {
  return row(name, LINE_SIZE, [
    label("name:lab", text, "text", { left: 20, width: 158, height: 60 }),
    ...switchPair("on", "off", { right: 12 }),
  ]);
}

const settings = node(
  "btn_content",
  {
    top: 274,
    width: INNER_WIDTH,
    height: 4 * LINE_SIZE.height + 3 * GAP,
    components: [part("Layout", { spacing: GAP, wraps: true, alignX: "left", alignY: "top" })],
  },
  [
    setting("sound", "i18n_569"),
    setting("effect", "i18n_570"),
    setting("rate", "i18n_571"),
    setting("shake", "i18n_572"),
    setting("power_saving", "i18n_472"),
    setting("individuation", "i18n_573"),
    setting("vip", "i18n_8000344"),
  ],
);

/** Icon of the service that the player signed in with: Facebook, Apple or Google. */
function channel(name: string, color: ButtonColor, letter: string): NodeData {
  return sprite(name, `images/kit/round_${color}`, { width: 42, height: 42, active: false }, [
    label("letter", letter, outlined(24), { y: 2 }),
  ]);
}

const channels = node("channel", { x: 32, y: 12 }, [
  sprite("device", "images/icon/account", { width: 42, height: 42, active: false }),
  channel("fb", "blue", "F"),
  channel("ios13", "purple", "A"),
  channel("google", "red", "G"),
]);

const ICON_FOLDER = "images/icon/";

const menu = node(
  "menu",
  {
    top: 636,
    width: INNER_WIDTH,
    height: 2 * ENTRY_HEIGHT + GAP,
    components: [part("Layout", { spacing: GAP, wraps: true, alignY: "top" })],
  },
  [
    menuEntry("community", `${ICON_FOLDER}community`, "i18n_574", { color: "purple" }),
    menuEntry("service", `${ICON_FOLDER}chat`, "i18n_575", { color: "green" }),
    menuEntry("notifications", `${ICON_FOLDER}announcement`, "i18n_576", { color: "orange" }),
    menuEntry("vip_service", `${ICON_FOLDER}vip`, "i18n_575", { color: "yellow" }),
    menuEntry("server", `${ICON_FOLDER}server`, "i18n_577", { color: "blue" }),
    menuEntry("cdkey", `${ICON_FOLDER}gift_code`, "i18n_578", { color: "yellow" }),
    menuEntry("language", `${ICON_FOLDER}language`, "i18n_13681", { color: "purple" }),
    menuEntry("oversea_service", `${ICON_FOLDER}chat`, "i18n_575", { color: "green" }),
    menuEntry("bind", `${ICON_FOLDER}add_friend`, "i18n_12183", { color: "green" }),
    menuEntry("change", `${ICON_FOLDER}exchange`, "i18n_12184", { color: "blue", extra: [channels] }),
    menuEntry("logout", `${ICON_FOLDER}exit`, "i18n_579", { color: "orange" }),
    menuEntry("logoff", `${ICON_FOLDER}trash`, "i18n_580", { color: "red" }),
  ],
);

const link = (name: string, text: string) =>
  node(name, { width: 196, height: 44, components: [pressable()] }, [
    label("name:lab", text, "quiet", { width: 190, height: 44 }),
  ]);

const links = node(
  "privacy",
  { bottom: 62, width: INNER_WIDTH, height: 44, components: [part("Layout", { spacing: 14 })] },
  [link("terms", "i18n_581"), link("privacy", "i18n_558"), link("children", "i18n_582")],
);

export default () =>
  popUp(
    "set_up_window",
    "i18n_164",
    { width: WIDTH, height: HEIGHT, y: -14, ribbon: "blue", panelName: "windowNode", closeName: "close" },
    [
      identity,
      settings,
      menu,
      links,
      label("version:lab", "", "label", { left: 40, bottom: 26, width: 300, height: 28 }),
      node("error", { right: 40, bottom: 20, width: 200, height: 40, components: [pressable()] }, [
        label("count:lab", "", "label", { right: 0, width: 200, height: 28, align: "right" }),
      ]),
    ],
  );
