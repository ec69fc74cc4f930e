import { getPlayerProp } from "#scripts/entity/player_props";
import type { GameGoods } from "#scripts/entity/roster_records";
import { GUARD_RULE_ID } from "#scripts/game_data/rules/guard_rules";
import { GUILD_COIN_ID } from "#scripts/game_data/rules/guild_rules";
import { parseBonuses } from "#server/game/bonus";
import { BREAKTHROUGH_POINT, COIN, GEM, TALENT_POINT } from "#server/game/items";
import { isUpgradable, propertyNames } from "#server/game/properties";
import { loaded, tables } from "#server/game/tables";
import type { AutoPlayer } from "./auto_player";
import { talents } from "./growth";
import { teamOf } from "./heroes";

const DUST = 11013001;
const SUMMON_TICKETS = { 1: 11024102, 2: 11024103, 3: 11024101 };
/** Lowest quality of a guard's random bonuses. */
const MIN_QUALITY = 1;
/** Pages of the pacts. */
const PAGES = [1, 2, 3, 4, 5, 6];
/** Number of signings that completes a page. */
const COMPLETE_COUNT = 2500;

const idsOf = (rows: readonly { ID: number }[] = []) => rows.map(({ ID }) => ID);
const bestFirst = (goods: { keys(): readonly (string | number)[] }) =>
  goods
    .keys()
    .map(Number)
    .sort((a, b) => b - a);

/** Summons with tickets first, then with gems for the kind that has been drawn least. */
export function summon(me: AutoPlayer) {
  const { DrawManager } = me.record;
  for (const [type, ticket] of Object.entries(SUMMON_TICKETS)) {
    const drawType = Number(type);
    me.repeat("Draw_Card", { drawType, drawMode: "privilege_draw" });
    while (me.itemCount(ticket) >= 35 && me.succeeds("Draw_Card", { drawType, drawMode: "max_draw" }));
    while (me.itemCount(ticket) >= 10 && me.succeeds("Draw_Card", { drawType, drawMode: "min_draw" }));
  }
  const drawn = (type: number) => DrawManager.get(type)?.drawCardCount ?? 0;
  for (let isLeft = true; isLeft && me.itemCount(GEM) >= 500; ) {
    const kinds = DrawManager.keys().map(Number);
    isLeft = kinds
      .sort((a, b) => drawn(a) - drawn(b))
      .some((drawType) =>
        ["max_draw", "min_draw"].some((drawMode) => me.succeeds("Draw_Card", { drawType, drawMode })),
      );
  }
}

export function wearBest(me: AutoPlayer) {
  const { EquipManager, SkillManager, PartnerManager, CollectionMgr, FashionMgr } = me.record;
  const { ItemConfigData } = tables;
  for (const [slot, pieces] of [ItemConfigData.getAllWeapon(), ItemConfigData.getAllArmor()].entries()) {
    me.succeeds("EquipUpgrade", { ItemId: 0, itemDetailType: slot + 1 });
    const piece = bestFirst(EquipManager.Equips).find((id) => pieces.includes(id));
    if (piece) me.succeeds("EquipWear", { ItemId: piece, Position: slot + 1 });
  }
  me.succeeds("SkillUpgrade", { ItemId: 0 });
  me.succeeds("PartnerUpgrade", { ItemId: 0 });
  me.succeeds("SkillWearMulti", { ItemIds: bestFirst(SkillManager.Skills) });
  me.succeeds("PartnerWearMulti", { ItemIds: bestFirst(PartnerManager.Partners) });
  const { EquipUnits, SkillUnits, PartnerUnits, WingUnits, GloopUnits } = CollectionMgr;
  for (const { UnitID, UnitLevel, UnitLevelUp } of [EquipUnits, SkillUnits, PartnerUnits, WingUnits].flatMap(
    (units) => units.values(),
  ))
    if (UnitLevelUp > UnitLevel) me.succeeds("CollectionEnhance", { UnitID });
  for (const { UnitID, CurLevel, CanToLevel } of GloopUnits.values())
    if (CanToLevel > CurLevel) me.succeeds("GloopCollectionEnhance", { UnitID });
  for (const FashionId of idsOf(loaded.FashionConfigData))
    if (!FashionMgr.Fashions.get(FashionId)) me.succeeds("FashionUnlock", { FashionId });
}

/** Buys the cheapest upgrade again and again until the coins run out. */
export function strengthen(me: AutoPlayer) {
  const { MainPlayerData } = tables;
  const level = (name: string) => getPlayerProp(me.record, name)?.Level ?? 0;
  const price = (name: string) =>
    level(name) < MainPlayerData.getPropMaxLevel(name)
      ? MainPlayerData.getPropExpend(name, level(name))
      : Number.POSITIVE_INFINITY;
  const prices = new Map(propertyNames.filter(isUpgradable).map((name) => [name, price(name)]));
  for (;;) {
    const [cheapest, least] = [...prices].reduce((a, b) => (b[1] < a[1] ? b : a));
    if (least > me.itemCount(COIN)) return;
    const Count = 1 + Math.floor(level(cheapest) / 50);
    if (me.succeeds("PropUpgrade", { PropName: cheapest, Count })) prices.set(cheapest, price(cheapest));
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
      points: [TALENT_POINT, BREAKTHROUGH_POINT],
    },
    {
      name: "GuildTechEnchance",
      rows: loaded.GuildScieneConfigData,
      nodeStages: GuildTechManager.NodeStageMap,
      points: [GUILD_COIN_ID],
    },
  ] as const;
  for (const { name, rows = [], nodeStages, points } of trees)
    for (const { ID: NodeId, StageCount, Costs } of rows) {
      const stage = () => Number(nodeStages.get(NodeId) ?? 0);
      while (
        stage() < StageCount &&
        points.some((point) => me.itemCount(point) >= Costs) &&
        me.succeeds(name, { NodeId, Stage: stage() + 1 })
      );
    }
}

/** Upgrades a relic or finds a new one, whichever gains more for its price, until the dust runs out. */
export function raiseRelics(me: AutoPlayer) {
  const { Remains } = me.record.RemainsManager;
  const { RemainsConfigData, RemainsUPData, RemainsDrawData } = tables;
  const relics = Object.values(RemainsConfigData.getAll());
  const typeOf = (id: number) => RemainsConfigData.getField(id, "MainType") ?? 0;
  const worth = (type: number, level: number) =>
    parseBonuses(RemainsUPData.getOne(10_000 * type + level)?.OwnATK ?? "")[0]?.value ?? 0;
  const findAnother = () => {
    const { Consume: [, price] = [], CastType = [] } = RemainsDrawData.getOne(Remains.size + 1) ?? {};
    const types = relics.filter(({ ID, MainType }) => CastType.includes(MainType) && !Remains.get(ID));
    const gain = types.reduce((sum, { MainType }) => sum + worth(MainType, 1), 0) / types.length;
    return types.length > 0 && price ? { price, gain, does: () => me.succeeds("RemainsFindNew") } : undefined;
  };
  const raise = ({ ID, Level }: GameGoods) => {
    const type = typeOf(ID);
    const [, price] = RemainsUPData.getOne(10_000 * type + Level)?.Consume ?? [];
    const gain = worth(type, Level + 1) - worth(type, Level);
    return price ? { price, gain, does: () => me.succeeds("RemainsUpgrade", { ItemId: ID, Count: 1 }) } : [];
  };
  for (;;) {
    const steps = [findAnother() ?? [], ...Remains.values().map(raise)].flat();
    if (steps.length === 0) break;
    const best = steps.reduce((a, b) => (b.gain / b.price > a.gain / a.price ? b : a));
    if (best.price > me.itemCount(DUST) || !best.does()) break;
  }
  for (const { ID, Level } of Remains.values().sort((a, b) => a.Level - b.Level))
    if (Level > 0) me.succeeds("ReaminsWear", { ItemId: ID });
}

export function raiseWings(me: AutoPlayer) {
  const { Wings, SeniorWings, GloopToWing, SeniorWingToWing } = me.record.WingsManager;
  me.succeeds("WingDraw", { DrawCount: 1 });
  for (const DrawCount of [5, 1]) me.repeat("WingDraw", { DrawCount }, 500);
  const { WingsAttributeConfigData } = tables;
  for (const { WingsGroupId: WingId, DebrisID } of loaded.WingsAttributeConfigData?.filter(
    ({ WingsLevel }) => WingsLevel === 0,
  ) ?? []) {
    const price = () =>
      WingsAttributeConfigData.getField(100 * WingId + (Wings.get(WingId)?.Level ?? 0), "CostCount") ?? 0;
    while (me.itemCount(DebrisID) >= price() && me.succeeds("WingUpgrade", { WingId }));
  }
  for (const SeniorWingId of SeniorWings.keys().map(Number))
    while (me.succeeds("SeniorWingUpgrade", { SeniorWingId }));
  const best = Wings.values().sort((a, b) => b.Level - a.Level || b.ID - a.ID);
  for (const [slot, { ID: GloopId }] of teamOf(me.record).entries()) {
    const wing = best[slot]?.ID;
    if (wing && GloopToWing.get(GloopId) !== wing) me.succeeds("WingWear", { WingId: wing, GloopId });
  }
  for (const [slot, { ID: SeniorWingId, Level }] of SeniorWings.values().entries()) {
    const TargetWingId = best[slot]?.ID;
    if (Level && TargetWingId && SeniorWingToWing.get(SeniorWingId) !== TargetWingId)
      me.succeeds("SeniorWingWear", { SeniorWingId, TargetWingId });
  }
}

export function raiseMounts(me: AutoPlayer) {
  const { MountMgr } = me.record;
  const { BaseMountConfigData, SeniorMountConfigData } = tables;
  const baseMounts = Object.values(BaseMountConfigData.getAll());
  const mount = () => baseMounts.find(({ Rank }) => Rank === MountMgr.MountTier)?.BaseMountItemId;
  while (mount() && me.succeeds("Mount_Upgrade", { MountId: mount() }));
  for (const { ID: MountId } of MountMgr.MountSkins.values()) {
    while (me.succeeds("Mount_Upgrade", { MountId }));
    if (SeniorMountConfigData.getCfgByGroup(MountId)) me.succeeds("Mount_Skill_Wear", { MountId });
  }
}

const { ArtifactConfigData: rings, ArtifactAwakeConfigData: awakenings } = tables;
const dormantRings = new Set(Object.values(awakenings.getAll()).map(({ OriginId }) => OriginId));
const kindOf = (ring = 0) => rings.getField(ring, "GroupId");

export function drawArtifacts(me: AutoPlayer) {
  const { GloopManager, ArtifactManager } = me.record;
  const { Artifacts, AwakenArtifacts } = ArtifactManager;
  me.succeeds("ArtifactDraw", { DrawType: 1, DrawCount: 1 });
  for (const DrawType of [1, 2]) me.drawAll("ArtifactDraw", { DrawType });
  me.repeat("ArtifactExtraReward");
  const wearers = () => GloopManager.values().filter((hero) => hero.ArtifactId && !hero.AwakenArtifact);
  const spare = () =>
    bestFirst(Artifacts).filter(
      (id) =>
        (Artifacts.get(id)?.Count ?? 0) > wearers().filter(({ ArtifactId }) => ArtifactId === id).length,
    );
  // Kinds of rings to keep, because each level of an awakened ring takes another one of its kind.
  const awake = AwakenArtifacts.values().map(({ ArtifactID }) =>
    kindOf(awakenings.getField(ArtifactID, "OriginId")),
  );
  const isPlain = (id: number) => !awake.includes(kindOf(id));
  /**
   * Returns the worn rings, and each ring of which the player has more than are worn. Leaves out the
   * kinds in `awake`.
   */
  const plain = () =>
    [
      ...wearers().map(({ ID: GloopId, ArtifactId: ItemId }) => ({ ItemId, GloopId })),
      ...spare().map((ItemId) => ({ ItemId, GloopId: 0 })),
    ].filter(({ ItemId }) => isPlain(ItemId));
  while (plain().some((ring) => me.succeeds("ArtifactUpgrade", ring)));
  // Returns a common ring that can be spent to awaken a better one.
  const nextSpareRing = () =>
    spare().findLast((id) => isPlain(id) && !dormantRings.has(id) && rings.getField(id, "ExpGain"));
  for (const ring of plain().filter(({ ItemId }) => dormantRings.has(ItemId)))
    if (nextSpareRing())
      me.succeeds("ArtifactCharge", { ...ring, AwakenArtifactId: 0, Materials: [nextSpareRing()] });
  for (const AwakenArtifactId of AwakenArtifacts.keys().map(Number))
    while (
      me.succeeds("ArtifactAwaken", { AwakenArtifactId }) ||
      (nextSpareRing() && me.succeeds("ArtifactCharge", { AwakenArtifactId, Materials: [nextSpareRing()] }))
    );
  wearRings(me, spare().filter(isPlain));
}

/** Distributes the best rings, because every worn ring gives a bonus to all gloops. */
function wearRings(me: AutoPlayer, plain: readonly number[]) {
  const { GloopManager, ArtifactManager } = me.record;
  const attack = (texts: readonly string[] = []) => parseBonuses(texts[0] ?? "")[0]?.value ?? 0;
  const worth = (id: number, awakened = 0) =>
    attack(awakened ? awakenings.getField(awakened, "TakeAttributes") : rings.getField(id, "TakeAttributes"));
  const choice = [
    ...ArtifactManager.AwakenArtifacts.keys().map((key) => ({
      claims: { ItemId: 0, AwakenArtifactId: Number(key) },
      worth: worth(0, ArtifactManager.AwakenArtifacts.get(key)?.ArtifactID),
    })),
    ...plain.map((id) => ({ claims: { ItemId: id, AwakenArtifactId: 0 }, worth: worth(id) })),
  ].sort((a, b) => b.worth - a.worth);
  for (const ring of choice)
    for (;;) {
      const wearers = GloopManager.values().map(({ ID, ArtifactId, AwakenArtifact }) => ({
        GloopId: ID,
        worth: ArtifactId ? worth(ArtifactId, AwakenArtifact) : 0,
      }));
      const poorest = wearers.reduce((a, b) => (b.worth < a.worth ? b : a));
      const isBetter = ring.worth > poorest.worth;
      if (!isBetter || !me.succeeds("ArtifactWear", { ...ring.claims, GloopId: poorest.GloopId })) break;
    }
}

/**
 * Gives the best guard to the captain, and trains it until none of its random bonuses has the lowest quality.
 */
export function trainGuard(me: AutoPlayer) {
  const [captain] = teamOf(me.record);
  const guard = me.record.GuardMgr.Guards.values().at(-1);
  if (!guard || !captain) return;
  const { GuardId } = guard;
  if (guard.GloopId !== captain.ID) me.succeeds("GuardWear", { GuardId, GloopId: captain.ID });
  const holes = guard.Rules.get(GUARD_RULE_ID)?.Holes.values() ?? [];
  while (
    holes.some(({ Attr }) => Attr.Quality <= MIN_QUALITY) &&
    me.succeeds("GuardComprehend", { GuardId, RuleId: GUARD_RULE_ID, LockHoles: "" })
  ) {
    const gain = holes.reduce((sum, { Attr, NewAttr }) => sum + NewAttr.Quality - Attr.Quality, 0);
    if (gain > 0) me.succeeds("GuardReplace", { GuardId, RuleId: GUARD_RULE_ID });
  }
}

/** Signs pacts page by page, so that each page's permanent bonus is completed some day. */
export function signPacts(me: AutoPlayer) {
  const { ContractMgr } = me.record;
  const isComplete = (page: number) => (ContractMgr.get(page)?.Count ?? 0) >= COMPLETE_COUNT;
  for (;;) {
    const ID = PAGES.find((page) => !isComplete(page)) ?? PAGES[0];
    // Sign the first page if the next one is still locked.
    if (
      !me.succeeds("Quen_Ching", { ID }) &&
      (ID === PAGES[0] || !me.succeeds("Quen_Ching", { ID: PAGES[0] }))
    )
      return;
  }
}
