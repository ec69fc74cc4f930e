import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { GVGPVPRet, GVGState } from "#scripts/entity/wire_rules";
import { gvg_player_data } from "../gvg_player_data";

/** What the player's team sets about. */
const BEGINNINGS: Partial<Record<GVGState, string>> = {
  [GVGState.March]: "sounds/fight/whoosh",
  [GVGState.PVC]: "sounds/fight/slam",
  [GVGState.PVP]: "sounds/fight/slash",
};

export const VICTORY = "sounds/fight/level_up";

/** Lets the player hear what his team does. */
export function playDeed(oldState: GVGState, newState: GVGState) {
  const hasWon =
    oldState === GVGState.PVP && gvg_player_data.getSelfPlayer().getData()?.PVPRet === GVGPVPRet.Victory;
  const sound = hasWon ? VICTORY : BEGINNINGS[newState];
  if (sound) AudioHelper.playEffect(sound);
}
