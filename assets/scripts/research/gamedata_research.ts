import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ORE_ID } from "#scripts/game_data/rules/mine_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { withOutline } from "#scripts/global/definitions/with_outline";
import { openWindow } from "#scripts/global/windows/open_window";
import { queuePopup } from "#scripts/global/windows/popup_queue";
import { createResearchTree, type ResearchTree } from "./research_tree";

export enum TechCircleState {
  /** The player's record has no laboratory yet. */
  Unknown = -1,
  /** A parent isn't complete. */
  Locked = 0,
  Unlocked = 1,
  /** At least one stage is complete, whether or not the next one is in progress. */
  Researching = 2,
  Complete = 3,
}

const { Unlocked, Researching, Complete } = TechCircleState;
/** Seconds between two checks whether the current research is over. */
const POLL_SECONDS = 10;
const PERCENT_SHOW_TYPE = 1;

/** Removes rounding errors, so that 0.07 is shown as 7% and not as 7.000000000000001%. */
const removeRoundingError = (value: number) => Number(value.toFixed(6));

const getRow = (id: number) => ConfigLoad.ResearchData.getOne(id);

/** The research tree: the player's progress, possible upgrades, and the current research. */
// biome-ignore lint/complexity/noStaticOnlyClass: other features get the class from `getFeature`
export default class gamedata_research {
  /** Whether the player can pay for a node's next stage, by node ID. */
  static readonly techCircleRedpoints = new Map<number, boolean>();
  /** ID of the selected node. It stays selected when the screen opens again. */
  static selectTechCircleId: number | undefined = undefined;
  /** Whether the current research is over but not yet settled by the server. */
  static isCompletable = false;
  private static tree: ResearchTree | undefined = undefined;

  static init() {
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, gamedata_research.refresh, gamedata_research);
    // Refresh when the tables have loaded, because the player's record may load first.
    Notifier.listen(GameEventType.CONFIG_LOADED, gamedata_research.refresh, gamedata_research);
    Notifier.listen(GameEventType.GAME_DATA_USER, gamedata_research.onItemChanged, gamedata_research);
    register_handler("GameResearchManager", "UnlockedNodes", () => {
      gamedata_research.updateRedpoint();
      Notifier.trigger(GameEventType.RESEARCH_UPDATE_TECH);
    });
    register_handler("GameResearchManager", "CurResearchEndTime", () => {
      gamedata_research.updateCompletableInterval();
      Notifier.trigger(GameEventType.RESEARCH_UPDATE_ENDTIME);
    });
    register_handler("GameResearchManager", "CurResearchNodeId", (_lab, _field, before, now) => {
      if (before && !now)
        queuePopup("news", () => openWindow("research_complete_window", { techCircleId: before }));
    });
  }

  private static get lab() {
    return GameDataPlayer.getGamePlayer()?.ResearchManager;
  }

  private static refresh() {
    if (!ConfigLoad.ResearchData) return;
    gamedata_research.updateRedpoint();
    gamedata_research.updateCompletableInterval();
  }

  private static onItemChanged(change?: { itemId: number }) {
    if (change?.itemId === ORE_ID) gamedata_research.updateRedpoint();
  }

  // The tree

  private static getTree() {
    if (gamedata_research.tree) return gamedata_research.tree;
    const tree = createResearchTree(Object.values(ConfigLoad.ResearchData.getAll()));
    // An empty tree was built before the table had loaded, so don't keep it.
    if (tree.layers.length > 0) gamedata_research.tree = tree;
    return tree;
  }

  static getTechTree() {
    return gamedata_research.getTree().layers;
  }

  static getChildrenMap() {
    return gamedata_research.getTree().children;
  }

  static getFirstTechCircleId() {
    return gamedata_research.getChildrenMap().get(0)?.[0];
  }

  static getParentIds(id: number) {
    return getRow(id)?.ParentIds ?? [];
  }

  // Progress

  static getResearchNode(id: number) {
    return gamedata_research.lab?.UnlockedNodes?.get(id) ?? null;
  }

  /** Number of completed stages. */
  static getTechCircleStage(id: number) {
    return gamedata_research.getResearchNode(id)?.Stage ?? 0;
  }

  static getTechCircleState(id: number): TechCircleState {
    if (!gamedata_research.lab) return TechCircleState.Unknown;
    const node = gamedata_research.getResearchNode(id);
    if (!node) {
      const isOpen = id === gamedata_research.getFirstTechCircleId() || gamedata_research.isParentUnlock(id);
      return isOpen ? Unlocked : TechCircleState.Locked;
    }
    // A node in the record is unlocked, even if its stage is 0.
    if (node.Stage === 0) return Unlocked;
    return node.Stage >= (getRow(id)?.StageCount ?? 0) ? Complete : Researching;
  }

  static isParentUnlock(id: number) {
    return gamedata_research.getParentIds(id).every(gamedata_research.isComplete);
  }

  static isUnlockedOrResearching(id: number) {
    const state = gamedata_research.getTechCircleState(id);
    return state === Unlocked || state === Researching;
  }

  static isLocked(id: number) {
    return gamedata_research.getTechCircleState(id) === TechCircleState.Locked;
  }

  static isComplete(id: number) {
    return gamedata_research.getTechCircleState(id) === Complete;
  }

  static isTechCircleResearching(id: number) {
    return gamedata_research.lab.CurResearchNodeId === id;
  }

  static isResearching() {
    return gamedata_research.lab.CurResearchNodeId !== 0;
  }

  static hasResearched() {
    if (gamedata_research.isResearching()) return true;
    return gamedata_research.getTechCircleStage(gamedata_research.getFirstTechCircleId() ?? 0) > 0;
  }

  /** End of the current research in milliseconds of server time; 0 for none. The record may hold a bigint. */
  static getEndTime() {
    return Number(gamedata_research.lab?.CurResearchEndTime ?? 0);
  }

  /** Bonus on the ore that the player gets: 0.5 is 50% more. */
  static getLingshiAddition() {
    return Object.values(ConfigLoad.ResearchData.getAll())
      .filter(({ AttrName }) => AttrName === "OreObtainAmount")
      .reduce(
        (sum, { ID, AttrValues }) => sum + (AttrValues[gamedata_research.getTechCircleStage(ID) - 1] ?? 0),
        0,
      );
  }

  // Texts and prices

  static getTechCircleName(id: number) {
    return getRow(id)?.Name ?? "";
  }

  private static formatValue(id: number, stage: number) {
    const value = getRow(id)?.AttrValues[stage - 1] ?? 0;
    return getRow(id)?.ShowType === PERCENT_SHOW_TYPE ? `${removeRoundingError(value * 100)}%` : `${value}`;
  }

  /** Describes the node's effect at a stage. */
  static getTechCircleDesc(id: number, stage: number) {
    const row = getRow(id);
    return row ? `${row.Desc} ${gamedata_research.formatValue(id, stage)}` : "";
  }

  /** Describes the node's effect at a stage as rich text, with another color for the next stage. */
  static getTechCircleDescWithColor(id: number, stage: number, isNext: boolean) {
    const row = getRow(id);
    if (!row) return "";
    const color = isNext ? "#39e005" : "#ffffff";
    return `${withOutline(row.Desc)} ${withOutline(gamedata_research.formatValue(id, stage), color)}`;
  }

  /** Ore cost of a stage. */
  static getTechCircleCost(id: number, stage: number) {
    const row = getRow(id);
    return row && stage ? (row.OreCosts[stage - 1] ?? 0) : "";
  }

  // Badges

  static updateRedpoint() {
    const { techCircleRedpoints } = gamedata_research;
    techCircleRedpoints.clear();
    const ownedCount = GameDataPlayer.getItemCount(ORE_ID);
    for (const { ID, StageCount } of Object.values(ConfigLoad.ResearchData.getAll())) {
      const next = gamedata_research.getTechCircleStage(ID) + 1;
      if (next > StageCount || !gamedata_research.isUnlockedOrResearching(ID)) continue;
      techCircleRedpoints.set(ID, ownedCount >= Number(gamedata_research.getTechCircleCost(ID, next)));
    }
    Notifier.trigger(GameEventType.RESEARCH_REDPOINT);
  }

  static updateCompletableInterval() {
    const { updateCompletable } = gamedata_research;
    scheduler.unschedule(gamedata_research, updateCompletable);
    if (gamedata_research.getEndTime())
      scheduler.schedule(gamedata_research, updateCompletable, { interval: POLL_SECONDS });
    updateCompletable();
  }

  static updateCompletable() {
    const end = gamedata_research.getEndTime();
    const isCompletable = end !== 0 && ServerTime.getServerTimeMS() >= end;
    if (isCompletable === gamedata_research.isCompletable) return;
    gamedata_research.isCompletable = isCompletable;
    Notifier.trigger(GameEventType.RESEARCH_REDPOINT);
  }

  static isRed() {
    if (!SystemLock.isUnlock(SystemTargetType.RESEARCH)) return false;
    if (gamedata_research.isCompletable) return true;
    return (
      !gamedata_research.isResearching() && [...gamedata_research.techCircleRedpoints.values()].includes(true)
    );
  }

  static isTechCircleRed(id: number) {
    return !gamedata_research.isResearching() && gamedata_research.techCircleRedpoints.get(id) === true;
  }
}

bus.setModule("gamedata_research", gamedata_research);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_research: typeof gamedata_research;
  }
}
