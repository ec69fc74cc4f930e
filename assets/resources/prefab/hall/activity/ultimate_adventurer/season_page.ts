import type { NodeData } from "#engine/prefab";
import { pill } from "#kit/bars";
import { part } from "#kit/build";
import { pressable, roundButton } from "#kit/buttons";
import { page } from "#kit/windows";

const [GEM, COIN] = [11011001, 11011002];

const purse = (item: number, x: number) =>
  pill(`purse_${item}`, `images/item/item_${item}`, "0", {
    x,
    y: 506,
    width: 190,
    labelName: "num",
    iconName: "spr_item",
    components: [part("common_item_view", { itemId: item }), pressable()],
  });

/** A page of the event, with what the player has on top and the help in its corner. */
export function seasonPage(name: string, children: NodeData[]) {
  const made = page(name, "i18n_13863", { ribbon: "purple" }, [
    purse(GEM, -110),
    purse(COIN, 110),
    ...children,
  ]);
  const top = (made.children ?? []).at(-1);
  top?.children?.push(roundButton("help:but", "info", { x: 304, width: 58 }));
  return made;
}
