import { type NodeData, ref } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, part, skeleton, sprite } from "#kit/build";
import { pressable, rowLayout } from "#kit/buttons";
import { featureButton as kitEntrance } from "#kit/feature_buttons";
import { FIGHT_HEIGHT } from "#kit/fight_board";
import { palette } from "#kit/palette";
import { badge, ribbon } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { fill, fillScreen } from "#kit/windows";
import battlepassEntrance from "#prefab/battlepass/battlepass_entrance";
import bossView from "#prefab/fight/fight_boss_view";
import fightLayer from "#prefab/fight/fight_main_layer";
import skillView from "#prefab/fight/fight_skill_view";
import titleView from "#prefab/fight/fight_title_view";
import flyBox from "#prefab/hall/fly_box/fly_box_item";
import recorder from "#prefab/settings/byte_record_node";

const SHELF_HEIGHT = 78;
const TAB_BAR_HEIGHT = 120;
const LIST_HEIGHT = 428;

const ICON_FOLDER = "images/icon/";

/*
 * Distances from the upper edge. The sky belongs to the fight: everything in it ends above the head of a
 * gloop on its mount. In the middle are the stage's HUD and, below it, the rewards or the health bar of a
 * boss. The chest flies on the left, and the buttons of permanent features are on the right. The buttons of
 * offers and temporary features have a row of their own below the fight.
 */
const SIGN_TOP = 113;
const BOSS_TOP = 186;
const REWARDS_TOP = 150;
const ENTRANCES_TOP = 78;
const CHEST_TOP = 184;
const OFFERS_TOP = 580;
/** Number of buttons that fit into the row below the fight, on a screen as narrow as a phone's. */
const OFFER_COUNT = 8;
const OFFER_WIDTH = 86;
/** Height of the remaining time below a button. */
const TIME_HEIGHT = 16;
const getYInFight = (fromTop: number) => FIGHT_HEIGHT / 2 - fromTop;

/** A button for a feature, with a limited name width, so that neighboring names don't touch. */
const hallButton: typeof kitEntrance = (name, icon, text, options) =>
  kitEntrance(name, icon, text, { width: OFFER_WIDTH, labelWidth: 74, ...options });

/**
 * A button for a reward, with a narrow name, so that all of them fit between the chest and the buttons on the
 * right.
 */
const rewardButton: typeof kitEntrance = (name, icon, text, options) =>
  kitEntrance(name, icon, text, { labelWidth: 72, ...options });

/** Adds the remaining time below the name. */
const addTimeLabel = ({ height = 0, children = [], ...rest }: NodeData): NodeData => ({
  ...rest,
  height: height + TIME_HEIGHT,
  children: [
    ...children.map((child) => ({ ...child, y: (child.y ?? 0) + TIME_HEIGHT / 2 })),
    label("time:lab", "", outlined(20), { y: 6 - height / 2, width: 82, height: 22 }),
  ],
});

/**
 * One side of the button row below the fight. Hidden buttons leave no gap. On wide screens, both sides stay
 * near the center.
 */
const offerButtons = (name: string, side: "left" | "right", children: NodeData[]) =>
  node(
    name,
    {
      x: ((side === "left" ? -1 : 1) * OFFER_COUNT * OFFER_WIDTH) / 2,
      top: OFFERS_TOP,
      pinned: true,
      anchorX: side === "left" ? 0 : 1,
      height: 100,
      components: [part("Layout", { type: "row", alignX: side, alignY: "top", fits: true })],
    },
    children,
  );

const hallButtons = [
  offerButtons("left", "left", [
    hallButton("welfare_shop", `${ICON_FOLDER}gift`, "i18n_1202", { color: "yellow" }),
    { ...battlepassEntrance(), name: "battlepass", width: OFFER_WIDTH },
    hallButton("time_limit", `${ICON_FOLDER}limited_offer`, "i18n_31010003", {
      color: "red",
      lines: 2,
      labelWidth: 70,
    }),
    hallButton("linkage86", "images/hall/activity/linkage_card/card_front/joker2", "i18n_12209", {
      color: "purple",
    }),
  ]),
  node(
    "right",
    {
      x: 268,
      top: ENTRANCES_TOP,
      pinned: true,
      width: 2 * OFFER_WIDTH,
      height: 164,
      components: [
        part("Layout", {
          type: "column",
          alignX: "right",
          alignY: "top",
          corner: "top-right",
          wraps: true,
        }),
      ],
    },
    [
      hallButton("daily_task", `${ICON_FOLDER}daily`, "i18n_189", {
        color: "blue",
        extra: [
          sprite("adpoint", "images/kit/badge_video", { x: 26, y: 26, width: 30, height: 30, active: false }),
        ],
      }),
      hallButton("banner_list", `${ICON_FOLDER}event`, "i18n_8001868", { color: "orange" }),
      hallButton("banner_list2", `${ICON_FOLDER}arena`, "i18n_31010011", { color: "green" }),
    ],
  ),
  offerButtons("right2", "right", [
    hallButton("seven_sin", `${ICON_FOLDER}seven_days`, "i18n_31010007", { color: "red" }),
    hallButton("questionnaire", `${ICON_FOLDER}survey`, "i18n_8000303", { color: "blue" }),
    addTimeLabel(hallButton("gvgEntrance", `${ICON_FOLDER}guild_war`, "i18n_31010041", { color: "purple" })),
    hallButton("newVerEntrance", `${ICON_FOLDER}version_update`, "i18n_31010008", { color: "green" }),
    hallButton("tt_sidebar", `${ICON_FOLDER}community`, "i18n_574", { color: "blue" }),
    hallButton("ten_thousand_draw_entrance", `${ICON_FOLDER}summon`, "i18n_31010009", {
      color: "yellow",
      lines: 2,
    }),
  ]),
];

/**
 * Small icons of the three blessings, on the button that opens them. Those of inactive blessings are gray.
 */
const blessings = [
  ["gold", "coin_addition"],
  ["attack", "attack"],
  ["cooldown", "skill_cd"],
].map(([name, picture], index) =>
  sprite(name, `images/hall/upgrade/${picture}`, { x: -53, y: 24 - 30 * index, width: 30, height: 30 }),
);

/** The rewards in the sky over the fight. */
const rewardButtons = node("top", { top: REWARDS_TOP, pinned: true, width: 720, height: 84 }, [
  node(
    ":wid",
    {
      left: 50,
      pinned: true,
      width: 350,
      height: 84,
      components: [part("Layout", { type: "row", spacing: 6, alignX: "left", alignY: "top" })],
    },
    [
      rewardButton("idle_reward", `${ICON_FOLDER}idle_reward`, "i18n_31010001", { color: "yellow" }),
      rewardButton("free_ad", `${ICON_FOLDER}ads`, "i18n_31010005", { color: "purple" }),
      // This button is wide enough for four Chinese characters on one line. Its neighbors leave space for
      // them.
      rewardButton("auto_blessing", `${ICON_FOLDER}auto_blessing`, "i18n_250", {
        color: "green",
        lines: 2,
        width: 90,
        labelWidth: 82,
      }),
      rewardButton("first_recharge", `${ICON_FOLDER}first_recharge`, "i18n_31010006", {
        color: "red",
        lines: 2,
      }),
    ],
  ),
  rewardButton("blessing_buff", `${ICON_FOLDER}blessing`, "i18n_31010004", {
    x: 130,
    color: "blue",
    extra: blessings,
  }),
]);

const mainQuest = node("main_task", { top: 588, pinned: true, width: 720, height: 84 }, [
  node("task", { width: 688, height: 84 }, [
    nineSlice("inner:but", "images/kit/pill", { width: 688, height: 80, components: [pressable(0.98)] }, [
      nineSlice("task_light", "images/kit/chosen", { width: 692, height: 84, active: false }),
      sprite("scroll:spr", `${ICON_FOLDER}task`, { left: 18, width: 58, height: 58 }),
      label("name:lab", "", outlined(26), { left: 90, top: 8, width: 360 }),
      label("content:lab", "", outlined(22), { left: 90, bottom: 9, width: 210, height: 30 }),
      nineSlice("reward", "images/kit/dark", { right: 84, width: 136, height: 52 }, [
        sprite("item:spr", "images/item/item_11011001", { left: 6, width: 46, height: 46 }),
        label("num:lab", "", "bright", { left: 54, width: 74 }),
      ]),
      sprite("go:spr", "images/kit/next", { right: 12, width: 58, height: 58 }),
      badge("redpoint", { right: 0, top: -10, active: false }),
      node("fly_anim"),
      // The tutorial's frame encloses this area, which contains the title and the badge.
      node("bright_area", { left: 0, right: -6, top: -20, bottom: 0 }),
    ]),
    nineSlice("task_title", "images/kit/level_tag", { x: 164, y: 40, width: 268, height: 30 }, [
      node("layout", { width: 252, height: 30, components: [rowLayout(4)] }, [
        label("lbl1:lab", "i18n_31010013", "brightTiny"),
        sprite("diamond", "images/item/item_11011001", { width: 24, height: 24 }),
        label("lbl2:lab", "", "brightTiny"),
      ]),
    ]),
  ]),
]);

/** The list of upgrades, which scrolls in the remaining space of the screen. */
const upgrade = node(
  "upgrade",
  {
    top: 52,
    bottom: 0,
    pinned: true,
    width: 720,
    height: LIST_HEIGHT,
    components: [part("ScrollView", { content: ref("view.content"), horizontal: false, vertical: true })],
  },
  [
    node(
      "view",
      {
        width: 720,
        height: LIST_HEIGHT,
        components: [part("Mask"), fill()],
      },
      [
        node("content", {
          anchorY: 1,
          y: LIST_HEIGHT / 2,
          width: 720,
          height: LIST_HEIGHT,
          components: [
            part("Layout", { type: "column", spacing: 9, padding: [0, 0, 0, 10], alignY: "top", fits: true }),
          ],
        }),
      ],
    ),
    node("block", {
      width: 720,
      height: LIST_HEIGHT,
      active: false,
      components: [part("InputBlocker"), fill()],
    }),
  ],
);

/** The gloops of the line-up, the fighting power, the upgrades and the chat line. */
const bottom = node("bottom", { top: 680, bottom: TAB_BAR_HEIGHT, pinned: true, width: 720, height: 480 }, [
  upgrade,
  node(
    "hero_layout",
    {
      top: 0,
      left: 18,
      pinned: true,
      width: 400,
      height: 50,
      components: [part("Layout", { type: "row", spacing: 6, alignX: "left" })],
    },
    [
      nineSlice(
        "item",
        "images/kit/slot",
        { width: 50, height: 50, active: false, components: [pressable()] },
        [
          sprite("icon", "images/kit/slot", { width: 42, height: 42, y: 1 }),
          sprite("x", `${ICON_FOLDER}close`, { width: 28, height: 28, active: false }),
        ],
      ),
    ],
  ),
  nineSlice("layout", "images/kit/pill", { top: 3, pinned: true, width: 180, height: 42 }, [
    sprite("sword:spr", `${ICON_FOLDER}weapon`, { left: -6, width: 48, height: 48 }),
    label("expend", "", textStyles.gold, { x: 18, width: 122, height: 36 }),
  ]),
  node("chat_entrance_view", { bottom: 0, pinned: true, width: 720, height: 46 }),
]);

const fighting = node(
  "fighting",
  { top: 0, left: 0, right: 0, pinned: true, width: 720, height: FIGHT_HEIGHT },
  [
    node("bg_view", { width: 720, height: FIGHT_HEIGHT }),
    // Put the wind behind the fighters, because it would otherwise cover their faces.
    sprite("rush", "images/fight/effect/rush", { width: 720, height: 400, active: false }),
    fightLayer(),
    { ...titleView(), name: "title_view", y: getYInFight(SIGN_TOP) },
    { ...bossView(), name: "boss_view", y: getYInFight(BOSS_TOP) },
    sprite("mask", "images/kit/white", {
      left: 0,
      right: 0,
      pinned: true,
      width: 720,
      height: FIGHT_HEIGHT,
      color: palette.backdrop,
      components: [part("Opacity")],
    }),
    // Announces a victory. The fight behind it is darkened.
    skeleton("victory", "", { active: false, speed: 1.5 }, [
      ribbon("ribbon", "i18n_31460008", { width: 420, color: "green" }),
    ]),
    nineSlice("shelf", "images/kit/shelf", {
      left: 0,
      right: 0,
      y: (SHELF_HEIGHT - FIGHT_HEIGHT) / 2,
      pinned: true,
      width: 720,
      height: SHELF_HEIGHT,
    }),
    { ...skillView(), name: "skill_view", y: (SHELF_HEIGHT - FIGHT_HEIGHT) / 2 },
  ],
);

/** Background of everything below the fight. */
const ground = sprite("ground", "images/kit/white", {
  left: 0,
  right: 0,
  top: FIGHT_HEIGHT,
  bottom: 0,
  pinned: true,
  color: palette.inner,
});

export default () =>
  node("hall_main_view", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    fighting,
    ground,
    bottom,
    mainQuest,
    { ...flyBox(), x: -282, components: [part("Align", { top: CHEST_TOP })] },
    ...hallButtons,
    rewardButtons,
    node("platform_root", {}, [
      { ...recorder(), active: false },
      node("byte_card", { width: 60, height: 60, active: false }),
    ]),
  ]);
