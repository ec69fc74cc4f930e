import { rewardRow } from "./rows";

export default () => rewardRow("ultimate_adventurer_rank_reward");
