import { rankRow } from "./rows";

export default () => rankRow("ultimate_adventurer_rank_item");
