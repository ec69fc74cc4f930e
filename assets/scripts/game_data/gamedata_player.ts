import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { providers } from "#scripts/global/definitions/providers";
import "#scripts/client_core/phone/sdk_event";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { getGameObjectProp } from "#scripts/entity/game_object";
import { GamePlayer } from "#scripts/entity/game_player";
import { getPlayerProp, getPropAreas } from "#scripts/entity/player_props";
import { pruneTo } from "#scripts/entity/prune";
import type { GameGoods, GameItem } from "#scripts/entity/roster_records";
import { type Snapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { handleDirtys, register_handler } from "#scripts/entity/watchers";
import { COIN_ID } from "#scripts/global/definitions/currencies";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { queuePopup } from "#scripts/global/windows/popup_queue";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendMessage } from "#scripts/protocol/send_message";
import { CONNECTION_LOST, sendRequest } from "#scripts/protocol/send_request";
import { ConfigLoad } from "./config_load";
import { getFightingPower, getMinGreatRise, POWER_PROPS } from "./rules/fighting_power";
import { ItemType } from "./tables/item_config_data";

/** Properties whose changes are reported to the screens immediately. */
const SHOWN_PROPS = new Set([
  ...POWER_PROPS,
  "RecoverProp",
  "MultiShotsProp",
  "MoveSpeedProp",
  "ExpendRewardProp",
  "GloopExpAdditionProp",
  "FightTimeProp",
  "AttackRangeProp",
]);

/** Row of `GlobalConfigData` that defines great rises in fighting power. */
const GREAT_RISE_ROW = 8000004;
/** Smaller relative changes in fighting power aren't shown. */
const MIN_CHANGE_SHARE = 0.001;
/** Seconds after a change in fighting power during which further changes aren't shown. */
const DEBOUNCE_SECONDS = 0.2;
const WINDOW_DELAY_SECONDS = 0.1;

/** Maximum length of a name from the social network. Longer ones are rejected, not shortened. */
const MAX_NICK_LENGTH = 8;

/** Number of days in which a new account's progress is reported, unless a setting says otherwise. */
const DEFAULT_GA_DAYS = 2;

/** The player's name and avatar on the social network that was used for signing in. */
interface SocialProfile {
  nickName?: string;
  avatarUrl?: string;
}

/** Fields that a running fight adds to its player's record. */
interface FightFields {
  _fight_fields?: Record<number, object>;
  _cur_fight_id?: number;
}

/**
 * Data manager of the player's record. Keeps it in sync with the server, and notifies the screens of changes.
 */
export class GameDataPlayerClass {
  /** The player's record. Never replaced, because the fights and all managers keep references to it. */
  private readonly player = new GameEntity.GamePlayer();
  /**
   * Coins from the main line that the server doesn't know about yet. Added by the code that shows the fight.
   */
  addCoinCount = 0;
  /**
   * Coins spent on levels that the server hasn't confirmed yet, as a negative number. Set by the screen that
   * sells levels.
   */
  useCoinCount = 0;
  private FP = 0;
  /** Whether the fighting power changed less than `DEBOUNCE_SECONDS` ago. */
  private isShowFp = false;
  /**
   * Change in fighting power that hasn't been shown yet. Further changes are added until its window can open.
   */
  private pendingPowerChange: { newFP: number; changeFP: number } | undefined = undefined;

  init() {
    messageManager.listen(ClientProtocols.Login, this.onLogin, this);
    messageManager.listen(ClientProtocols.SynData, this.onSynData, this);
    Notifier.listen(GameEventType.ON_SNS_USER_INFO, this.onSocialProfile, this);
    Notifier.listen(GameEventType.ON_UPLOAD_SNS_USER_INFO, this.onProfileUpload, this);
    Notifier.listen(GameEventType.GAME_DATA_ROLE_BATTLE, this.onPropChanged, this);
    this.watchRecord();
  }

  private watchRecord() {
    register_handler("GamePlayer", "BagManager", (_player, _key, _before, item) => {
      const itemId = item?.ItemId ?? 0;
      Notifier.trigger(GameEventType.GAME_DATA_USER, { itemId, itemType: item ? getItemType(itemId) : 0 });
    });
    register_handler("GamePlayer", "CycleManager", (_player, key, _before, new_value) => {
      Notifier.trigger(GameEventType.GAME_DATA_CYCLE, { key, new_value });
      Notifier.trigger(GameEventType.CYCLE_ITEM_UPDATE);
    });
    register_handler("GamePlayer", "PersistDataManager", (_player, key, _before, new_value) => {
      Notifier.trigger(GameEventType.GAME_DATA_PERSIST, { key, new_value });
    });
    register_handler("GamePlayer", "FlyBoxMgr", () => Notifier.trigger(GameEventType.FLY_BOX_STATE));
    register_handler("GamePlayer", "BlessMgr", () => Notifier.trigger(GameEventType.BLESSING_BUFF_STATE));
    register_handler("GamePlayer", "MaxProgress", (_player, _slot, _before, stage) => this.onProgress(stage));
    register_handler("GamePlayer", "StringPropMgr", () => this.onHeadChanged());
    register_handler("GamePlayerProp", "Value", ({ _parent, _parent_key }) => {
      const name = getGameObjectProp(_parent, _parent_key)?._prop_name;
      if (name && SHOWN_PROPS.has(name)) this.onPropChanged();
    });
  }

  getGamePlayer() {
    return this.player;
  }

  /**
   * Returns the simulation of the current fight (`FightField`). Generic, because this folder can't import the
   * classes of fights.
   */
  getCurrFightField<Field extends object>() {
    const { _fight_fields, _cur_fight_id } = this.getGamePlayer() as FightFields;
    return _fight_fields?.[_cur_fight_id ?? 0] as Field | undefined;
  }

  // Updates from the server

  private onLogin(response: ResponseFields<typeof ClientProtocols.Login>) {
    if (response.Code) return;
    if (response.GamePlayer) this.replaceRecord(response.GamePlayer);
    ServerTime.setTimeZoneID(response.TargetTimeZone);
    this.FP = this.getAttackFP();
    this.updateUserInfo(response.OxPlayerUid);
    Notifier.trigger(GameEventType.GAME_PLAYER_INIT);
    ClientMessageHandle.reSendCache();
    // Makes the server report purchases that were delivered while the player was away.
    sendMessage("AfterLogin");
    // Must come last: its response tells `lost_results.ts` that all purchases have been reported.
    sendMessage("VipFlag");
  }

  /**
   * Replaces the record with a full snapshot. Removes what no longer exists on the server, for example after
   * a lost connection.
   */
  private replaceRecord(sent: Snapshot | Uint8Array) {
    const snapshot = toSnapshot(sent);
    pruneTo(this.getGamePlayer(), snapshot);
    this.getGamePlayer().MsgReadFromBuffer(snapshot, true);
  }

  private updateUserInfo(publicId: unknown) {
    const { PlayerUid, ServerId, StringPropMgr } = this.getGamePlayer();
    UserInfo.roleId = PlayerUid;
    UserInfo.playerId = PlayerUid;
    UserInfo.serverId = ServerId;
    UserInfo.userName = StringPropMgr.nick || UserInfo.defaultNickName;
    UserInfo.avatarUrl = StringPropMgr.gloop_image || StringPropMgr.image_url || UserInfo.defaultHeadUrl;
    UserInfo.OxPlayerUid = publicId;
  }

  private onSynData({ Buff }: ResponseFields<typeof ClientProtocols.SynData>) {
    if (Buff) this.getGamePlayer().MsgReadFromBuffer(Buff);
    this.handleGameData();
    Notifier.trigger(GameEventType.GAME_DATA_DATA);
  }

  handleGameData() {
    handleDirtys(this.getGamePlayer());
  }

  // Items

  /** Returns an owned item. Mounts are stored in a map of their own, not in the bag. */
  getItem(itemId: number): GameItem | GameGoods | undefined {
    const { MountMgr, BagManager } = this.player;
    return getItemType(itemId) === ItemType.Mount ? MountMgr.MountSkins.get(itemId) : BagManager.get(itemId);
  }

  getItemCount(itemId: number) {
    return this.getItem(itemId)?.Count ?? 0;
  }

  /** Sets the count of an item until the server sends a new one. */
  setItemCount(itemId: number, count: number) {
    const { BagManager } = this.player;
    const ownedItem = this.getItem(itemId);
    if (ownedItem) {
      ownedItem.Count = count;
    } else {
      BagManager.add(itemId, Object.assign(new GameEntity.GameItem(), { ItemId: itemId, Count: count }));
      // Don't report a new item before the server sends it.
      delete BagManager._dirty_mark[itemId];
    }
    handleDirtys(BagManager);
  }

  addItemCount(itemId: number, amount: number) {
    this.setItemCount(itemId, this.getItemCount(itemId) + amount);
  }

  // Coins

  /** Returns the number of coins, including those won and spent since the last update from the server. */
  getCoinShowItemCount() {
    return this.getItemCount(COIN_ID) + this.useCoinCount + this.addCoinCount;
  }

  syncAllCoinCount() {
    const coinCount = this.getCoinShowItemCount();
    this.addCoinCount = 0;
    this.useCoinCount = 0;
    this.setItemCount(COIN_ID, coinCount);
  }

  /** Moves the won coins to the bag and returns their number. */
  syncAddCoinCount() {
    const wonCoins = this.addCoinCount;
    this.addCoinCount = 0;
    this.addItemCount(COIN_ID, wonCoins);
    return wonCoins;
  }

  // Fight properties. Players buy levels of some of them with coins.

  getGamePlayerProp(name: string) {
    return getPlayerProp(this.getGamePlayer(), name);
  }

  getGamePlayerPropValue(name: string) {
    const prop = this.getGamePlayerProp(name);
    if (!prop) Log.e("[GameDataPlayer]", "不存在此属性！", name);
    return prop?.Value ?? 0;
  }

  getGamePlayerPropLevel(name: string) {
    return this.getGamePlayerProp(name)?.Level ?? 0;
  }

  getPropMaxLevel(name: string) {
    return ConfigLoad.MainPlayerData.getPropMaxLevel(name);
  }

  /** Returns the price of the next level. */
  getPropCost(name: string, level: number) {
    return ConfigLoad.MainPlayerData.getPropExpend(name, level);
  }

  /** Returns the coins left after buying the next level; negative if there aren't enough. */
  getEnoughExpend(name: string, level: number) {
    return Math.floor(this.getCoinShowItemCount() - this.getPropCost(name, level));
  }

  /** Returns the property's value at a level, calculated as on the server. Not rounded. */
  calLocalPropValue(name: string, level: number) {
    const areas = getPropAreas(this.getGamePlayer(), name)?.values() ?? [];
    const isMultiplied = AppConst.MultiplyProp.includes(name);
    let value = ConfigLoad.MainPlayerData.getPropValue(name, level);
    for (const bonus of areas) value = isMultiplied ? value * (1 + bonus) : value + bonus;
    value += this.getGamePlayerProp(name)?.Delta ?? 0;
    return name === "CritDmgProp" ? value * Math.max(1, this.getGamePlayerPropValue("CritExtProp")) : value;
  }

  /**
   * Sets a property's level. Only works until the player has entered the game. After that, the server sends
   * all levels.
   */
  setGamePlayerProp(name: string, level: number) {
    const prop = this.getGamePlayerProp(name);
    if (UserInfo.gameEnter || !prop) return;
    prop.Level = level;
    prop.Value = this.calLocalPropValue(name, level);
    handleDirtys(this.getGamePlayer());
  }

  /** Buys levels of a property, and reports the coins won since the last time to the server. */
  async upgradeOneProp(name: string, count: number) {
    // The coins can't be reported now, so keep them for the next time. Nothing was spent.
    if (!core.TCP.isOpened()) {
      this.useCoinCount = 0;
      Notifier.trigger(GameEventType.GAME_DATA_COIN_PANEL_CHANGE, { itemId: COIN_ID });
      return { Code: CONNECTION_LOST };
    }
    const CoinTotal = this.addCoinCount;
    this.syncAllCoinCount();
    return sendRequest("PropUpgrade", { UserId: UserInfo.playerId, PropName: name, Count: count, CoinTotal });
  }

  // Fighting power

  /** Returns the fighting power at its last change. */
  getFP() {
    return this.FP;
  }

  getAttackFP() {
    return getFightingPower(this.getGamePlayer());
  }

  private onPropChanged() {
    this.onListenFP();
    Notifier.trigger(GameEventType.GAME_DATA_PROP);
  }

  /**
   * Updates the fighting power. A delta often changes several properties. The first one already finds the
   * whole difference, because all of the delta has been read by then.
   */
  private onListenFP() {
    const newFP = this.getAttackFP();
    const changeFP = newFP - this.FP;
    this.FP = newFP;
    if (this.isShowFp) return;
    this.isShowFp = true;
    scheduler.once(this, this.onDebounceEnd, DEBOUNCE_SECONDS);

    const rate = changeFP / newFP;
    if (!Number.isFinite(newFP) || !Number.isFinite(rate) || Math.abs(rate) < MIN_CHANGE_SHARE) return;
    this.pendingPowerChange = { newFP, changeFP: changeFP + (this.pendingPowerChange?.changeFP ?? 0) };
    scheduler.once(this, () => queuePopup("power", this.showPowerChange), WINDOW_DELAY_SECONDS);
  }

  private onDebounceEnd() {
    this.isShowFp = false;
  }

  private readonly showPowerChange = () => {
    if (!this.pendingPowerChange) return;
    const { newFP, changeFP } = this.pendingPowerChange;
    this.pendingPowerChange = undefined;
    const rate = changeFP / newFP;
    // Don't open the window if changes have canceled each other out in the meantime.
    if (Math.abs(rate) < MIN_CHANGE_SHARE) return;
    const bigRate = getMinGreatRise(ConfigLoad.GlobalConfigData?.getString(GREAT_RISE_ROW) ?? "", newFP);
    Log.d("[GameDataPlayer]", "curRate=>", rate, "bigRate=>", bigRate);
    const isGreat = bigRate > 0 && rate >= bigRate;
    openWindow(isGreat ? "fp_big_change_window" : "fp_change_window", { newFP, changeFP });
  };

  // Progress

  private onProgress(stage: number) {
    Notifier.trigger(GameEventType.UPDATE_MAX_PROGRESS);
    const { gaMaxProgressList, gaLimitDay } = SystemInfo;
    if (gaMaxProgressList?.length > 0 && !gaMaxProgressList.includes(stage)) return;
    const { CreateTime } = this.getGamePlayer().timeManger;
    const seconds = CreateTime ? ServerTime.getServerTime() - CreateTime : 0;
    const createdDays = Math.floor(seconds / TIME_ONE_DAY_SEC);
    if (createdDays >= (gaLimitDay || DEFAULT_GA_DAYS)) return;
    GALog.ga("c_scene_fight", { maxProgress: stage, createdDays });
  }

  // Name and avatar

  private onHeadChanged() {
    const { nick, gloop_image, image_url } = this.getGamePlayer().StringPropMgr;
    if (nick) UserInfo.userName = nick;
    if (gloop_image || image_url) UserInfo.avatarUrl = gloop_image || image_url;
    Notifier.trigger(GameEventType.UPDATE_USER_HEAD);
  }

  /**
   * Uses the name and avatar that the social network sends without a request, but only if the player has none
   * yet.
   */
  private onSocialProfile({ nickName = "", avatarUrl = "" }: SocialProfile) {
    if (this.hasProfile() || nickName.length > MAX_NICK_LENGTH) return;
    changeProfile({ nick: nickName, image_url: avatarUrl });
  }

  /**
   * Uses the social network's avatar at the player's request, and its name if the player has no profile yet.
   */
  private onProfileUpload({ nickName = "", avatarUrl = "" }: SocialProfile) {
    if (nickName.length > MAX_NICK_LENGTH && !this.getGamePlayer().StringPropMgr.nick) {
      GF.showTip("i18n_731");
      return;
    }
    changeProfile(this.hasProfile() ? { image_url: avatarUrl } : { nick: nickName, image_url: avatarUrl });
  }

  private hasProfile() {
    const { nick, image_url } = this.getGamePlayer().StringPropMgr;
    return Boolean(nick || image_url);
  }
}

/** Returns the type of an item. 0 for an unknown item, and until the tables have loaded. */
const getItemType = (itemId: number) => ConfigLoad.ItemConfigData?.getItemType(itemId) ?? 0;

function changeProfile(PropList: Record<string, string>) {
  sendMessage("SetStringProp", { PropList });
}

export const GameDataPlayer = new GameDataPlayerClass();

GamePlayer.prototype.robTheCoin = () => GameDataPlayer.syncAddCoinCount();

providers.getRecord = () => GameDataPlayer.getGamePlayer();

GALog.regGAProperties(({ data }) => {
  data.proj_chapter_level = GameDataPlayer.getGamePlayer().CurProgress;
  data.proj_fp = GameDataPlayer.getFP();
});

bus.setModule("GameDataPlayer", GameDataPlayer);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataPlayer: GameDataPlayerClass;
  }
}

declare module "#scripts/entity/game_player" {
  interface GamePlayer {
    /** Returns the coins won in the main line since the last call, and adds them to the bag. */
    robTheCoin?(): number;
  }
}
