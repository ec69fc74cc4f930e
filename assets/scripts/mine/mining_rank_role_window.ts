import { component } from "#engine/component";
import { PodiumRoleWindow } from "#scripts/commons/ranks/podium_role_window";
import mining_rank_data from "./mining_rank_data";

/** Lets the player choose the gloop that represents them on the podium of the mining championship. */
@component("mining_rank_role_window")
export class MiningRankRoleWindow extends PodiumRoleWindow {
  protected override readonly podiumSource = mining_rank_data;
}
