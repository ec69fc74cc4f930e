import { core } from "#scripts/client_core/modules/core_module";
import { gameTables } from "#scripts/client_core/modules/game_tables";

/*
 * What the message layer asks of services that load after it. Tools and tests run without some of them, so
 * each is looked up when it is needed.
 */

interface RunningFights {
  /** Ends the main-line fight and goes on at the stage that the record names. */
  endFightWithCurProgress(player: { CurProgress: number }): void;
  /** Lets the main line fight again what has not counted. */
  repeatFight(player: { CurProgress: number }): void;
}

/** The kind of fight that a stage is for; nothing for a stage that the tables lack. */
export const stageType = (stage: number) => gameTables()?.FieldStateData?.getDataById(stage)?.Type;

export const runningFights = () => core.getModule("DataChange" as string, false) as RunningFights | undefined;
