import type { NodeData } from "#engine/prefab";
import { label, type NodeOptions, nineSlice, node, part, sprite } from "#kit/build";
import { button, pressable } from "#kit/buttons";
import { card, inner } from "#kit/panels";

/*
 * Layout of a message, from top to bottom: the time, then the sender's avatar and name, then the text. The
 * player's own messages are at the right edge, all others at the left one.
 */

export const CELL_WIDTH = 640;
const MAX_LINE_WIDTH = 400;
const LINE_HEIGHT = 38;
const BUBBLE_Y = -46;
/** How much higher a cell is than its bubble. */
const CELL_PADDING = 80;
const CARD_SIZE = { width: 460, height: 140 };

type Side = "my" | "other";

const getEdgeAnchor = (side: Side) => ({ anchorX: side === "my" ? 1 : 0 });
/** Returns the x position at this distance from the edge of the sender's side. */
const getXFromEdge = (side: Side, distance: number) => (side === "my" ? 1 : -1) * (CELL_WIDTH / 2 - distance);

const senderNodes = (side: Side): NodeData[] => {
  const name = [
    label("name:lab", "", "label"),
    sprite("title", "", { width: 130, height: 32 }),
    label("guild:lab", "", "label"),
  ];
  return [
    label("time:lab", "", "label", { y: -16, width: 360, height: 26 }),
    node("head", { x: getXFromEdge(side, 44), y: -56, width: 80, height: 80 }, [node("head")]),
    node(
      "name",
      {
        ...getEdgeAnchor(side),
        x: getXFromEdge(side, 104),
        y: -26,
        width: MAX_LINE_WIDTH,
        height: 34,
        components: [
          part("Layout", { type: "row", spacing: 8, alignX: side === "my" ? "right" : "left" }),
          pressable(0.98),
        ],
      },
      side === "my" ? name.reverse() : name,
    ),
  ];
};

const cell = (name: string, side: Side, height: number, children: NodeData[]) =>
  node(name, { width: CELL_WIDTH, height, anchorY: 1 }, [...senderNodes(side), ...children]);

/** A bubble that is as large as its text. */
export function speechBubble(name: string, side: Side) {
  const bubbleOptions = { ...getEdgeAnchor(side), anchorY: 1, y: BUBBLE_Y };
  const inward = side === "my" ? -20 : 20;
  const textOptions: NodeOptions = { ...getEdgeAnchor(side), anchorY: 1, x: inward, y: -5 };
  return cell(name, side, 48 + CELL_PADDING, [
    nineSlice("bg", "images/hall/decorate/11143000", {
      ...bubbleOptions,
      x: getXFromEdge(side, 96),
      width: 200,
      height: 48,
    }),
    node(
      "content",
      { ...bubbleOptions, x: getXFromEdge(side, 106), width: 180, height: 48, components: [pressable(0.98)] },
      [
        label("chat:lab", "", "text", {
          ...textOptions,
          width: MAX_LINE_WIDTH,
          lineHeight: LINE_HEIGHT,
          overflow: "grow",
        }),
        label("tmp:lab", "", "text", { ...textOptions, lineHeight: LINE_HEIGHT, opacity: 0 }),
      ],
    ),
  ]);
}

/**
 * A message that the game sends for a player, such as a call for help: an image, a text, and a button that
 * opens what it is about.
 */
export function messageCard(
  name: string,
  side: Side,
  action: { name: string; text: string; icon?: string },
  textNodes: NodeData[] = [
    label("chat:lab", "", "text", { x: 56, y: 30, width: 300, height: 68, align: "left" }),
  ],
) {
  const bubbleOptions = {
    ...getEdgeAnchor(side),
    anchorY: 1,
    x: getXFromEdge(side, 96),
    y: BUBBLE_Y,
    ...CARD_SIZE,
  };
  const middle = { x: side === "my" ? -CARD_SIZE.width / 2 : CARD_SIZE.width / 2, y: -CARD_SIZE.height / 2 };
  return cell(name, side, CARD_SIZE.height + 64, [
    card("bg", bubbleOptions),
    node("content", { ...bubbleOptions, components: [part("Button")] }, [
      inner("field", { tone: "sky", x: middle.x - 168, y: middle.y, width: 104, height: 108 }),
      sprite("icon", action.icon ?? "", { x: middle.x - 168, y: middle.y, width: 88, height: 88 }),
      ...textNodes.map((line) => ({ ...line, x: middle.x + (line.x ?? 0), y: middle.y + (line.y ?? 0) })),
      button(action.name, "green", action.text, {
        x: middle.x + 130,
        y: middle.y - 32,
        width: 150,
        height: 60,
        size: 25,
      }),
    ]),
  ]);
}

const callForHelpTexts = [
  label("chat:lab", "i18n_13176", "strong", { x: 56, y: 42, width: 300, height: 34, align: "left" }),
  label("text:lab", "i18n_13177", "quiet", { x: -28, y: -19, width: 144, height: 80, align: "left" }),
];

const buyAction = { name: "buy", text: "i18n_31120002" };
const goAction = { name: "goto", text: "i18n_170" };
const helpAction = { name: "gotoHelp", text: "i18n_13229", icon: "images/icon/barbecue" };

/** The cell for each kind of message. "my" is for the player's own messages, "other" for those of others. */
export const cellsByKey: Record<string, NodeData> = {
  text_my: speechBubble("chat_type_my_speak", "my"),
  text_other: speechBubble("chat_type_other_speak", "other"),
  sys: speechBubble("chat_type_sys_speak", "other"),
  charge_my: messageCard("chat_type_my_charge", "my", buyAction),
  charge_other: messageCard("chat_type_other_charge", "other", buyAction),
  share_my: messageCard("chat_type_my_share", "my", goAction),
  share_other: messageCard("chat_type_other_share", "other", goAction),
  bbqsos_my: messageCard("chat_type_my_bbqsos", "my", helpAction, callForHelpTexts),
  bbqsos_other: messageCard("chat_type_other_bbqsos", "other", helpAction, callForHelpTexts),
};
