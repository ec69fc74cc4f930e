import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { GVGPVPRet, GVGState } from "#scripts/entity/server_constants";
import { gvg_player_data } from "../gvg_player_data";

/** Sound for the start of a march or a fight. */
const START_SOUNDS: Partial<Record<GVGState, string>> = {
  [GVGState.March]: "sounds/fight/whoosh",
  [GVGState.PVC]: "sounds/fight/slam",
  [GVGState.PVP]: "sounds/fight/slash",
};

export const VICTORY_SOUND = "sounds/fight/level_up";

/** Plays the sound for what the player's team has just begun or won. */
export function playActionSound(oldState: GVGState, newState: GVGState) {
  const hasWon =
    oldState === GVGState.PVP && gvg_player_data.getSelfPlayer().getData()?.PVPRet === GVGPVPRet.Victory;
  const sound = hasWon ? VICTORY_SOUND : START_SOUNDS[newState];
  if (sound) AudioHelper.playEffect(sound);
}
