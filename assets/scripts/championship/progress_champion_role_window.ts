import { component } from "#engine/component";
import { PodiumRoleWindow } from "#scripts/commons/ranks/podium_role_window";
import { ServerChallengeData } from "./server_challenge_data";

/** The player's gloops, one of which stands for him on the podium of the contest. */
@component("progress_champion_role_window")
export class ProgressChampionRoleWindow extends PodiumRoleWindow {
  protected override readonly desk = ServerChallengeData;
}
