import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { delegateToParts, type Methods } from "#scripts/client_core/modules/parts";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import "#scripts/client_core/time/time_scheduler";
import type { GvGSettlement } from "#scripts/entity/guild_war_result_records";
import { WarActions } from "./gvg_actions";
import { gvg_city_data } from "./gvg_city_data";
import { gvg_guild_data } from "./gvg_guild_data";
import { WarMap } from "./gvg_map";
import { WarMapData } from "./gvg_map_data";
import { WarPhase } from "./gvg_phase";
import { gvg_player_data } from "./gvg_player_data";
import { WarRanking } from "./gvg_ranking";
import { WarReminder } from "./gvg_reminder";
import { WarReports } from "./gvg_reports";
import { WarSchedule } from "./gvg_schedule";
import { getWarSetting } from "./gvg_settings";
import { WarVisit } from "./gvg_visit";

/** The weekly guild war. Forwards the calls of features and screens to the part that is responsible. */
export class GameDataGVGClass {
  readonly schedule = new WarSchedule();
  readonly reminder = new WarReminder(this.schedule);
  readonly phase = new WarPhase(this.schedule);
  readonly mapData = new WarMapData([gvg_player_data, gvg_city_data, gvg_guild_data]);
  readonly map = new WarMap(this.mapData);
  readonly visit = new WarVisit(this.mapData, this.phase, () => void this.ranking.loadMissedResults());
  readonly connection = this.visit.connection;
  readonly actions = new WarActions(this.phase, this.connection);
  readonly reports = new WarReports(this.connection);
  readonly ranking = new WarRanking(this.mapData, this.connection);
  /**
   * Number of times the player has opened the map today, since the game was loaded. The badge for the war
   * only shows while it is 0.
   */
  enterGvgCount = 0;

  getGvgParamValue = getWarSetting;
  tryToPopGvgTip = this.reminder.tryToPopGvgTip.bind(this.reminder);

  fetchEnterData = this.visit.fetchEnterData.bind(this.visit);
  sendMsg = this.connection.sendMsg.bind(this.connection);
  getCityData = this.mapData.getCityData.bind(this.mapData);
  getPlayerData = this.mapData.getPlayerData.bind(this.mapData);
  getGuildData = this.mapData.getGuildData.bind(this.mapData);
  initLocalData = this.mapData.initLocalData.bind(this.mapData);
  clearLocalData = this.mapData.clearLocalData.bind(this.mapData);

  init() {
    for (const part of [this.phase, this.reminder, this.mapData, this.visit]) part.init();
    Notifier.listen(FrameEvent.TIME_ZERO, this.onNewDay, this);
  }

  private onNewDay() {
    this.enterGvgCount = 0;
  }

  isInGvgScene() {
    return ViewFactory.findWindow("gvg_window").length > 0;
  }

  getGvgMainData() {
    return this.mapData.gvgMain;
  }

  get gvgMain() {
    return this.mapData.gvgMain;
  }

  get GvgTimeNodeType() {
    return this.phase.current;
  }

  get GVG_DEBUG_MODEL() {
    return this.phase.isEndless;
  }

  set GVG_DEBUG_MODEL(on: boolean) {
    this.phase.isEndless = on;
  }

  get pvpBattleReport() {
    return this.reports.pvpBattleReport;
  }

  get GvgSettlementData() {
    return this.ranking.GvgSettlementData;
  }

  set GvgSettlementData(results: GvGSettlement | undefined) {
    this.ranking.GvgSettlementData = results;
  }
}

export interface GameDataGVGClass
  extends Methods<WarSchedule>,
    Methods<WarMap>,
    Methods<WarActions>,
    Methods<WarReports>,
    Methods<WarRanking> {}

delegateToParts(GameDataGVGClass, {
  schedule: WarSchedule,
  map: WarMap,
  actions: WarActions,
  reports: WarReports,
  ranking: WarRanking,
});

export const GameDataGVG = new GameDataGVGClass();

bus.setModule("GameDataGVG", GameDataGVG);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataGVG: GameDataGVGClass;
  }
}
