import type { ComponentData, NodeData } from "#engine/prefab";
import { pill } from "#kit/bars";
import { part } from "#kit/build";
import { pressable } from "#kit/buttons";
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
export const seasonPage = (name: string, children: NodeData[], components: ComponentData[] = []) =>
  page(name, "i18n_13863", { ribbon: "purple", helpName: "help:but", components }, [
    purse(GEM, -110),
    purse(COIN, 110),
    ...children,
  ]);
