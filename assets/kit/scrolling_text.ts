import { type ComponentData, type NodeData, ref } from "#engine/prefab";
import { type NodeOptions, node, part } from "./build";
import { inner } from "./panels";
import { textStyles } from "./text";

const PADDING = 22;

type SizedOptions = NodeOptions & { width: number; height: number };

/** A rich text that scrolls if it is too long: "<name>.view.text:ric". `textComponents` are components of the text. */
export function scrollingRichText(
  name: string,
  textValues: object,
  options: SizedOptions,
  textComponents: ComponentData[] = [],
): NodeData {
  const { width, height, components = [] } = options;
  const scroll = part("ScrollView", { content: ref("view.text:ric") });
  return node(name, { ...options, components: [scroll, ...components] }, [
    node("view", { width, height, components: [part("Mask")] }, [
      node("text:ric", {
        x: -width / 2,
        y: height / 2,
        anchorX: 0,
        anchorY: 1,
        components: [part("RichText", { maxWidth: width, ...textValues }), ...textComponents],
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
  options: SizedOptions & { links?: ComponentData[] },
): NodeData {
  const { links, ...nodeOptions } = options;
  const size = { width: nodeOptions.width - 2 * PADDING, height: nodeOptions.height - 2 * PADDING };
  const textValues = { style: textStyles.text, lineHeight: 38, text };
  return inner(name, nodeOptions, [scrollingRichText("content:scroll", textValues, size, links)]);
}
