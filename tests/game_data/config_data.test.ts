import { describe, expect, it } from "vitest";
import { covertJson, vk_format } from "#scripts/client_core/modules/table_json";
import { ConfigArrayData, ConfigData } from "#scripts/game_data/tables/config_data";
import { GlobalConfigData } from "#scripts/game_data/tables/global_config_data";
import { ItemConfigData } from "#scripts/game_data/tables/item_config_data";

interface Row {
  ID: number;
  productId: string;
}

const rows: Row[] = [
  { ID: 10, productId: "silver" },
  { ID: 2, productId: "gold" },
  { ID: 1, productId: "amber" },
];

describe("a table file", () => {
  it("becomes one record per row, and short rows lack their last values", () => {
    expect(covertJson([["a", "b"], [1, 2], [3]])).toEqual([{ a: 1, b: 2 }, { a: 3 }]);
  });

  it.each([[[{ a: 1 }]], [{ i18n_s1: "images/x" }], [undefined]])("of another form is kept: %j", (table) => {
    expect(covertJson(table)).toBe(table);
  });
});

it("texts take their values by number, and keep placeholders without a value", () => {
  expect(vk_format("{1} of {0}, {0}, {2}", "$&", 3)).toBe("3 of $&, $&, {2}");
});

describe("ConfigData", () => {
  it("finds rows by number and by string, but no inherited properties", () => {
    const table = new ConfigData(rows);
    expect(table.getOne(10)).toBe(rows[0]);
    expect(table.getOne("10")).toBe(rows[0]);
    expect(table.getField(2, "productId")).toBe("gold");
    expect(table.getOne(3)).toBeUndefined();
    expect(table.getField(3, "ID")).toBeUndefined();
    expect(table.getOne("constructor")).toBeUndefined();
  });

  it("lists whole numbers in ascending order, and other keys and arrays in table order", () => {
    const table = new ConfigArrayData(rows);
    expect(Object.keys(table.getAll())).toEqual(["1", "2", "10"]);
    expect(table.getArray()).toEqual(rows);
    expect(Object.keys(new ConfigData(rows, "productId").getAll())).toEqual(["silver", "gold", "amber"]);
  });

  it("is empty when its table failed to load", () => {
    const table = new ConfigArrayData<Row>(undefined);
    expect(table.getOne(1)).toBeUndefined();
    expect(Object.keys(table.getAll())).toEqual([]);
    expect(table.getArray()).toEqual([]);
  });
});

it("settings are read as numbers and strings, with defaults", () => {
  const settings = new GlobalConfigData([
    { ID: 3, Value: "4:00", Desc: "" },
    { ID: 5, Value: "on", Desc: "" },
  ]);
  expect(settings.getInt(3)).toBe(4);
  expect(settings.getInt("5")).toBe(0);
  expect(settings.getInt(9)).toBe(0);
  expect(settings.getString(3)).toBe("4:00");
  expect(settings.getString(9)).toBe("");
  expect(settings.getField(9, "Value")).toBeUndefined();
});

it("items are listed by kind in table order", () => {
  const columns = ["ID", "itemType", "itemDetailType", "quality"];
  const items = new ItemConfigData(
    covertJson([
      columns,
      [7, 3, 2, 1],
      [9, 3, 1, 5],
      [8, 3, 1, 1],
      [3, 3, 4, 1],
      [6, 5, 0, 1],
      [5, 4, 0, 1],
      [4, 1, 1, 1],
    ]),
  );
  expect(items.getAllWeapon()).toEqual([9, 8]);
  expect(items.getAllArmor()).toEqual([7]);
  expect(items.getAllSill()).toEqual([6]);
  expect(items.getAllPartner()).toEqual([5]);
  expect(items.getItemType("9")).toBe(3);
  expect(items.getItemQuality(9)).toBe(5);
  expect(items.getItemInfo(1)).toBeUndefined();
  expect(items.getItemType(1)).toBe(null);
  expect(items.getItemQuality(1)).toBe(0);
});
