import type { NodeData } from "#engine/prefab";
import { bar } from "#kit/bars";
import { label, nineSlice, node, skeleton, sprite } from "#kit/build";
import { type ButtonOptions, button, pressable, roundButton } from "#kit/buttons";
import { badge, type InnerTone, inner, plate } from "#kit/panels";
import { outlined } from "#kit/text";

/** Size of the cards below the guild's hall, which show the guild's common activities. */
export const CARD_SIZE = { width: 322, height: 250 };
const INNER_WIDTH = CARD_SIZE.width - 28;
/** Position and size of the line between a card's image and its button. */
const LINE_BOX = { y: -38, width: INNER_WIDTH, height: 36 };
const BUTTON_BOX = { y: -86, width: 200, height: 62 };
const ICON_FOLDER = "images/icon/";

const card = (name: string, title: string, tone: InnerTone, children: NodeData[], isButton = false) =>
  nineSlice(name, "images/kit/card", { ...CARD_SIZE, components: isButton ? [pressable(0.98)] : [] }, [
    inner("ground", { y: 30, width: INNER_WIDTH, height: 162, tone }),
    ...children,
    label("title:lab", title, outlined(24), { y: 96, width: INNER_WIDTH - 92, height: 32 }),
  ]);

const cardImage = (path: string) => sprite("picture", path, { y: 26, width: 104, height: 104 });
const enterButton = (name: string, text: string, options: ButtonOptions = {}) =>
  button(name, "green", text, { ...BUTTON_BOX, ...options });
const cornerBadgeOptions = {
  x: CARD_SIZE.width / 2 - 20,
  y: CARD_SIZE.height / 2 - 18,
  width: 38,
  height: 38,
  active: false,
};
const badgeOptions = {
  fixed: [badge("redpoint", { x: BUTTON_BOX.width / 2 - 8, y: 26, width: 36, height: 36, active: false })],
};

/** Card with the guild's current boss. A tap anywhere on it opens the boss's window. */
export const bossCard = card(
  "guild_act_item",
  "i18n_626",
  "rose",
  [
    sprite("rays", "images/kit/rays", { x: -66, y: 34, width: 150, height: 150, opacity: 130 }),
    skeleton("boss", "", { x: -74, y: -22, scale: 0.5 }),
    label("boss_name:lab", "", outlined(22), { x: 66, y: 50, width: 144, height: 56, lineHeight: 26 }),
    label("stage_text", "i18n_12", outlined(20), { x: 46, y: 6, width: 70, height: 26 }),
    label("stage:lab", "", outlined(28), { x: 104, y: 6, width: 44, height: 36 }),
    bar("health:pro", { ...LINE_BOX, color: "red", text: "", progress: 1 }),
    enterButton("btn_enter", "i18n_339"),
    badge("redpoint", cornerBadgeOptions),
  ],
  true,
);

const warCard = card("item_gvg_entrance", "i18n_29500012", "violet", [
  cardImage(`${ICON_FOLDER}guild_war`),
  plate("timer", { ...LINE_BOX, height: 38 }, [
    node("Layout", { ...LINE_BOX, y: 0 }, [
      label("time", "", outlined(20), { width: INNER_WIDTH - 20, height: 28 }),
    ]),
  ]),
  enterButton("btn_signup", "i18n_11268", { ...badgeOptions, labelName: "txt" }),
  enterButton("btn_enter", "i18n_339", badgeOptions),
  roundButton("btn_tip", "info", { x: INNER_WIDTH / 2 - 18, y: 92, width: 42 }),
]);

const comingCard = (name: string, title: string, icon: string, text: string, active = true): NodeData => ({
  ...card(name, title, "leaf", [
    cardImage(ICON_FOLDER + icon),
    label("name:lab", text, "strong", { y: -86, width: INNER_WIDTH, height: 66, lineHeight: 32 }),
  ]),
  active,
});

/**
 * Cards of the guild's activities. The first one replaces the boss's card while the guild can't fight a boss.
 */
export const homeCards = [
  comingCard("item", "i18n_626", "guild_boss", "i18n_912", false),
  warCard,
  comingCard("item-002", "", "map", "i18n_11283"),
];
