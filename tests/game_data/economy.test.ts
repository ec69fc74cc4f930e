import { expect, it } from "vitest";
import { parseItems } from "#scripts/game_data/tables/items";
import { AppConst } from "#scripts/protocol/app_const";
import { loadTablesFromFolder } from "#server/load_tables";

const tables = loadTablesFromFolder();

/** Where the road once ended, and what had to be beaten to get there. */
const [OLD_END, STRONG_THEN] = [220701105, 5e10];

/** What a column hands out, as the items' ids. */
const idsIn = (cells: unknown) => (JSON.stringify(cells).match(/(?<!\d)1[12]\d{6}(?!\d)/g) ?? []).map(Number);
const column = (rows: readonly object[] = [], name: string) =>
  rows.map((row) => (row as Record<string, unknown>)[name]);

/** Everything that can be won or earned without paying. */
const given = new Set(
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
    ["SevenDaysLoginData", "reward"],
    // Bought with the gems of a player's first weeks.
    ["NewVIPData", "VipGift", "DailyRewards"],
  ].flatMap(([table, ...names]) =>
    names.flatMap((name) => idsIn(column(tables[table as keyof typeof tables] as object[], name))),
  ),
);

it.each([
  ["relics", column(tables.RemainsDrawData, "Consume")],
  ["relic levels", column(tables.RemainsUPData, "Consume")],
  ["mounts", [column(tables.BaseMountConfigData, "LevelExp"), column(tables.BaseMountConfigData, "RankExp")]],
  ["senior mounts", column(tables.SeniorMountConfigData, "UpgradeItem")],
  ["senior wings", column(tables.SeniorWingConfigData, "UpgradeItem")],
  ["awakened rings", column(tables.ArtifactAwakeConfigData, "CostCount")],
  ["hero stars", column(tables.GloopPromoteConfigData, "itemConsume")],
  ["costumes", column(tables.FashionConfigData, "UnlockID")],
  [
    "frames, titles and bubbles",
    tables.DecorationConfigData?.filter((row) => !row.isDefault).map(({ ID }) => ID),
  ],
])("%s have a source", (_what, costs) => {
  const wanted = new Set(idsIn(costs));
  expect(wanted.size).toBeGreaterThan(0);
  expect([...wanted].filter((id) => !given.has(id))).toEqual([]);
});

/** The greatest share by which a number of the list exceeds the one before it. */
const steepest = (prices: readonly number[]) =>
  Math.max(...prices.slice(1).map((price, index) => price / prices[index]));

it("the last level of the cake is there for whoever buys each of its packs twice", () => {
  const party = tables.ActivitySubConfigData?.find(({ ActType }) => ActType === "BirthdayParty");
  const shelf = tables.StoreConfigData?.filter(({ storeID }) => Number(storeID) === party?.storeID);
  const packs = shelf?.flatMap(
    ({ productId }) => tables.ProductsConfigData?.find((row) => row.productId === productId) ?? [],
  );
  const cream = parseItems(packs?.flatMap(({ content }) => content) ?? []).filter(
    ({ itemId }) => itemId === party?.itemID,
  );
  const sum = cream.reduce((all, { count }) => all + 2 * count, 0);
  expect(sum).toBeGreaterThan(tables.PartyConfigData?.at(-1)?.experience ?? 0);
});

it("prices grow step by step, without a leap that nobody can follow", () => {
  const relics = (tables.RemainsDrawData ?? []).map(({ Consume }) => Number(Consume[1]));
  const research = (tables.ResearchConfigData ?? []).map(({ OreCosts }) => steepest([1e9, ...OreCosts]));
  expect([steepest(relics) < 2.5, Math.max(...research) < 2.5]).toEqual([true, true]);
});

it("whoever fights players grows all the way, each a little stronger than the one before", () => {
  // At the end of a chapter the boss has a companion, and is weaker himself.
  const road = (tables.FieldStateConfigData ?? []).filter(
    ({ Type, BossFieldID, LowLevel }) =>
      Type === AppConst.MainFieldType && BossFieldID === -1 && LowLevel < 10,
  );
  const late = road.slice(90).map(({ HPPower }) => HPPower);
  const dungeons = tables.ZonesAttPowerConfigData ?? [];
  for (const [strengths, most] of [
    [late, 3],
    [column(dungeons, "BossHPPower"), 9],
    [column(dungeons, "GoldHPPower"), 9],
  ] as [number[], number][]) {
    expect(steepest(strengths.slice(50))).toBeLessThan(most);
    expect(steepest([...strengths].reverse())).toBeLessThan(1.2);
    expect(strengths.at(-1)).toBeGreaterThan(1000 * strengths[strengths.length >> 2]);
  }
});

it("nobody who came far while the road was shorter is driven from his place", () => {
  const held = (tables.FieldStateConfigData ?? []).filter(
    ({ ID, Type, BossFieldID }) => Type === AppConst.MainFieldType && BossFieldID > 0 && ID <= OLD_END,
  );
  expect(held.length).toBeGreaterThan(2000);
  // Bosses stop him, the monsters in front of them never do.
  expect(Math.max(...held.map(({ HPPower }) => HPPower))).toBeLessThan(STRONG_THEN);
});
