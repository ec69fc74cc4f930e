import type { Point } from "#engine/geometry";
import type { TouchEvent, WheelEvent } from "#engine/touch";
import { type EventName, FrameEvent, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { game } from "#scripts/client_core/modules/game_manager";
import type { WindowNotice } from "#scripts/client_core/modules/late_bound_events";
import type { BaseView } from "#scripts/client_core/screens/base_view";
import type { DisplayType } from "#scripts/client_core/screens/ui_enum";
import "#scripts/client_core/network/tcp_event";
import type {
  CounterChange,
  GvgStateChange,
  HallTabOptions,
  ItemFlight,
  Payloads,
  PopUpOffer,
  Purchase,
  ScrollTarget,
} from "./event_payloads";

type Task = Payloads["GameSimpleTask"];

/**
 * Events of the game's data and screens. Most events without arguments mean that listeners should read their
 * data again.
 */
@regEvent("Vardeen默认")
class GameEvents {
  // Screens, hall layout and shared widgets
  WINDOW_OPEN: EventName<[notice: WindowNotice]>;
  WINDOW_CLOSE: EventName<[notice: WindowNotice]>;
  VIEW_OPEN: EventName<[view: BaseView]>;
  VIEW_CLOSE: EventName<[view: BaseView]>;
  ON_GAME_VIEW_CHANGED: EventName;
  /** How much of the battle the open screens cover. */
  MAX_DISPLAY_TYPE: EventName<[type: DisplayType]>;
  /** Layers that the hall's battle camera shows; 0 if a view covers everything. */
  BATTLE_SCENE_CAMERA: EventName<[visibility: number]>;
  HALL_OPACITY: EventName<[shown: boolean]>;
  /** Another tab of the hall was selected; -1 for none. */
  HALL_BOTTOM_CHANGE: EventName<[tab: number]>;
  HALL_SKILLVIEW_STATE: EventName<[shown: boolean]>;
  HIDE_HEAD: EventName<[hidden: boolean]>;
  TOUCH_NODE_STOP: EventName;
  ON_SKILL_UNLOCK_WINDOW: EventName<[open: boolean]>;
  CHNAGE_BOTTOM_STATE: EventName<[shown: boolean]>;
  CHNAGE_LR_STATE: EventName<[isMainLine: boolean]>;
  CHNAGE_TOP_STATE: EventName<[shown: boolean]>;
  DESTROY_ALL_WINDOWS: EventName<[keep?: string[]]>;
  HALL_SELECT_VIEW: EventName<[tab: number, options?: HallTabOptions]>;
  /** Options for the shop tab, if it is already selected. */
  SHOP_JUMP_DATA: EventName<[options: HallTabOptions]>;
  WINDOW_CHANGE_EVENT: EventName;
  WINDOW_NUMBER_EVENT: EventName;
  WINDOW_OPACITY_CHANGE: EventName;
  /** A countdown has ended. `kind` is the `CountDownType` with which it was started. */
  COUNT_DOWN_OVER: EventName<[kind: number]>;
  FlyItem: EventName<[flight: ItemFlight]>;
  SHAKE_CHANGED: EventName;
  POP_WINDOW_START: EventName;
  /** Response of each feature with a pop-up to `POP_WINDOW_START`. */
  POP_WINDOW_COLLECT: EventName<[offer: PopUpOffer]>;
  SETUP_HIDE_GAMECLUB: EventName;
  SETUP_SHOW_GAMECLUB: EventName;
  RECORDING_STATUS_CHANGED: EventName;
  SELECT_REWARD: EventName<[index: number]>;
  USE_IMAGE_URL: EventName;

  // Start-up, login, servers and system
  ON_GAME_LOGINED: EventName;
  ON_LOADTASK_PROGRESS: EventName<[progress: Payloads["TaskProgress"]]>;
  ON_LOADTASK_RESET: EventName;
  ON_LOADTASK_END: EventName;
  CONFIG_LOADED: EventName<[tables: Record<string, unknown>]>;
  CONFIG_INIT: EventName;
  SERVER_LIST: EventName;
  SERVER_SELECT_GROUP: EventName;
  SERVER_SWITCHED: EventName;
  ServerTimeCheck: EventName;
  /**
   * An error code: the `Code` of a response, or one of the client's own, such as `FIGHT_NOT_TAKEN`. Never 0,
   * which means success.
   */
  MSG_CODE_ERROR: EventName<[code: number]>;
  GAME_DATA_ERROR: EventName<[messageId: number]>;
  CHECK_TCP_REQUEST_PARAMS_ERROR: EventName;
  GAME_ASSET_DOWDLOADING: EventName;
  SYSTEM_UNLOCK: EventName;
  TimeScaleChange: EventName<[scale: number]>;
  RELAX_SCALE_MODIFY: EventName;

  // Player record, items and properties
  /** The number of an item in the bag has changed. Both values are 0 if the item was removed. */
  GAME_DATA_USER: EventName<[change: { itemId: number; itemType: number }]>;
  VIP_DATA_USER: EventName;
  GAME_DATA_PERSIST: EventName<[change: CounterChange]>;
  GAME_DATA_CYCLE: EventName<[change: CounterChange]>;
  GAME_DATA_DATA: EventName;
  GAME_DATA_GOODS: EventName;
  GAME_DATA_PROP: EventName;
  GAME_DATA_COIN_PANEL_CHANGE: EventName<[coin: { itemId: number }]>;
  GAME_PROP_MAX_LEVEL: EventName;
  UPDATE_MAX_PROGRESS: EventName;
  UPDATE_USER_HEAD: EventName;
  CYCLE_ITEM_UPDATE: EventName;
  EXCHANGE_ITEM_CHANGE: EventName<[offerId: number]>;
  HEAD_ITEM_CHANGE: EventName<[gloopId: number]>;
  GAME_DATA_IDLE_EXTRA: EventName;
  GAME_DATA_IDLE_REWARD: EventName;
  IDLE_REWARD_GET: EventName;
  MAIL_UPDATE: EventName;
  SUBSCRIBE_STATE: EventName<[notificationId: number]>;
  QUSETIONNAIRE_ONGEN: EventName;
  QUSETIONNAIRE_ONANSWER: EventName;
  TT_SIDEBAR_GETREWARD: EventName;

  // Battle
  /** Sets the handler of a fight callback; null removes it. */
  CLIENT_CALLBACK: EventName<[name: string, handler: ((...details: unknown[]) => unknown) | null]>;
  CLIENT_DO_COMMAND: EventName<[command: [name: string, ...args: unknown[]]]>;
  ENTER_FIGHT_WITH_DATA: EventName<[replay: Payloads["FightReport"]]>;
  /** A fight in the hall has ended. The reason is an `EndReason`. */
  GAME_FIGHT_END: EventName<[reason: number, stage: Payloads["FieldStateConfig"]]>;
  FIGHT_UI_EVENT: EventName<[request: { evt: string }]>;
  DUNGEON_TIME_OUT: EventName;
  ENTER_DUNGEON: EventName<[dungeonId: number]>;

  // Tasks and guide
  TASK_COUNT_UPDATE: EventName<[task: Task]>;
  TASK_DAILY_REWARD: EventName<[answer: Payloads["ClaimAnswer"], startWorldPos: Point]>;
  TASK_DAILY_UPDATE: EventName;
  TASK_FINISH_UPDATE: EventName<[task: Task]>;
  TASK_GETREWARD_UPDATE: EventName<[task: Task]>;
  TASK_MAIN_ACTIVE: EventName<[shown: boolean]>;
  TASK_MAIN_FINISH: EventName;
  TASK_MAIN_UPDATE: EventName;
  DAILY_TASK_REDPOINT: EventName;
  SHARE_TASK_REDPOINT: EventName;
  FLY_TASK_POP: EventName<[popup: Payloads["TaskPopup"]]>;
  GUIDE_ICON_SELECT: EventName<[guildIcon: number]>;
  GUIDE_AUTO_SCROLL: EventName<[target: ScrollTarget]>;
  GUIDE_CLOSE_DRAWREWARD: EventName;
  GUIDE_MINE_DIGGED: EventName;
  GUIDE_PROP_SCROLL: EventName;
  GUIDE_TOUCH_CANCEL: EventName<[event: TouchEvent | WheelEvent]>;
  GUIDE_TOUCH_END: EventName<[event: TouchEvent]>;
  GUIDE_TOUCH_MOVE: EventName<[event: TouchEvent]>;
  GUIDE_TOUCH_START: EventName<[event: TouchEvent]>;
  GUIDE_TRY_START: EventName;

  // Activities and seven-day events
  ACTIVITY_OPEN_STATE_UPDATE: EventName<[type: string, instance?: number | string]>;
  ACTIVITY_REDDOT_UPDATE: EventName;
  ACTIVITY_UPDATE: EventName;
  SEVENWELFARE_REDDOT_UPDATE: EventName;
  SEVEN_TASK_COUNT_UPDATE: EventName<[week: object]>;
  SEVEN_TASK_STATE_UPDATE: EventName<[week: object]>;
  GAME_SEVEN_SIN_IN: EventName;
  GAME_SEVEN_ICON: EventName<[shown: boolean]>;
  BYTECARD_CHECK_SEVENSIGN: EventName;

  // Gloop roster, gear, decorations and handbook
  GAME_DATA_EQUIP: EventName;
  GAME_DATA_ROLE: EventName<[gloop?: { ID: number }]>;
  GAME_DATA_ROLE_BATTLE: EventName<[lineUpType: number]>;
  GAME_DATA_SKILL_RECODE: EventName;
  GAME_DATA_PARTNER_RECODE: EventName;
  GAME_DATA_HANDBOOK: EventName;
  GAME_DATA_HANDBOOK_ROLE: EventName;
  HANDBOOK_RED_DOT: EventName;
  ROLE_ARTIFACT_UPDATE: EventName<[change: { gloopId: number; artifactId: number }]>;
  ROLE_FASHION_UPDATE: EventName<[change: { gloopId: number; fashionId: number; oldId: number }]>;
  ROLE_FASHION_UNLOCK: EventName;
  ROLE_FRAGMENT_UPDATE: EventName<[itemId: number]>;
  ROLE_STAR_UPDATE: EventName<[change: { gloopId: number; star: number }]>;
  ROLE_WING_UPDATE: EventName;
  HIDE_FASHION: EventName;
  SELECT_EQUIP_ITEM: EventName<[itemId: number]>;
  SELECT_PARTNER_ITEM: EventName<[selecting: boolean]>;
  SELECT_ROLE_ITEM: EventName<[gloopId: number]>;
  SELECT_SKILL_ITEM: EventName<[selecting: boolean]>;
  SELECT_WING_ITEM: EventName<[groupId: number]>;
  SElECT_HERO_POS_UPDATE: EventName;
  SKILL_EQUIP_RED: EventName;
  PARTNER_EQUIP_RED: EventName;
  ARTIFACT_DRAW_CNT: EventName;
  ARTIFACT_FORGE_FREE: EventName;
  ARTIFACT_INFO_UPDATE: EventName;
  /** The awakening of a ring has changed; -1 stands for all rings. */
  AWAKEN_ARTIFACT_UPDATE: EventName<[artifactId: number]>;
  HAVE_ARTIFACT_UPDATE: EventName;
  SELECT_ARTIFACT_AWAKE_ITEM: EventName;
  SELECT_ARTIFACT_ITEM: EventName;
  GAME_DATA_DECORATE_HEAD: EventName;
  GAME_DATA_DECORATE_HEADFRAME: EventName;
  GAME_DATA_DECORATE_TITLE: EventName;
  GAME_DATA_DECORATE_BUBBLE: EventName;
  DECORATE_HEAD_RED: EventName;
  DECORATE_HEADFRAME_RED: EventName;
  DECORATE_TITLE_RED: EventName;
  DECORATE_BUBBLE_RED: EventName;

  // Mounts and wings
  MOUNT_JUNIOR_DATA_UPDATE: EventName;
  MOUNT_JUNIOR_VIEW_CHANGE: EventName;
  MOUNT_EQUIP_UPDATE: EventName;
  MOUNT_SENNIOR_DATA_UPDATE: EventName;
  MOUNT_SENIOR_VIEW_CHANGLE: EventName<[change: { mountId: number }]>;
  MOUNT_SHADOW: EventName;
  MOUNT_DUNGEON_FIGHT: EventName;
  WING_DRAW_UPDATE: EventName;
  WING_SENIOR_CHANGE: EventName<[change: { seniorGroupId: number }]>;
  WING_SENNIOR_DATA_UPDATE: EventName;

  // Account-wide growth: talents, relics, research
  MASTERY_POINT_SELECT: EventName<[pointId: number]>;
  MASTERY_POINT_UPDATE: EventName<[change: { masteryPointId: number }]>;
  MASTERY_REDPOINT: EventName;
  GAME_DATA_REMAINS: EventName;
  /** The player wears a different relic of this type. */
  GAME_DATA_REMAINS_RECORDE: EventName<[type: number, before: number | undefined, now: number | undefined]>;
  SELECT_REMAINS_ITEM: EventName;
  RESEARCH_REDPOINT: EventName;
  RESEARCH_SELECT: EventName<[circleId: number]>;
  RESEARCH_UPDATE_ENDTIME: EventName;
  RESEARCH_UPDATE_TECH: EventName;

  // Battle modes: arena, championships, world boss, Heavenly Palace
  ARENA_PVP_CHALLENGE_UPDATE: EventName;
  /**
   * A ranking of the arena has arrived: the list of kings if `kingRank` is 1, otherwise the player's group.
   */
  ARENA_PVP_INFO: EventName<[kingRank?: number]>;
  ARENA_PVP_REDPOINT_UPDATE: EventName;
  PLAYER_ARENA_PVP_INFO: EventName;
  RUNCHAMPION_POS_UPDATE: EventName<[position: number]>;
  RUNCHAMPION_REDDOT_UPDATE: EventName;
  RUNCHAMPION_REWARD_UPDATE: EventName;
  RUNCHAMPION_SHOWROLE_UPDATE: EventName;
  PROGRESS_CHAMPION_UPDATE: EventName;
  WORLDBOSS_REDPINT_UPDATE: EventName;
  TIAN_GONG_RED: EventName;

  // Shop, payment, welfare and ad rewards
  GAME_DATA_SHOP: EventName;
  RECHARGE_SUCCESS: EventName<[purchase: Purchase]>;
  VIP_CHANGE: EventName;
  VIP_STATE_CHANGE: EventName;
  FIRST_RECHARGE_REDPOINT: EventName;
  FIRST_RECHARGE_ENTRANCE: EventName;
  MULTI_REWARDS_CHANGE: EventName;
  NEW_HAND_ACCUMULATE_RECHARGE_STATS: EventName;
  ACCUMULATE_RECHARGE_STATS: EventName;
  WELFARE_CUMULATIVE_RECHARGE_STATS: EventName;
  WELFARE_UPDATE: EventName;
  DAILY_DISCOUNT_STATS: EventName;
  DAILY_BUY_SHOW: EventName<[shown: boolean]>;
  FUND_INFO_UPDATE: EventName;
  FUND_PASS_BUY: EventName;
  FUND_TOGGLE_SHOW: EventName<[shown: boolean]>;
  PRIVILEGE_RED: EventName;
  PRIVILEGE_UPDATE: EventName;
  PUSH_GIFT_BUY_SUCCESS: EventName;
  PUSH_GIFT_CLOSE: EventName;
  BATTLEPASS_BUY_ITEM: EventName;
  BATTLEPASS_LOCK_ITEM_UPDATE: EventName;
  BATTLEPASS_REDDOT_UPDATE: EventName;
  BATTLEPASS_REWARD_UPDATE: EventName;
  BATTLEPASS_TASK_UPDATE: EventName;
  BATTLEPASS_NEXTPASS: EventName;
  ADSINFO_UPDATE: EventName<[placement: { id: number; adsInfo: unknown }]>;
  SHOW_FREE_AD: EventName;
  BUY_FREE_AD: EventName;
  BUY_AUTO_BLESSING: EventName;
  BLESSING_BUFF_STATE: EventName;
  FLY_BOX_STATE: EventName;
  FREE_DIAMOND_REDPOINT: EventName;

  // Draws
  DRAW_AD_UPDATE: EventName;
  DRAW_RED_UPDATE: EventName;
  /** Rewards of a draw that costs an ad, even if the player didn't have to watch one. */
  DRAW_REWARDS: EventName<[answer: { Rewards?: unknown }]>;
  DRAW_ROLE_FREE: EventName;
  DRAW_UPDATE: EventName;
  DRAW_WING_FREE: EventName;
  HERO_DRAW_CARD: EventName;
  HERO_DRAW_CNT: EventName;
  DIAMOND_DRAW_WEEK_REDPOINT: EventName;
  DIAMOND_DRAW_WEEK_STORE_LIST: EventName;
  DIAMOND_DRAW_WEEK_TASK_LIST: EventName;
  DRAW_HERO_WEEK_REDPOINT: EventName;
  DRAW_HERO_WEEK_STORE_LIST: EventName;
  DRAW_HERO_WEEK_TASK_LIST: EventName;
  /** A task of a weekly draw event has changed. There is no argument if the task was removed. */
  DRAW_WEEK_TASK_CHAGNGE: EventName<[task?: Task]>;

  // Chat and friends
  CHAT_CLEAR_GUILD_MSG: EventName;
  CHAT_REFRESH: EventName<[change: Payloads["ChatChange"]]>;
  CHAT_USER_UPDATE: EventName<[user?: object]>;
  CHAT_PRIVATE_SYNC: EventName<[playerId: number]>;
  CHAT_UNREAD_SYNC: EventName;
  CHAT_PRIVATE_RED_SYNC: EventName;
  CHAT_READ_SYNC: EventName;
  CHAT_PRIVATE_RECEIVER_SYNC: EventName;
  CHAT_PRIVATE_SESSION_SYNC: EventName;
  CHAT_CURRENT_PRIVATE_SESSIONS_SYNC: EventName;
  CHAT_PRIVATE_SESSION_DELETE: EventName<[playerId: number]>;
  /** Opens the conversation with this player, or the list of conversations. */
  CHAT_PRIVATE_SESSION_SELECT: EventName<[playerId?: number]>;
  CHAT_MESSAGE_POPUP_MENU: EventName<[record?: Payloads["MenuRecord"]]>;
  FRIENDS_APPLY_SYNC: EventName;
  FRIENDS_LIST_SYNC: EventName;
  FRIENDS_RECOMMEND_SYNC: EventName;
  CHAT_TOGGLE_FRIENDS_SESSION: EventName;
  ON_CHAT_FRIENDS_SESSION_TOGGLED: EventName<[shown: boolean]>;
  BLACK_LIST_SYNC: EventName;
  HIDE_FZ: EventName<[shown: number]>;
  HIDE_ALL_FZ: EventName<[shown: number]>;

  // Guild and guild war
  GUILD_INFO_INIT: EventName;
  GUILD_INFO_UPDATA: EventName<[guild: Payloads["GameGuild"]]>;
  GUILD_JOIN_SUCCESS: EventName;
  GUILD_LEAVE: EventName;
  GUILD_PLAYER_INFO: EventName;
  GUILD_REDPOINT: EventName;
  GUILD_SHOP_UPDATE: EventName<[goods?: Payloads["Snapshot"]]>;
  GUILD_TECH_POINT_SELECT: EventName<[pointId: number]>;
  GUILD_TECH_POINT_UPDATE: EventName<[change: { masteryPointId: number }]>;
  GUILD_TECH_REDPOINT: EventName;
  GUILD_TRANSFER: EventName;
  GVG_ACT_TIME_TEN_TIP: EventName;
  GVG_ACT_TIME_UPDATE: EventName;
  GVG_ADD_ARMY: EventName;
  GVG_CITY_DATA_UPDATE: EventName<[cityIds: string[]]>;
  GVG_CITY_GUILD_CHANGE: EventName<[cityId: number]>;
  GVG_CITY_HP_UPDATE: EventName<[cityId: number]>;
  GVG_DATA_UPDATE: EventName;
  GVG_DEL_ARMY: EventName;
  GVG_EXIT_GVG: EventName;
  GVG_GUILD_DATA_UPDATE: EventName<[guildIds: string[]]>;
  GVG_MAP_DATA_ONLOAD: EventName;
  GVG_MAP_ENTER: EventName;
  GVG_MAP_INITED: EventName;
  GVG_MAP_MOVE: EventName;
  GVG_MAP_SCALE: EventName;
  GVG_MAP_CAM: EventName<[on: boolean]>;
  GVG_PATHFINDING: EventName;
  GVG_PLAYER_DATA_UPDATE: EventName<[playerIds: string[]]>;
  /** A march has become faster. */
  GVG_PLAYER_MARCH_CHANGE: EventName<[playerId: number]>;
  GVG_PLAYER_STATE_CHANGE: EventName<[change: GvgStateChange]>;
  GVG_RESET_POS: EventName;
  GVG_TITLE_CLICK: EventName;

  // Camp, farm and mine
  TERRITORY_SElECT_HERO_UPDATE: EventName<[gloopIds: number[]]>;
  TERRITORY_LIST_UPDATE: EventName;
  TERRITORY_INFO_NEED_UPDATE: EventName;
  TERRITORY_FIGHT_WIN: EventName<[selectedFightType: number]>;
  TERRITORY_BBQ_UPDATE: EventName;
  TERRITORY_REPORT_UPDATE: EventName;
  /**
   * Badges of the Camp may have changed. `kinds` are the changes that the server reported, as
   * `DomainDataUpdateType`.
   */
  TERRITORY_RED_UPDATE: EventName<[kinds?: number[]]>;
  TERRITORY_REPORT_READ: EventName;
  TERRITORY_PH_UPDATE: EventName;
  TERRITORY_TYPE_OTHER: EventName;
  GAME_DATA_MINE: EventName;
  MINECHAMPIONSHIPS_UPDATA: EventName;
  MINE_CD_UPDATE: EventName;
  MINE_CLOSE_WINDOW: EventName;
  MINE_FINISH_DIG: EventName;
  MINE_RAND_REDDOT_UPDATE: EventName;
  MINE_RECOVERY_UPDATE: EventName;
  MINE_REGION_RANK_UPDATE: EventName;
  MINE_SELECT_GREEN: EventName;
  MINE_SELECT_NONE: EventName;
  MINE_SELECT_RED: EventName;
  MINE_TIEGAO_SWITCH: EventName<[pickaxeId: number]>;
  OPEN_MINE_VIEW: EventName;

  // Festival events
  CELE_SHOW_MASK: EventName<[shown: boolean]>;
  /** A task of the Gloop Festival has changed. There is no argument if the task was removed. */
  CELE_TASKS_CHANGE: EventName<[task?: Task]>;
  CELE_TASKS_RED_POINT: EventName;
  CELE_THEME_SELECT: EventName<[index: number]>;
  /** `type` says whether the grid or the progress has changed. */
  BINGO_DATA_REFRESH: EventName<[change: { type: number; index: number }]>;
  BINGO_RED_POINT: EventName;
  BINGO_SELECT_REWARD: EventName<[index: number]>;
  TREASURY_DATA_REFRESH: EventName;
  TREASURY_REWARD_REFRESH: EventName;
  LUCKY_DATA_CHANGE: EventName;
  LUCKY_DATA_RED_POINT: EventName;
  COOKIEFACTORY_EXCHANGE_LIST: EventName<[goodsId?: number]>;
  COOKIEFACTORY_SELECT_STORE: EventName;
  COOKIEFACTORY_STORE_FREE: EventName;
  COOKIEFACTORY_STORE_LIST: EventName;

  // Crossover events
  /** A task of the crossover event has changed. There is no argument if the task was removed. */
  LINKAGE_CARD_TASK: EventName<[task?: Task]>;
  LINKAGE_CARD_RED: EventName;
  LINKAGE_CARD_UPDATE: EventName;
  LINKAGE86_RED: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends GameEvents {}
}

/** All events, including those of the framework and the features. */
export { FrameEvent as GameEventType };

game.setModule("EventType", FrameEvent);

declare module "#scripts/client_core/modules/game_manager" {
  interface GameModules {
    EventType: typeof FrameEvent;
  }
}

// Not logged, because every message would add a line.
Notifier.setIgnoreInfoLog([FrameEvent.TCP_SEND, FrameEvent.TCP_RECEIVE]);

// Throttled, because a single server response can trigger these events many times.
Notifier.setThrottles([
  FrameEvent.GAME_DATA_GOODS,
  FrameEvent.GAME_DATA_PROP,
  FrameEvent.DAILY_TASK_REDPOINT,
  FrameEvent.GAME_DATA_COIN_PANEL_CHANGE,
]);

// Signing pacts automatically triggers an event many times, too. Wait for the boot, because that event is
// declared later.
Notifier.listen(
  FrameEvent.SYS_START_BOOT,
  () => {
    const { CONTRACT_AUTO_REFINE } = FrameEvent as { CONTRACT_AUTO_REFINE?: EventName };
    if (CONTRACT_AUTO_REFINE) Notifier.setThrottles(CONTRACT_AUTO_REFINE);
  },
  undefined,
  true,
);
