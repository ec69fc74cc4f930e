import type { Node } from "#engine/node";
import { bus } from "#scripts/client_core/business";

/** Opens whatever tells most of an item. It asks the data managers, so it loads with them. */
interface ItemIntroduction {
  clickItemIntroduce(itemId: number, node: Node, info?: object | null): void;
}

export const introduction = () =>
  bus.getModule("GameDataManager" as string, false) as ItemIntroduction | undefined;
