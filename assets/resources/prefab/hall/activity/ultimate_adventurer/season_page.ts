import type { ComponentData, NodeData } from "#engine/prefab";
import { counter } from "#kit/bars";
import { pressable } from "#kit/buttons";
import { page } from "#kit/windows";

const GEM = 11011001;
const COIN = 11011002;

const purse = (item: number, x: number) =>
  counter(`purse_${item}`, { itemId: item, x, y: 506, width: 190, components: [pressable()] });

/** A page of the event, with the player's currencies on top and a help button in the corner. */
export const seasonPage = (name: string, children: NodeData[], components: ComponentData[] = []) =>
  page(name, "i18n_13863", { ribbon: "purple", helpName: "help:but", components }, [
    purse(GEM, -110),
    purse(COIN, 110),
    ...children,
  ]);
