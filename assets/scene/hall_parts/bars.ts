import type { NodeData } from "#engine/prefab";
import { KIT_FOLDER, label, nineSlice, node, part, sprite } from "#kit/build";
import { pressable } from "#kit/buttons";
import { badge } from "#kit/panels";
import { outlined, textStyles } from "#kit/text";

const ICON_FOLDER = "images/icon/";

const TAB_WIDTH = 144;

function tab(name: string, index: number, icon: string, text: string): NodeData {
  const isLast = index === 4;
  return node(
    name,
    {
      x: (index - 2) * TAB_WIDTH,
      width: TAB_WIDTH,
      height: 120,
      components: [part("Toggle", { mark: { $ref: "Checkmark" }, isChecked: false })],
    },
    [
      isLast
        ? node("line")
        : sprite("line", `${KIT_FOLDER}divider`, { x: TAB_WIDTH / 2, width: 6, height: 74 }),
      sprite("icon:spr", icon, { y: 17, width: 72, height: 72 }),
      label("name:lab", text, outlined(22), { y: -36, width: TAB_WIDTH - 14, height: 28 }),
      nineSlice("Checkmark", `${KIT_FOLDER}bottom_tab`, { y: 11, width: TAB_WIDTH + 2, height: 142 }, [
        sprite("icon:spr", icon, { y: 14, width: 92, height: 92 }),
        label("name:lab", text, outlined(26), { y: -50, width: TAB_WIDTH - 10, height: 32 }),
        // Shows that another tap closes the page.
        sprite("cross", `${ICON_FOLDER}close`, { left: 12, top: 14, pinned: true, width: 30, height: 30 }),
      ]),
      node("lock", { width: TAB_WIDTH, height: 120, active: false }, [
        sprite("lock:spr", `${ICON_FOLDER}lock`, { x: 34, y: 28, width: 44, height: 44 }),
      ]),
      badge("redpoint", { x: 42, y: 44, width: 36, height: 36, active: false }),
    ],
  );
}

/** The five tabs at the bottom. Each opens its page over the hall. */
export const bottomBar = () =>
  nineSlice(
    "node_bottom",
    `${KIT_FOLDER}bottom_bar`,
    { left: 0, right: 0, bottom: 0, pinned: true, width: 720, height: 120 },
    [
      node(
        "toggleContainer",
        {
          width: 720,
          height: 120,
          components: [
            part("ToggleContainer", { allowNone: true }),
            // Make space for the selected tab, which is larger.
            part("Layout", { type: "row" }),
          ],
        },
        [
          tab("toggle_personal", 0, `${ICON_FOLDER}gloops`, "i18n_28"),
          tab("toggle_partner", 1, `${ICON_FOLDER}territory`, "i18n_447"),
          tab("toggle_dungeon", 2, `${ICON_FOLDER}dungeon`, "i18n_31010010"),
          tab("toggle_homeland", 3, `${ICON_FOLDER}guild`, "i18n_141"),
          tab("toggle_pub", 4, `${ICON_FOLDER}shop`, "i18n_212"),
        ],
      ),
    ],
  );

/** Avatar, name and VIP level in the upper left corner. A tap opens the menu. */
export const topBar = () =>
  node("node_top", { left: 0, right: 0, top: 0, pinned: true, width: 720, height: 100 }, [
    node("head", { left: 12, top: 10, width: 88, height: 88 }, [
      node("head", { width: 88, height: 88 }),
      node("btn", { width: 92, height: 92, components: [pressable()] }),
      badge("redpoint", { x: 36, y: 36, width: 34, height: 34, active: false }),
      nineSlice("vip_di", `${KIT_FOLDER}level_tag`, { x: 4, y: -38, width: 74, height: 30 }, [
        label("level", "", "brightTiny", { width: 66, height: 26 }),
      ]),
    ]),
    label("name:lab", "", outlined(28), { left: 110, top: 26, width: 280 }),
  ]);

const COUNTER_WIDTH = 140;

/** The player's amount of a currency. A tap shows what it is for. A tap on the plus opens the shop. */
const currencyCounter = (name: string, icon: string, hasPlus: boolean) =>
  nineSlice(name, `${KIT_FOLDER}pill`, { width: COUNTER_WIDTH, height: 46, components: [part("Button")] }, [
    sprite("spr_item", icon, { left: -8, width: 50, height: 50 }),
    label("num", "0", textStyles.bright, { x: hasPlus ? 5 : 18, width: hasPlus ? 68 : 86, height: 38 }),
    ...(hasPlus
      ? [
          node("btn", { right: -8, width: 56, height: 62, components: [pressable()] }, [
            sprite("plus", `${KIT_FOLDER}plus`, { x: 4, width: 34, height: 34 }),
          ]),
        ]
      : []),
  ]);

/** The player's currencies. The first one, token coins, is hidden unless `UserInfo.showTokenPay` is set. */
export const currencies = () =>
  node(
    "node_item",
    { y: 594, width: 480, height: 60, components: [part("Align", { centerX: 120, top: 16 })] },
    [
      node(
        "node_item_layout",
        {
          right: 10,
          width: 460,
          height: 60,
          components: [part("Layout", { type: "row", spacing: 14, alignX: "right" })],
        },
        [
          currencyCounter("node_item_token_coin", "images/item/item_11011007", true),
          currencyCounter("node_item_coin", "images/item/item_11011002", false),
          currencyCounter("node_item_diamond", "images/item/item_11011001", true),
        ],
      ),
    ],
  );
