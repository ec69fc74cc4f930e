import { afterEach, expect, it, vi } from "vitest";
import { assets } from "#engine/assets/assets";
import "#engine/widgets/all";
import { Const } from "#scripts/global/definitions/const2";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openResources } from "../../assets/resources/bundle";
import { diskFiles } from "../../tools/resources/disk_files";

afterEach(() => vi.unstubAllGlobals());

it("names are cut at the length given in the tables, once these have loaded", () => {
  const getLength = (value?: string) => {
    vi.stubGlobal("ConfigLoad", { GlobalConfigData: { getField: () => value } });
    return Const.NameLimitLength;
  };
  expect(getLength()).toBe(5);
  expect(getLength("long")).toBe(5);
  expect(getLength("12")).toBe(12);
  expect(getLength("8")).toBe(12);
});

it("a slot's key consists of its kind and number, and only some fights have music of their own", () => {
  expect(`${SystemTargetType.SKILL_POS}${3}`).toBe("SkillPos:3");
  expect(Const.Music[1001]).toBe("sounds/dungeon_boss");
  expect(Const.Music[2000]).toBeUndefined();
});

it("every layer and piece of a background has its file", async () => {
  await openResources(diskFiles);
  const resources = await assets.loadBundle("resources");
  const missing: string[] = [];
  const check = (path: string, type: "prefab" | "frame") => resources.find(path, type) ?? missing.push(path);
  for (const [skin, { bg, part }] of Object.entries(Const.BgSkinConfig)) {
    for (const [index, position] of bg.pos.entries()) {
      if (!position) continue;
      if (bg.type[index] === 1) check(`fight/bg/${skin}/bg${index}`, "prefab");
      else check(`${Const.BgSkinPath}${skin}/bg${index}`, "frame");
    }
    for (const [group, count] of part.count.entries()) {
      const positions = part.pos[group];
      if (Array.isArray(positions)) expect(positions).toHaveLength(count ?? 0);
      for (let i = 0; i < (count ?? 0); i++) check(`${Const.BgSkinPath}${skin}/part${group}_${i}`, "frame");
    }
  }
  expect(missing).toEqual([]);
  const layer = await assets.load("fight/bg/hell/bg2", "prefab");
  expect(layer.data).toMatchObject({ width: 1440, height: 560 });
});
