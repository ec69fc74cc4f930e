import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { delegateToParts, type Methods } from "#scripts/client_core/modules/parts";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import "#scripts/client_core/time/time_scheduler";
import type { GvGSettlement } from "#scripts/entity/guild_war_result_records";
import { WarActions } from "./gvg_actions";
import { gvg_city_data } from "./gvg_city_data";
import { WarGreeting } from "./gvg_greeting";
import { gvg_guild_data } from "./gvg_guild_data";
import { WarMap } from "./gvg_map";
import { WarMapData } from "./gvg_mirror";
import { WarPhase } from "./gvg_phase";
import { gvg_player_data } from "./gvg_player_data";
import { WarRanking } from "./gvg_ranking";
import { WarReports } from "./gvg_reports";
import { WarSchedule } from "./gvg_schedule";
import { warSetting } from "./gvg_settings";
import { WarVisit } from "./gvg_visit";

/** The weekly guild war. Forwards the calls of features and screens to the part that is responsible. */
export class GameDataGVGClass {
  readonly schedule = new WarSchedule();
  readonly greeting = new WarGreeting(this.schedule);
  readonly phase = new WarPhase(this.schedule);
  readonly mirror = new WarMapData([gvg_player_data, gvg_city_data, gvg_guild_data]);
  readonly map = new WarMap(this.mirror);
  readonly visit = new WarVisit(this.mirror, this.phase, () => void this.ranking.catchUp());
  readonly connection = this.visit.connection;
  readonly actions = new WarActions(this.phase, this.connection);
  readonly reports = new WarReports(this.connection);
  readonly ranking = new WarRanking(this.mirror, this.connection);
  /** Number of times the player has opened the map today. The badge for the war only shows while it is 0. */
  enterGvgCount = 0;

  getGvgParamValue = warSetting;
  tryToPopGvgTip = this.greeting.tryToPopGvgTip.bind(this.greeting);

  fetchEnterData = this.visit.fetchEnterData.bind(this.visit);
  sendMsg = this.connection.sendMsg.bind(this.connection);
  getCityData = this.mirror.getCityData.bind(this.mirror);
  getPlayerData = this.mirror.getPlayerData.bind(this.mirror);
  getGuildData = this.mirror.getGuildData.bind(this.mirror);
  initLocalData = this.mirror.initLocalData.bind(this.mirror);
  clearLocalData = this.mirror.clearLocalData.bind(this.mirror);

  init() {
    for (const part of [this.phase, this.greeting, this.mirror, this.visit]) part.init();
    Notifier.listen(FrameEvent.TIME_ZERO, this.onNewDay, this);
  }

  private onNewDay() {
    this.enterGvgCount = 0;
  }

  isInGvgScene() {
    return ViewFactory.findWindow("gvg_window").length > 0;
  }

  getGvgMainData() {
    return this.mirror.gvgMain;
  }

  get gvgMain() {
    return this.mirror.gvgMain;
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
