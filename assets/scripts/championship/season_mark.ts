import { core } from "#scripts/client_core/modules/core_module";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";

const getStorageKey = () => `championship_${GameDataPlayer.getGamePlayer()?.PlayerUid || 0}`;

/** Number of the last season of the Rampage Championship that the player has seen; 0 for none. */
export function getSeenSeason(): number {
  try {
    return Number(JSON.parse(String(core.Storage.getItem(getStorageKey(), "")))?.vNum) || 0;
  } catch {
    return 0;
  }
}

export function markSeasonSeen(season: number) {
  core.Storage.setItem(getStorageKey(), JSON.stringify({ vNum: season }));
}
