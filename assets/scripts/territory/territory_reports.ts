import { unzlibSync } from "fflate";
import { EncodeDecode } from "#scripts/client_core/modules/encode_decode";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import type { SentSnapshot } from "#scripts/entity/tracked_object";
import { DomainReportType } from "#scripts/game_data/rules/territory_rules";
import { unpack } from "#scripts/protocol/message_pack";
import { TerritoryFight } from "./territory_const";
import { getOwnId } from "./territory_lands";
import { showFight } from "./territory_replay";

export type Report = InstanceType<typeof GameEntity.GameDomainReport>;

interface Outcome {
  /** Text with a placeholder for the other player's name. */
  text: string;
  /** A value of `TerritoryFight`. */
  fightType: number;
  isWon: boolean;
}

/** Outcome for the player, by report type. */
export const outcomesByReportType: Record<number, Outcome | undefined> = {
  [DomainReportType.BBQRobbed]: { text: "i18n_31840001", fightType: TerritoryFight.BBQ, isWon: false },
  [DomainReportType.BBQDefended]: { text: "i18n_31840002", fightType: TerritoryFight.BBQ, isWon: true },
  [DomainReportType.Conquered]: { text: "i18n_31840003", fightType: TerritoryFight.Revolt, isWon: false },
  [DomainReportType.Repelled]: { text: "i18n_31840004", fightType: TerritoryFight.Conquest, isWon: true },
  [DomainReportType.VassalLost]: { text: "i18n_31840005", fightType: TerritoryFight.Conquest, isWon: false },
  [DomainReportType.Rescued]: { text: "i18n_31840006", fightType: TerritoryFight.Revolt, isWon: true },
  [DomainReportType.Released]: { text: "i18n_31840010", fightType: TerritoryFight.Revolt, isWon: true },
};

/** Reads the reports, latest first. */
export function decodeReports(snapshot: SentSnapshot): Report[] {
  const reports = new GameObjectMap<Report>(GameEntity.GameDomainReport);
  if (snapshot) reports.MsgReadFromBuffer(snapshot);
  return reports.values().reverse();
}

/** Shows the replay of a report's fight, and then the result for the player. */
export function watchReport({ Type, Content }: Report) {
  const { fightType = -1, isWon: fightWin = false } = outcomesByReportType[Type] ?? {};
  const report = unpack(unzlibSync(EncodeDecode.base64Decode(Content))) as object;
  showFight({ fightType, fightWin, aimUid: getOwnId() }, report);
}
