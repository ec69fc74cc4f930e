import { Notifier } from "#scripts/client_core/events/notifier";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { getOwnGloops } from "#scripts/commons/heroes/lineup_draft";
import type { RunRankRow } from "#scripts/commons/ranks/run_ranks";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import run_championship_rank_data from "./run_championship_rank_data";

export const RACE_VIEW = "run_championship_fight_view";

/**
 * Fills all slots if the player hasn't selected runners: first with those saved on the server, then with the
 * gloops of the main line, then with the strongest. There can be fewer saved runners than slots.
 */
export function selectDefaultRunners() {
  const { upRunRoles } = run_championship_rank_data;
  if (upRunRoles.length > 0) return;
  const savedRunners = run_championship_rank_data.getPosRoles();
  const lineup = GameDataLineup.getLineByType(AppConst.MainFieldType).filter(Boolean);
  const runners = [...new Set([...savedRunners, ...lineup, ...getOwnGloops()])];
  upRunRoles.push(...runners.filter((_, index) => run_championship_rank_data.isPosUnLock(index)));
}

/** Starts the race, which runs on this device in place of the main line. */
export async function startRace(rows: readonly RunRankRow[]) {
  selectDefaultRunners();
  await run_championship_rank_data.requestSetChampionFightState((response) => {
    if (response.Code || response.Result) return GF.showTip("i18n_31580007");
    const callback = () => {
      closeAllWindows();
      const runners = run_championship_rank_data.upRunRoles.join(",");
      Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, ["champion_fight", undefined, runners]);
    };
    const score = run_championship_rank_data.getDiamondNum();
    GameViewFactory.showView(RACE_VIEW, { rows, score, callback });
  });
}

export function continueRace(stageId: number) {
  Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, ["champion_next_fight", stageId]);
}
