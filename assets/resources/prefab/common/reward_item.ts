import { itemCell } from "#kit/items";

export default () => itemCell("reward_item");
