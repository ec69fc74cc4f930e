import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad, registerAccessor } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SWEEP_ENABLED_ROW } from "#scripts/game_data/rules/dungeon_rules";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { Const } from "#scripts/global/definitions/const2";
import { FUNCID } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";
import { sendMessage } from "#scripts/protocol/send_message";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";

export type Dungeon = TableRow<"ZonesConfigData">;

export enum DungeonType {
  BOSS = 1,
  GOLD = 2,
}

/** How the next entry is paid for. */
export enum EnterDungeonWarCostType {
  Item = 1,
  Ad = 2,
  Forbid = 3,
}

/** Ad placement that grants a ticket, by dungeon ID. */
export const DungeonIdToAdId: Readonly<Record<number, number | undefined>> = {
  [AppConst.DungeonTypeBossRushId]: FUNCID.BOSS_ASSAULT,
  [AppConst.DungeonTypeCoinId]: FUNCID.GOLD_TICKET,
  [AppConst.DungeonTypeRemainsId]: FUNCID.PLUNDER_TICKET,
  [AppConst.DungeonTypeLampId]: FUNCID.KING_DWART_TICKET,
  [AppConst.DungeonMountId]: FUNCID.MOUNT_TICKET,
};

export interface EntryCost {
  type: EnterDungeonWarCostType;
  ownCount: number;
  dayLimit: number;
  ticketId: number;
}

export interface LevelReward {
  item: number;
  count: number;
}

const getProgress = () => GameDataPlayer.getGamePlayer().DungeonMgr;

const getSelectedLevelKey = (id: number) =>
  `${core.UserInfo.playerId}${Const.localStorageKey.DungeonSelectedLv}${id}`;

/** The dungeons, with the player's progress, the rewards of the levels, and the cost of the next entry. */
export class DungeonListData extends ConfigData<Dungeon> {
  /** The dungeon whose window was shown last. */
  selectedId = 0;
  /** The level that was entered last. */
  selectedLv = 0;
  /** The dungeons in display order, without the journey, which has a button of its own. */
  private readonly sortedRows = this.rows
    .filter(({ ID }) => ID !== AppConst.WestJourneyId)
    .sort((a, b) => a.Order - b.Order);

  getSortedCfgList(): readonly Dungeon[] {
    return this.sortedRows;
  }

  // Levels

  /** The highest level that the player may choose. */
  getDungeonLvById(id: number): number | undefined {
    return getProgress()?.Records.get(id);
  }

  getCanSweepMaxLv(id: number): number {
    return getProgress()?.MaxRecords.get(id) ?? 0;
  }

  getLampDamageRecord() {
    return getProgress()?.DmgRecord ?? 0;
  }

  /** Level that the player last chose on this device; 0 for none. */
  getSelectedLvById(id: number) {
    return Number(core.Storage.getItem(getSelectedLevelKey(id), 0));
  }

  saveSelectedLvById(id: number, level: number) {
    core.Storage.setItem(getSelectedLevelKey(id), level);
  }

  // Rewards

  getRewardCfg(id: number, level: number): LevelReward {
    const row = ConfigLoad.ZonesAttPowerConfigData.getOne(level) as Record<string, unknown> | undefined;
    const column = AppConst.ZonesRewardMap[id];
    if (row && column) {
      const [item = 0, count = 0] = row[column] as number[];
      return { item, count };
    }
    const [first] = parseItems(ConfigLoad.DungeonMountConfigData.getField(level, "MountPassReward") ?? "");
    return { item: first?.itemId ?? 0, count: first?.count ?? 0 };
  }

  getNowReward() {
    return this.getRewardCfg(this.selectedId, this.selectedLv);
  }

  // Entries

  /** Returns how the next entry is paid for. Tickets are used before ads. */
  getNowCost(id: number): EntryCost {
    const { Ticket: ticketId = 0, MaxItem: dayLimit = 0 } = this.getOne(id) ?? {};
    const tickets = GameDataPlayer.getItemCount(ticketId);
    if (tickets > 0) return { type: EnterDungeonWarCostType.Item, ownCount: tickets, dayLimit, ticketId };
    const { left, maxCount } = getAdStatus(id);
    if (left > 0) return { type: EnterDungeonWarCostType.Ad, ownCount: left, dayLimit: maxCount, ticketId };
    return { type: EnterDungeonWarCostType.Forbid, ownCount: 0, dayLimit, ticketId };
  }

  hasQuickPass() {
    return Boolean(GameDataPlayer.getGamePlayer().OtherPropMgr?.CopyQuickPassProp?.Value);
  }

  isCanSweep(id: number, level: number) {
    return GF.bFuncOpen(SWEEP_ENABLED_ROW) && this.hasQuickPass() && level <= this.getCanSweepMaxLv(id);
  }

  getSweepCount(id: number) {
    const { left: adCnt, isFree } = getAdStatus(id);
    return { itemCnt: GameDataPlayer.getItemCount(this.getOne(id)?.Ticket ?? 0), adCnt, isFree };
  }

  // Fights

  requestEnterWar(id: number) {
    sendMessage("DungeonEnter", { Id: id });
  }

  /**
   * Requests the reward of a won dungeon. Safe to repeat: the server returns the same result, and doesn't pay
   * twice.
   */
  requestFinishWar(id: number, level: number) {
    return sendRequestWithRetry("DungeonFinish", { Id: id, Level: level });
  }

  isServerFight(id: number) {
    return id === AppConst.DungeonTypeLampId && SystemInfo.serverLampFight;
  }

  enterWarById(id: number, level: number) {
    if (this.isServerFight(id)) Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, ["lamp_fight"]);
    else Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, ["switch_fight", id, level]);
  }
}

/**
 * Returns how many ads can still grant a ticket today, their daily maximum, and whether the player gets the
 * tickets without watching them.
 */
function getAdStatus(id: number) {
  const { cnt, maxCnt, freeTag: isFree } = ButtonEventInterface.getBtnAdStatus(DungeonIdToAdId[id] ?? 0);
  return { left: Math.max(0, maxCnt - Math.max(0, cnt)), maxCount: maxCnt, isFree };
}

registerAccessor("DungeonListData", (tables) => new DungeonListData(tables.ZonesConfigData));

declare module "#scripts/game_data/config_load" {
  interface ConfigLoadEntries {
    DungeonListData: DungeonListData;
  }
}
