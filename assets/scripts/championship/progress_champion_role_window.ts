import { component } from "#engine/component";
import { PodiumRoleWindow } from "#scripts/commons/ranks/podium_role_window";
import { ServerChallengeData } from "./server_challenge_data";

/** Lets the player choose the gloop that represents them on the podium of the New Server Race. */
@component("progress_champion_role_window")
export class ProgressChampionRoleWindow extends PodiumRoleWindow {
  protected override readonly podiumSource = ServerChallengeData;
}
