import { Notifier } from "#scripts/client_core/events/notifier";
import { bus, getFeature } from "#scripts/client_core/modules/business";
import { regSysConfig } from "#scripts/client_core/settings/system_info";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { subscribeToTables } from "#scripts/commons/start/subscribe_to_tables";
import { claim } from "#scripts/game_data/claim";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { LINEUP_CLAIM_OFFSET } from "#scripts/game_data/rules/claims";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import "./lineup_recommend_event";

export type Recommendation = TableRow<"RecommendLineupConfigData">;

@regSysConfig("LineupRecommendModuleClass")
class RecommendSettings {
  LineupRecommend = 1;
}

const parseNumbers = (text: string) => text.split(",").map(Number);

export const isOwned = (gloopId: number) => Boolean(getFeature("gamedata_role").getRoleOwnDataById(gloopId));

export const parseGloops = ({ GloopId, Position }: Recommendation) => {
  const slots = parseNumbers(Position);
  return parseNumbers(GloopId).map((gloopId, index) => ({ gloopId, slot: slots[index] ?? 0 }));
};

/** Recommended teams. Players who own all gloops of a team can claim its reward, once. */
class LineupRecommendModuleClass {
  readonly gOpenId = 8000042;
  readonly lock = SystemTargetType.RecommendLineup;
  private rows: Recommendation[] = [];

  constructor() {
    subscribeToTables(this, ["RecommendLineupConfigData"], this.onTablesLoaded);
    for (const event of [GameEventType.GAME_DATA_ROLE, GameEventType.LINEUP_RECOMMEND_STATE_CHANGE])
      Notifier.listen(event, this.updateLineupReward, this);
    Notifier.listen(GameEventType.GAME_DATA_PERSIST, this.onPersistDataChanged, this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.updateLineupReward, this);
  }

  isgOpen() {
    return Number(ConfigLoad.GlobalConfigData?.getOne(this.gOpenId)?.Value) !== 0;
  }

  isUnLock() {
    return SystemLock.isUnlock(this.lock);
  }

  getSoreConfigs() {
    return this.rows;
  }

  getObtainBlopCount(id: number) {
    const row = this.rows.find(({ ID }) => ID === id);
    return row ? parseGloops(row).filter(({ gloopId }) => isOwned(gloopId)).length : 0;
  }

  getRewardState(id: number) {
    const row = this.rows.find(({ ID }) => ID === id);
    if (!row || this.getObtainBlopCount(id) < parseGloops(row).length) return RewardStatus.UnDone;
    const claim = GameDataPlayer.getGamePlayer().PersistDataManager.get(this.formatCfgId2Persistkey(id));
    return claim?.CurrValue ? RewardStatus.HasRecevie : RewardStatus.CanRecevie;
  }

  isHaveCanReceives() {
    const isOpen = this.isgOpen() && this.isUnLock();
    return isOpen && this.rows.some(({ ID }) => this.getRewardState(ID) === RewardStatus.CanRecevie);
  }

  async requestReward(id: number) {
    await claim("LineUpRecommendGetReward", { LineUpId: id });
  }

  showWindow() {
    openWindow("lineup_recommend_window");
  }

  updateLineupReward() {
    RedDotSystem.getInstance().setRedDot(RedDotKey.LineupRecomment, this.isHaveCanReceives());
  }

  formatCfgId2Persistkey(id: number) {
    return id + LINEUP_CLAIM_OFFSET;
  }

  private onTablesLoaded({ RecommendLineupConfigData: rows = [] }: LoadedTables) {
    this.rows = rows.toSorted((a, b) => a.Order - b.Order);
  }

  private onPersistDataChanged({ key }: { key: string | number }) {
    const isClaim = this.rows.some(({ ID }) => `${this.formatCfgId2Persistkey(ID)}` === `${key}`);
    if (isClaim) Notifier.trigger(GameEventType.LINEUP_RECOMMEND_STATE_CHANGE);
  }
}

export const LineupRecommend = new LineupRecommendModuleClass();

bus.setModule("LineupRecommend", LineupRecommend);

export { LineupRecommend as default };

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends RecommendSettings {}
}

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    LineupRecommend: typeof LineupRecommend;
  }
}
