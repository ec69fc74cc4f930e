import { afterEach, describe, expect, it, vi } from "vitest";
import { covertJson } from "#scripts/client_core/modules/table_json";
import { Log } from "#scripts/client_core/reports/log";
import { ContractConfigData } from "#scripts/game_data/tables/contract_config_data";
import {
  BingoRewardConfigData,
  PartyConfigData,
  PartyRankConfigData,
} from "#scripts/game_data/tables/event_tables";
import { FarmGrowConfigData, FarmSpclCropConfigData } from "#scripts/game_data/tables/farm_tables";
import { ArtifactConfigData, FashionConfigData } from "#scripts/game_data/tables/gloop_tables";
import { GVGAwardConfigData } from "#scripts/game_data/tables/gvg_tables";
import { BaseMountConfigData, SeniorMountConfigData } from "#scripts/game_data/tables/mount_tables";
import {
  ChampionRewardsConfigData,
  WorldBossRewardsConfigData,
} from "#scripts/game_data/tables/rank_reward_tables";
import { ExchangeGoodsConfigData, StoreConfigData } from "#scripts/game_data/tables/shop_tables";

/** Returns rows with only the columns that a case needs. */
function createRows(columns: string, ...rows: unknown[][]): never[] {
  return covertJson([columns.split(" "), ...rows]);
}

const getIds = (rows: { ID: number }[] | undefined) => rows?.map((row) => row.ID);

afterEach(() => vi.restoreAllMocks());

describe("rank rewards", () => {
  it("are found by league and rank, never by ID", () => {
    const rewards = new ChampionRewardsConfigData(
      createRows("ID DanId Ranking", [1, 5, "1,1"], [2, 5, "2,3"], [3, 5, "4,10"]),
    );
    const found = [1, 3, 10, 11].map((rank) => rewards.getCfgByDuanAndRanking(5, rank)?.ID);
    expect(found).toEqual([1, 2, 3, undefined]);
    // A crowded league has more ranks than the table.
    expect([0, 10, 11].map((rank) => rewards.getReward(5, rank)?.ID)).toEqual([undefined, 3, 3]);
    expect(rewards.getCfgByDuanAndRanking(6, 1)).toBeUndefined();
    expect(rewards.getOne(1)).toBeUndefined();
  });

  it("of the world boss apply until the next row, and the last ones without a limit", () => {
    const rewards = new WorldBossRewardsConfigData(
      createRows(
        "SelfRank GuildRank SelfReward_1 SelfReward_2 GuildReward_1",
        [1, 1, "a", "x", "g"],
        [2, 5, "b", "", 0],
        [4, 0, "c", "z", "h"],
      ),
    );
    const getBands = (boss: number) =>
      rewards.getPlayerRewards(boss).map(({ min, max, reward }) => [min, max, reward]);
    expect(getBands(1)).toEqual([
      [1, 1, "a"],
      [2, 3, "b"],
      [4, Number.MAX_VALUE, "c"],
    ]);
    expect(getBands(2)).toEqual([
      [1, 1, "x"],
      [4, Number.MAX_VALUE, "z"],
    ]);
    expect(getBands(11)).toEqual([]);
    expect(rewards.getGuildRewards(1)[0]).toEqual({ min: 1, max: 4, reward: "g" });
  });

  it("of the guild war are listed by war, in table order", () => {
    const awards = new GVGAwardConfigData(
      createRows("ID RewardType WarIdStart", [1, 1, 5], [2, 1, 5], [3, 1, 1], [4, 1, 5], [5, 2, 1]),
    );
    expect(awards.getWarCount()).toBe(2);
    expect([0, 1, 7].map((war) => getIds(awards.getGuildRewards(war)))).toEqual([[1, 2, 4], [3], [1, 2, 4]]);
    expect(getIds(awards.getRewards(2))).toEqual([5]);
    expect(new GVGAwardConfigData().getGuildRewards()).toBeUndefined();
  });

  it("of the guild war exist for every rank, even after the last one", () => {
    const awards = new GVGAwardConfigData(
      createRows(
        "ID RewardType WarIdStart WarIdEnd RankSart RankEnd",
        [1, 1, 1, 1, 1, 1],
        [2, 1, 1, 1, 2, 20],
        [3, 1, 2, 9, 1, 20],
        [4, 2, 1, 9, 1, 1000],
      ),
    );
    const cases: [type: number, war: number, place: number, id?: number][] = [
      [1, 1, 1, 1],
      [1, 1, 20, 2],
      [1, 1, 27, 2],
      [1, 12, 21, 3],
      [2, 1, 1001, 4],
      [1, 1, 0],
      [3, 1, 1],
    ];
    for (const [type, war, rank, id] of cases) expect(awards.findReward(type, war, rank)?.ID).toBe(id);
  });
});

describe("events", () => {
  it("list bingo rewards by version, sorted", () => {
    const bingo = new BingoRewardConfigData(
      createRows("ID Version Type TypeParam", [1, 7, 1, 3], [2, 7, 1, 1], [3, 7, 1, 2], [4, 8, 1, 1]),
    );
    expect(getIds(bingo.getRewardsByVersionType(7, 1))).toEqual([2, 3, 1]);
    expect(getIds(bingo.getRewardsByVersionType(8, 1))).toEqual([4]);
    expect(bingo.getRewardsByVersionType(9, 1)).toBeUndefined();
  });

  it("know the experience that a party level takes", () => {
    const party = new PartyConfigData(createRows("ID experience", [1, 0], [2, 10], [3, 30]));
    expect(party.arr.map((level) => level.max)).toEqual([10, 20, -1]);
    expect(party.getOne(2)).toBe(party.arr[1]);
  });

  it("have rewards for the ranks of a party", () => {
    const ranks = new PartyRankConfigData(
      createRows("ID RankSart RankEnd Items", [2, 2, 9, ["1:5"]], [1, 1, 1, ["1:9"]]),
    );
    expect([1, 9, 10, 0].map((rank) => ranks.getReward(rank))).toEqual([["1:9"], ["1:5"], [], []]);
    expect(ranks.getOne(1)).toBeUndefined();
  });

  it("report a party without tables", () => {
    const error = vi.spyOn(Log, "e").mockImplementation(() => {});
    expect(new PartyConfigData().arr).toEqual([]);
    expect(new PartyRankConfigData().arr).toEqual([]);
    expect(error).toHaveBeenCalledTimes(2);
  });
});

describe("the farm", () => {
  const crops = new FarmGrowConfigData(
    createRows("ID fruitID level experience", [1, 7, 1, 0], [2, 7, 2, 50], [3, 7, 3, 120]),
  );

  it.each([
    [0, 1],
    [60, 2],
    [120, 3],
    [-1, undefined],
  ])("with %i experience a crop has level %s", (experience, level) => {
    expect(crops.getLevelCfgByFruitIDAndExp(7, experience)?.level).toBe(level);
  });

  it("has no level for an unknown crop, and none above the last one", () => {
    expect(crops.getExperienceByFruitID(7)).toBe(120);
    expect(crops.getExperienceByFruitID(8)).toBeUndefined();
    expect(crops.getCfgByFruitIDAndLevel(7, 4)).toBeUndefined();
  });

  it("knows how many spins of the wheel a player has, depending on the relation to the owner", () => {
    const special = new FarmSpclCropConfigData(
      createRows("ID turnTimes shareTimes", [101, "15,6,3", "18,9,6"]),
    );
    expect(special.getTurningTimes(101, 2)).toBe(6);
    expect(special.getTurningTimes(101, 2, true)).toBe(9);
    expect(special.getTurningTimes(101, 4)).toBeUndefined();
    expect(special.getTurningTimes(1, 1)).toBeUndefined();
  });
});

describe("the shop", () => {
  it("reads the items and the price of an exchange", () => {
    const exchangeGoods = new ExchangeGoodsConfigData(
      createRows("ID exchangeItems exchangeCost", [1, "11:2,12:30", "5:600"], [2, "", "5:1"]),
    );
    expect(exchangeGoods.getExchangeItems(1)).toEqual([
      { itemId: 11, count: 2 },
      { itemId: 12, count: 30 },
    ]);
    expect(exchangeGoods.getCostItem(1)).toEqual({ itemId: 5, count: 600 });
    expect(exchangeGoods.getExchangeItems(2)).toEqual([]);
    expect(exchangeGoods.getExchangeItems(9)).toEqual([]);
    expect(exchangeGoods.getFirstExchangeItem(2)).toBeUndefined();
    expect(exchangeGoods.getCostItem(9)).toBeUndefined();
  });

  it("finds a product in its own store only", () => {
    const store = new StoreConfigData(
      createRows("ID storeID productId", [1, "1", "a"], [2, "2", "b"], [3, "2", "a"]),
    );
    expect(store.getCfgByProductId("a")?.ID).toBe(3);
    expect(store.getDataByProductId("a", 1)?.ID).toBe(1);
    expect(store.getDataByProductId("b", 1)).toBeUndefined();
    expect(getIds(store.getProductsByStoreId("2"))).toEqual([2, 3]);
    expect(store.getProductsByStoreId(3)).toEqual([]);
  });

  it("counts the pages of the pacts", () => {
    const pacts = new ContractConfigData(createRows("ID ContractID", [101, 1], [102, 1], [201, 2]));
    expect(pacts.pageCnt).toBe(2);
    expect(getIds(pacts.getContractCfg(1))).toEqual([101, 102]);
    expect(pacts.getContractCfg(3)).toEqual([]);
  });
});

describe("equipment and mounts", () => {
  it("lists an artifact's properties, and the last one with the same name counts", () => {
    const artifacts = new ArtifactConfigData(
      createRows("ID BattleAttributes", [1, ["HpProp:0.2", "", "MissProp:1", "HpProp:0.5"]]),
    );
    expect(artifacts.getBattleAddProps(1)).toEqual({ HpProp: 0.5, MissProp: 1 });
    expect(artifacts.getBattleAddProps(2)).toEqual({});
  });

  it("knows which hero a costume belongs to", () => {
    const fashions = new FashionConfigData(createRows("ID HeroID RoleID", [1, 100, 200], [2, 100, 201]));
    expect(fashions.getHeroId(201)).toBe(100);
    expect(fashions.getHeroId(100)).toBe(100);
    expect(getIds(fashions.getHeroFashion(100))).toEqual([1, 2]);
    expect(fashions.getHeroFashion(101)).toBeUndefined();
  });

  it("finds mounts by level, star and item", () => {
    const mounts = new BaseMountConfigData(
      createRows("ID Rank BaseMountItemId", [1, 1, 50], [2, 1, 50], [3, 2, 51]),
    );
    expect(mounts.getCfgByStateAndLevel(1, 2)?.ID).toBe(2);
    expect(mounts.getCfgByStateAndLevel(2, 2)).toBeUndefined();
    expect(getIds(mounts.getCfgByMountItemId(51))).toEqual([3]);
    expect(mounts.getCfgByMountItemId(52)).toBeUndefined();

    const skins = new SeniorMountConfigData(createRows("ID SeniorMountGroupId Skill", [1, 9, 917]));
    expect(skins.getSkinMountSkillId(9)).toBe(917);
    expect(skins.getSkinMountSkillId(9, 2)).toBe(0);
    expect(skins.getSkinMountSkillId(8)).toBe(0);
  });
});
