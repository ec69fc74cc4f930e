import { Notifier } from "#scripts/client_core/events/notifier";
import { BusinessModuleCreate, getFeature } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { rememberGloops } from "#scripts/commons/draws/drawn_gloops";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import {
  canDonateFragments,
  isTempleGloop,
  MIN_SPARE_STARS,
  TEMPLE_ENABLED_ROW,
} from "#scripts/game_data/rules/temple_rules";
import { notifyOrShow, showRewards } from "#scripts/game_data/show_rewards";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { JumpTarget } from "#scripts/global/definitions/jump";
import { type JumpExtra, JumpModule } from "#scripts/global/definitions/jump_module";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import type { Rewards } from "#scripts/global/items/reward_entry";
import { holdPopupsDuring } from "#scripts/global/windows/popup_queue";
import { watchWindow } from "#scripts/global/windows/watch_window";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import "./temple_settings";

export type Gloop = TableRow<"GloopHandBookData">;

/** Fragments of an SS gloop that the player can give to the temple. */
export interface FragmentOffer {
  /** ID of the gloop that would receive the fragments. */
  toInjectRoleId: number;
  fragmentId: number;
  ownCount: number;
  /** Gloop that the fragments belong to. */
  belongToCfg: Gloop;
}

/** Number of selected fragments by their ID, in order of selection. Deselected fragments stay with 0. */
type Selection = ReadonlyMap<number, number>;

const DRAWS_WINDOW = "draw_role_main_window";
const TEMPLE_PAGE = 2;

/** Codes that `onJumpCheck` receives. */
enum JumpCheck {
  Opens = 0,
  Closed = 1,
  Locked = 2,
}

/** The awakening temple, which turns spare fragments of SS gloops into an SSS gloop. */
export class RoleTempleClass extends BusinessModuleCreate("RoleTemple") {
  readonly gOpenId = TEMPLE_ENABLED_ROW;
  readonly lock = SystemTargetType.ROLE_TEMPLE;
  readonly StarSunLevel = MIN_SPARE_STARS;
  private templeGloops: Gloop[] | undefined = undefined;
  private gloopByFragment: ReadonlyMap<number, Gloop> | undefined = undefined;
  private readonly selections = new Map<number, Map<number, number>>();

  override onModuleInitStart() {
    super.onModuleInitStart();
    register_handler("BlopAwakeningItem", "ProgressBar", ({ BlopId }) =>
      Notifier.trigger(GameEventType.ROLETEMPLE_INJECT_UPDATE, BlopId),
    );
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    JumpModule.registerTarget(JumpTarget.RoleTemple, this);
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    if (this.getSSFragmentMap().has(itemId))
      Notifier.trigger(GameEventType.ROLETEMPLE_FRAGMENT_UPDATE, itemId);
  }

  // Opening

  /** Whether the temple is enabled in the game's settings. */
  isgOpen() {
    if (!SystemInfo.RoleTemple) return false;
    return Boolean(Number(ConfigLoad.GlobalConfigData.getField(this.gOpenId, "Value")));
  }

  isUnLock() {
    return !this.lock || SystemLock.isUnlock(this.lock);
  }

  isOpen() {
    return this.isgOpen() && this.isUnLock();
  }

  tryOpenWindow() {
    if (this.isOpen()) getFeature("DrawRoleMainWindow").tryOpenWindow({ jumpData: { pIdx: TEMPLE_PAGE } });
  }

  onHandleJump(_data: unknown, extra: JumpExtra = {}) {
    if (!this.isgOpen()) return extra.onJumpCheck?.(JumpCheck.Closed);
    if (!this.isUnLock()) return extra.onJumpCheck?.(JumpCheck.Locked, SystemLock.getDesc(this.lock));
    // The caller may close all windows now, so open the temple after that.
    extra.onJumpCheck?.(JumpCheck.Opens);
    watchWindow(DRAWS_WINDOW, extra);
    this.tryOpenWindow();
  }

  // Lists for the screens

  getRoleCfgs(): readonly Gloop[] {
    this.templeGloops ??= getAllGloops()
      .filter(isTempleGloop)
      .sort((a, b) => a.ID - b.ID);
    return this.templeGloops;
  }

  /** SS gloops by the ID of their fragment. */
  getSSFragmentMap() {
    this.gloopByFragment ??= new Map(
      getAllGloops()
        .filter(canDonateFragments)
        .map((gloop) => [gloop.fragmentID, gloop]),
    );
    return this.gloopByFragment;
  }

  /** Fragments that the player can give, those of the best gloops first. */
  getShowSSFragments(target: number): FragmentOffer[] {
    const offers = [...this.getSSFragmentMap()].map(([fragmentId, belongToCfg]) => ({
      toInjectRoleId: target,
      fragmentId,
      ownCount: GameDataPlayer.getItemCount(fragmentId),
      belongToCfg,
    }));
    return offers
      .filter(({ ownCount, belongToCfg }) => ownCount > 0 && this.hasSpareFragments(belongToCfg.ID))
      .sort((a, b) => b.belongToCfg.arrayal - a.belongToCfg.arrayal || a.belongToCfg.ID - b.belongToCfg.ID);
  }

  private hasSpareFragments(id: number) {
    return (GameDataRole.getRoleOwnDataById(id)?.Star ?? 0) >= this.StarSunLevel;
  }

  // The player's selection

  setSelectCount(target: number, fragmentId: number, count = 0) {
    if (!target || !fragmentId) return;
    const selection = this.selections.get(target) ?? new Map<number, number>();
    this.selections.set(target, selection.set(fragmentId, count));
  }

  clearSelectCount(target: number) {
    this.selections.delete(target);
  }

  getSelectCount(target: number, fragmentId: number) {
    return this.selections.get(target)?.get(fragmentId) ?? 0;
  }

  getSelectFragments(target: number): Selection | undefined {
    return this.selections.get(target);
  }

  getSelectAllCount(target: number) {
    return [...(this.selections.get(target)?.values() ?? [])].reduce((sum, count) => sum + count, 0);
  }

  hasSelectFragment(target: number) {
    return this.getSelectAllCount(target) > 0;
  }

  // Progress

  getInjectCount(target: number) {
    return getProgressRecord(target)?.ProgressBar ?? 0;
  }

  /** Number of fragments that a gloop needs. A gloop that isn't in the temple can never be completed. */
  getInjectMaxCount(target: number) {
    return GameDataRole.getRoleCfgDataById(target)?.SSConsume || Number.MAX_SAFE_INTEGER;
  }

  /** Number of fragments still needed; negative if more are selected. */
  getNeedFragmentCount(target: number) {
    return this.getInjectMaxCount(target) - this.getInjectCount(target) - this.getSelectAllCount(target);
  }

  isInjectFull(target: number) {
    return this.getInjectCount(target) >= this.getInjectMaxCount(target);
  }

  hasSummonCount(target: number) {
    const { limit = 0 } = GameDataRole.getRoleCfgDataById(target) ?? {};
    return limit > (getProgressRecord(target)?.SummonCount ?? 0);
  }

  // Requests. The new progress arrives with the player's record

  reqInject(target: number, selection: Selection | undefined) {
    if (!target || !selection) return;
    const shard = [...selection]
      .filter(([fragmentId, count]) => fragmentId && count > 0)
      .flat()
      .join(",");
    this.clearSelectCount(target);
    Notifier.trigger(GameEventType.ROLETEMPLE_SELECT_UPDATE);
    void sendRequest("Blop_Awaken_Progress_Bar", { blopId: target, shard });
  }

  async reqSummon(target: number) {
    if (!target) return;
    rememberGloops();
    const response = await holdPopupsDuring(sendRequestOnce("Blop_Awaken_Summon", { blopId: target }));
    if (response?.Code !== 0) return;
    const rewards = (response.Rewards ?? {}) as Rewards;
    notifyOrShow(() => showRewards(rewards), GameEventType.ROLETEMPLE_SUMMON, rewards);
  }
}

const getAllGloops = () =>
  ConfigLoad.GloopHandBookData.getAllRoleId().flatMap((id) => GameDataRole.getRoleCfgDataById(id) ?? []);

const getProgressRecord = (target: number) => GameDataPlayer.getGamePlayer()?.BlopAwakeningMgr.get(target);

export const RoleTemple = RoleTempleClass.initInstance(RoleTempleClass);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    RoleTemple: RoleTempleClass;
  }
}
