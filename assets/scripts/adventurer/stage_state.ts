import { ServerTime } from "#scripts/client_core/time/server_time";
import { UltimateAdventurerData } from "./ultimate_adventurer_data";

export const ENDED_TEXT = "i18n_13964";
export const NOT_STARTED_TEXT = "i18n_13965";

/** Returns the seconds until the stage ends, or a text for the player if the stage isn't running. */
export function getStageState(stage: number): { text: string } | { left: number } {
  const now = ServerTime.getServerTime();
  const end = UltimateAdventurerData.getStageEndTime(stage);
  if (end <= now) return { text: ENDED_TEXT };
  if (UltimateAdventurerData.getStageStartTime(stage) > now) return { text: NOT_STARTED_TEXT };
  return { left: end - now };
}
