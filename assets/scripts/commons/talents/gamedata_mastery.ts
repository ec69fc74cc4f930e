import { scheduler } from "#engine/scheduler";
import { Debug } from "#scripts/client_core/debug/debug";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { LAST_OLD_TALENTS_ROW } from "#scripts/game_data/rules/growth_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import { MasteryType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";

export enum MasteryPointState {
  Unknown = -1,
  Locked = 0,
  Unlocked = 1,
  /** Some stages are bought, but not all. */
  Researching = 2,
  Complete = 3,
}

const { Locked, Unlocked, Researching, Complete } = MasteryPointState;
const { SP, PP } = Const.ITEMS;

const getRow = (id: number) => ConfigLoad.ProficiencyConfigData.getOne(id);

/** The talent trees: what the player has bought, and what is available. */
// biome-ignore lint/complexity/noStaticOnlyClass: other features get the class from `getFeature`
export default class gamedata_mastery {
  /** Item that pays for the stages, by tree. */
  static readonly CostItem: Record<number, number | undefined> = {
    [MasteryType.Common]: SP,
    [MasteryType.Break]: PP,
  };
  /** Whether the player can pay for the next stage of a node, by tree and node. */
  static readonly masteryPointRedpoints: Record<number, Map<number, boolean>> = {
    [MasteryType.Common]: new Map(),
    [MasteryType.Break]: new Map(),
  };
  /** The selected node of each tree, which is kept when the screen is closed; 0 for none. */
  static readonly selectMasteryPointId: Record<number, number> = {
    [MasteryType.Common]: 0,
    [MasteryType.Break]: 0,
  };
  /** Version of the trees on the player's server; 0 until it is known. */
  static serverType = 0;
  private static isDebugOn = false;

  static init() {
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, gamedata_mastery.refresh, gamedata_mastery);
    // Refresh again once the tables have loaded, because the player's record may load before them.
    Notifier.listen(GameEventType.CONFIG_LOADED, gamedata_mastery.refresh, gamedata_mastery);
    Notifier.listen(GameEventType.GAME_DATA_USER, gamedata_mastery.onItemChanged, gamedata_mastery);
    // Update the badges on unlocking, because players earn points from gloops before that.
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, gamedata_mastery.notifyBadges, gamedata_mastery);
    register_handler("GameMasteryManager", "NodeStageMap", (_manager, id) => {
      // Update the badges only once, because a login or a reset changes hundreds of nodes in one go.
      scheduler.once(gamedata_mastery, gamedata_mastery.updateRedpoint);
      Notifier.trigger(GameEventType.MASTERY_POINT_UPDATE, { masteryPointId: Number(id) });
    });
    const title = () => `【天赋】调试模式: ${gamedata_mastery.isDebugOn ? "已开启" : "已关闭"}`;
    const callfunc = () => {
      gamedata_mastery.isDebugOn = !gamedata_mastery.isDebugOn;
    };
    Debug.regDebugList([{ title, callfunc }]);
  }

  /** Whether the nodes show their IDs. */
  static get isDebugModel() {
    return DEBUG_MODEL && gamedata_mastery.isDebugOn;
  }

  private static refresh() {
    if (ConfigLoad.ProficiencyConfigData && GameDataPlayer.getGamePlayer()) gamedata_mastery.updateRedpoint();
  }

  private static onItemChanged(change?: { itemId: number }) {
    if (change?.itemId === SP || change?.itemId === PP) gamedata_mastery.updateRedpoint();
  }

  // The trees

  static getMasterServerType() {
    if (gamedata_mastery.serverType) return gamedata_mastery.serverType;
    const { serverId } = UserInfo;
    const last = ConfigLoad.GlobalConfigData?.getOne(LAST_OLD_TALENTS_ROW);
    const type = Number(serverId) <= Number(last?.Value) ? 1 : 2;
    // Don't keep the result if the data for it was missing.
    if (serverId !== undefined && last) gamedata_mastery.serverType = type;
    return type;
  }

  static get table() {
    return ConfigLoad.ProficiencyConfigData;
  }

  static getLayers(type: number) {
    return ConfigLoad.ProficiencyConfigData.getNodeLayers(type, gamedata_mastery.getMasterServerType());
  }

  static getChildren(type: number) {
    return ConfigLoad.ProficiencyConfigData.getNodeChildren(type, gamedata_mastery.getMasterServerType());
  }

  static getRoot(type: number) {
    return ConfigLoad.ProficiencyConfigData.getFirstNode(type, gamedata_mastery.getMasterServerType());
  }

  // The player's talents

  private static getStoredStage(id: number) {
    const stage = GameDataPlayer.getGamePlayer()?.MasteryManager?.NodeStageMap?.get(id);
    return stage === undefined ? undefined : Number(stage);
  }

  static getMasteryPointStage(id: number) {
    return gamedata_mastery.getStoredStage(id) ?? 0;
  }

  static getMasteryPointState(id: number): MasteryPointState {
    const stage = gamedata_mastery.getStoredStage(id);
    if (stage === undefined) {
      const isRoot = id === gamedata_mastery.getRoot(getRow(id)?.Type ?? 0);
      return isRoot || gamedata_mastery.isParentUnlock(id) ? Unlocked : Locked;
    }
    // A stored stage of 0 means unlocked, whatever stages the parents have.
    if (stage === 0) return Unlocked;
    return gamedata_mastery.isComplete(id) ? Complete : Researching;
  }

  /** Stage that the node's parent at this index has to reach. */
  static getParentNeed(id: number, index: number) {
    const row = getRow(id);
    const stage = row?.ParentLv?.[index] ?? 0;
    return stage > 0 ? stage : (getRow(row?.ParentIds[index] ?? 0)?.StageCount ?? 0);
  }

  static isParentUnlock(id: number) {
    const { ParentIds = [], ParentLv = [] } = getRow(id) ?? {};
    return ParentIds.every((parent, index) =>
      ParentLv[index] > 0
        ? gamedata_mastery.getMasteryPointStage(parent) >= ParentLv[index]
        : gamedata_mastery.isComplete(parent),
    );
  }

  static isLocked(id: number) {
    return gamedata_mastery.getMasteryPointState(id) === Locked;
  }

  static isComplete(id: number) {
    const stage = gamedata_mastery.getMasteryPointStage(id);
    return stage > 0 && stage >= (getRow(id)?.StageCount ?? 0);
  }

  static isUnlockedOrResearching(id: number) {
    const state = gamedata_mastery.getMasteryPointState(id);
    return state === Unlocked || state === Researching;
  }

  /** Whether anything in the tree was bought, so that it can be reset. */
  static needReset(type: number) {
    return gamedata_mastery.getMasteryPointState(gamedata_mastery.getRoot(type)) >= Researching;
  }

  static getStrengthenItemCount(type: number) {
    const itemId = gamedata_mastery.CostItem[type];
    return itemId ? GameDataPlayer.getItemCount(itemId) : 0;
  }

  static getStrengthenItemPath(type: number) {
    const itemId = gamedata_mastery.CostItem[type];
    return itemId ? GF.getLocalItemPath(itemId) : "";
  }

  // Badges

  static updateRedpoint() {
    const { masteryPointRedpoints } = gamedata_mastery;
    for (const type of [MasteryType.Common, MasteryType.Break]) {
      const flags = masteryPointRedpoints[type];
      flags.clear();
      const ownedCount = gamedata_mastery.getStrengthenItemCount(type);
      for (const id of gamedata_mastery.getLayers(type).flat())
        if (gamedata_mastery.isUnlockedOrResearching(id))
          flags.set(id, ownedCount >= (getRow(id)?.Costs ?? 0));
    }
    gamedata_mastery.notifyBadges();
  }

  private static notifyBadges() {
    Notifier.trigger(GameEventType.MASTERY_REDPOINT);
  }

  static isRed() {
    if (!SystemLock.isUnlock(SystemTargetType.PROFICIENCY)) return false;
    return [MasteryType.Common, MasteryType.Break].some(gamedata_mastery.isMasteryTypeRed);
  }

  static isMasteryTypeRed(type: number) {
    if (type === MasteryType.Break && !SystemLock.isUnlock(SystemTargetType.MASTERY_BREAK)) return false;
    return [...(gamedata_mastery.masteryPointRedpoints[type]?.values() ?? [])].includes(true);
  }

  static isMasteryPointRed(id: number, type: number) {
    return gamedata_mastery.masteryPointRedpoints[type]?.get(id) === true;
  }
}

bus.setModule("gamedata_mastery", gamedata_mastery);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_mastery: typeof gamedata_mastery;
  }
}
