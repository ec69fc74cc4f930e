import { getPlayerProp } from "#scripts/entity/player_props";
import type { GameGoods } from "#scripts/entity/roster_records";
import { GUARD_RULE_ID } from "#scripts/game_data/rules/guard_rules";
import { GUILD_COIN_ID } from "#scripts/game_data/rules/guild_rules";
import { parseBonuses } from "#server/game/bonus";
import { BREAKTHROUGH_POINT_ID, COIN_ID, GEM_ID, TALENT_POINT_ID } from "#server/game/items";
import { isUpgradable, propertyNames } from "#server/game/properties";
import { loadedTables, tables } from "#server/game/tables";
import { repeatWhile } from "#server/repeat_while";
import type { AutoPlayer } from "./auto_player";
import { talents } from "./growth";
import { getBestTeam } from "./heroes";

const DUST_ID = 11013001;
const TICKET_ID_BY_TYPE = { 1: 11024102, 2: 11024103, 3: 11024101 };
/** Lowest quality of a guard's random bonuses. */
const MIN_QUALITY = 1;
/** Pages of the pacts. */
const PACT_PAGES = [1, 2, 3, 4, 5, 6];
/** Number of signings that completes a page. */
const COMPLETE_COUNT = 2500;

const getIds = (rows: readonly { ID: number }[] = []) => rows.map(({ ID }) => ID);
const sortBestFirst = (goods: { keys(): readonly (string | number)[] }) =>
  goods
    .keys()
    .map(Number)
    .sort((a, b) => b - a);

/** Summons with tickets first, then with gems for the kind that has been drawn least. */
export function summon(me: AutoPlayer) {
  const { DrawManager } = me.record;
  for (const [type, ticket] of Object.entries(TICKET_ID_BY_TYPE)) {
    const drawType = Number(type);
    me.repeatRequest("Draw_Card", { drawType, drawMode: "privilege_draw" });
    repeatWhile(
      () => me.getItemCount(ticket) >= 35 && me.tryRequest("Draw_Card", { drawType, drawMode: "max_draw" }),
    );
    repeatWhile(
      () => me.getItemCount(ticket) >= 10 && me.tryRequest("Draw_Card", { drawType, drawMode: "min_draw" }),
    );
  }
  const getDrawCount = (type: number) => DrawManager.get(type)?.drawCardCount ?? 0;
  repeatWhile(() => {
    if (me.getItemCount(GEM_ID) < 500) return false;
    const kinds = DrawManager.keys().map(Number);
    return kinds
      .sort((a, b) => getDrawCount(a) - getDrawCount(b))
      .some((drawType) =>
        ["max_draw", "min_draw"].some((drawMode) => me.tryRequest("Draw_Card", { drawType, drawMode })),
      );
  });
}

export function wearBestItems(me: AutoPlayer) {
  const { EquipManager, SkillManager, PartnerManager, CollectionMgr, FashionMgr } = me.record;
  const { ItemConfigData } = tables;
  for (const [slot, pieces] of [ItemConfigData.getAllWeapon(), ItemConfigData.getAllArmor()].entries()) {
    me.tryRequest("EquipUpgrade", { ItemId: 0, itemDetailType: slot + 1 });
    const piece = sortBestFirst(EquipManager.Equips).find((id) => pieces.includes(id));
    if (piece) me.tryRequest("EquipWear", { ItemId: piece, Position: slot + 1 });
  }
  me.tryRequest("SkillUpgrade", { ItemId: 0 });
  me.tryRequest("PartnerUpgrade", { ItemId: 0 });
  me.tryRequest("SkillWearMulti", { ItemIds: sortBestFirst(SkillManager.Skills) });
  me.tryRequest("PartnerWearMulti", { ItemIds: sortBestFirst(PartnerManager.Partners) });
  const { EquipUnits, SkillUnits, PartnerUnits, WingUnits, GloopUnits } = CollectionMgr;
  for (const { UnitID, UnitLevel, UnitLevelUp } of [EquipUnits, SkillUnits, PartnerUnits, WingUnits].flatMap(
    (units) => units.values(),
  ))
    if (UnitLevelUp > UnitLevel) me.tryRequest("CollectionEnhance", { UnitID });
  for (const { UnitID, CurLevel, CanToLevel } of GloopUnits.values())
    if (CanToLevel > CurLevel) me.tryRequest("GloopCollectionEnhance", { UnitID });
  for (const FashionId of getIds(loadedTables.FashionConfigData))
    if (!FashionMgr.Fashions.get(FashionId)) me.tryRequest("FashionUnlock", { FashionId });
}

/** Buys the cheapest upgrade again and again until the coins run out. */
export function upgradeAttributes(me: AutoPlayer) {
  const { MainPlayerData } = tables;
  const getLevel = (name: string) => getPlayerProp(me.record, name)?.Level ?? 0;
  const getPrice = (name: string) =>
    getLevel(name) < MainPlayerData.getPropMaxLevel(name)
      ? MainPlayerData.getPropExpend(name, getLevel(name))
      : Number.POSITIVE_INFINITY;
  const prices = new Map(propertyNames.filter(isUpgradable).map((name) => [name, getPrice(name)]));
  for (;;) {
    const [cheapest, lowestPrice] = [...prices].reduce((a, b) => (b[1] < a[1] ? b : a));
    if (lowestPrice > me.getItemCount(COIN_ID)) return;
    const Count = 1 + Math.floor(getLevel(cheapest) / 50);
    if (me.tryRequest("PropUpgrade", { PropName: cheapest, Count })) prices.set(cheapest, getPrice(cheapest));
    else prices.delete(cheapest);
  }
}

export function buyTreeStages(me: AutoPlayer) {
  const { MasteryManager, GuildTechManager } = me.record;
  const trees = [
    {
      name: "MasteryEnhance",
      rows: talents,
      nodeStages: MasteryManager.NodeStageMap,
      points: [TALENT_POINT_ID, BREAKTHROUGH_POINT_ID],
    },
    {
      name: "GuildTechEnchance",
      rows: loadedTables.GuildScieneConfigData,
      nodeStages: GuildTechManager.NodeStageMap,
      points: [GUILD_COIN_ID],
    },
  ] as const;
  for (const { name, rows = [], nodeStages, points } of trees)
    for (const { ID: NodeId, StageCount, Costs } of rows) {
      const getStage = () => Number(nodeStages.get(NodeId) ?? 0);
      repeatWhile(
        () =>
          getStage() < StageCount &&
          points.some((point) => me.getItemCount(point) >= Costs) &&
          me.tryRequest(name, { NodeId, Stage: getStage() + 1 }),
      );
    }
}

/** Upgrades a relic or finds a new one, whichever gains more for its price, until the dust runs out. */
export function raiseRelics(me: AutoPlayer) {
  const { Remains } = me.record.RemainsManager;
  const { RemainsConfigData, RemainsUPData, RemainsDrawData } = tables;
  const relics = Object.values(RemainsConfigData.getAll());
  const getType = (id: number) => RemainsConfigData.getField(id, "MainType") ?? 0;
  const getBonus = (type: number, level: number) =>
    parseBonuses(RemainsUPData.getOne(10_000 * type + level)?.OwnATK ?? "")[0]?.value ?? 0;
  const getDiscovery = () => {
    const { Consume: [, price] = [], CastType = [] } = RemainsDrawData.getOne(Remains.size + 1) ?? {};
    const types = relics.filter(({ ID, MainType }) => CastType.includes(MainType) && !Remains.get(ID));
    const gain = types.reduce((sum, { MainType }) => sum + getBonus(MainType, 1), 0) / types.length;
    return types.length > 0 && price
      ? { price, gain, buy: () => me.tryRequest("RemainsFindNew") }
      : undefined;
  };
  const getUpgrade = ({ ID, Level }: GameGoods) => {
    const type = getType(ID);
    const [, price] = RemainsUPData.getOne(10_000 * type + Level)?.Consume ?? [];
    const gain = getBonus(type, Level + 1) - getBonus(type, Level);
    return price ? { price, gain, buy: () => me.tryRequest("RemainsUpgrade", { ItemId: ID, Count: 1 }) } : [];
  };
  for (;;) {
    const steps = [getDiscovery() ?? [], ...Remains.values().map(getUpgrade)].flat();
    if (steps.length === 0) break;
    const best = steps.reduce((a, b) => (b.gain / b.price > a.gain / a.price ? b : a));
    if (best.price > me.getItemCount(DUST_ID) || !best.buy()) break;
  }
  for (const { ID, Level } of Remains.values().sort((a, b) => a.Level - b.Level))
    if (Level > 0) me.tryRequest("ReaminsWear", { ItemId: ID });
}

export function raiseWings(me: AutoPlayer) {
  const { Wings, SeniorWings, GloopToWing, SeniorWingToWing } = me.record.WingsManager;
  me.tryRequest("WingDraw", { DrawCount: 1 });
  for (const DrawCount of [5, 1]) me.repeatRequest("WingDraw", { DrawCount }, 500);
  const { WingsAttributeConfigData } = tables;
  for (const { WingsGroupId: WingId, DebrisID } of loadedTables.WingsAttributeConfigData?.filter(
    ({ WingsLevel }) => WingsLevel === 0,
  ) ?? []) {
    const getPrice = () =>
      WingsAttributeConfigData.getField(100 * WingId + (Wings.get(WingId)?.Level ?? 0), "CostCount") ?? 0;
    repeatWhile(() => me.getItemCount(DebrisID) >= getPrice() && me.tryRequest("WingUpgrade", { WingId }));
  }
  for (const SeniorWingId of SeniorWings.keys().map(Number))
    repeatWhile(() => me.tryRequest("SeniorWingUpgrade", { SeniorWingId }));
  const best = Wings.values().sort((a, b) => b.Level - a.Level || b.ID - a.ID);
  for (const [slot, { ID: GloopId }] of getBestTeam(me.record).entries()) {
    const wing = best[slot]?.ID;
    if (wing && GloopToWing.get(GloopId) !== wing) me.tryRequest("WingWear", { WingId: wing, GloopId });
  }
  for (const [slot, { ID: SeniorWingId, Level }] of SeniorWings.values().entries()) {
    const TargetWingId = best[slot]?.ID;
    if (Level && TargetWingId && SeniorWingToWing.get(SeniorWingId) !== TargetWingId)
      me.tryRequest("SeniorWingWear", { SeniorWingId, TargetWingId });
  }
}

export function raiseMounts(me: AutoPlayer) {
  const { MountMgr } = me.record;
  const { BaseMountConfigData, SeniorMountConfigData } = tables;
  const baseMounts = Object.values(BaseMountConfigData.getAll());
  const findMountId = () => baseMounts.find(({ Rank }) => Rank === MountMgr.MountTier)?.BaseMountItemId;
  repeatWhile(() => findMountId() && me.tryRequest("Mount_Upgrade", { MountId: findMountId() }));
  for (const { ID: MountId } of MountMgr.MountSkins.values()) {
    repeatWhile(() => me.tryRequest("Mount_Upgrade", { MountId }));
    if (SeniorMountConfigData.getCfgByGroup(MountId)) me.tryRequest("Mount_Skill_Wear", { MountId });
  }
}

const { ArtifactConfigData: rings, ArtifactAwakeConfigData: awakenings } = tables;
const dormantRings = new Set(Object.values(awakenings.getAll()).map(({ OriginId }) => OriginId));
const getRingKind = (ring = 0) => rings.getField(ring, "GroupId");

export function drawArtifacts(me: AutoPlayer) {
  const { GloopManager, ArtifactManager } = me.record;
  const { Artifacts, AwakenArtifacts } = ArtifactManager;
  me.tryRequest("ArtifactDraw", { DrawType: 1, DrawCount: 1 });
  for (const DrawType of [1, 2]) me.drawAll("ArtifactDraw", { DrawType });
  me.repeatRequest("ArtifactExtraReward");
  const getWearers = () => GloopManager.values().filter((hero) => hero.ArtifactId && !hero.AwakenArtifact);
  const getSpareIds = () =>
    sortBestFirst(Artifacts).filter(
      (id) =>
        (Artifacts.get(id)?.Count ?? 0) > getWearers().filter(({ ArtifactId }) => ArtifactId === id).length,
    );
  // Kinds of rings to keep, because each level of an awakened ring takes another one of its kind.
  const awakenedKinds = AwakenArtifacts.values().map(({ ArtifactID }) =>
    getRingKind(awakenings.getField(ArtifactID, "OriginId")),
  );
  const isNotAwakened = (id: number) => !awakenedKinds.includes(getRingKind(id));
  /**
   * Returns the worn rings, and each ring of which the player has more than are worn. Leaves out the
   * kinds in `awakenedKinds`.
   */
  const getUnawakenedRings = () =>
    [
      ...getWearers().map(({ ID: GloopId, ArtifactId: ItemId }) => ({ ItemId, GloopId })),
      ...getSpareIds().map((ItemId) => ({ ItemId, GloopId: 0 })),
    ].filter(({ ItemId }) => isNotAwakened(ItemId));
  repeatWhile(() => getUnawakenedRings().some((ring) => me.tryRequest("ArtifactUpgrade", ring)));
  // Returns a common ring that can be spent to awaken a better one.
  const findSpareRing = () =>
    getSpareIds().findLast(
      (id) => isNotAwakened(id) && !dormantRings.has(id) && rings.getField(id, "ExpGain"),
    );
  for (const ring of getUnawakenedRings().filter(({ ItemId }) => dormantRings.has(ItemId)))
    if (findSpareRing())
      me.tryRequest("ArtifactCharge", { ...ring, AwakenArtifactId: 0, Materials: [findSpareRing()] });
  for (const AwakenArtifactId of AwakenArtifacts.keys().map(Number))
    repeatWhile(
      () =>
        me.tryRequest("ArtifactAwaken", { AwakenArtifactId }) ||
        (findSpareRing() &&
          me.tryRequest("ArtifactCharge", { AwakenArtifactId, Materials: [findSpareRing()] })),
    );
  wearRings(me, getSpareIds().filter(isNotAwakened));
}

/** Distributes the best rings, because every worn ring gives a bonus to all gloops. */
function wearRings(me: AutoPlayer, plain: readonly number[]) {
  const { GloopManager, ArtifactManager } = me.record;
  const parseAttack = (texts: readonly string[] = []) => parseBonuses(texts[0] ?? "")[0]?.value ?? 0;
  const getBonus = (id: number, awakenedId = 0) =>
    parseAttack(
      awakenedId ? awakenings.getField(awakenedId, "TakeAttributes") : rings.getField(id, "TakeAttributes"),
    );
  const choices = [
    ...ArtifactManager.AwakenArtifacts.keys().map((key) => ({
      claims: { ItemId: 0, AwakenArtifactId: Number(key) },
      worth: getBonus(0, ArtifactManager.AwakenArtifacts.get(key)?.ArtifactID),
    })),
    ...plain.map((id) => ({ claims: { ItemId: id, AwakenArtifactId: 0 }, worth: getBonus(id) })),
  ].sort((a, b) => b.worth - a.worth);
  for (const ring of choices)
    for (;;) {
      const wearers = GloopManager.values().map(({ ID, ArtifactId, AwakenArtifact }) => ({
        GloopId: ID,
        worth: ArtifactId ? getBonus(ArtifactId, AwakenArtifact) : 0,
      }));
      const poorest = wearers.reduce((a, b) => (b.worth < a.worth ? b : a));
      const isBetter = ring.worth > poorest.worth;
      if (!isBetter || !me.tryRequest("ArtifactWear", { ...ring.claims, GloopId: poorest.GloopId })) break;
    }
}

/**
 * Gives the best guard to the captain, and trains it until none of its random bonuses has the lowest quality.
 */
export function trainGuard(me: AutoPlayer) {
  const [captain] = getBestTeam(me.record);
  const guard = me.record.GuardMgr.Guards.values().at(-1);
  if (!guard || !captain) return;
  const { GuardId } = guard;
  if (guard.GloopId !== captain.ID) me.tryRequest("GuardWear", { GuardId, GloopId: captain.ID });
  const holes = guard.Rules.get(GUARD_RULE_ID)?.Holes.values() ?? [];
  while (
    holes.some(({ Attr }) => Attr.Quality <= MIN_QUALITY) &&
    me.tryRequest("GuardComprehend", { GuardId, RuleId: GUARD_RULE_ID, LockHoles: "" })
  ) {
    const gain = holes.reduce((sum, { Attr, NewAttr }) => sum + NewAttr.Quality - Attr.Quality, 0);
    if (gain > 0) me.tryRequest("GuardReplace", { GuardId, RuleId: GUARD_RULE_ID });
  }
}

/** Signs pacts page by page, so that each page's permanent bonus is completed some day. */
export function signPacts(me: AutoPlayer) {
  const { ContractMgr } = me.record;
  const isComplete = (page: number) => (ContractMgr.get(page)?.Count ?? 0) >= COMPLETE_COUNT;
  for (;;) {
    const ID = PACT_PAGES.find((page) => !isComplete(page)) ?? PACT_PAGES[0];
    // Sign the first page if the next one is still locked.
    if (
      !me.tryRequest("Quen_Ching", { ID }) &&
      (ID === PACT_PAGES[0] || !me.tryRequest("Quen_Ching", { ID: PACT_PAGES[0] }))
    )
      return;
  }
}
