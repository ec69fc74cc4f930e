import { unzlibSync } from "fflate";
import type { FightInfo } from "#scripts/battle/definitions/fight_info";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { Notifier } from "#scripts/client_core/events/notifier";
import { EncodeDecode } from "#scripts/client_core/modules/encode_decode";
import { Log } from "#scripts/client_core/reports/log";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GvGReport } from "#scripts/entity/guild_war_result_records";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { unpack } from "#scripts/protocol/message_pack";
import type { BattleConnection } from "./battle_connection";
import { createWarFightDetails, type WarFight } from "./gvg_fight_details";

const TAG = "[GVG]";

/** Contents of a replay file. The address isn't used. */
type ReportFile = [
  result: unknown,
  player: unknown,
  target: unknown,
  address: unknown,
  fight: readonly FightInfo[],
];

interface BattleReport {
  FightResult: unknown;
  PlayerInfo: unknown;
  TargetInfo: unknown;
  FightInfo: readonly FightInfo[];
}

/** Details and replays of the war's fights. */
export class WarReports {
  /** The replay that was loaded last. */
  pvpBattleReport?: BattleReport;

  constructor(private readonly connection: BattleConnection) {}

  async c2sGVGBattleReport(callback: (report: GvGReport) => void) {
    const { Code, Data } = await this.connection.sendRequest("GVGBattleReport");
    if (Code !== 0) return Log.e(TAG, "战报获取失败！", Code);
    const report = new GameEntity.GvGReport();
    report.MsgReadFromBuffer(Data, true);
    callback(report);
  }

  downLoadBattleReport(address: string): Promise<ReportFile> {
    return new Promise((resolve, reject) => {
      AssetsLoader.loadRemoteAsset(address, (error, asset) => {
        if (error || !asset) return reject(error);
        try {
          resolve(unpack(unzlibSync(EncodeDecode.base64Decode(asset._file))) as ReportFile);
        } catch (broken) {
          Log.e(TAG, broken);
          reject(broken);
        }
      });
    });
  }

  /**
   * Leaves the map and shows a fight. When it ends, the player returns to the map, unless the war is over.
   */
  async replayBattleReport(address: string, onLoaded?: () => void, onFailed?: () => void) {
    let file: ReportFile;
    try {
      file = await this.downLoadBattleReport(address);
    } catch {
      onFailed?.();
      return;
    }
    onLoaded?.();
    const [FightResult, PlayerInfo, TargetInfo, , FightInfo] = file;
    this.pvpBattleReport = { FightResult, PlayerInfo, TargetInfo, FightInfo };
    Log.d(TAG, "GVGFight:", this.pvpBattleReport);
    Notifier.trigger(GameEventType.GVG_EXIT_GVG);
    Notifier.trigger(GameEventType.ENTER_FIGHT_WITH_DATA, this.pvpBattleReport);
  }

  openGVGPVPFightDetailsWindow(fight: WarFight) {
    openWindow("gvg_pvp_fight_details_window", createWarFightDetails(fight));
  }
}
