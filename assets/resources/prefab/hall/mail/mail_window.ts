import type { NodeData } from "#engine/prefab";
import { label, node, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { badge, inner, row } from "#kit/panels";
import { popUp, table } from "#kit/windows";

const WIDTH = 672;
const HEIGHT = 940;
const LIST_SIZE = { width: WIDTH - 64, height: HEIGHT - 236 };
const ROW_SIZE = { width: LIST_SIZE.width - 8, height: 140 };
const BUTTON_SIZE = { width: 150, height: 66 };

const buttonArea = (name: string, children: NodeData[]) =>
  node(name, { right: 14, ...BUTTON_SIZE }, children);

/** Content of the button for a mail whose reward requires an ad or a share. */
const adButtonContent = [
  label("title", "i18n_201", "smallButton", { width: 110, height: 40 }),
  sprite("video", "images/kit/badge_video", { width: 44, height: 44 }),
  sprite("share", "images/icon/share", { width: 44, height: 44 }),
];

const item = row("mail_item", ROW_SIZE, [
  node("item", { left: 14, width: 96, height: 96 }, [
    sprite("slot", "images/kit/slot", { width: 96, height: 96 }),
    sprite("icon", "", { y: 3, width: 76, height: 76 }),
    label("num", "", "brightTiny", { y: -35, width: 90, height: 26 }),
    sprite("mask", "images/kit/check", { width: 58, height: 58 }),
  ]),
  label("desc", "", "strong", { left: 127, y: 22, width: 286, height: 62 }),
  label("time", "", "label", { left: 127, y: -34, width: 286, height: 28 }),
  buttonArea("normal_bg", [
    button("get_reward", "green", "i18n_201", BUTTON_SIZE),
    button("red_reward", "blue", "i18n_241", BUTTON_SIZE),
  ]),
  buttonArea("vedio_bg", [button("get_reward_ad", "orange", "", { ...BUTTON_SIZE, extra: adButtonContent })]),
  badge("new", { left: -6, top: -8, width: 36, height: 36 }),
]);

export default () =>
  popUp(
    "mail_window",
    "i18n_244",
    { width: WIDTH, height: HEIGHT, ribbon: "orange", panelName: "win_node", closeName: "close" },
    [
      inner("board", { top: 64, width: LIST_SIZE.width + 12, height: LIST_SIZE.height + 12 }),
      table("common_table_view", item, { top: 70, ...LIST_SIZE }),
      node("none", { y: 40, width: 300, height: 200 }, [
        sprite("picture", "images/icon/mail", { y: 40, width: 130, height: 130, opacity: 150 }),
        label("text", "i18n_243", "quiet", { y: -56, width: 300, height: 40 }),
      ]),
      button("btn_del_all", "red", "i18n_246", { x: -152, bottom: 38, width: 270 }),
      button("btn_get_all", "green", "i18n_245", { x: 152, bottom: 38, width: 270 }),
    ],
  );
