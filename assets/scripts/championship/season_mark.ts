import { core } from "#scripts/client_core/modules/core_module";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";

const key = () => `championship_${GameDataPlayer.getGamePlayer()?.PlayerUid || 0}`;

/** Number of the last season of the run championship that the player has seen; 0 for none. */
export function seenSeason(): number {
  try {
    return Number(JSON.parse(String(core.Storage.getItem(key(), "")))?.vNum) || 0;
  } catch {
    return 0;
  }
}

export function markSeason(season: number) {
  core.Storage.setItem(key(), JSON.stringify({ vNum: season }));
}
