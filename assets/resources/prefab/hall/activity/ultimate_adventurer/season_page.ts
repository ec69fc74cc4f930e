import type { ComponentData, NodeData } from "#engine/prefab";
import { counter } from "#kit/bars";
import { pressable } from "#kit/buttons";
import { page } from "#kit/windows";

const GEM_ID = 11011001;
const COIN_ID = 11011002;

const currencyCounter = (item: number, x: number) =>
  counter(`purse_${item}`, { itemId: item, x, y: 506, width: 190, components: [pressable()] });

/** A page of the event, with the player's currencies on top and a help button in the corner. */
export const seasonPage = (name: string, children: NodeData[], components: ComponentData[] = []) =>
  page(name, "i18n_13863", { ribbon: "purple", helpName: "help:but", components }, [
    currencyCounter(GEM_ID, -110),
    currencyCounter(COIN_ID, 110),
    ...children,
  ]);
