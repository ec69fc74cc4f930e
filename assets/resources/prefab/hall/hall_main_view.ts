import { label, node, part, sliced, sprite } from "#kit/build";
import { inLine, pressable } from "#kit/buttons";
import { entrance } from "#kit/entrances";
import { badge } from "#kit/panels";
import { texts } from "#kit/text";
import { fillScreen } from "#kit/windows";

/** How far the fight reaches down from the upper edge of the screen. */
export const FIGHT_HEIGHT = 574;

const ICON = "images/icon/";

/** Entrances one below the other; hidden ones leave no gap. */
const column = part("Layout", { type: "column", spacing: 2, alignY: "top" });

const columns = [
  node(
    "left",
    { x: -312, y: 296, width: 88, height: 420, components: [column, part("Align", { top: 128, left: 4 })] },
    [
      entrance("welfare_shop", `${ICON}gift`, "i18n_1202", { color: "yellow" }),
      entrance("battlepass", `${ICON}battle_pass`, "i18n_31010002", { color: "purple" }),
      entrance("time_limit", `${ICON}limited_offer`, "i18n_31010003", { color: "red" }),
      entrance("linkage86", `${ICON}festival`, "i18n_12209", { color: "orange" }),
    ],
  ),
  node(
    "right",
    { x: 312, y: 296, width: 88, height: 420, components: [column, part("Align", { top: 128, right: 4 })] },
    [
      entrance("daily_task", `${ICON}daily`, "i18n_189", { color: "blue" }),
      entrance("banner_list", `${ICON}event`, "i18n_8001868", { color: "orange" }),
      entrance("banner_list2", `${ICON}event_calendar`, "i18n_8001804", { color: "green" }),
    ],
  ),
  node(
    "right2",
    { x: 224, y: 296, width: 88, height: 420, components: [column, part("Align", { top: 128, right: 92 })] },
    [
      entrance("seven_sin", `${ICON}seven_days`, "i18n_31010007", { color: "red" }),
      entrance("questionnaire", `${ICON}survey`, "i18n_8000303", { color: "blue" }),
      entrance("gvgEntrance", `${ICON}guild_war`, "i18n_29500012", { color: "purple" }),
      entrance("newVerEntrance", `${ICON}version_update`, "i18n_31010008", { color: "green" }),
      entrance("tt_sidebar", `${ICON}community`, "i18n_574", { color: "blue" }),
      entrance("ten_thousand_draw_entrance", `${ICON}summon`, "i18n_31010009", { color: "yellow" }),
    ],
  ),
];

/** The strip of rewards over the fight. */
const top = node("top", { y: 500, width: 720, height: 84, components: [part("Align", { top: 398 })] }, [
  node(
    ":wid",
    {
      x: -120,
      width: 340,
      height: 84,
      components: [part("Layout", { type: "row", spacing: 2, alignX: "left" }), part("Align", { left: 50 })],
    },
    [
      entrance("idle_reward", `${ICON}idle_reward`, "i18n_31010001", { color: "yellow" }),
      entrance("free_ad", `${ICON}ads`, "i18n_31010005", { color: "purple" }),
      entrance("auto_blessing", `${ICON}auto_blessing`, "i18n_250", { color: "green" }),
      entrance("first_recharge", `${ICON}first_recharge`, "i18n_31010006", { color: "red" }),
    ],
  ),
  entrance("blessing_buff", `${ICON}blessing`, "i18n_31010004", { x: 300, color: "blue" }),
]);

const task = node("main_task", { y: -8, width: 720, height: 84, components: [part("Align", { top: 588 })] }, [
  node("task", { width: 688, height: 84 }, [
    node("task_title", { x: -250, y: 50, width: 180, height: 30 }, [
      node("layout", { width: 180, height: 30, components: [inLine(4)] }, [
        label("lbl2:lab", "", texts.brightTiny),
      ]),
    ]),
    sliced("inner:but", "images/kit/card", { width: 688, height: 78, components: [pressable(0.98)] }, [
      sliced("task_light", "images/kit/chosen", { width: 692, height: 82, active: false }),
      sprite("scroll:spr", `${ICON}task`, { left: 18, width: 60, height: 60 }),
      label("name:lab", "", "strong", { left: 94, top: 8, width: 366, align: "left" }),
      label("content:lab", "", "quiet", { left: 94, bottom: 8, width: 366, align: "left" }),
      sliced("reward", "images/kit/inner", { right: 78, width: 132, height: 50 }, [
        sprite("item:spr", "images/item/item_11011001", { left: 6, width: 46, height: 46 }),
        label("num:lab", "", "strong", { left: 54, width: 72, align: "left" }),
      ]),
      sprite("go:spr", "images/kit/next", { right: 12, width: 58, height: 58 }),
      badge("redpoint", { right: -6, top: -10, active: false }),
      node("fly_anim"),
    ]),
  ]),
]);

/** The heroes of the line-up, the fighting power, the upgrades and the line of the chat. */
const bottom = node(
  "bottom",
  { y: -250, width: 720, height: 484, components: [part("Align", { top: 676, bottom: 120 })] },
  [
    node("upgrade", { width: 720, height: 370, components: [part("Align", { top: 64, bottom: 50 })] }),
    node(
      "hero_layout",
      {
        x: -140,
        y: 208,
        width: 400,
        height: 60,
        components: [
          part("Layout", { type: "row", spacing: 6, alignX: "left" }),
          part("Align", { top: 2, left: 18 }),
        ],
      },
      [
        sliced("item", "images/kit/slot", { width: 58, height: 58, components: [pressable()] }, [
          sprite("icon", "images/kit/slot", { width: 52, height: 52, y: 1 }),
          sprite("x", `${ICON}close`, { width: 30, height: 30, active: false }),
        ]),
      ],
    ),
    sliced(
      "layout",
      "images/kit/pill",
      { y: 208, width: 190, height: 44, components: [part("Align", { top: 10 })] },
      [
        sprite("sword:spr", `${ICON}weapon`, { left: -4, width: 48, height: 48 }),
        label("expend", "", texts.gold, { x: 18, width: 130, height: 36 }),
      ],
    ),
    node("chat_entrance_view", {
      y: -218,
      width: 720,
      height: 46,
      components: [part("Align", { bottom: 2 })],
    }),
  ],
);

const fighting = node(
  "fighting",
  { y: 353, width: 720, height: FIGHT_HEIGHT, components: [part("Align", { top: 0 })] },
  [
    node("bg_view", { width: 720, height: FIGHT_HEIGHT }),
    node("title_view", { y: 130, width: 300, height: 70 }),
    node("boss_view", { y: 60, width: 600, height: 80 }),
    sprite("rush", "images/fight/effect/rush", { width: 720, height: 400, active: false }),
    node("victory", { y: 60, active: false, components: [part("Skeleton")] }),
    sprite("mask", "images/kit/white", {
      width: 720,
      height: FIGHT_HEIGHT,
      color: "#2b1510",
      components: [part("Opacity")],
    }),
    node("skill_view", { y: -248, width: 720, height: 78 }),
  ],
);

export default () =>
  node("hall_main_view", { width: 720, height: 1280, components: [fillScreen()] }, [
    fighting,
    bottom,
    task,
    ...columns,
    top,
    node("fly_box_item", { x: 200, y: 300, width: 80, height: 80 }),
    node("platform_root", {}, [
      node("byte_record_node", { width: 60, height: 60, active: false }),
      node("byte_card", { width: 60, height: 60, active: false }),
    ]),
  ]);
