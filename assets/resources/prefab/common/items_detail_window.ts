import { bar } from "#kit/bars";
import { label, node, part, richText } from "#kit/build";
import { button } from "#kit/buttons";
import { TILE_SIZE } from "#kit/items";
import { inner } from "#kit/panels";
import { popUp } from "#kit/windows";

const WIDTH = 620;
const ROW_WIDTH = WIDTH - 56;
const CONTENT_HEIGHT = 560;

/** A bonus for owning or wearing the item. */
const bonus = (name: string, title: string) =>
  inner(name, { tone: "sand", width: ROW_WIDTH, height: 62 }, [
    label("title:lab", title, "text", { left: 20, width: 290 }),
    label("value:lab", "", "gain", { right: 20, width: 210, align: "right" }),
  ]);

export default () =>
  popUp("items_detail_window", "i18n_425", { width: WIDTH, height: CONTENT_HEIGHT + 92, ribbon: "blue" }, [
    node(
      "content",
      {
        top: 62,
        width: ROW_WIDTH,
        height: CONTENT_HEIGHT,
        components: [part("Layout", { type: "column", spacing: 12, alignY: "top" })],
      },
      [
        node("head", { width: ROW_WIDTH, height: 136 }, [
          node("item", { left: 10, ...TILE_SIZE }),
          label("name:lab", "", "heading", { left: 154, top: 6, width: 394 }),
          label("type:lab", "", "quiet", { left: 154, top: 50, width: 394 }),
          label("level:lab", "", "strong", { left: 154, top: 88, width: 170 }),
          bar("copies:pro", { right: 10, top: 88, width: 210, height: 36, color: "green", text: "" }),
        ]),
        inner("skill", { tone: "sky", width: ROW_WIDTH, height: 132 }, [
          richText("text", "text", { maxWidth: ROW_WIDTH - 44, lineHeight: 34, align: "center" }),
        ]),
        inner("board", { width: ROW_WIDTH, height: 132 }, [
          label("desc:lab", "", "text", { width: ROW_WIDTH - 40, height: 112, lineHeight: 34 }),
        ]),
        bonus("own", "i18n_80"),
        bonus("worn", "i18n_110"),
        node("buttons", { width: ROW_WIDTH, height: 96 }, [
          button("wear:but", "blue", "i18n_63", { left: 4, width: 268, height: 92 }),
          button("upgrade:but", "green", "i18n_21", { right: 4, width: 268, height: 92, pays: true }),
        ]),
      ],
    ),
  ]);
