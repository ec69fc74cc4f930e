import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataCycle } from "#scripts/game_data/gamedata_cycle";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Const } from "#scripts/global/facts/const2";
import { CycleFuncType } from "#scripts/global/facts/game_enums";
import { GameEventType } from "#scripts/global/facts/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { inTurn } from "#scripts/global/windows/turns";
import { untold } from "#scripts/global/windows/untold";
import { AppConst } from "#scripts/protocol/app_const";
import { endRepeated } from "#scripts/protocol/ask";
import { ClientProtocols, type MessageName } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import type { MessageInfo } from "#scripts/protocol/message_proto_info";

const sum = <Item>(items: Iterable<Item>, count: (item: Item) => number) =>
  [...items].reduce((total, item) => total + count(item), 0);

const cardsDrawn = ({ DrawManager }: GamePlayer) =>
  sum(DrawManager.values(), ({ drawCardCount }) => drawCardCount);

/** More than the draws that a box has before it is filled again. */
const FULL_BOX = 10_000;

const BINGO_CHIP = 11022046;
const COIN = Const.ITEMS.item_11011002;

/** What each request raises in the record, and nothing else does. */
type Counters = { [Name in MessageName]?: (record: GamePlayer) => number };

const draws: Counters = {
  Draw_Card: cardsDrawn,
  ADSGetReward: cardsDrawn,
  RoleDraw: ({ RoleDrawManager }) => RoleDrawManager.Count,
  LegendBlopDraw: ({ LegendGloopDrawManager }) => LegendGloopDrawManager.Count,
  GloopDrawCard: ({ GameGloopDrawManager }) =>
    sum(GameGloopDrawManager.values(), ({ resetCount, DrawCnt }) => FULL_BOX * resetCount + DrawCnt),
  Blop_Awaken_Summon: ({ BlopAwakeningMgr }) =>
    sum(BlopAwakeningMgr.values(), ({ SummonCount }) => SummonCount),
  WingDraw: ({ WingsManager }) => WingsManager.WingsDraw.Count,
  ArtifactDraw: ({ ArtifactManager }) => ArtifactManager.ArtifactExtra.Count,
  // It uses up what the others have saved for it.
  ArtifactExtraReward: ({ ArtifactManager }) => -ArtifactManager.ArtifactExtra.Count,
  BaoKuDraw: ({ ActivityManager }) => ActivityManager.BaoKuActManager.ConsumeItemCnt,
  LinkageCardDraw: ({ LinkageCardMgr }) => sum(LinkageCardMgr.BagManager.values(), ({ Count }) => Count),
  CujuOpenGrid: ({ CujuActManager }) => CujuActManager.ConsumeItemCnt,
  // The board may be full, and the next number begins another one.
  ActBingoPlay: () => -GameDataPlayer.getItemCount(BINGO_CHIP),
  DomainFarmCropWatering: ({ DomainMgr }) => DomainMgr.DayCropWateringCount,
  RemainsFindNew: ({ RemainsManager }) => RemainsManager.Remains.size,
};

/** `Corp` of an arena fight in which the player attacked. */
const ATTACKED = 1;

const ticketsUsed = (dungeonId: number) => () =>
  -GameDataPlayer.getItemCount(ConfigLoad.DungeonListData.getOne(dungeonId)?.Ticket ?? 0);

const fights: Counters = {
  ArenaChallenge: ({ ArenaInfo: { BattleRecord } }) =>
    Math.max(
      0,
      ...[...BattleRecord.keys()].map(Number).filter((at) => BattleRecord.get(at)?.Corp === ATTACKED),
    ),
  WestJourneyFightResult: ticketsUsed(AppConst.WestJourneyId),
  MountJourneyFightResult: ticketsUsed(AppConst.DungeonMountId),
  WorldBossFightResult: ticketsUsed(AppConst.WorldBossId),
  // Ads go on where the tickets end.
  DungeonSweep: ({ ADSManager: { ADSInfos } }) =>
    sum(
      Object.values(ConfigLoad.DungeonListData.getAll()),
      ({ ID, ADSId }) => ticketsUsed(ID)() + (ADSInfos.get(ADSId)?.Times ?? 0),
    ),
};

const purchases: Counters = {
  // Their count begins anew with the day.
  GameTokenBuyProduct: ({ ProductMgr }) => sum(ProductMgr.values(), ({ BuyTime }) => BuyTime),
  ExchangeItem: ({ ExchangeMgr }) => sum(ExchangeMgr.values(), ({ ExchangeCount }) => ExchangeCount),
  ShopExchange: ({ ShopMgr }) =>
    sum(ShopMgr.values(), ({ CircleStats }) => sum(CircleStats.values(), (goods) => goods.CircleBuyCount)),
  NewVipGetReward: ({ NewVipMgr }) => sum(NewVipMgr.RewardTimes.values(), Number),
};

const levels = (goods: { values(): Iterable<{ Level: number }> }) =>
  sum(goods.values(), ({ Level }) => Level);

/** Each star, and each artifact that is charged, costs other copies. */
const artifactsSpent = ({ ArtifactManager }: GamePlayer) =>
  -sum(ArtifactManager.Artifacts.values(), ({ Count }) => Count);

/**
 * These show themselves, but whoever doesn't know yet must not pay for another one: only the first name is free, a
 * second roll, or list of opponents, takes the place of the first, and the next star costs more than this one.
 */
const changes: Counters = {
  SetStringProp: ({ UgcManager }) => UgcManager.editNickCnt,
  GuildSetting: ({ UgcManager }) => UgcManager.editGuildNameCnt,
  Quen_Ching: ({ ContractMgr }) => sum(ContractMgr.values(), ({ Count }) => Count),
  GuardComprehend: ({ GuardMgr }) =>
    sum(GuardMgr.Guards.values(), ({ Rules }) =>
      sum(Rules.values(), ({ ComprehendCount }) => ComprehendCount),
    ),
  ArenaRefreshList: () => GameDataCycle.getDailyCycleByType(CycleFuncType.ArenaRereshCnt)?.CurrValue ?? 0,
  GloopPromote: ({ GloopManager }) => sum(GloopManager.values(), ({ Star }) => Star),
  WingUpgrade: ({ WingsManager }) => levels(WingsManager.Wings),
  SeniorWingUpgrade: ({ WingsManager }) => levels(WingsManager.SeniorWings),
  Mount_Upgrade: ({ MountMgr }) =>
    100 * MountMgr.MountTier + MountMgr.MountLevel + levels(MountMgr.MountSkins),
  RemainsUpgrade: ({ RemainsManager }) => levels(RemainsManager.Remains),
  ArtifactUpgrade: artifactsSpent,
  ArtifactCharge: artifactsSpent,
  BirthdayPartyBuildCake: ({ ActivityManager }) => ActivityManager.BirthdayPartyManager.Score,
  DomainFarmCropExchange: () => GameDataPlayer.getItemCount(Const.ITEMS.item_11022037),
};

const counters = { ...draws, ...fights, ...purchases, ...changes };
/** Whether it may put something into the bag, by its name and what it answers. */
const bringsItems = (name: MessageName) =>
  /Reward|Award|Item|Exp/.test(`${name} ${(ClientProtocols[name] as MessageInfo).response}`);
const names = (Object.keys(ClientProtocols) as MessageName[]).filter(
  (name) => name in counters || bringsItems(name),
);
const countOf = (name: MessageName) => counters[name]?.(GameDataPlayer.getGamePlayer()) ?? 0;

/** The end of the day that the record tells of. With the next one, many counters begin anew. */
const endOfDay = () => GameDataPlayer.getGamePlayer().timeManger.dailyTaskResetTime;

/** How many the player has of whatever a claim may bring, by item. Much of it stands outside of the bag. */
function belongings() {
  const record = GameDataPlayer.getGamePlayer();
  const counts = new Map(record.BagManager.values().map(({ ItemId, Count }) => [ItemId, Count]));
  for (const goods of [record.ArtifactManager.Artifacts, record.MountMgr.MountSkins])
    for (const { ID, Count } of goods.values()) counts.set(ID, Count);
  const { EquipManager, PartnerManager, SkillManager, WingsManager } = record;
  // The first copy of these is the item itself.
  for (const goods of [EquipManager.Equips, PartnerManager.Partners, SkillManager.Skills, WingsManager.Wings])
    for (const { ID, Count } of goods.values()) counts.set(ID, Count + 1);
  for (const { ID } of record.GloopManager.values())
    counts.set(ConfigLoad.GloopHandBookData.getNoumenonId(ID) ?? ID, 1);
  // Another copy of a decoration that runs out makes it last longer.
  for (const { ID, ExpireAt } of record.DecorateManager.Stats.values()) {
    const days = ConfigLoad.DecorationConfigData.getField(ID, "time") ?? 1;
    const left = Math.max(0, ExpireAt - ServerTime.getServerTimeMS());
    counts.set(ID, ExpireAt ? Math.ceil(left / (days * TIME_ONE_DAY_MSEC)) : 1);
  }
  // The levels of a pass use up its experience.
  const { BattlePassId, Exps } = record.BattlePassMgr;
  const perLevel = ConfigLoad.BattlePassBaseConfigData.getField(BattlePassId, "Exp") ?? 0;
  for (const { ID, Level, Count } of Exps.values()) counts.set(ID, perLevel * Level + Count);
  return counts;
}

/** What got no answer, and what was counted and held before. */
const lost = new Map<MessageName, { count: number; day: number; held: ReadonlyMap<number, number> }>();

function remember(name: MessageName) {
  if (!names.includes(name)) return;
  lost.set(name, { count: countOf(name), day: endOfDay(), held: belongings() });
  untold.add(name);
}

function forget(name: MessageName) {
  lost.delete(name);
  untold.delete(name);
}

export const tellOfLostFight = () => tell("i18n_31100004");

function tell(content: string) {
  untold.add(content);
  const callback = () => untold.delete(content);
  // A new connection closes all boxes, and a fight all windows, whether the player has read them or not.
  const closeCallback = () => scheduler.once({}, () => untold.has(content) && tell(content));
  inTurn("loss", () => openWindow("msg_box_window", { title: "i18n_3", content, callback, closeCallback }));
}

/** Claims leave no count, but the player has what came of them. Coins come from fights, and tickets with a new day. */
function gainsOf(name: MessageName) {
  const { held, day } = lost.get(name) ?? {};
  if (!held || !bringsItems(name) || day !== endOfDay()) return [];
  const gains = [...belongings()]
    .map(([item, count]) => ({ item, count: count - (held.get(item) ?? 0) }))
    .filter(({ count }) => count > 0);
  return gains.some(({ item }) => item !== COIN) ? gains : [];
}

/** Seconds that the record may take to follow an answer. */
const SOON = 0.5;

/** Nobody but the record knows what became of them, and on another day not even that. */
function tellOf(asked: readonly MessageName[]) {
  const counted = asked.filter((name) => countOf(name) > (lost.get(name)?.count ?? Number.POSITIVE_INFINITY));
  const unsure = asked.filter((name) => lost.get(name)?.day !== endOfDay());
  if (counted.some((name) => name in draws)) tell("i18n_31100003");
  if (counted.some((name) => name in fights)) tellOfLostFight();
  if (counted.some((name) => name in purchases)) tell("i18n_761");
  const claimed = asked.filter((name) => !counted.includes(name) && gainsOf(name).length > 0);
  // Nobody knows which of them has brought what. The first one that was lost has missed all of it.
  const [rewards] = claimed.map(gainsOf);
  if (rewards) inTurn("loss", () => openWindow("reward_show_window", { rewards }));
  for (const name of new Set([...counted, ...claimed, ...unsure])) endRepeated(name, name in changes);
  asked.forEach(forget);
}

const PURCHASE = "GameTokenBuyProduct";
/** When the line was cut: whose record it was, and what he had bought by then. */
let left = { id: 0, bought: 0 };

function noteLeaving() {
  const { PlayerUid } = GameDataPlayer.getGamePlayer();
  left = { id: Number(PlayerUid), bought: countOf(PURCHASE) };
}

/** He has bought something since, and has not heard of it. */
let isUntold = false;

/** Who pays in the phone's store leaves the game for it, and often loses his line, and with it the store's word. */
function lookForPurchase() {
  const isSame = Number(GameDataPlayer.getGamePlayer().PlayerUid) === left.id;
  isUntold = isSame && (isUntold || countOf(PURCHASE) > left.bought) && !lost.has(PURCHASE);
  left.id = 0;
}

function tellOfPurchase() {
  if (isUntold) tell("i18n_761");
  isUntold = false;
}

Notifier.listen(FrameEvent.TCP_CLOSE, noteLeaving);
Notifier.listen(GameEventType.GAME_PLAYER_INIT, lookForPurchase);
Notifier.listen(GameEventType.RECHARGE_SUCCESS, () => {
  isUntold = false;
});
// Comes last after a login: services that knew that he was away have shown him his goods by then.
messageManager.listen(ClientProtocols.VipFlag, tellOfPurchase);
Notifier.listen(FrameEvent.ANSWER_LOST, remember);
for (const name of names) messageManager.listen(ClientProtocols[name], () => forget(name));
Notifier.listen(GameEventType.GAME_PLAYER_INIT, () => tellOf([...lost.keys()]));
// The line still stands, and no login will follow.
Notifier.listen(FrameEvent.ANSWER_UNREADABLE, (name) => scheduler.once({}, () => tellOf([name]), SOON));
