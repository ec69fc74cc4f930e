import type { NodeData } from "#engine/prefab";
import { stars } from "#kit/bars";
import { KIT_FOLDER, label, nineSlice, node, part, sprite } from "#kit/build";
import { badgedButton, pressable, roundButton } from "#kit/buttons";
import { featureButton } from "#kit/feature_buttons";
import { dressedGloop } from "#kit/figures";
import { TILE_WIDTH } from "#kit/items";
import { palette } from "#kit/palette";
import { badge, bottomSheet, inner, ribbon } from "#kit/panels";
import { outlined } from "#kit/text";
import { drapes, fill } from "#kit/windows";
import { gloopList } from "./personal_role_cell";
import personalRoleViewBlopCell from "./personal_role_view_blop_cell";
import { wingParts } from "./wing_item";

const ICON_FOLDER = "images/icon/";

const PAGE_SIZE = { width: 720, height: 936 };
/**
 * Position and height of the stage with curtains, on which the leading gloop stands. It extends behind the
 * tabs, up to the edge of the screen.
 */
const STAGE_BOX = { top: -224, height: 620 };
/** The panel that covers the stage's floor. */
const SHEET_BOX = { top: 366, width: 720, height: 570 };
/** Distance of the header from the panel's upper edge. */
const HEADER_TOP = 56;
/** Distance of the cards from the panel's upper edge. */
const CARDS_TOP = 118;
/** How far the curtains extend on both sides of the stage, for wide screens. */
const CURTAIN_WIDTH = 1200;
/** Space between two rows of cards. The second row ends above the hall's open tab. */
const ROW_GAP = 8;
const ROW_STEP = 200 + ROW_GAP;

const SLOT_SIZE = { width: 92, height: 92 };
/** Scale of the slots. Three of them and a button must fit between the rail and the panel. */
const SLOT_SCALE = 0.87;
const RIGHT_X = 300;
const LEFT_X = -RIGHT_X;
/** Heights of the slots on both sides of the gloop, and of the buttons below them. */
const SLOT_Y = [36, -48, -132, -224];

/**
 * Converts a height to a percentage, so that the stage and the panel share the additional space on taller
 * screens.
 */
const toPercent = (height: number, total = PAGE_SIZE.height): `${number}%` => `${(100 * height) / total}%`;
const stageBottom = toPercent(PAGE_SIZE.height - STAGE_BOX.top - STAGE_BOX.height);
const lockIcon = (options = {}) =>
  sprite("lock", `${ICON_FOLDER}lock`, { x: 30, y: -28, width: 44, height: 44, active: false, ...options });
const slotBadge = () => badge("redpoint", { x: 36, y: 36, width: 34, height: 34, active: false });

/** A slot for something that the gloop wears. `extraNodes` are between its icon and its lock. */
const wornSlot = (name: string, icon: string, x: number, y: number, extraNodes: NodeData[]) =>
  nineSlice(name, `${KIT_FOLDER}slot`, { x, y, ...SLOT_SIZE, scale: SLOT_SCALE, components: [pressable()] }, [
    sprite("sign", `${ICON_FOLDER}${icon}`, { width: 54, height: 54, opacity: 150 }),
    ...extraNodes,
    lockIcon(),
    slotBadge(),
  ]);

const itemImages = () => [
  sprite("quality", "", SLOT_SIZE),
  sprite("icon", "", { width: 62, height: 62, y: 3 }),
];
const itemHolder = (scale = 1) => [node("item", { ...SLOT_SIZE, scale })];

const equip = node("equip", { width: 720, height: STAGE_BOX.height }, [
  wornSlot("weapon", "weapon", LEFT_X, SLOT_Y[0], itemImages()),
  wornSlot("armor", "armor", LEFT_X, SLOT_Y[1], itemImages()),
  wornSlot("artifact", "rings", LEFT_X, SLOT_Y[2], itemHolder()),
  nineSlice("wing", `${KIT_FOLDER}slot`, { x: RIGHT_X, y: SLOT_Y[1], ...SLOT_SIZE, scale: SLOT_SCALE }, [
    sprite("sign", `${ICON_FOLDER}wings`, { width: 54, height: 54, opacity: 150 }),
    ...wingParts(),
  ]),
  // Scale the mount's tile down to the size of the slots.
  wornSlot("mount", "mounts", RIGHT_X, SLOT_Y[2], itemHolder(SLOT_SIZE.width / TILE_WIDTH)),
]);

const sideCurtains = drapes(palette.red, {
  left: -CURTAIN_WIDTH,
  right: -CURTAIN_WIDTH,
  top: STAGE_BOX.top,
  bottom: 0,
  pinned: true,
  width: 720 + 2 * CURTAIN_WIDTH,
});

const backdrop = node(
  "backdrop",
  {
    top: STAGE_BOX.top,
    width: 720,
    height: STAGE_BOX.height,
    components: [part("Mask"), part("Align", { top: STAGE_BOX.top, bottom: stageBottom })],
  },
  [
    sprite("curtains", "images/hall/role/stage", {
      top: 0,
      bottom: -64,
      pinned: true,
      width: 820,
      height: 684,
    }),
  ],
);

const stage = node(
  "stage",
  {
    top: STAGE_BOX.top,
    width: 720,
    height: STAGE_BOX.height,
    components: [part("Align", { bottom: stageBottom })],
  },
  [
    node("role", { y: -186 }, [dressedGloop("figure")]),
    equip,
    wornSlot("mastery", "talents", RIGHT_X, SLOT_Y[0], []),
    featureButton("troop", `${ICON_FOLDER}line_up`, "i18n_4", { x: RIGHT_X, y: SLOT_Y[3], color: "green" }),
    sprite(
      "lineup_recommend",
      `${KIT_FOLDER}round_blue`,
      { x: LEFT_X, y: SLOT_Y[3] + 6, width: 64, height: 64 },
      [
        sprite("icon", `${ICON_FOLDER}like`, { width: 50, height: 50, y: 3 }),
        label("name:lab", "i18n_31110002", outlined(20), { y: -30, width: 100, height: 26 }),
        // Place this lock below that of the slot above.
        lockIcon({ x: 28, y: 14, width: 36, height: 36 }),
        badge("redpoint", { x: 28, y: 28, width: 32, height: 32, active: false }),
      ],
    ),
  ],
);

const changeButton = badgedButton("change", "green", "i18n_31110001", {
  right: 0,
  width: 236,
  height: 76,
  size: 30,
  fixed: [lockIcon({ x: 110, y: 34, width: 38, height: 38 })],
});

const headerAlign = [part("Align", { top: toPercent(HEADER_TOP, SHEET_BOX.height) })];
const header = node("head", { top: HEADER_TOP, width: 688, height: 76, components: headerAlign }, [
  sprite("quality:spr", "", { left: -4, width: 90, height: 54 }),
  node(
    "who",
    { left: 86, width: 190, height: 76, components: [part("Layout", { type: "column", spacing: 2 })] },
    [
      label("level:lab", "", "heading", { width: 190, height: 38, align: "left" }),
      node("star", { width: 190, height: 32 }, [stars("star", 3, { left: 0, size: 32 })]),
    ],
  ),
  sprite("race:spr", "", { left: 286, width: 52, height: 52, components: [pressable()] }),
  roundButton("prop", "blue", { x: 54, width: 76, icon: `${ICON_FOLDER}notes` }),
  changeButton,
]);

const freeSlots = (row: number, slotName: string) =>
  [-1, 0, 1].map((column) =>
    inner(
      `place${3 * row + column + 2}`,
      {
        x: column * 234,
        top: 14 + ROW_GAP + row * ROW_STEP,
        width: 220,
        height: 200,
        components: [pressable(0.96)],
      },
      [
        sprite("plus", `${KIT_FOLDER}plus`, { y: 20, width: 64, height: 64 }),
        sprite("lock", `${ICON_FOLDER}lock`, { y: 20, width: 72, height: 72 }),
        label("text:lab", slotName, "quiet", { y: -54, width: 180 }),
      ],
    ),
  );

const LIST_BOX = { top: CARDS_TOP, width: 720, height: SHEET_BOX.height - CARDS_TOP };
const alignBelowHeader = () => [part("Align", { top: toPercent(CARDS_TOP, SHEET_BOX.height), bottom: 0 })];

/** The line-up. Its free slots are in front of the list, which would otherwise take their taps. */
const team = node("team", { ...LIST_BOX, components: alignBelowHeader() }, [
  gloopList("list", personalRoleViewBlopCell(), { top: 0, bottom: 0 }, ROW_GAP),
  node("places", { top: 0, pinned: true, width: 720, height: 2 * ROW_STEP + 14 }, [
    ...freeSlots(0, "i18n_5"),
    ...freeSlots(1, "i18n_6"),
  ]),
]);

const propRow = node("personal_role_prop_cell", {
  width: 688,
  height: 64,
  components: [part("Layout", { type: "row", spacing: 12, alignX: "left" })],
});

/**
 * The leader of the line-up on a stage, with its equipment. The panel below shows the whole line-up, or the
 * player's properties.
 */
export default () =>
  node("personal_role_view", { ...PAGE_SIZE, components: [fill()] }, [
    sideCurtains,
    backdrop,
    stage,
    bottomSheet(
      "sheet",
      {
        ...SHEET_BOX,
        pinned: false,
        components: [part("Align", { top: toPercent(SHEET_BOX.top), bottom: 0 })],
      },
      [
        team,
        node("props", { ...LIST_BOX, components: alignBelowHeader() }, [
          gloopList("list", propRow, { top: 0, bottom: 0 }),
        ]),
        header,
        ribbon("ribbon", "", { top: -38, pinned: true, width: 420, color: "blue", labelName: "name:lab" }),
      ],
    ),
  ]);
