import type { Person } from "../inhabitants/player_directory";
import { getAvatarFields } from "../inhabitants/player_summary";

/** Returns name, power and avatar, with the field names that the camps' records use. */
export function getLandPlayerInfo({ id, summary }: Person) {
  return {
    PlayerUid: id,
    Name: summary.name,
    Fp: summary.power,
    ...getAvatarFields(summary),
  };
}
