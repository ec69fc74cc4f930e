import { Prefab, ref } from "#engine/prefab";
import { DESIGN_SIZE, node, part, richText } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { panel, ribbon, row } from "#kit/panels";

const WINDOW_SIZE = { width: 640, height: 640 };
const LIST_SIZE = { width: 580, height: 480 };

const entry = row(
  "guild_help_item",
  {
    width: LIST_SIZE.width,
    height: 90,
    components: [part("Layout", { type: "column", fits: true, padding: 22, alignX: "left" })],
  },
  [richText("desc:ric", "text", { maxWidth: LIST_SIZE.width - 56, lineHeight: 33 })],
);

/** A window with explanations. If their text is short, the window reduces its height. */
export default () =>
  node(
    "welfares_help_window",
    { ...DESIGN_SIZE, components: [part("welfares_help_window", { itemPre: new Prefab(entry) })] },
    [
      panel("window", WINDOW_SIZE, [
        node("list", { ...LIST_SIZE, components: [part("ScrollView", { content: ref("view.content") })] }, [
          node("view", { ...LIST_SIZE, top: 0, bottom: 0, pinned: true, components: [part("Mask")] }, [
            node("content", {
              ...LIST_SIZE,
              top: 0,
              pinned: true,
              anchorY: 1,
              components: [part("Layout", { type: "column", fits: true, spacing: 10 })],
            }),
          ]),
        ]),
        node("head", { top: -40, pinned: true, width: WINDOW_SIZE.width, height: 80 }, [
          ribbon("ribbon", "i18n_281", { width: 420, color: "blue" }),
        ]),
        roundButton("close:but", "close", { x: WINDOW_SIZE.width / 2 - 22, top: -12, pinned: true }),
      ]),
    ],
  );
