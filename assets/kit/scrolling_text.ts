import { type ComponentData, type NodeData, ref } from "#engine/prefab";
import { type NodeOptions, node, part } from "./build";
import { inner } from "./panels";
import { texts } from "./text";

const PADDING = 22;

type Room = NodeOptions & { width: number; height: number };

/** A rich text that scrolls if it is too long: "<name>.view.text:ric". `more` are components of the text. */
export function scrollingRichText(
  name: string,
  words: object,
  place: Room,
  more: ComponentData[] = [],
): NodeData {
  const { width, height, components = [] } = place;
  const scroll = part("ScrollView", { content: ref("view/text:ric") });
  return node(name, { ...place, components: [scroll, ...components] }, [
    node("view", { width, height, components: [part("Mask")] }, [
      node("text:ric", {
        x: -width / 2,
        y: height / 2,
        anchorX: 0,
        anchorY: 1,
        components: [part("RichText", { maxWidth: width, ...words }), ...more],
      }),
    ]),
  ]);
}

/**
 * A recessed area with a rich text of any length: "<name>.content:scroll.view.text:ric". `links` are
 * components of the text that handle its links.
 */
export function scrollingText(
  name: string,
  text: string,
  options: Room & { links?: ComponentData[] },
): NodeData {
  const { links, ...place } = options;
  const size = { width: place.width - 2 * PADDING, height: place.height - 2 * PADDING };
  const words = { style: texts.text, lineHeight: 38, text };
  return inner(name, place, [scrollingRichText("content:scroll", words, size, links)]);
}
