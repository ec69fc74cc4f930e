import type { NodeData } from "#engine/prefab";
import { label, node, part, richText } from "#kit/build";
import { outlined } from "#kit/text";

/** Width of a skill's line. */
export const LINE_WIDTH = 600;

/** A skill: its name with the nodes `beside` it, and below that its effect. As high as its text. */
export const skillLine = (name: string, beside: NodeData[] = []) =>
  node(
    name,
    {
      width: LINE_WIDTH,
      height: 90,
      components: [
        part("Layout", { type: "column", spacing: 4, padding: [0, 6, 0, 10], alignX: "left", fits: true }),
      ],
    },
    [
      node(
        "skill_name_info",
        {
          width: LINE_WIDTH,
          height: 36,
          components: [part("Layout", { type: "row", spacing: 10, alignX: "left" })],
        },
        [label("skill_name:lab", "", outlined(26)), ...beside, label("skill_level:lab", "", outlined(22))],
      ),
      richText("skill_des:ric", outlined(21), { maxWidth: LINE_WIDTH - 8, lineHeight: 27 }),
    ],
  );
