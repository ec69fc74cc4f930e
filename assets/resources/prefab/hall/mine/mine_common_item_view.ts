import type { NodeData } from "#engine/prefab";
import { label, type NodeOptions, nineSlice, node, part, sprite } from "#kit/build";
import { payable, pressable } from "#kit/buttons";
import { row } from "#kit/panels";
import { outlined } from "#kit/text";

const TILE_WIDTH = 128;

/** A button that opens an ad, with the ad's reward and the number of ads left. */
const adButton = (icon: string) =>
  node("video", { y: -96, width: TILE_WIDTH, height: 56, active: false }, [
    nineSlice(
      "video:but",
      "images/kit/button_yellow",
      { width: TILE_WIDTH, height: 56, components: [payable()] },
      [
        sprite("ad", "images/kit/badge_video", { x: -40, y: 3, width: 36, height: 36 }),
        sprite("free_ad", "images/icon/gift", { x: -40, y: 3, width: 36, height: 36 }),
        label("cnt:lab", "", outlined(22), { x: 16, y: 3, width: 66, height: 30 }),
      ],
    ),
    node("tips", { x: -34, y: 40, width: 70, height: 34 }, [
      nineSlice("tag", "images/kit/level_tag", { width: 74, height: 34 }),
      node("item", { width: 70, height: 34 }, [
        sprite("icon", icon, { x: -20, width: 30, height: 30 }),
        label("num:lab", "", outlined(19), { x: 14, y: 1, width: 40, height: 26 }),
      ]),
    ]),
  ]);

/** A tool on its tile. Its image leaves the tile when the player drags it. */
export function mineTool(name: string, itemId: number, options: NodeOptions = {}): NodeData {
  const icon = `images/item/item_${itemId}`;
  return node(
    name,
    {
      width: TILE_WIDTH,
      height: TILE_WIDTH,
      ...options,
      components: [part("mine_common_item_view"), pressable(0.96)],
    },
    [
      row("tile", { width: TILE_WIDTH, height: TILE_WIDTH }),
      nineSlice("selected", "images/kit/chosen", { width: TILE_WIDTH + 12, height: TILE_WIDTH + 12 }),
      adButton(icon),
      node("move", { width: TILE_WIDTH, height: TILE_WIDTH }, [
        sprite("spr_item", icon, { y: 8, width: 92, height: 92 }),
        sprite("unusable", "images/kit/close", { x: 30, y: 36, width: 46, height: 46 }),
        label("num:lab", "", outlined(28), { x: 22, y: -42, width: 80, height: 36, align: "right" }),
      ]),
    ],
  );
}

export default () => mineTool("mine_common_item_view", 11070001);
