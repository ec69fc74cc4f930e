import { Prefab, ref } from "#engine/prefab";
import { node, part, richText } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { panel, ribbon, row } from "#kit/panels";

const WINDOW = { width: 640, height: 640 };
const LIST = { width: 580, height: 480 };

const entry = row(
  "guild_help_item",
  {
    width: LIST.width,
    height: 90,
    components: [part("Layout", { type: "column", fits: true, padding: 22, alignX: "left" })],
  },
  [richText("desc:ric", "text", { maxWidth: LIST.width - 56, lineHeight: 33 })],
);

/** As high as its words, see the window. */
export default () =>
  node(
    "welfares_help_window",
    { width: 720, height: 1280, components: [part("welfares_help_window", { itemPre: new Prefab(entry) })] },
    [
      panel("window", WINDOW, [
        node("list", { ...LIST, components: [part("ScrollView", { content: ref("view/content") })] }, [
          node("view", { ...LIST, components: [part("Mask"), part("Align", { top: 0, bottom: 0 })] }, [
            node("content", {
              ...LIST,
              y: LIST.height / 2,
              anchorY: 1,
              components: [
                part("Layout", { type: "column", fits: true, spacing: 10 }),
                part("Align", { top: 0 }),
              ],
            }),
          ]),
        ]),
        node(
          "head",
          {
            width: WINDOW.width,
            height: 80,
            y: WINDOW.height / 2,
            components: [part("Align", { top: -40 })],
          },
          [ribbon("ribbon", "i18n_281", { width: 420, color: "blue" })],
        ),
        roundButton("close:but", "close", {
          x: WINDOW.width / 2 - 22,
          y: WINDOW.height / 2 - 22,
          components: [part("Align", { top: -12 })],
        }),
      ]),
    ],
  );
