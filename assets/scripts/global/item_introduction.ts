import type { Node } from "#engine/node";
import { neighbour } from "#scripts/client_core/business";

/** Opens whatever tells most of an item. It asks the data managers, so it loads with them. */
interface ItemIntroduction {
  clickItemIntroduce(itemId: number, node: Node, info?: object | null): void;
}

export const introduction = () => neighbour<ItemIntroduction>("GameDataManager");
