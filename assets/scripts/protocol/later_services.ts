import { core } from "#scripts/client_core/modules/core_module";
import { getGameTables } from "#scripts/client_core/modules/game_tables";

/*
 * Services that the message layer uses, but that load later. Tools and tests run without some of them, so
 * each is looked up when it is needed.
 */

interface RunningFights {
  /** Ends the main-line fight, and continues at the stage in the record. */
  endFightWithCurProgress(player: { CurProgress: number }): void;
  /** Continues the main line after the server has refused its last fight. */
  repeatFight(player: { CurProgress: number }): void;
}

/** Returns the fight type of a stage. Undefined if the tables don't contain the stage. */
export const getFightType = (stage: number) => getGameTables()?.FieldStateData?.getDataById(stage)?.Type;

export const getRunningFights = () =>
  core.getModule("DataChange" as string, false) as RunningFights | undefined;
