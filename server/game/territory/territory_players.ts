import type { Person } from "../inhabitants/player_directory";
import { headOf } from "../inhabitants/player_summary";

/** Name, power and picture, with the field names that the records of the lands use. */
export function landPlayerInfo({ id, summary }: Person) {
  return {
    PlayerUid: id,
    Name: summary.name,
    Fp: summary.power,
    ...headOf(summary),
  };
}
