import type { NodeData } from "#engine/prefab";
import { bar } from "#kit/bars";
import { label, node } from "#kit/build";
import { card, inner } from "#kit/panels";

const SIZE = { width: 560, height: 132 };

/** A notification about a task. `extra` is to the left of the text. */
export const popup = (name: string, extra: NodeData): NodeData =>
  node(name, SIZE, [
    card("bg", SIZE, [inner("bg2", { width: SIZE.width - 16, height: SIZE.height - 16, tone: "leaf" })]),
    extra,
    label("title0:lab", "i18n_209", "strong", { left: 131, y: 26, width: 270, height: 60, lineHeight: 30 }),
    label("title1:lab", "", "quiet", { left: 327, y: -32, width: 90, height: 30 }),
    node("pb_bg", { x: -56, y: -32, width: 190, height: 30 }, [
      bar("pb_bar:pro", { width: 190, height: 30, color: "green" }),
    ]),
    node("reward", { right: 28, width: 92, height: 92 }),
  ]);
