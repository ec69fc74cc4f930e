import type { NodeData } from "#engine/prefab";
import { DESIGN_SIZE, label, nineSlice, node, part, richText, sprite } from "#kit/build";
import { button } from "#kit/buttons";
import { card } from "#kit/panels";
import { textStyles } from "#kit/text";
import { fillScreen } from "#kit/windows";

/** Color of the area around a target, which takes the touches that miss the target. */
const DARK_COLOR = "#000000a8";

const darkArea = (name: string): NodeData =>
  sprite(name, "images/kit/white", {
    width: 100,
    height: 100,
    color: DARK_COLOR,
    components: [part("InputBlocker")],
  });

/** The pointer. Its fingertip is at the node's position. */
const hand = (name: string, options: object = {}): NodeData =>
  node(name, options, [
    node("tap", { components: [part("guide_hand")] }, [
      sprite("picture", "images/guide/hand", { x: 38, y: -52, width: 108, height: 119 }),
    ]),
  ]);

/** Size that covers any screen. */
const COVER_SIZE = { width: 4000, height: 4000 };

const mask = (name: string, extraNodes: NodeData[] = []): NodeData =>
  node(name, DESIGN_SIZE, [
    darkArea("top"),
    darkArea("bottom"),
    darkArea("left"),
    darkArea("right"),
    nineSlice("mask", "images/guide/light", { width: 200, height: 100 }),
    nineSlice("mask-001", "images/kit/chosen", { width: 200, height: 100 }),
    hand("hand-001"),
    ...extraNodes,
  ]);

const dialog = node("dialog", DESIGN_SIZE, [
  node("click", COVER_SIZE),
  // Speaker and text are low enough not to cover what the text is about, and high enough for the pointer
  // below them not to touch the hall's tabs.
  sprite("player", "images/guide/player0", { x: -250, y: -354, width: 214, height: 200 }),
  card("bg", { x: 100, width: 500, height: 160, y: -350 }, [
    richText("desc:ric", "text", { x: -220, anchorX: 0, anchorY: 1, maxWidth: 440, lineHeight: 36 }),
    hand("hand", { x: 160 }),
  ]),
]);

const debug = node("debug", { ...DESIGN_SIZE, components: [fillScreen()] }, [
  label("guide_id:lab", "", textStyles.brightTiny, { left: 12, bottom: 230 }),
  button("skip:but", "grey", "skip", { width: 90, height: 44, left: 12, bottom: 176 }),
]);

/** A step of the tutorial: the speaker, the highlighted target and the pointer. */
export default node("guide_view", { ...DESIGN_SIZE, components: [fillScreen()] }, [
  node("win_node", DESIGN_SIZE, [
    mask("mask"),
    mask("upgrade_prop", [hand("scroll"), node("scroll_click")]),
    node("blank", DESIGN_SIZE),
    node("embedded_guide", {}, [hand("hand")]),
    dialog,
    node("click", COVER_SIZE),
    debug,
  ]),
]);
