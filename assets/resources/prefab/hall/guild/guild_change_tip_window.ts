import type { NodeData } from "#engine/prefab";
import { field } from "#kit/bars";
import { label, node, sprite } from "#kit/build";
import { button, rowLayout } from "#kit/buttons";
import { outlined } from "#kit/text";
import { guildWindow } from "./parts";

const BUTTON_BOX = { y: -96, width: 340, height: 112 };

/** A button with a line below its text. The window sets that line. */
const changeButton = (line: NodeData) =>
  button("btn", "green", "", {
    ...BUTTON_BOX,
    fixed: [label("text", "i18n_31710030", outlined(34), { y: 26, width: 300, height: 46 }), line],
  });

const LINE_BOX = { y: -20, width: 300, height: 38 };

export default () =>
  guildWindow(
    "guild_change_tip_window",
    "i18n_634",
    { width: 620, height: 420, color: "blue", close: "btn_close" },
    [
      node("name_view", { width: 560, height: 340 }, [
        label("caption", "i18n_31710025", "quiet", { y: 108, width: 520, height: 32 }),
        field("nameEdx:edi", "", { y: 46, width: 500, height: 76 }),
        changeButton(
          node("layout", { ...LINE_BOX, components: [rowLayout(6)] }, [
            sprite("diamond", "images/item/item_11011001", { width: 38, height: 38 }),
            label("cost:lab", "", outlined(24)),
          ]),
        ),
      ]),
      node("notice_view", { width: 560, height: 340, active: false }, [
        label("caption", "i18n_31710026", "quiet", { y: 108, width: 520, height: 32 }),
        field("noticeEdx:edi", "", { y: 46, width: 560, height: 76 }),
        changeButton(label("time:lab", "", outlined(24), LINE_BOX)),
      ]),
    ],
  );
