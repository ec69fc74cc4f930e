import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { GVGPVPRet, GVGState } from "#scripts/entity/wire_rules";
import { gvg_player_data } from "../gvg_player_data";

/** Sound for the start of a march or a fight. */
const BEGINNINGS: Partial<Record<GVGState, string>> = {
  [GVGState.March]: "sounds/fight/whoosh",
  [GVGState.PVC]: "sounds/fight/slam",
  [GVGState.PVP]: "sounds/fight/slash",
};

export const VICTORY = "sounds/fight/level_up";

/** Plays the sound for what the player's team has just begun or won. */
export function playDeed(oldState: GVGState, newState: GVGState) {
  const hasWon =
    oldState === GVGState.PVP && gvg_player_data.getSelfPlayer().getData()?.PVPRet === GVGPVPRet.Victory;
  const sound = hasWon ? VICTORY : BEGINNINGS[newState];
  if (sound) AudioHelper.playEffect(sound);
}
