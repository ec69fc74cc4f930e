import type { Node } from "#engine/node";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus, getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { getClaimCount } from "#scripts/commons/shop/gifts";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { CrossoverPart, getEndTime, isRunningAt } from "#scripts/game_data/rules/crossover_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GlobalCfgId } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import "./crossover_settings";

/** A visitor: a figure of the crossover event that hides on another screen. */
export interface HiddenIcon {
  /** Number of the visitor, from 0 to 7. */
  index: number;
  view: Node;
  pos: { x?: number; y?: number; z?: number };
  /** Rotation in degrees. */
  rotate?: number;
  scale?: { x?: number; y?: number; z?: number };
  showName?: boolean;
}

/** Component of a visitor, and the name of its node. */
export const VISITOR_VIEW = "linkage86_find_icon";

export const VISITOR_COUNT = 8;

/** Rows of `ExchangeItemsConfigData` with gifts in the event's window. Each player gets them once. */
export const HubGift = { GroupShare: 9, GameClub: 10 };

/** Row of `GlobalConfigData` with the date until which players are reminded of the community page. */
const REMINDER_END_ROW = 8000007;

const parseDate = (date: string) => ServerTime.getTimeStampByDate(date);
const getPartRow = (part: number) => ConfigLoad.ActivitySubConfigData.getOne(part);
const getPlayerUid = () => GameDataPlayer.getGamePlayer()?.PlayerUid || 0;
const isStored = (key: string) => Boolean(core.Storage.getItem(key, ""));

/**
 * State of the crossover event: the parts that are running, the badges, and the hunt, in which players look
 * for visitors on other screens.
 */
export class Linkage86ManagerClass {
  /** Screens whose visitor is still loading. */
  private readonly loadingScreens = new WeakSet<Node>();
  /** Visitors to add once they can appear, by screen. */
  private readonly waitingIcons = new Map<Node, HiddenIcon>();

  constructor() {
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.addWaitingIcons, this);
  }

  // Times

  bActivityOpen(part: number) {
    return isRunningAt(getPartRow(part), ServerTime.getServerTime(), parseDate);
  }

  /** When a part of the event ends, in seconds of server time. */
  getEndTime(part: number) {
    const row = getPartRow(part);
    return row ? getEndTime(row, parseDate) : 0;
  }

  bWxPlatform() {
    return core.Frame.IsWechatPlatform();
  }

  // Badges

  /**
   * Whether a badge is lit. `kind` is 1 for sharing with a group, 2 for the daily share, 3 for the club and 4
   * for the hunt. Without one of these, any badge counts.
   */
  isRed(kind?: number) {
    const badgeChecks: Record<number, () => boolean> = {
      1: () => this.bWxPlatform() && !this.isGiftTaken(HubGift.GroupShare),
      // The daily share has no badge.
      2: () => false,
      3: () => this.bWxPlatform() && !this.isGiftTaken(HubGift.GameClub),
      4: () =>
        this.bActivityOpen(CrossoverPart.Hunt) && !this.isGiftTaken(this.tab4GiftId) && this.isAllFound(),
    };
    const hasBadge = badgeChecks[kind ?? 0];
    return hasBadge ? hasBadge() : Object.values(badgeChecks).some((isLit) => isLit());
  }

  isGiftTaken(exchangeId: number) {
    return getClaimCount(exchangeId) > 0;
  }

  // The hunt

  /** ID of the exchange that pays the reward for finding all visitors. */
  get tab4GiftId() {
    return getPartRow(CrossoverPart.Hunt)?.Version ?? 0;
  }

  /**
   * Prefix of the storage keys for found visitors. Each hunt has its own prefix, so that it starts without
   * found visitors.
   */
  get storKey() {
    return `${UserInfo.playerId}_${this.tab4GiftId}_linkage86_`;
  }

  isFound(index: number) {
    return isStored(this.storKey + index);
  }

  isAllFound() {
    return Array.from({ length: VISITOR_COUNT }, (_, index) => this.isFound(index)).every(Boolean);
  }

  setFound(index: number) {
    core.Storage.setItem(this.storKey + index, 1);
    Notifier.trigger(GameEventType.LINKAGE86_RED);
  }

  /**
   * Adds a visitor to a screen for the player to find, unless they have already found it or the hunt isn't
   * running. If visitors can't appear yet, adds it later.
   */
  addLinkageIcon(icon: HiddenIcon) {
    const { index, view } = icon;
    if (!SystemInfo.linkage86) return;
    if (!this.canVisitorsAppear) {
      this.waitingIcons.set(view, icon);
      return;
    }
    if (!this.bActivityOpen(CrossoverPart.Hunt) || this.isFound(index)) return;
    if (this.loadingScreens.has(view) || view.getChildByName(VISITOR_VIEW)) return;
    this.loadingScreens.add(view);
    const onLoaded = () => void this.loadingScreens.delete(view);
    GF.addView(VISITOR_VIEW, view, icon, onLoaded, onLoaded);
  }

  /** Whether visitors can appear. During a lesson of the tutorial, they could cover its target. */
  private get canVisitorsAppear() {
    return SystemLock.isUnlock(SystemTargetType.Cooperate) && !getFeature("GuideManager").isTeaching();
  }

  private addWaitingIcons() {
    if (!this.canVisitorsAppear) return;
    for (const icon of this.waitingIcons.values()) if (icon.view.isValid) this.addLinkageIcon(icon);
    this.waitingIcons.clear();
  }

  // The club and the pages on the web

  /** Address of the community page for players overseas; "" if there is none. */
  get clubUrl() {
    return ConfigLoad.GlobalConfigData.getString(GlobalCfgId.HW_COM_URL) || SystemInfo.communityPage;
  }

  /** Whether players are still reminded of the community page. */
  isEasterOpen() {
    if (!this.clubUrl) return false;
    const end = ConfigLoad.GlobalConfigData.getString(REMINDER_END_ROW);
    return Boolean(end) && ServerTime.getServerTime() < parseDate(end);
  }

  isEasterRed() {
    return this.isEasterOpen() && !isStored(this.reminderKey);
  }

  /** Ends the reminder for today. */
  setEasterTouch() {
    core.Storage.setItem(this.reminderKey, 1);
  }

  private get reminderKey() {
    return `linkage_easter_${getPlayerUid()}_${ServerTime.formatTime("YYYY-MM-DD")}`;
  }

  isLinkageCommunityOpen() {
    const pages = Object.values(ConfigLoad.CommunityConfigData.getAll());
    return this.bActivityOpen(CrossoverPart.Community) && pages.some(({ defaultCount: url }) => url);
  }

  isLinkageCommunityRed() {
    if (!this.isLinkageCommunityOpen()) return false;
    return Object.values(ConfigLoad.CommunityConfigData.getAll()).some(({ ID }) => this.getCommunityRed(ID));
  }

  /** Always false, because visiting the community pages is optional. */
  getCommunityRed(_link: number) {
    return false;
  }

  clearCommunityRed(link: number) {
    core.Storage.setItem(`linkage_community_${getPlayerUid()}_${link}`, 1);
    Notifier.trigger(GameEventType.LINKAGE86_RED);
  }

  /** Whether the player has joined the platform's club; false if the platform doesn't say. */
  bJoinGameClub() {
    const platform = core.getModule("SNSUserInfo", false);
    if (!UserInfo.snsSessionKey || !platform?.getGameClubData) return Promise.resolve(false);
    return new Promise<boolean>((resolve) =>
      platform.getGameClubData((hasJoined) => resolve(Boolean(hasJoined))),
    );
  }
}

export const Linkage86Manager = new Linkage86ManagerClass();

bus.setModule("Linkage86Manager", Linkage86Manager);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    Linkage86Manager: Linkage86ManagerClass;
  }
}
