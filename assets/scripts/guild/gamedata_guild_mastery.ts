import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { isNodeOpen } from "#scripts/game_data/rules/growth_trees";
import { GUILD_COIN_ID } from "#scripts/game_data/rules/guild_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GuildMasteryType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";

export enum GuildMasteryPointState {
  /** A parent node isn't complete. */
  Locked = 0,
  Unlocked = 1,
  /** Some stages have been bought, but not all. */
  Researching = 2,
  Complete = 3,
}

const { Locked, Unlocked, Researching, Complete } = GuildMasteryPointState;

/**
 * Data manager for Guild Tech: the stages that the player has bought in the two trees, and the nodes that are
 * available next.
 */
class GuildScience {
  /** Item that pays for the stages, by tree. */
  readonly CostItem: Readonly<Record<number, number>> = {
    [GuildMasteryType.Common]: GUILD_COIN_ID,
    [GuildMasteryType.Break]: GUILD_COIN_ID,
  };
  /** Selected node, by tree. It stays selected when the screen is closed. 0 before the first selection. */
  readonly selectMasteryPointId: Record<number, number> = {
    [GuildMasteryType.Common]: 0,
    [GuildMasteryType.Break]: 0,
  };

  init() {
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateBadges, this);
    register_handler("GameGuildTechManager", "NodeStageMap", (_manager, id) => {
      // Notify once, because a login or a reset changes many nodes at the same time.
      scheduler.once(this, this.updateBadges);
      Notifier.trigger(GameEventType.GUILD_TECH_POINT_UPDATE, { masteryPointId: Number(id) });
    });
  }

  private onItemChanged(change?: { itemId: number }) {
    if (change?.itemId === GUILD_COIN_ID) this.updateBadges();
  }

  get table() {
    return ConfigLoad.GuildScieneConfigData;
  }

  getLayers(kind: number) {
    return this.table.getNodeLayers(kind);
  }

  getChildren(kind: number) {
    return this.table.getNodeChildren(kind);
  }

  getRoot(kind: number) {
    return this.table.getFirstNode(kind);
  }

  private updateBadges() {
    Notifier.trigger(GameEventType.GUILD_TECH_REDPOINT);
    Notifier.trigger(GameEventType.GUILD_REDPOINT);
  }

  getMasteryPointStage = (id: number) =>
    Number(GameDataPlayer.getGamePlayer().GuildTechManager?.NodeStageMap.get(id) ?? 0);

  getMasteryPointState(id: number): GuildMasteryPointState {
    const row = this.table.getOne(id);
    if (!row) return Locked;
    const stage = this.getMasteryPointStage(id);
    if (stage >= row.StageCount) return Complete;
    if (stage > 0) return Researching;
    return isNodeOpen(this.table, row, this.getMasteryPointStage) ? Unlocked : Locked;
  }

  isLocked(id: number) {
    return this.getMasteryPointState(id) === Locked;
  }

  isUnlockedOrResearching(id: number) {
    const state = this.getMasteryPointState(id);
    return state === Unlocked || state === Researching;
  }

  /** Whether the player has learned something in the tree that a reset could undo. */
  needReset(kind: number) {
    return this.getMasteryPointStage(this.getRoot(kind)) > 0;
  }

  getStrengthenItemCount(kind: number) {
    return GameDataPlayer.getItemCount(this.CostItem[kind]);
  }

  getStrengthenItemPath(kind: number) {
    return GF.getLocalItemPath(this.CostItem[kind]);
  }

  getTechnoBreakState() {
    return SystemLock.isUnlock(SystemTargetType.GUILD_SCIEN_BREAK);
  }

  /** Whether the player can pay for a stage of this tree, and the tree is unlocked. */
  isMasteryTypeRed(kind: number) {
    const isOpen =
      kind === GuildMasteryType.Break
        ? this.getTechnoBreakState()
        : SystemLock.isUnlock(SystemTargetType.GUILD_SCIENE);
    return (
      isOpen &&
      this.getLayers(kind)
        .flat()
        .some((id) => this.isMasteryPointRed(id))
    );
  }

  isMasteryPointRed(id: number) {
    const { Type = GuildMasteryType.Common, Costs = 0 } = this.table.getOne(id) ?? {};
    return this.getStrengthenItemCount(Type) >= Costs && this.isUnlockedOrResearching(id);
  }
}

export const gamedata_guild_mastery = new GuildScience();

bus.setModule("gamedata_guild_mastery", gamedata_guild_mastery);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_guild_mastery: GuildScience;
  }
}
