import type { GamePlayer } from "#scripts/entity/game_player";
import { getPlayerProp } from "#scripts/entity/player_props";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import { AppConst } from "#scripts/protocol/app_const";
import { FIRST_DEVELOPER_ITEM_ID } from "#server/game/draws/draws";
import { dungeons, gloopBook, loadedTables, shardRules, tables } from "#server/game/tables";
import { countWonLevels, LEVEL_COUNT } from "./fights";

interface LeveledItems {
  values(): readonly { Level?: number }[];
}
const sum = (numbers: readonly number[]) => numbers.reduce((total, each) => total + each, 0);
const sumLevels = (items: LeveledItems) => sum(items.values().map(({ Level = 0 }) => Level));
const sumCounts = (map: { values(): readonly unknown[] }) => sum(map.values().map(Number));
const createPropReader = (name: string) => (record: GamePlayer) => getPlayerProp(record, name)?.Level ?? 0;
const createDungeonReader = (id: number) => (record: GamePlayer) => record.DungeonMgr.Records.get(id) ?? 0;

/** Everything that can grow, with a function that returns its progress. */
export const growths: Record<string, (record: GamePlayer) => number> = {
  "main line": ({ MaxProgress }) => countWonLevels(MaxProgress),
  "main quest": (record) =>
    (record.GameSimpleTaskManager.values().find(({ ID }) => tables.TaskConfigData.isMainTask(ID))?.ID ?? 0) %
    1000,
  attack: createPropReader("AttackProp"),
  health: createPropReader("HpProp"),
  recovery: createPropReader("RecoverProp"),
  "attack speed": createPropReader("AttackSpeedProp"),
  // Add up these properties, because each opens when the one before it is nearly complete.
  "crit and more shots": (record) =>
    sum(["CritProp", "DoubleShotsProp", "TripleShotsProp"].map((name) => createPropReader(name)(record))),
  "crit damage": createPropReader("CritDmgProp"),
  "boss rush": createDungeonReader(AppConst.DungeonTypeBossRushId),
  "coin cave": createDungeonReader(AppConst.DungeonTypeCoinId),
  "relic village": createDungeonReader(AppConst.DungeonTypeRemainsId),
  lamp: createDungeonReader(AppConst.DungeonTypeLampId),
  journey: ({ DungeonMgr: { Records, MaxRecords } }) =>
    Math.max(MaxRecords.get(AppConst.WestJourneyId) ?? 0, (Records.get(AppConst.WestJourneyId) ?? 1) - 1),
  "mount trial": createDungeonReader(AppConst.DungeonMountId),
  gear: ({ EquipManager }) => sumLevels(EquipManager.Equips),
  books: ({ SkillManager }) => sumLevels(SkillManager.Skills),
  pets: ({ PartnerManager }) => sumLevels(PartnerManager.Partners),
  "summon levels": ({ DrawManager }) => sum(DrawManager.values().map(({ level }) => level)),
  "hero levels": ({ GloopManager }) => sumLevels(GloopManager),
  "hero stars": ({ GloopManager }) => sum(GloopManager.values().map(({ Star }) => Star)),
  talents: ({ MasteryManager }) => sumCounts(MasteryManager.NodeStageMap),
  "guild science": ({ GuildTechManager }) => sumCounts(GuildTechManager.NodeStageMap),
  research: ({ ResearchManager }) => sum(ResearchManager.UnlockedNodes.values().map(({ Stage }) => Stage)),
  relics: ({ RemainsManager }) => RemainsManager.Remains.size,
  "relic levels": ({ RemainsManager }) => sumLevels(RemainsManager.Remains),
  wings: ({ WingsManager }) => sumLevels(WingsManager.Wings),
  "senior wings": ({ WingsManager }) => sumLevels(WingsManager.SeniorWings),
  mounts: ({ MountMgr }) => 10 * Math.max(0, MountMgr.MountTier - 1) + MountMgr.MountLevel,
  "senior mounts": ({ MountMgr }) => sumLevels(MountMgr.MountSkins),
  // Only the best ring of each kind counts.
  rings: ({ ArtifactManager: { Artifacts } }) => {
    const best = new Map<number, number>();
    for (const { ID, Count } of Artifacts.values()) {
      const { GroupId = 0, StarLevel = 0 } = tables.ArtifactConfigData.getOne(ID) ?? {};
      if (Count > 0) best.set(GroupId, Math.max(StarLevel, best.get(GroupId) ?? 0));
    }
    return sum([...best.values()]);
  },
  "ring awakening": ({ ArtifactManager: { AwakenArtifacts } }) =>
    sum(
      AwakenArtifacts.values().map(
        ({ ArtifactID }) => 1 + (tables.ArtifactAwakeConfigData.getField(ArtifactID, "AwakeLevel") ?? 0),
      ),
    ),
  pacts: ({ ContractMgr }) => sum(ContractMgr.values().map(({ Count }) => Count)),
  handbook: ({ CollectionMgr: { EquipUnits, SkillUnits, PartnerUnits, WingUnits, GloopUnits } }) =>
    sum([
      ...[EquipUnits, SkillUnits, PartnerUnits, WingUnits].flatMap((units) =>
        units.values().map(({ UnitLevel }) => UnitLevel),
      ),
      ...GloopUnits.values().map(({ CurLevel }) => CurLevel),
    ]),
  costumes: ({ FashionMgr }) => FashionMgr.Fashions.size,
  decorations: ({ DecorateManager }) => DecorateManager.Stats.size,
  "mine depth": ({ MineManager }) => MineManager.Deep,
  "hero pools": ({ GameGloopDrawManager }) =>
    sum(GameGloopDrawManager.values().map(({ resetCount, DrawCnt }) => 1000 * resetCount + DrawCnt)),
  "land experience": ({ BagManager }) => BagManager.get(11022036)?.Count ?? 0,
  power: (record) => Math.round(getFightingPower(record)),
};

export const measureGrowth = (record: GamePlayer) =>
  Object.fromEntries(Object.entries(growths).map(([name, getProgress]) => [name, getProgress(record)]));

const sumMaxPropLevels = (...names: string[]) =>
  sum(names.map((name) => tables.MainPlayerData.getPropMaxLevel(name)));
const getMaxDungeonLevel = (id: number) => dungeons.getField(id, "MaxLevel") ?? 0;
const sumMaxItemLevels = (items: readonly number[]) =>
  sum(
    items
      .filter((id) => id < FIRST_DEVELOPER_ITEM_ID)
      .flatMap((id) => tables.ItemConfigData.getItemInfo(id) ?? [])
      .map((row) => shardRules.getMaxLevel(row)),
  );
const sumStageCounts = (rows: readonly { StageCount: number }[] = []) =>
  sum(rows.map(({ StageCount }) => StageCount));
/** The version of the talents that players of the first servers have. */
export const talents = (loadedTables.ProficiencyConfigData ?? []).filter(
  ({ serverType }) => serverType === 1,
);
const heroes = Object.values(gloopBook.getAll());
const getMaxStar = (quality: string) => tables.GloopPromoteConfigData.getMaxStar(quality);

/** Maximum of each growth that has one. */
export const growthLimits: Record<string, number> = {
  // Leave out the last boss, which can't be passed.
  "main line": LEVEL_COUNT - 1,
  "attack speed": sumMaxPropLevels("AttackSpeedProp"),
  "crit and more shots": sumMaxPropLevels("CritProp", "DoubleShotsProp", "TripleShotsProp"),
  "crit damage": sumMaxPropLevels("CritDmgProp"),
  "boss rush": getMaxDungeonLevel(AppConst.DungeonTypeBossRushId),
  "coin cave": getMaxDungeonLevel(AppConst.DungeonTypeCoinId),
  "relic village": getMaxDungeonLevel(AppConst.DungeonTypeRemainsId),
  // Leave out the last health bar, which doesn't count.
  lamp: getMaxDungeonLevel(AppConst.DungeonTypeLampId) - 1,
  journey: getMaxDungeonLevel(AppConst.WestJourneyId),
  "mount trial": getMaxDungeonLevel(AppConst.DungeonMountId),
  gear: sumMaxItemLevels([...tables.ItemConfigData.getAllWeapon(), ...tables.ItemConfigData.getAllArmor()]),
  books: sumMaxItemLevels(tables.ItemConfigData.getAllSill()),
  pets: sumMaxItemLevels(tables.ItemConfigData.getAllPartner()),
  "summon levels": loadedTables.DrawCardConfigData?.length ?? 0,
  "hero levels": sum(
    heroes.map(
      ({ quality, maxLevel }) =>
        tables.GloopPromoteConfigData.getMaxLevel(quality, getMaxStar(quality)) ?? maxLevel,
    ),
  ),
  "hero stars": sum(heroes.map(({ quality }) => getMaxStar(quality))),
  talents: sumStageCounts(talents),
  "guild science": sumStageCounts(loadedTables.GuildScieneConfigData),
  research: sumStageCounts(loadedTables.ResearchConfigData),
  relics: loadedTables.RemainsDrawData?.length ?? 0,
  "relic levels":
    ((loadedTables.RemainsUPData?.length ?? 0) * (loadedTables.RemainsConfigData?.length ?? 0)) /
    new Set(loadedTables.RemainsConfigData?.map(({ MainType }) => MainType)).size,
  wings: (loadedTables.WingsAttributeConfigData ?? []).filter(
    ({ WingsLevel, isHide }) => WingsLevel > 0 && !isHide,
  ).length,
  "senior wings": loadedTables.SeniorWingConfigData?.length ?? 0,
  mounts: loadedTables.BaseMountConfigData?.length ?? 0,
  "senior mounts": loadedTables.SeniorMountConfigData?.length ?? 0,
  "ring awakening": loadedTables.ArtifactAwakeConfigData?.length ?? 0,
  handbook:
    sum((loadedTables.CollectionConfigData ?? []).map(({ maxLevel }) => maxLevel)) +
    sum((loadedTables.FettersConfigData ?? []).map(({ MaxLevel }) => MaxLevel)),
};
