import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { register_handler } from "#scripts/entity/watchers";
import { requestRewards } from "#scripts/game_data/claim";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataCycle } from "#scripts/game_data/gamedata_cycle";
import { GameDataGoods, SELECT_BY_INDEX } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import { SystemLock } from "#scripts/game_data/systemLock";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { providers } from "#scripts/global/definitions/providers";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { parseRewards, type Rewards } from "#scripts/global/items/reward_entry";
import { openWindow } from "#scripts/global/windows/open_window";
import { queuePopup } from "#scripts/global/windows/popup_queue";
import { sendMessage } from "#scripts/protocol/send_message";

export const VIPConst = {
  /** IDs of daily counters. */
  vipDailyGiftCnt: 1010,
  vipDailyExpCnt: 1011,
  /** Item whose count is the player's VIP experience. */
  VipItemId: 11190101,
  /** ID of the player's setting that hides the VIP tag. */
  VipPersist: 3001,
  VipIcon: "images/hall/shop/vip/",
} as const;

export type VipLevel = TableRow<"NewVIPData">;
type Box = TableRow<"BoxConfigData">;

/** A privilege of a VIP level. */
export interface Grant {
  /** The bonus as in the table, such as "CoinAdditionProp:5%:1". */
  add: string;
  /** The bonus as shown, such as "5%". */
  showAdd: string;
  /** Whether the bonus is new, compared with the player's level (or with the one before a rise). */
  new: boolean;
}

/** Highest level whose VIP tag has a background of its own. */
const MAX_TAG_LEVEL = 7;
const WINDOW_DELAY_SECONDS = 0.1;

const clamp = (level: number, maxLevel: number) => Math.min(Math.max(level, 1), maxLevel);
const splitEntries = (text: string | undefined) => (text ? text.split(",") : []);
const isUnusedToday = (counter: number) => !GameDataCycle.getDailyCycleByType(counter)?.CurrValue;

/**
 * VIP levels, with their privileges and gifts. Players gain VIP experience by spending money and by a daily
 * claim.
 */
export class VipDataClass {
  /** Result of the last `getCurVipLevel`. */
  curLevel = 0;
  /**
   * Last level that the player was notified of. Not the same as `curLevel`, which screens may update before a
   * rise is noticed.
   */
  private announcedLevel = 0;
  private announcedPlayer = 0;

  init() {
    const notify = () => Notifier.trigger(GameEventType.VIP_DATA_USER);
    register_handler("NewVipMgr", "RewardTimes", notify);
    Notifier.listen(GameEventType.GAME_DATA_CYCLE, notify, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.updateLevel, this);
    // Also check the level when the tables have loaded, because the player's record may have loaded first.
    Notifier.listen(GameEventType.CONFIG_LOADED, this.updateLevel, this);
  }

  isOpen() {
    return SystemLock.isUnlock(SystemTargetType.SHOP_ICON);
  }

  getVipManager() {
    return getPlayerRecord().NewVipMgr;
  }

  // Experience and level

  getCurExp() {
    return GameDataPlayer.getItemCount(VIPConst.VipItemId) || 0;
  }

  getContinueLoginDays() {
    return this.getVipManager().ContinueLoginDays || 0;
  }

  /** VIP experience of tomorrow's daily claim. */
  getNextDayLoginExp() {
    const day = this.getContinueLoginDays() + 1;
    const rows = Object.values(ConfigLoad.NewVIPpointData.getAll());
    const row = rows.find(({ Day: [first, last] }) => first <= day && day <= last);
    return row ? row.VIPpointReward * row.VIPpoint : 0;
  }

  getVipConfigData(): VipLevel[] {
    return Object.values(ConfigLoad.NewVIPData?.getAll() ?? {});
  }

  getVipDataByLevel(level: number): VipLevel | undefined {
    return this.getVipConfigData()[level - 1];
  }

  getMaxLevel() {
    return this.getVipConfigData().at(-1)?.Level ?? 0;
  }

  /**
   * Returns the VIP level for the player's experience. Takes the first matching row, because the table's last
   * level has a lower limit than the one before it.
   */
  getCurVipLevel() {
    const exp = this.getCurExp();
    this.curLevel = this.getVipConfigData().find((row) => exp < row.Exp)?.Level ?? this.getMaxLevel();
    return this.curLevel;
  }

  getExpByLevel(level: number) {
    return this.getVipDataByLevel(clamp(level, this.getVipConfigData().length))?.Exp ?? 0;
  }

  // The VIP tag next to the avatar

  /** Returns the level to show, or 0 if the player hides the VIP tag. */
  getCurShowVipLevel() {
    return this.getShowVip() ? this.getCurVipLevel() : 0;
  }

  getShowVip() {
    return !getPlayerRecord().PersistDataManager.get(VIPConst.VipPersist)?.CurrValue;
  }

  /** `value` is 1 to hide the VIP tag and 0 to show it. */
  setVipShow(value: number) {
    sendMessage("PersistClientSet", { type: VIPConst.VipPersist, intData: value });
  }

  getVipIcon(level: number) {
    return `${VIPConst.VipIcon}vip${Math.max(level, 1)}`;
  }

  getVipHeadDi(level: number) {
    return `${VIPConst.VipIcon}head_vip${clamp(level, MAX_TAG_LEVEL)}`;
  }

  // What a level grants

  getAddsByLevel(level: number) {
    return this.getVipDataByLevel(level)?.Privilege;
  }

  getShowAddByLevel(level: number) {
    return this.getVipDataByLevel(level)?.ShowNum;
  }

  get2LevelDiff(showLevel: number, curLevel: number): Grant[] {
    const shownBonuses = splitEntries(this.getShowAddByLevel(showLevel));
    const currentBonuses = this.getAddsByLevel(curLevel) ?? "";
    return splitEntries(this.getAddsByLevel(showLevel)).map((add, index) => ({
      add,
      showAdd: shownBonuses[index] ?? "",
      new: !currentBonuses.includes(add.split(":")[0]),
    }));
  }

  // Claims

  canGetDailyExp() {
    return this.canClaim(VIPConst.vipDailyExpCnt);
  }

  canGetDailyGift() {
    return this.canClaim(VIPConst.vipDailyGiftCnt);
  }

  canBuyLimitRewards(level: number) {
    return this.getLimitBuyCount(level) < (this.getVipDataByLevel(level)?.Cyclecount ?? 0);
  }

  getLimitBuyCount(level: number) {
    return this.getVipManager().RewardTimes.get(level) ?? 0;
  }

  async getDailyExp() {
    const response = await requestRewards("NewVipGetExp");
    if (response) openWindow("vip_daily_exp_window", response);
  }

  getDailyGift() {
    const gift = this.getVipDataByLevel(this.getCurVipLevel())?.DailyRewards ?? [];
    this.selectBoxReward(this.getSelfSelectItem(gift), async (Selects) => {
      const response = await requestRewards("NewVipGetDailyReward", { Selects, SelectType: SELECT_BY_INDEX });
      if (response) this.showReward(response.Rewards);
    });
  }

  getLimitGift(level: number) {
    const gift = this.getVipDataByLevel(level)?.VipGift ?? [];
    this.selectBoxReward(this.getSelfSelectItem(gift), async (Selects) => {
      const response = await requestRewards("NewVipGetReward", {
        Level: level,
        Selects,
        SelectType: SELECT_BY_INDEX,
      });
      if (response) this.showReward(response.Rewards);
    });
  }

  /** Returns those items that are boxes from which the player picks one item. */
  getSelfSelectItem(items: readonly string[]): Box[] {
    return items.flatMap((item) => GameDataGoods.getItemOptionalBox(Number.parseInt(item, 10)) ?? []);
  }

  /** Lets the player pick an item from each box. `done` isn't called if they close a box without a pick. */
  selectBoxReward(boxes: readonly Box[], done: (indexes: number[]) => void) {
    const items = boxes.map(({ ID }) => ({ itemId: ID }));
    GameDataGoods.getOptionalBoxIdx(items, ({ selectIdx }) => done(selectIdx));
  }

  /** Shows the rewards, highest quality first. */
  showReward(rewards?: Rewards) {
    const getQuality = ({ item }: { item: number | string }) =>
      GameDataGoods.getItemConfig(Number(item))?.quality ?? 0;
    const sorted = parseRewards(rewards).sort((a, b) => getQuality(b) - getQuality(a));
    openWindow("reward_show_window", { rewards: sorted });
  }

  private canClaim(counter: number) {
    this.getCurVipLevel();
    return this.isOpen() && isUnusedToday(counter);
  }

  private updateLevel() {
    const { PlayerUid } = getPlayerRecord();
    // Only start at 0 for another player, because the level may have risen while the connection was lost.
    if (PlayerUid !== this.announcedPlayer) this.announcedLevel = 0;
    this.announcedPlayer = PlayerUid;
    this.announceLevelUp();
    UserInfo.vipLevel = this.announcedLevel;
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    if (itemId !== VIPConst.VipItemId) return;
    this.announceLevelUp();
    Notifier.trigger(GameEventType.VIP_DATA_USER);
  }

  private announceLevelUp() {
    const nowLevel = this.announcedLevel;
    const newLevel = this.getCurVipLevel();
    this.announcedLevel = newLevel;
    if (nowLevel === 0 || newLevel <= nowLevel) return;
    const celebrate = () => openWindow("vip_level_up_window", { nowLevel, newLevel });
    scheduler.once({}, () => queuePopup("news", celebrate), WINDOW_DELAY_SECONDS);
    // Check the unlocks, because some features unlock at a VIP level.
    Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  }
}

export const VipData = new VipDataClass();

providers.getVipLevel = () => VipData.getCurVipLevel();

bus.setModule("VipData", VipData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    VipData: VipDataClass;
  }
}
