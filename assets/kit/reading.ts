import { type ComponentData, type NodeData, ref } from "#engine/prefab";
import { type NodeOptions, node, part } from "./build";
import { inner } from "./panels";
import { texts } from "./text";

const RIM = 22;

/**
 * A field with a rich text of any length, which scrolls: "<name>.content:scroll.view.text:ric". Further components
 * stand on the text, for its links.
 */
export function reading(
  name: string,
  text: string,
  options: NodeOptions & { width: number; height: number; links?: ComponentData[] },
): NodeData {
  const { links = [], ...place } = options;
  const size = { width: place.width - 2 * RIM, height: place.height - 2 * RIM };
  const words = part("RichText", { style: texts.text, maxWidth: size.width, lineHeight: 38, text });
  return inner(name, place, [
    node("content:scroll", { ...size, components: [part("ScrollView", { content: ref("view/text:ric") })] }, [
      node("view", { ...size, components: [part("Mask")] }, [
        node("text:ric", {
          x: -size.width / 2,
          y: size.height / 2,
          anchorX: 0,
          anchorY: 1,
          components: [words, ...links],
        }),
      ]),
    ]),
  ]);
}
