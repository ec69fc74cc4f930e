import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataCycle } from "#scripts/game_data/gamedata_cycle";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ATTACKER_CORP } from "#scripts/game_data/rules/arena_rules";
import { Const } from "#scripts/global/definitions/const2";
import { COIN_ID } from "#scripts/global/definitions/currencies";
import { CycleFuncType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { pendingNotices } from "#scripts/global/windows/pending_notices";
import { queuePopup } from "#scripts/global/windows/popup_queue";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols, type MessageName } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import type { MessageInfo } from "#scripts/protocol/message_proto_info";
import { dropRepeatedRequests } from "#scripts/protocol/send_request";

const sumCounts = <Item>(items: Iterable<Item>, getCount: (item: Item) => number) =>
  [...items].reduce((total, item) => total + getCount(item), 0);

const countDrawnCards = ({ DrawManager }: GamePlayer) =>
  sumCounts(DrawManager.values(), ({ drawCardCount }) => drawCardCount);

/**
 * Number of draws that a finished round of a hero pool counts as. It has to exceed the number of prizes in a
 * round.
 */
const DRAWS_PER_REFILL = 10_000;

const BINGO_CHIP_ID = 11022046;

/**
 * Functions by request. Each returns a number that rises when the server carries out the request. If the
 * response was lost, this number shows whether the request was carried out.
 */
type Counters = { [Name in MessageName]?: (record: GamePlayer) => number };

const drawCounters: Counters = {
  Draw_Card: countDrawnCards,
  ADSGetReward: countDrawnCards,
  RoleDraw: ({ RoleDrawManager }) => RoleDrawManager.Count,
  LegendBlopDraw: ({ LegendGloopDrawManager }) => LegendGloopDrawManager.Count,
  GloopDrawCard: ({ GameGloopDrawManager }) =>
    sumCounts(
      GameGloopDrawManager.values(),
      ({ resetCount, DrawCnt }) => DRAWS_PER_REFILL * resetCount + DrawCnt,
    ),
  Blop_Awaken_Summon: ({ BlopAwakeningMgr }) =>
    sumCounts(BlopAwakeningMgr.values(), ({ SummonCount }) => SummonCount),
  WingDraw: ({ WingsManager }) => WingsManager.WingsDraw.Count,
  ArtifactDraw: ({ ArtifactManager }) => ArtifactManager.ArtifactExtra.Count,
  // Negative, because this request uses up the points that other draws have earned.
  ArtifactExtraReward: ({ ArtifactManager }) => -ArtifactManager.ArtifactExtra.Count,
  BaoKuDraw: ({ ActivityManager }) => ActivityManager.BaoKuActManager.ConsumeItemCnt,
  LinkageCardDraw: ({ LinkageCardMgr }) =>
    sumCounts(LinkageCardMgr.BagManager.values(), ({ Count }) => Count),
  CujuOpenGrid: ({ CujuActManager }) => CujuActManager.ConsumeItemCnt,
  // Counts the remaining chips, not the cells of the board, because a full board is replaced by a new one.
  ActBingoPlay: () => -GameDataPlayer.getItemCount(BINGO_CHIP_ID),
  DomainFarmCropWatering: ({ DomainMgr }) => DomainMgr.DayCropWateringCount,
  RemainsFindNew: ({ RemainsManager }) => RemainsManager.Remains.size,
};

const createTicketCounter = (dungeonId: number) => () =>
  -GameDataPlayer.getItemCount(ConfigLoad.DungeonListData.getOne(dungeonId)?.Ticket ?? 0);

const fightCounters: Counters = {
  ArenaChallenge: ({ ArenaInfo: { BattleRecord } }) =>
    Math.max(
      0,
      ...[...BattleRecord.keys()].map(Number).filter((at) => BattleRecord.get(at)?.Corp === ATTACKER_CORP),
    ),
  WestJourneyFightResult: createTicketCounter(AppConst.WestJourneyId),
  MountJourneyFightResult: createTicketCounter(AppConst.DungeonMountId),
  WorldBossFightResult: createTicketCounter(AppConst.WorldBossId),
  // Includes ads, because they pay for sweeps when there are no tickets left.
  DungeonSweep: ({ ADSManager: { ADSInfos } }) =>
    sumCounts(
      Object.values(ConfigLoad.DungeonListData.getAll()),
      ({ ID, ADSId }) => createTicketCounter(ID)() + (ADSInfos.get(ADSId)?.Times ?? 0),
    ),
};

const purchaseCounters: Counters = {
  // Sums up the times of the purchases, because many counts restart every day or week.
  GameTokenBuyProduct: ({ ProductMgr }) => sumCounts(ProductMgr.values(), ({ BuyTime }) => BuyTime),
  ExchangeItem: ({ ExchangeMgr }) => sumCounts(ExchangeMgr.values(), ({ ExchangeCount }) => ExchangeCount),
  ShopExchange: ({ ShopMgr }) =>
    sumCounts(ShopMgr.values(), ({ CircleStats }) =>
      sumCounts(CircleStats.values(), (goods) => goods.CircleBuyCount),
    ),
  NewVipGetReward: ({ NewVipMgr }) => sumCounts(NewVipMgr.RewardTimes.values(), Number),
};

const sumLevels = (goods: { values(): Iterable<{ Level: number }> }) =>
  sumCounts(goods.values(), ({ Level }) => Level);

/**
 * Returns the negative number of copies of all Divine Rings. It rises with each star and each charge, because
 * those cost copies.
 */
const countSpentArtifacts = ({ ArtifactManager }: GamePlayer) =>
  -sumCounts(ArtifactManager.Artifacts.values(), ({ Count }) => Count);

/**
 * Requests whose result is visible on screen, so that no message is needed. But a player who hasn't noticed
 * the result may tap again and pay twice: only the first name is free, a second roll or list of opponents
 * replaces the first, and the next star costs more.
 */
const changeCounters: Counters = {
  SetStringProp: ({ UgcManager }) => UgcManager.editNickCnt,
  GuildSetting: ({ UgcManager }) => UgcManager.editGuildNameCnt,
  Quen_Ching: ({ ContractMgr }) => sumCounts(ContractMgr.values(), ({ Count }) => Count),
  GuardComprehend: ({ GuardMgr }) =>
    sumCounts(GuardMgr.Guards.values(), ({ Rules }) =>
      sumCounts(Rules.values(), ({ ComprehendCount }) => ComprehendCount),
    ),
  ArenaRefreshList: () => GameDataCycle.getDailyCycleByType(CycleFuncType.ArenaRereshCnt)?.CurrValue ?? 0,
  GloopPromote: ({ GloopManager }) => sumCounts(GloopManager.values(), ({ Star }) => Star),
  WingUpgrade: ({ WingsManager }) => sumLevels(WingsManager.Wings),
  SeniorWingUpgrade: ({ WingsManager }) => sumLevels(WingsManager.SeniorWings),
  Mount_Upgrade: ({ MountMgr }) =>
    100 * MountMgr.MountTier + MountMgr.MountLevel + sumLevels(MountMgr.MountSkins),
  RemainsUpgrade: ({ RemainsManager }) => sumLevels(RemainsManager.Remains),
  ArtifactUpgrade: countSpentArtifacts,
  ArtifactCharge: countSpentArtifacts,
  BirthdayPartyBuildCake: ({ ActivityManager }) => ActivityManager.BirthdayPartyManager.Score,
  DomainFarmCropExchange: () => GameDataPlayer.getItemCount(Const.ITEMS.item_11022037),
};

const counters = { ...drawCounters, ...fightCounters, ...purchaseCounters, ...changeCounters };
/** Whether the request may bring items, judging by its name and the fields of its response. */
const mayBringItems = (name: MessageName) =>
  /Reward|Award|Item|Exp/.test(`${name} ${(ClientProtocols[name] as MessageInfo).response}`);
const trackedRequests = (Object.keys(ClientProtocols) as MessageName[]).filter(
  (name) => name in counters || mayBringItems(name),
);
const getCounter = (name: MessageName) => counters[name]?.(GameDataPlayer.getGamePlayer()) ?? 0;

/** End of the day to which the record belongs. Many counters restart with the next day. */
const getEndOfDay = () => GameDataPlayer.getGamePlayer().timeManger.dailyTaskResetTime;

/** Counts of all items that a claim may bring, by item ID. Many of them aren't in the bag. */
function countItems() {
  const record = GameDataPlayer.getGamePlayer();
  const counts = new Map(record.BagManager.values().map(({ ItemId, Count }) => [ItemId, Count]));
  for (const goods of [record.ArtifactManager.Artifacts, record.MountMgr.MountSkins])
    for (const { ID, Count } of goods.values()) counts.set(ID, Count);
  const { EquipManager, PartnerManager, SkillManager, WingsManager } = record;
  // `Count` doesn't include the first copy, which is the item itself.
  for (const goods of [EquipManager.Equips, PartnerManager.Partners, SkillManager.Skills, WingsManager.Wings])
    for (const { ID, Count } of goods.values()) counts.set(ID, Count + 1);
  for (const { ID } of record.GloopManager.values())
    counts.set(ConfigLoad.GloopHandBookData.getNoumenonId(ID) ?? ID, 1);
  // Further copies of a temporary decoration extend it, so its remaining time is converted to copies.
  for (const { ID, ExpireAt } of record.DecorateManager.Stats.values()) {
    const days = ConfigLoad.DecorationConfigData.getField(ID, "time") ?? 1;
    const msLeft = Math.max(0, ExpireAt - ServerTime.getServerTimeMS());
    counts.set(ID, ExpireAt ? Math.ceil(msLeft / (days * TIME_ONE_DAY_MSEC)) : 1);
  }
  // Include the experience that was spent on the levels of a battle pass.
  const { BattlePassId, Exps } = record.BattlePassMgr;
  const perLevel = ConfigLoad.BattlePassBaseConfigData.getField(BattlePassId, "Exp") ?? 0;
  for (const { ID, Level, Count } of Exps.values()) counts.set(ID, perLevel * Level + Count);
  return counts;
}

/** Requests whose response was lost, with the counter and the player's items before them. */
const lostRequests = new Map<
  MessageName,
  { count: number; day: number; itemCounts: ReadonlyMap<number, number> }
>();

function rememberRequest(name: MessageName) {
  if (!trackedRequests.includes(name)) return;
  lostRequests.set(name, { count: getCounter(name), day: getEndOfDay(), itemCounts: countItems() });
  pendingNotices.add(name);
}

function forgetRequest(name: MessageName) {
  lostRequests.delete(name);
  pendingNotices.delete(name);
}

export const reportLostFight = () => showLossNotice("i18n_31100004");
export const reportPurchase = () => showLossNotice("i18n_761");

function showLossNotice(content: string) {
  pendingNotices.add(content);
  const callback = () => pendingNotices.delete(content);
  // A new connection closes dialogs, and so does a fight. Show the message again until the player has
  // confirmed it.
  const closeCallback = () =>
    scheduler.once({}, () => pendingNotices.has(content) && showLossNotice(content));
  queuePopup("loss", () =>
    openWindow("msg_box_window", { title: "i18n_3", content, callback, closeCallback }),
  );
}

/**
 * Returns the items that a lost claim has brought. Claims have no counter, so this compares the player's
 * items with those before the claim. Coins alone don't count, because they may come from fights. After a new
 * day has started, nothing counts, because the day brings tickets.
 */
function findGains(name: MessageName) {
  const { itemCounts, day } = lostRequests.get(name) ?? {};
  if (!itemCounts || !mayBringItems(name) || day !== getEndOfDay()) return [];
  const gains = [...countItems()]
    .map(([item, count]) => ({ item, count: count - (itemCounts.get(item) ?? 0) }))
    .filter(({ count }) => count > 0);
  return gains.some(({ item }) => item !== COIN_ID) ? gains : [];
}

/** Seconds to wait for the updated record after a response that couldn't be read. */
const RECORD_TIMEOUT_SECONDS = 0.5;

/**
 * Tells the player which of the lost requests were carried out, unless the screen shows their result.
 * Requests that repeat them end, because the player would pay twice. After a new day has started, that also
 * applies to the others, because the record may no longer show whether they were carried out.
 */
function reportLostRequests(requests: readonly MessageName[]) {
  const countedRequests = requests.filter(
    (name) => getCounter(name) > (lostRequests.get(name)?.count ?? Number.POSITIVE_INFINITY),
  );
  const unsure = requests.filter((name) => lostRequests.get(name)?.day !== getEndOfDay());
  if (countedRequests.some((name) => name in drawCounters)) showLossNotice("i18n_31100003");
  if (countedRequests.some((name) => name in fightCounters)) reportLostFight();
  if (countedRequests.some((name) => name in purchaseCounters)) reportPurchase();
  const claimed = requests.filter((name) => !countedRequests.includes(name) && findGains(name).length > 0);
  // It is unknown which claim has brought which item. The first lost claim has the oldest item counts, so its
  // gains include those of the others.
  const [rewards] = claimed.map(findGains);
  if (rewards) queuePopup("loss", () => openWindow("reward_show_window", { rewards }));
  for (const name of new Set([...countedRequests, ...claimed, ...unsure]))
    dropRepeatedRequests(name, name in changeCounters);
  requests.forEach(forgetRequest);
}

const PURCHASE_REQUEST = "GameTokenBuyProduct";
/** Player ID and purchase counter when the connection was lost. */
let atDisconnect = { id: 0, bought: 0 };

function rememberPurchases() {
  const { PlayerUid } = GameDataPlayer.getGamePlayer();
  atDisconnect = { id: Number(PlayerUid), bought: getCounter(PURCHASE_REQUEST) };
}

/** Whether a purchase was completed while the connection was lost, and the player wasn't told about it. */
let isPurchaseUnreported = false;

/**
 * Checks for purchases completed while the connection was lost. Players leave the game to pay in the store,
 * which often closes the connection.
 */
function checkForPurchase() {
  const isSame = Number(GameDataPlayer.getGamePlayer().PlayerUid) === atDisconnect.id;
  isPurchaseUnreported =
    isSame &&
    (isPurchaseUnreported || getCounter(PURCHASE_REQUEST) > atDisconnect.bought) &&
    !lostRequests.has(PURCHASE_REQUEST);
  atDisconnect.id = 0;
}

function reportLostPurchase() {
  if (isPurchaseUnreported) reportPurchase();
  isPurchaseUnreported = false;
}

Notifier.listen(FrameEvent.TCP_CLOSE, rememberPurchases);
Notifier.listen(GameEventType.GAME_PLAYER_INIT, checkForPurchase);
Notifier.listen(GameEventType.RECHARGE_SUCCESS, () => {
  isPurchaseUnreported = false;
});
// This response comes last after a login. By that time, the server has reported the purchase, unless it
// assumes that the client received the report before the connection was lost.
messageManager.listen(ClientProtocols.VipFlag, reportLostPurchase);
Notifier.listen(FrameEvent.ANSWER_LOST, rememberRequest);
for (const name of trackedRequests) messageManager.listen(ClientProtocols[name], () => forgetRequest(name));
Notifier.listen(GameEventType.GAME_PLAYER_INIT, () => reportLostRequests([...lostRequests.keys()]));
// Report the loss now: the connection is still open, so no login will follow.
Notifier.listen(FrameEvent.ANSWER_UNREADABLE, (name) =>
  scheduler.once({}, () => reportLostRequests([name]), RECORD_TIMEOUT_SECONDS),
);
