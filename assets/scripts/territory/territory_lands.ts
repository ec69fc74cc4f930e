import { reportException } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import { type SentSnapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { PLOT_IDS } from "#scripts/game_data/rules/farm_rules";
import { BBQ_state, TerritorySubFuncType } from "#scripts/game_data/rules/territory_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import "./territory_settings";

/** A player as the owner of a camp, with their barbecue, tribute and liege. */
export type Member = InstanceType<typeof GameEntity.GameDomainMember>;
export type BBQ = InstanceType<typeof GameEntity.GameDomainBBQ>;
export type OwnLand = ResponseFields<typeof ClientProtocols.DomainQueryMain>;
export type OtherLand = ResponseFields<typeof ClientProtocols.DomainQueryOther>;

export const TerritorySubFunc2SystemTarget = {
  [TerritorySubFuncType.BBQ]: SystemTargetType.LandMeat,
  [TerritorySubFuncType.Liege]: SystemTargetType.LandVassal,
  [TerritorySubFuncType.Farm]: SystemTargetType.LandFarm,
  [TerritorySubFuncType.FramCrop]: SystemTargetType.LandFarmCrop,
} as const;

/** Row of `GlobalConfigData` with the servers that have camps, as "first,last". */
const SERVERS_ROW = 18;

/** The player's own camp, and the unlocked parts of other camps. */
export class TerritoryLands {
  /**
   * Barbecues that the player has occupied, by size. Includes those that are done, or were taken by another
   * player.
   */
  selfBBQInfo: GameObjectMap<BBQ> | undefined = undefined;
  /** Number of helpers that a territory line-up can have. */
  assistCount = 1;
  protected self?: Member;
  private farm?: InstanceType<typeof GameEntity.GameDomainFarm>;
  /** Unlocked parts by player ID and `TerritorySubFuncType`; 0 is locked. */
  private readonly openParts = new Map<number, Record<number, unknown>>();

  // Unlocked features

  isOpenServer() {
    const value = ConfigLoad.GlobalConfigData.getString(SERVERS_ROW);
    if (!value) return false;
    const [first, last] = [0, 1].map((index) => Number(value.split(",")[index]) || 1);
    const { ServerId } = GameDataPlayer.getGamePlayer();
    return first <= ServerId && ServerId <= last;
  }

  bOpenFunc() {
    return this.isOpenServer() && this.isLiegeUnlock();
  }

  isLiegeUnlock() {
    return SystemLock.isUnlock(SystemTargetType.LandVassal);
  }

  isBBQUnlock() {
    return SystemLock.isUnlock(SystemTargetType.LandMeat);
  }

  isFarmCropUnlock() {
    return SystemLock.isUnlock(SystemTargetType.LandFarmCrop);
  }

  isSelfSubFuncUnlock(sub: TerritorySubFuncType) {
    return SystemLock.isUnlock(TerritorySubFunc2SystemTarget[sub]);
  }

  isOtherSubFuncUnlock(sub: TerritorySubFuncType, playerUid: number): boolean {
    if (!sub || !playerUid) return false;
    const parts = this.openParts.get(playerUid);
    if (!parts || !(sub in TerritorySubFunc2SystemTarget)) return SystemInfo.territoryOtherOpenState;
    return parts[sub] !== 0;
  }

  isSubFuncUnlock(sub: TerritorySubFuncType, isSelf: boolean, playerUid: number) {
    return isSelf ? this.isSelfSubFuncUnlock(sub) : this.isOtherSubFuncUnlock(sub, playerUid);
  }

  // The player's barbecues, crops and line-ups

  bHaveBBQType(type: number) {
    return [...(this.selfBBQInfo?.values() ?? [])].some(
      (bbq) => bbq.Type === type && bbq.State > BBQ_state.unoccupied,
    );
  }

  isPlanting() {
    return [...(this.farm?.Crops.values() ?? [])].some(({ PlotId }) => PLOT_IDS.includes(PlotId ?? 0));
  }

  /** The player's line-up for a kind of fight. */
  getLineInfo(type: number): number[] {
    return [...(GameDataPlayer.getGamePlayer().LineupMgr.get(type)?.GloopIds.values() ?? [])];
  }

  // Updates from the server

  /** Reads the records of the player's own camp. If one can't be read, those read before it are kept. */
  protected readOwnLand({ Self, BBQ, FarmData, Assist }: OwnLand) {
    this.farm = undefined;
    reportErrors(() => {
      if (Self) this.self = decodeInto(new GameEntity.GameDomainMember(), Self);
      if (BBQ) this.selfBBQInfo = decodeBarbecues(BBQ);
      if (FarmData) this.farm = decodeInto(new GameEntity.GameDomainFarm(), FarmData);
      if (Assist) this.assistCount = Assist;
    });
  }

  /**
   * Reads another player's camp, and the player's own barbecues, because one may have been taken in the
   * meantime.
   */
  protected readOtherLand({ Code, Self, SelfBBQData, UnlockStatus }: OtherLand) {
    if (Code || !Self) return;
    reportErrors(() => {
      if (SelfBBQData) this.selfBBQInfo = decodeBarbecues(SelfBBQData);
      const { PlayerUid } = decodeInto(new GameEntity.GameDomainMember(), Self);
      if (!PlayerUid) return;
      if (UnlockStatus) this.openParts.set(PlayerUid, toSnapshot(UnlockStatus));
      else this.openParts.delete(PlayerUid);
    });
  }
}

/** Reads a member's record. The result has no player ID if the record is missing. */
export const decodeMember = (snapshot: SentSnapshot): Member => {
  const member = new GameEntity.GameDomainMember();
  if (snapshot) member.MsgReadFromBuffer(snapshot);
  return member;
};

/** Reads members, in the order in which the server sends them. */
export function decodeMembers(snapshot: SentSnapshot): Member[] {
  const members = new GameObjectMap<Member>(GameEntity.GameDomainMember);
  if (snapshot) members.MsgReadFromBuffer(snapshot);
  return [...members.values()];
}

export const getOwnId = () => core.UserInfo.playerId ?? 0;

function decodeInto<Record extends { MsgReadFromBuffer(image: SentSnapshot): void }>(
  record: Record,
  snapshot: SentSnapshot,
) {
  record.MsgReadFromBuffer(snapshot);
  return record;
}

const decodeBarbecues = (snapshot: SentSnapshot) =>
  decodeInto(new GameObjectMap<BBQ>(GameEntity.GameDomainBBQ), snapshot);

function reportErrors(read: () => void) {
  try {
    read();
  } catch (error) {
    reportException("[Territory]", "a land cannot be read:", error);
  }
}
