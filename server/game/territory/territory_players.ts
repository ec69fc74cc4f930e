import type { Person } from "../inhabitants/player_directory";
import { headOf } from "../inhabitants/player_summary";

/** Returns name, power and avatar, with the field names that the camps' records use. */
export function landPlayerInfo({ id, summary }: Person) {
  return {
    PlayerUid: id,
    Name: summary.name,
    Fp: summary.power,
    ...headOf(summary),
  };
}
