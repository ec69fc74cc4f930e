import { expect, it } from "vitest";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { parseItems } from "#scripts/game_data/tables/items";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { getRequiredFeatures } from "#server/game/shop/required_features";
import { isUnlocked } from "#server/game/unlocks";
import { loadTablesFromFolder } from "#server/load_tables";
import { createNewPlayer } from "../server/game/new_player";

type StoreRow = TableRow<"StoreConfigData">;

const tables = loadTablesFromFolder();

/** Last stage of the main line in an earlier version. */
const OLD_LAST_STAGE_ID = 220701105;
/** Strength that was needed to reach `OLD_LAST_STAGE_ID`. */
const OLD_LAST_STRENGTH = 5e10;
/** Number of main-line levels that a player completes on the first day. */
const FIRST_DAY_LEVELS = 100;

/** Returns the IDs of the items that these table cells name. */
const getItemIds = (cells: unknown) =>
  (JSON.stringify(cells).match(/(?<!\d)1[12]\d{6}(?!\d)/g) ?? []).map(Number);
const getColumn = (rows: readonly object[] = [], name: string) =>
  rows.map((row) => (row as Record<string, unknown>)[name]);

/** IDs of items that can be won or earned without paying. */
const earnableItems = new Set(
  [
    ["TaskConfigData", "rewards"],
    ["MailConfigData", "rewards"],
    ["BoxRewardConfigData", "itemId"],
    ["ExchangeGoodsConfigData", "exchangeItems"],
    ["BattlePassRewardConfigData", "normalReward"],
    ["ZonesAttPowerConfigData", "VillageReward", "BossReward", "GoldReward", "LampReward"],
    ["WestJourneyRewardsConfigData", "DNTGReward"],
    ["DungeonMountConfigData", "MountPassReward", "MountFirstReward"],
    ["ArenaRewardData", "weeklyRewards", "dailyRewards", "kingRewards"],
    ["ChampionRewardsConfigData", "Items"],
    ["MineFightRewardsConfigData", "Items"],
    ["ProgressChampionRewardsConfigData", "Items"],
    ["UltimateAdventurerRewardConfigData", "Items"],
    ["WorldBossRewardsConfigData", "SelfReward_1"],
    ["GuildBossConfigData", "ChallengeReward", "RankReward"],
    ["GVGAwardConfigData", "Items"],
    ["PartyRankConfigData", "Items"],
    ["PartyConfigData", "reward"],
    ["TreasurePassRewardConfigData", "Reward"],
    ["BingoRewardConfigData", "Content"],
    ["CujvBigRewardContentConfigData", "reward"],
    ["HeroDrawProbData", "reward"],
    ["SevenDaysLoginData", "itemID"],
    // VIP rewards count as earned, because they only cost as many gems as a player earns in the first weeks.
    ["NewVIPData", "VipGift", "DailyRewards"],
  ].flatMap(([table, ...names]) =>
    names.flatMap((name) => getItemIds(getColumn(tables[table as keyof typeof tables] as object[], name))),
  ),
);

it.each([
  ["relics", getColumn(tables.RemainsDrawData, "Consume")],
  ["relic levels", tables.RemainsUPData?.map(({ Consume }) => Consume[0])],
  [
    "mounts",
    [getColumn(tables.BaseMountConfigData, "LevelExp"), getColumn(tables.BaseMountConfigData, "RankExp")],
  ],
  ["senior mounts", getColumn(tables.SeniorMountConfigData, "UpgradeItem")],
  ["senior wings", getColumn(tables.SeniorWingConfigData, "UpgradeItem")],
  ["awakened rings", getColumn(tables.ArtifactAwakeConfigData, "CostCount")],
  ["hero stars", getColumn(tables.GloopPromoteConfigData, "itemConsume")],
  ["costumes", getColumn(tables.FashionConfigData, "UnlockID")],
  [
    "frames, titles and bubbles",
    tables.DecorationConfigData?.filter((row) => !row.isDefault).map(({ ID }) => ID),
  ],
])("%s can be earned without paying", (_what, costs) => {
  const wanted = new Set(getItemIds(costs));
  expect(wanted.size).toBeGreaterThan(0);
  expect([...wanted].filter((id) => !earnableItems.has(id))).toEqual([]);
});

/** Returns the highest ratio of a number to the one before it. */
const getMaxRatio = (prices: readonly number[]) =>
  Math.max(...prices.slice(1).map((price, index) => price / prices[index]));

it("the last level of the cake can be reached by buying each of its packs twice", () => {
  const party = tables.ActivitySubConfigData?.find(({ ActType }) => ActType === "BirthdayParty");
  const partyProducts = tables.StoreConfigData?.filter(({ storeID }) => Number(storeID) === party?.storeID);
  const packs = partyProducts?.flatMap(
    ({ productId }) => tables.ProductsConfigData?.find((row) => row.productId === productId) ?? [],
  );
  const cream = parseItems(packs?.flatMap(({ content }) => content) ?? []).filter(
    ({ itemId }) => itemId === party?.itemID,
  );
  const sum = cream.reduce((all, { count }) => all + 2 * count, 0);
  expect(sum).toBeGreaterThan(tables.PartyConfigData?.at(-1)?.experience ?? 0);
});

/** Value of an item in gems, by item ID: according to draws, to shops, or to what free players earn. */
const GEM_VALUES: Record<number, number> = {
  11011001: 1,
  11011003: 5,
  11011004: 200,
  11012001: 10,
  11012002: 200,
  11012003: 500,
  11014001: 150,
  11014002: 100,
  11014003: 600,
  11015003: 100,
  11016001: 2,
  11016002: 25,
  11021001: 250,
  11021002: 250,
  11021003: 250,
  11021011: 1,
  11021028: 50,
  11022009: 100,
  11022010: 1000,
  11022042: 300,
  11022043: 2,
  11022045: 2,
  11022046: 100,
  11022049: 100,
  11024001: 300,
  // Hero fragments, and one hero.
  ...{ 11062003: 10, 11062004: 10, 11062005: 10, 11062008: 10, 11062011: 10, 11062012: 10 },
  ...{ 11062006: 20, 11062025: 20, 11061012: 400 },
  ...{ 11070001: 5, 11070002: 50, 11070003: 50, 11070011: 20, 12000102: 45, 12000104: 5000, 12000105: 5000 },
  ...{ 12000106: 3000, 12000107: 5000, 12000108: 430, 12000109: 860, 12000110: 1500, 12000111: 750 },
  ...{ 12000113: 400, 12000114: 800, 12000115: 200, 12000116: 1000, 12000117: 3000, 12000118: 12_000 },
  ...{ 12000119: 10_000, 12000120: 6000 },
};
/** Gems per dollar in the smallest gem pack. */
const GEMS_PER_DOLLAR = 1500 / 0.99;

it("packs and guides contain what their labels promise", () => {
  const steps = tables.GuideBookConfigData?.filter(({ isSenior }) => isSenior) ?? [];
  const promises = (tables.ProductsConfigData ?? []).flatMap((product) => {
    const { productId, content, rebate, us_price, cycle_typeId } = product;
    const guide = steps.filter((step) => step.productId === productId).flatMap((step) => step.content);
    // Skip passes and the seven-day special, which pay over several days.
    if (!rebate || cycle_typeId === "flowweek" || productId.includes("BP")) return [];
    const brought = parseItems([...content, ...guide]).reduce(
      (sum, { itemId, count }) => sum + (GEM_VALUES[itemId] ?? 0) * count,
      0,
    );
    const promised = Math.floor((Number.parseInt(rebate, 10) / 100) * GEMS_PER_DOLLAR * us_price);
    return [{ productId, promised, brought }];
  });
  expect(promises.length).toBeGreaterThan(240);
  expect(promises.filter(({ promised, brought }) => brought < promised)).toEqual([]);
});

it("the crossed-out price of a VIP pack is above its price, but not above the value of its contents", () => {
  const getValue = (items: readonly string[]) =>
    parseItems(items).reduce((sum, { itemId, count }) => sum + (GEM_VALUES[itemId] ?? 0) * count, 0);
  const gifts = (tables.NewVIPData ?? []).filter(({ Consumenone }) => Consumenone.length > 0);
  expect(gifts.length).toBeGreaterThan(0);
  const untrue = gifts.filter(({ VipGift, VipGiftConsume, Consumenone }) => {
    const former = getValue(Consumenone);
    return former > getValue(VipGift) || former <= getValue(VipGiftConsume);
  });
  expect(untrue).toEqual([]);
});

it("VIP levels grant what their page promises", () => {
  const usualWait = Number(tables.GlobalConfigData?.find(({ ID }) => ID === 105)?.Value);
  const formatBonus = (bonus: string) => {
    const [property, value] = bonus.split(":");
    const hours = (Number.parseFloat(value) * usualWait) / 6000;
    return property === "HangUpTimeProp" ? `${Number(hours.toFixed(2))}h` : value;
  };
  const levels = tables.NewVIPData ?? [];
  expect(levels.map(({ ShowNum }) => ShowNum)).toEqual(
    levels.map(({ Privilege }) => Privilege.split(",").map(formatBonus).join()),
  );
});

it("no pack is for sale before its buyer can use all of it", () => {
  const products = tables.StoreConfigData ?? [];
  /** ID of the shop that belongs to the legend draw, and sells the tickets for it. */
  const LEGEND_SHOP = 15;
  const { record } = createNewPlayer();
  const isSoldTooEarly = (content: string[], { condition, UnlockServerOpen }: StoreRow): boolean => {
    const [, kind, value] = /^(\d):(\w+)/.exec(condition) ?? [];
    const [, stage = 0] = /1:(\d+)/.exec(condition) ?? [];
    // A pack that follows another one can't be bought before that one.
    const before = kind === "2" && !stage && products.find(({ productId }) => productId === value);
    if (before) return isSoldTooEarly(content, before);
    record.MaxProgress = Number(stage);
    record.UgcManager.serverOpenTime = Date.now() - Number(UnlockServerOpen) * TIME_ONE_DAY_MSEC;
    return !getRequiredFeatures(content).every((key) => isUnlocked(record, key));
  };
  const earlyOffers = products.filter((row) => {
    const pack = tables.ProductsConfigData?.find(({ productId }) => productId === row.productId);
    const followUps =
      tables.MultiRechargeConfigData?.filter(({ ProductId }) => ProductId === row.productId) ?? [];
    // The Ring Dust of the seven-day special keeps until its buyer can forge rings.
    if (pack?.cycle_typeId === "flowweek") return false;
    const content = [...(pack?.content ?? []), ...followUps.flatMap(({ Rewards }) => Rewards.split(","))];
    const isSoldHere = !row.serverGroup[0] || row.serverGroup[0] === record.ServerId;
    return isSoldHere && Number(row.storeID) !== LEGEND_SHOP && isSoldTooEarly(content, row);
  });
  expect(earlyOffers).toEqual([]);
});

it("no shop sells an item for less if the player first buys another one that pays for it", () => {
  const goods = (tables.ExchangeStoreConfigData ?? []).flatMap(({ goodsID }) =>
    goodsID.map((goodsId) => {
      const row = tables.ExchangeGoodsConfigData?.find(({ ID }) => ID === goodsId);
      const [cost, given] = parseItems([row?.exchangeCost ?? "", row?.exchangeItems ?? ""]);
      return { goodsId, currency: cost.itemId, item: given.itemId, price: cost.count / given.count };
    }),
  );
  expect(goods.length).toBeGreaterThan(80);
  const traps = goods.filter((offer) =>
    goods.some((first) =>
      goods.some(
        (second) =>
          first.currency === offer.currency &&
          second.currency === first.item &&
          second.item === offer.item &&
          first.price * second.price < offer.price,
      ),
    ),
  );
  expect(traps).toEqual([]);
});

it("packs that are offered for a missing item contain it", () => {
  const offers = (tables.ResourceJumpConfigData ?? []).flatMap(({ good_id, productgroup }) =>
    productgroup
      .filter(Boolean)
      .flatMap((gifts) => gifts.slice("1:".length).split("|"))
      .map((productId) => ({ good_id, productId })),
  );
  expect(offers.length).toBeGreaterThan(20);
  const useless = offers.filter(({ good_id, productId }) => {
    const pack = tables.ProductsConfigData?.find((row) => row.productId === productId);
    return !getItemIds(pack?.content).includes(good_id);
  });
  expect(useless).toEqual([]);
});

it("all daily and weekly packs together contain less than another day of play brings", () => {
  /** Items that strengthen heroes, and how many of each a free player earns per day. */
  const freeCountsPerDay = {
    11012001: 500,
    11012002: 25,
    11014001: 22,
    11014002: 45,
    11022009: 90,
    11011003: 600,
  };
  const storeProducts = tables.StoreConfigData?.filter(({ storeID }) => Number(storeID) === 3) ?? [];
  const soldItems = storeProducts.flatMap(({ productId }) => {
    const pack = tables.ProductsConfigData?.find((row) => row.productId === productId);
    const days = pack?.cycle_typeId === "perweek" ? 7 : 1;
    return parseItems(pack?.content ?? []).map(({ itemId, count }) => ({
      itemId,
      aDay: (count * (pack?.cycle_count ?? 0)) / days,
    }));
  });
  for (const [id, maxPerDay] of Object.entries(freeCountsPerDay)) {
    const sum = soldItems
      .filter(({ itemId }) => itemId === Number(id))
      .reduce((all, { aDay }) => all + aDay, 0);
    expect(sum, id).toBeLessThan(maxPerDay);
  }
});

it("the stages of a research get dearer step by step, without big jumps", () => {
  const research = (tables.ResearchConfigData ?? []).map(({ OreCosts }) => getMaxRatio([1e9, ...OreCosts]));
  expect(Math.max(...research)).toBeLessThan(2.5);
});

it("the quests of a new player's four weeks never bring far fewer crystals than on the day before", () => {
  const pools = tables.TaskPoolConfigData?.filter(({ typeId }) => typeId === "seven_task") ?? [];
  const crystals = pools.map(({ ID }) =>
    (tables.TaskConfigData ?? [])
      .filter(({ poolId, rewards: [itemId] }) => poolId === ID && itemId === 11012001)
      .reduce((sum, { rewards: [, count] }) => sum + count, 0),
  );
  expect(crystals).toHaveLength(28);
  expect(getMaxRatio(crystals.reverse())).toBeLessThan(1.3);
});

it("a few fights in the relic village pay for any relic", () => {
  const getMaxCount = (cells: readonly (readonly number[])[] = []) =>
    Math.max(...cells.map(([, count]) => count || 0));
  const price = getMaxCount(tables.RemainsDrawData?.map(({ Consume }) => Consume));
  const dust = getMaxCount(tables.ZonesAttPowerConfigData?.map(({ VillageReward }) => VillageReward));
  expect(price / dust).toBeLessThan(5);
});

const bosses = (tables.FieldStateConfigData ?? []).filter(
  ({ Type, BossFieldID }) => Type === AppConst.MainFieldType && BossFieldID === -1,
);

it("enemies get stronger up to the end, in small steps", () => {
  // Companions have to be small monsters. Some bonuses only work against these and bosses, so another
  // companion would outlast its boss.
  const small = tables.NpcAttributeData?.filter(({ NPCType }) => NPCType === AppConst.MonsterType.Small);
  const companions = bosses.slice(FIRST_DAY_LEVELS).flatMap(({ UnitIDs }) => UnitIDs.split(";").slice(1));
  expect(companions.filter((id) => !small?.some(({ ID }) => ID === Number(id)))).toEqual([]);
  const lateStrengths = bosses.slice(FIRST_DAY_LEVELS).map(({ HPPower }) => HPPower);
  const dungeons = tables.ZonesAttPowerConfigData ?? [];
  for (const [strengths, maxRatio] of [
    [lateStrengths, 3],
    [getColumn(dungeons, "BossHPPower"), 9],
    [getColumn(dungeons, "GoldHPPower"), 9],
  ] as [number[], number][]) {
    expect(getMaxRatio(strengths.slice(50))).toBeLessThan(maxRatio);
    expect(getMaxRatio([...strengths].reverse())).toBeLessThan(1.2);
    expect(strengths.at(-1)).toBeGreaterThan(1000 * strengths[strengths.length >> 2]);
  }
});

it.each(["HPPower", "ATKPower"] as const)(
  "no short series of main-line levels is much harder than those around it (%s)",
  (power) => {
    const strengths = bosses.slice(FIRST_DAY_LEVELS).map((boss) => boss[power]);
    const STAGE_SPAN = 6;
    const growth = strengths.slice(STAGE_SPAN).map((strength, index) => strength / strengths[index]);
    const leaps = growth
      .slice(STAGE_SPAN, -STAGE_SPAN)
      .map((strength, index) => strength / Math.sqrt(growth[index] * growth[index + 2 * STAGE_SPAN]));
    expect(leaps.length).toBeGreaterThan(800);
    expect(Math.max(...leaps)).toBeLessThan(2.5);
  },
);

it("the monsters of the former, shorter main line never stop players who had reached its end", () => {
  const held = (tables.FieldStateConfigData ?? []).filter(
    ({ ID, Type, BossFieldID }) =>
      Type === AppConst.MainFieldType && BossFieldID > 0 && ID <= OLD_LAST_STAGE_ID,
  );
  expect(held.length).toBeGreaterThan(2000);
  // Bosses may stop these players, but the monsters before them never do.
  expect(Math.max(...held.map(({ HPPower }) => HPPower))).toBeLessThan(OLD_LAST_STRENGTH);
});
