import { afterEach, describe, expect, it, vi } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEntity } from "#scripts/entity/game_entity";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { type BoxChoices, GameDataGoods, GoodsManager } from "#scripts/game_data/gamedata_goods";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { publishTables, requestedWindows, serverRecord, sync } from "./signed_in";

/** Sword of quality 3. */
const PLAIN_SWORD_ID = 11031007;
/** Sword of quality 5. */
const FINE_SWORD_ID = 11031014;
/** The best sword, of quality 7. Its copies can't be turned into another one. */
const LAST_SWORD_ID = 11031020;
const WING_ID = 11150001;
/** A box from which the player chooses an item. */
const HAT_BOX_ID = 11180301;
/** Another box from which the player chooses an item. */
const SOCK_BOX_ID = 12000104;

class Equipment extends GoodsManager {
  override getInfoById(itemId: number) {
    return ConfigLoad.EquipmentConfigData.getOne(itemId);
  }
  override getLastItems() {
    return [LAST_SWORD_ID];
  }
}

const equipment = new Equipment();
for (const manager of [equipment, new GoodsManager()]) manager.init();
publishTables();

const createItem = (ID: number, Level: number, Count: number) =>
  Object.assign(new GameEntity.GameGoods(), { ID, Level, Count });

afterEach(() => {
  SystemInfo.useNewShardConfig = true;
});

describe("copies", () => {
  it("lead to the next level, in numbers that depend on kind and quality", () => {
    expect(
      [PLAIN_SWORD_ID, FINE_SWORD_ID, LAST_SWORD_ID, WING_ID].map((id) => equipment.getMaxLevel(id)),
    ).toEqual([100, 100, 200, 1]);
    expect([1, 10, 99, 100].map((level) => equipment.getUpgradeByLevel(PLAIN_SWORD_ID, level))).toEqual([
      2, 15, 149, 100,
    ]);
    expect(equipment.getUpgradeByLevel(LAST_SWORD_ID, 200)).toBe(200);

    SystemInfo.useNewShardConfig = false;
    const { MaxShard } = ConfigLoad.EquipmentConfigData.getOne(LAST_SWORD_ID) ?? {};
    expect([10, 200].map((level) => equipment.getUpgradeByLevel(LAST_SWORD_ID, level))).toEqual([
      15,
      MaxShard,
    ]);
    expect(equipment.getMaxLevel(LAST_SWORD_ID)).toBe(200);
  });

  it.each([
    [PLAIN_SWORD_ID, 10, 14, false],
    [PLAIN_SWORD_ID, 10, 15, true],
    [PLAIN_SWORD_ID, 100, 104, false],
    [PLAIN_SWORD_ID, 100, 105, true],
    [LAST_SWORD_ID, 200, 9999, false],
    [LAST_SWORD_ID, 199, 9999, true],
  ])("raise item %i at level %i if there are %i: %s", (id, level, count, isEnough) => {
    expect(equipment.isGoodsCanUpgrade(createItem(id, level, count))).toBe(isEnough);
  });

  it("raise nothing if the player doesn't own the item", () => {
    expect(equipment.isGoodsCanUpgrade(undefined)).toBe(false);
    expect(equipment.isReachMaxLevel(undefined)).toBe(false);
  });
});

it("reports a change once, however many kinds of items there are", () => {
  const listener = vi.fn();
  Notifier.listen(GameEventType.GAME_DATA_GOODS, listener);
  serverRecord.EquipManager.Equips.add(PLAIN_SWORD_ID, createItem(PLAIN_SWORD_ID, 1, 0));
  sync();
  listener.mockClear();
  (serverRecord.EquipManager.Equips.get(PLAIN_SWORD_ID) as GameEntity.GameGoods).Count = 4;
  sync();
  expect(listener.mock.calls).toEqual([[]]);
});

it("calculates the bonus for owning an item", () => {
  const getBonus = (level: number, text: string) => equipment.calAddByLevel(level, text);
  expect(getBonus(1, "AttackProp:0.015,0.0749,0.005,0:1")).toEqual({ add: 0.0749, prop: "AttackProp" });
  expect(getBonus(100, "AttackProp:0.015,0.0749,0.005,0:1").add).toBeCloseTo(1.04341, 5);
  expect(getBonus(3, "HpProp:2,1,0.5,3").add).toBe((8 * 2 + 1) / 2);
  expect(getBonus(50, "HpProp:0.3")).toEqual({ add: 0.3, prop: "HpProp" });
  expect(equipment.getOwnAddById(PLAIN_SWORD_ID, 1).prop).toBe("AttackProp");

  const error = vi.spyOn(console, "error").mockReturnValue();
  expect(equipment.getOwnAddById(WING_ID, 1)).toEqual({ add: 0 });
  expect(error.mock.calls[0].join(" ")).toContain(`未找到 ${WING_ID} 的道具配置`);
  error.mockRestore();
});

describe("boxes with a choice", () => {
  const chooseItem = (index: number, itemId: number, sure = true) => {
    const [, param] = requestedWindows.at(-1) as [string, { callback(response: object): void }];
    param.callback({ index, itemId, sure });
  };

  it("open one after the other", () => {
    const done = vi.fn<(choices: BoxChoices) => void>();
    GameDataGoods.getOptionalBoxIdx(
      ["11011001:100", `${HAT_BOX_ID}:1`, { item: SOCK_BOX_ID }, { itemId: PLAIN_SWORD_ID }],
      done,
    );
    expect(requestedWindows).toMatchObject([
      ["select_reward_window", { boxCfg: { ID: HAT_BOX_ID }, showGet: true }],
    ]);
    chooseItem(2, 11180204);
    expect(requestedWindows[1]).toMatchObject(["select_reward_window", { boxCfg: { ID: SOCK_BOX_ID } }]);
    expect(done).not.toHaveBeenCalled();
    chooseItem(0, 77);
    expect(done.mock.calls).toEqual([[{ selectIdx: [2, 0], selectItemId: [11180204, 77] }]]);
  });

  it("aren't opened if the player cancels one of the choices", () => {
    const done = vi.fn();
    GameDataGoods.getOptionalBoxIdx([`${HAT_BOX_ID}:1`, `${SOCK_BOX_ID}:1`], done);
    chooseItem(0, 0, false);
    expect(requestedWindows.length).toBe(1);
    expect(done.mock.calls).toEqual([]);
    GameDataGoods.getOptionalBoxIdx(["11011001:100"], done);
    expect(requestedWindows.length).toBe(1);
    expect(done.mock.calls).toEqual([[{ selectIdx: [], selectItemId: [] }]]);
  });

  it("list their contents", () => {
    expect(GameDataGoods.getOptionBoxRewards(HAT_BOX_ID).slice(0, 2)).toEqual([11180202, 11180203]);
    expect(GameDataGoods.getOptionBoxRewards(PLAIN_SWORD_ID)).toEqual([]);
  });
});

it("knows the paths of an item's images", () => {
  const icons = [PLAIN_SWORD_ID, 11133011].map((id) => GameDataGoods.getItemIconPath(id));
  expect(icons).toEqual([`images/item/item_${PLAIN_SWORD_ID}`, "images/item/item_11133011"]);
  const frames = [LAST_SWORD_ID, 1].map((id) => GameDataGoods.getItemQualityPath(id));
  expect(frames).toEqual(["images/item/quality_7", "images/item/quality_1"]);
});
