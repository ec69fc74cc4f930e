import { DESIGN_SIZE, label, node, part, skeleton, sprite } from "#kit/build";
import { button, pressable, rowLayout } from "#kit/buttons";
import { FIGHT_HEIGHT } from "#kit/fight_board";
import { badge, bottomSheet, inner, ribbon, row } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { fillScreen, table } from "#kit/windows";

const TAB_BAR_HEIGHT = 120;
const HEIGHT = DESIGN_SIZE.height - FIGHT_HEIGHT;
const LIST_TOP = 62;
const LIST_SIZE = { width: 688, height: HEIGHT - LIST_TOP - TAB_BAR_HEIGHT };
const ROW_SIZE = { width: 672, height: 132 };
const GO_BUTTON_BOX = { right: 16, y: -22, width: 168, height: 68 };

const dungeonRow = row("dungeon_item", ROW_SIZE, [
  sprite("icon:spr", "", { left: 12, width: 108, height: 108 }),
  label("name:lab", "", "heading", { left: 130, y: 26, width: 300, height: 42 }),
  label("record:lab", "i18n_337", "quiet", { left: 130, y: -18, width: 300, height: 34 }),
  node("ticket", { right: 16, y: 38, width: 168, height: 40, components: [rowLayout(4)] }, [
    sprite("icon:spr", "images/item/item_11021001", { width: 44, height: 44 }),
    label("count:lab", "0/2", "strong"),
  ]),
  button("btn_go", "green", "i18n_339", GO_BUTTON_BOX),
  button("btn_vedio", "orange", "i18n_339", { ...GO_BUTTON_BOX, icon: "images/kit/badge_video" }),
  node("lock", { ...ROW_SIZE, components: [pressable(1)] }, [
    sprite("picture", "images/icon/lock", { right: 66, width: 64, height: 64 }),
    label("text:lab", "i18n_340", "quiet", { left: 130, y: -26, width: 392, height: 58 }),
  ]),
  badge("redpoint", { left: 100, top: 2, width: 36, height: 36, active: false }),
  node("hideout"),
]);

const ARENA_FOLDER = "images/fighting_bg/arena/";
const TEXT_OPTIONS = { left: 176, width: 510 };
const STANDS_BOX = { top: 26, bottom: 302, width: 688 };

/** A gloop on the stands. `bottom` is a share of their height. */
const gloop = (index: number, x: number, bottom: string) =>
  skeleton(`gloop${index}`, "", { x, components: [part("Align", { bottom })] });

const sceneryLayer = (layer: string) =>
  sprite(layer, `${ARENA_FOLDER}${layer}`, {
    width: 1440,
    height: 560,
    components: [part("Align", { cover: true })],
  });

/** Gloops around the prize. */
const stands = node(
  "stands",
  {
    top: STANDS_BOX.top,
    bottom: STANDS_BOX.bottom,
    pinned: true,
    width: STANDS_BOX.width,
    height: HEIGHT - STANDS_BOX.top - STANDS_BOX.bottom,
    components: [part("Mask", { shape: "rounded", radius: 28 })],
  },
  [
    ...["bg0", "bg1", "bg3"].map(sceneryLayer),
    sprite("shine", "images/common/glow", {
      y: 4,
      width: 320,
      height: 320,
      opacity: 210,
      components: [part("glow_rotate_anim", { loadFalse: false })],
    }),
    gloop(3, -164, "27%"),
    gloop(4, 164, "27%"),
    gloop(1, -266, "9%"),
    gloop(2, 266, "9%"),
    ribbon("ribbon", "i18n_11849", { top: 12, pinned: true, width: 450, height: 64, size: 28 }),
    sprite("prize:spr", "", { y: 4, width: 150, height: 150 }),
    label("count:lab", "", outlined(36), { y: -106, width: 200, height: 64, lineHeight: 38 }),
  ],
);

/** Replaces the list of dungeons while the player is fighting. */
const fightState = node(
  "fightState",
  {
    top: 0,
    bottom: 0,
    pinned: true,
    width: 720,
    height: HEIGHT,
    active: false,
    components: [part("FightStands")],
  },
  [
    stands,
    inner("card", { bottom: 134, pinned: true, width: 688, height: 152, tone: "sand" }),
    sprite("picture:spr", "", { bottom: 145, pinned: true, left: 30, width: 130, height: 130 }),
    label("state:lab", "i18n_234", "quiet", { ...TEXT_OPTIONS, bottom: 244, pinned: true, height: 30 }),
    label("name:lab", "", "heading", { ...TEXT_OPTIONS, bottom: 208, pinned: true, height: 38 }),
    label("fightDes:lab", "i18n_326\ni18n_327", "text", {
      ...TEXT_OPTIONS,
      bottom: 144,
      pinned: true,
      height: 62,
      lineHeight: 30,
    }),
    button("btn_runAway", "red", "i18n_235", { bottom: 30, pinned: true, width: 300, height: 92 }),
  ],
);

/** The hall's page with the dungeons, below the fight. */
export default () =>
  node("dungeon_view", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    bottomSheet("bottom", { left: 0, right: 0, top: FIGHT_HEIGHT, components: [part("InputBlocker")] }, [
      node("top", { top: 14, pinned: true, width: 688, height: 50 }, [
        sprite("clock", "images/icon/clock", { left: 6, width: 40, height: 40 }),
        label("leftTime:lab", "i18n_328", "strong", { left: 52, width: 270, height: 36 }),
        label("tip:lab", "i18n_329", textStyles.label, { right: 10, width: 336, height: 30, align: "right" }),
      ]),
      node("dungeon_list", { ...LIST_SIZE, top: LIST_TOP, bottom: TAB_BAR_HEIGHT, pinned: true }, [
        table("common_table_view", dungeonRow, { ...LIST_SIZE, top: 0, bottom: 0, pinned: true }),
      ]),
      fightState,
    ]),
  ]);
