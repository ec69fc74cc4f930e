import { type NodeData, Prefab, ref } from "#engine/prefab";
import { pill } from "#kit/bars";
import { DESIGN_SIZE, label, type NodeOptions, nineSlice, node, part, skeleton, sprite } from "#kit/build";
import { pressable, roundButton } from "#kit/buttons";
import { palette } from "#kit/palette";
import { badge, plate } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";
import { fill, fillScreen, wallpaper } from "#kit/windows";
import { landButton } from "../territory/territory_parts";
import { bossCard, CARD_SIZE, homeCards } from "./home_cards";
import { guildIcon } from "./parts";

const HALL_IMAGE = "images/background/guild";

/** Distance from the lower edge to the chat line, above the hall's tab bar. */
const CHAT_BOTTOM = 124;
/** Distance from the lower edge to the cards, above the chat line. */
const CARDS_BOTTOM = 174;
/** Distance from the lower edge to the floor, above the cards. */
const FLOOR_BOTTOM = CARDS_BOTTOM + CARD_SIZE.height + 58;

const head = plate("top", { top: 104, pinned: true, width: 704, height: 92 }, [
  guildIcon("icon:spr", { left: 8, width: 84 }),
  nineSlice("tag", "images/kit/level_tag", { left: 66, bottom: 2, width: 46, height: 30 }),
  label("g_level:lab", "", textStyles.brightTiny, {
    left: 69,
    bottom: 4,
    width: 40,
    height: 26,
    align: "center",
  }),
  label("g_name:lab", "", outlined(28), { left: 118, y: 18, width: 250, height: 38 }),
  label("g_id:lab", "", textStyles.brightSmall, { left: 118, y: -22, width: 200, height: 30 }),
  pill("coin_bg", "images/item/item_11022004", "", {
    x: 106,
    width: 152,
    labelName: "g_coin:lab",
    components: [pressable()],
  }),
  node("btn_datail", { right: 86, width: 72, height: 72, components: [pressable()] }, [
    sprite("disc", "images/kit/round_blue", { width: 72, height: 72 }),
    sprite("icon", "images/icon/guild_members", { y: 2, width: 52, height: 52 }),
    badge("redpoint", { x: 26, y: 26, width: 32, height: 32, active: false }),
  ]),
]);

const BUBBLE_SIZE = { width: 168, height: 72 };
const bubble = (options: NodeOptions) =>
  node("popbg", { ...BUBBLE_SIZE, ...options }, [
    sprite("tail", "images/kit/tip_arrow", {
      y: -BUBBLE_SIZE.height / 2 - 13,
      width: 30,
      height: 20,
      anchorY: 0,
    }),
    sprite("bubble", "images/kit/bubble", { ...BUBBLE_SIZE, mode: "sliced" }),
    label("talk", "", textStyles.label, { y: 3, width: BUBBLE_SIZE.width - 34, height: 54, lineHeight: 23 }),
  ]);

/** A member's gloop, with its feet at the node's position. All speech bubbles have the same size. */
const memberFigure = (index: number, x: number, height: number, scale: number): NodeData =>
  node(`spineAn${index}`, { x, bottom: FLOOR_BOTTOM + height, pinned: true, scale, active: false }, [
    sprite("shadow", "images/kit/dark", { mode: "sliced", width: 130, height: 26, opacity: 70 }),
    skeleton("wing", "", { y: 62 }),
    skeleton("spine", ""),
    label("g_name", "", textStyles.brightTiny, { y: -16, width: 170, height: 26 }),
    bubble({ x: x < 0 ? -4 : 4, y: 178, scale: 1 / scale }),
  ]);

const cards = node(
  "list",
  {
    bottom: CARDS_BOTTOM,
    pinned: true,
    width: DESIGN_SIZE.width,
    height: CARD_SIZE.height + 24,
    components: [
      part("Mask"),
      part("ScrollView", { content: ref("content"), horizontal: true, vertical: false }),
    ],
  },
  [
    node(
      "content",
      {
        x: -DESIGN_SIZE.width / 2,
        anchorX: 0,
        width: DESIGN_SIZE.width,
        height: CARD_SIZE.height + 24,
        components: [part("Layout", { type: "row", spacing: 12, padding: 14, fits: true })],
      },
      homeCards,
    ),
  ],
);

const ROOM_NAME_OPTIONS = { y: -44, width: 120, height: 52, lineHeight: 24, alignY: "top" } as const;
/** A button that opens another room. Some languages need two lines for its name. */
const roomButton = (
  name: string,
  icon: string,
  text: string,
  options: Parameters<typeof landButton>[3],
): NodeData => {
  const data = landButton(name, icon, text, options);
  const nameLabel = label("name:lab", text, outlined(22), ROOM_NAME_OPTIONS);
  return {
    ...data,
    children: data.children?.map((child) => (child.name === nameLabel.name ? nameLabel : child)),
  };
};

const page = node("win_Node", { ...DESIGN_SIZE, components: [fill()] }, [
  // Makes the cup on the mantelpiece shine.
  node("bg_ske", { y: 268 }, [
    sprite("shine", "images/kit/rays", {
      width: 300,
      height: 300,
      opacity: 120,
      components: [part("glow_rotate_anim", { loadFalse: false })],
    }),
  ]),
  roomButton("btn_shop", "guild_shop", "i18n_212", { x: -292, y: 152, color: "green" }),
  roomButton("btn_science", "guild_science", "i18n_31710007", { x: 292, y: 152, color: "purple" }),
  node("science", { x: 292, y: 152, width: 116, height: 92 }, [
    badge("redpoint", { x: 32, y: 32, width: 32, height: 32, active: false }),
  ]),
  memberFigure(3, -264, 34, 1),
  memberFigure(4, 264, 34, 1),
  memberFigure(2, 90, 20, 1.04),
  memberFigure(1, -88, 0, 1.2),
  node("signs", { bottom: FLOOR_BOTTOM, pinned: true }),
  head,
  roundButton("btn_close", "close", { x: 312, top: 118, pinned: true, width: 64 }),
  cards,
  node("chat_entrance_view", { bottom: CHAT_BOTTOM, pinned: true, width: 720, height: 46 }),
]);

/** A neighboring hall, which is visible on wide screens, in dimmer light. */
const neighboringHall = (index: number) =>
  sprite(`hall${index}`, HALL_IMAGE, {
    ...DESIGN_SIZE,
    x: index * DESIGN_SIZE.width,
    scaleX: index % 2 === 0 ? 1 : -1,
    color: palette.gray,
  });

const hall = node("hall", { ...DESIGN_SIZE, top: 0, bottom: 0, pinned: true }, [
  ...[-2, -1, 1, 2].map(neighboringHall),
  wallpaper("picture", HALL_IMAGE),
]);

/** The guild's hall with some of its members, and the cards of its activities. */
export default () =>
  node(
    "guild_main_view",
    {
      ...DESIGN_SIZE,
      components: [
        fillScreen(),
        part("InputBlocker"),
        part("guild_main_view", { actItem: new Prefab(bossCard) }),
      ],
    },
    [hall, page],
  );
