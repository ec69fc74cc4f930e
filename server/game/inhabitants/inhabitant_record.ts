import { isBossStage } from "#scripts/battle/definitions/fight_const";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { GamePlayerProp } from "#scripts/entity/player_prop_records";
import { getPlayerProp } from "#scripts/entity/player_props";
import { getFightingPower } from "#scripts/game_data/rules/fighting_power";
import { AppConst } from "#scripts/protocol/app_const";
import { setLineup } from "../fights/lineups";
import { updateDerivedData as deriveSkills } from "../growth/skills";
import type { Players } from "../players";
import { refreshProperties } from "../properties";
import { loadedTables, tables } from "../tables";
import { type Loadout, parseNumbers } from "./loadout";
import { createSeededRandom, pickRandomWith, type RandomSource } from "./seeded_random";

/** First step of the robots' table at which inhabitants have wings. */
const FIRST_STEP_WITH_WINGS = 24;
/** First step of the robots' table at which inhabitants have a mount. */
const FIRST_STEP_WITH_MOUNT = 30;

const createItem = (ID: number, Level: number) =>
  Object.assign(new GameEntity.GameGoods(), { ID, Level, Count: 1 });

/** Basic data of an inhabitant, from which the record is generated. */
export interface Identity {
  id: number;
  name: string;
  power: number;
  /** Strength as a step of the robots' table. */
  step: number;
  guildId: number;
}

/** Generates the record of an inhabitant with these possessions and this strength. */
export function createRecord(identity: Identity, loadout: Loadout, players: Players): GamePlayer {
  const record = new GameEntity.GamePlayer();
  const random = createSeededRandom("record", identity.id);
  record.PlayerUid = identity.id;
  record.AccountUid = identity.id;
  record.ServerId = 1;
  record.UgcManager.serverOpenTime = players.openedAt;
  record.timeManger.CreateTime = Math.floor(players.openedAt / 1000);
  record.GuildManager.GuildId = identity.guildId;
  record.MineManager.Deep = loadout.MineDepth;
  record.GVGMgr.Energy = 100;

  equip(record, loadout);
  const leader = addGloops(record, loadout);
  addDecorations(record, leader, identity, random);
  deriveSkills(record);
  scaleToPower(record, loadout.Props, identity.power);
  record.MaxProgress = findStageId(identity.power);
  record.CurProgress = record.MaxProgress;
  return record;
}

function equip({ EquipManager, PartnerManager, SkillManager }: GamePlayer, loadout: Loadout) {
  for (const [id, level] of loadout.Equips.map(parseNumbers))
    EquipManager.Equips.add(id, createItem(id, level));
  const [weapon = 0, armor = 0] = loadout.Equips.map((text) => parseNumbers(text)[0]);
  Object.assign(EquipManager, { WeaponPos: weapon, ArmorPos: armor });
  for (const [slot, [id, level]] of loadout.Partners.map(parseNumbers).entries()) {
    PartnerManager.Partners.add(id, createItem(id, level));
    PartnerManager.BattleRecord.add(slot + 1, id);
  }
  for (const [slot, [id, level]] of loadout.Skills.map(parseNumbers).entries()) {
    SkillManager.Skills.add(id, createItem(id, level));
    SkillManager.WearSkillRecord.add(slot + 1, id);
  }
}

/** Adds the gloops. Returns the first one, which leads. */
function addGloops(record: GamePlayer, loadout: Loadout) {
  const lineup: number[] = [];
  for (const [ID, Level, Star, ArtifactId] of loadout.Gloops.map(parseNumbers)) {
    lineup.push(ID);
    record.GloopManager.add(ID, Object.assign(new GameEntity.GameGloop(), { ID, Level, Star, ArtifactId }));
    if (ArtifactId) record.ArtifactManager.Artifacts.add(ArtifactId, createItem(ArtifactId, 1));
  }
  setLineup(record, AppConst.MainFieldType, lineup);
  setLineup(record, AppConst.ArenaPVPType, lineup);
  setLineup(record, AppConst.WorldBossType, lineup);
  return lineup[0];
}

function addDecorations(record: GamePlayer, leader: number, { name, step }: Identity, random: RandomSource) {
  const { StringPropMgr, DecorateManager, GloopManager, WingsManager, MountMgr } = record;
  StringPropMgr.nick = name;
  StringPropMgr.gloop_image = String(pickRandomWith(random, GloopManager.keys()));
  const decorations = Object.values(tables.DecorationConfigData.getAll());
  const getDecorations = (type: number) => decorations.filter((row) => row.type === type && row.isShow);
  if (random() < 0.6) DecorateManager.UsingAvatar = pickRandomWith(random, getDecorations(1)).ID;
  if (random() < 0.4) DecorateManager.UsingTitle = pickRandomWith(random, getDecorations(2)).ID;

  const costume = (loadedTables.FashionConfigData ?? []).find((row) => row.HeroID === leader);
  const gloop = GloopManager.get(leader);
  if (costume && gloop && random() < 0.5) gloop.FashionId = costume.ID;
  if (step >= FIRST_STEP_WITH_WINGS) {
    const groups = new Set((loadedTables.WingsAttributeConfigData ?? []).map((row) => row.WingsGroupId));
    const wing = pickRandomWith(random, [...groups]);
    WingsManager.Wings.add(wing, createItem(wing, 1 + Math.floor(random() * 5)));
    WingsManager.GloopToWing.add(leader, wing);
    WingsManager.WingToGloop.add(wing, leader);
  }
  if (step < FIRST_STEP_WITH_MOUNT) return;
  const mounts = new Set((loadedTables.BaseMountConfigData ?? []).map((row) => row.BaseMountItemId));
  // Vary the mount tier between inhabitants, and don't let all of them ride the best mount.
  const tier = Math.min(mounts.size, 1 + Math.floor((step - FIRST_STEP_WITH_MOUNT) / 4 + 4 * random()));
  const mount = pickRandomWith(random, [...mounts].slice(0, tier));
  MountMgr.MountSkins.add(mount, createItem(mount, 1));
  Object.assign(MountMgr, { BattleMountId: mount, MountLevel: 1, MountTier: tier });
}

/** Sets the properties, and scales attack, health and recovery to match the given power. */
function scaleToPower(record: GamePlayer, props: readonly string[], power: number) {
  refreshProperties(record, []);
  const setProperty = (name: string, value: number) =>
    Object.assign(getPlayerProp(record, name) as GamePlayerProp, { BaseVal: value, Value: value });
  for (const [name, value] of props.map((text) => text.split(":"))) setProperty(name, Number(value));
  const factor = power / getFightingPower(record);
  for (const name of ["AttackProp", "HpProp", "RecoverProp"])
    setProperty(name, (getPlayerProp(record, name)?.Value ?? 0) * factor);
}

/**
 * Health of a boss that players can beat in time, per point of fighting power. Measured with real players.
 */
const BOSS_HEALTH_PER_POWER = 50;
/** Health of a boss, per unit of its stage's `HPPower`. */
const BOSS_HEALTH_FACTOR = 260;

const bossStages = tables.FieldStateData.findConfigsByType(AppConst.MainFieldType).filter(isBossStage);

/** Returns the stage on the main line that matches a fighting power. */
function findStageId(power: number) {
  const firstHarderStage = bossStages.findIndex(
    (stage) => stage.HPPower * BOSS_HEALTH_FACTOR > BOSS_HEALTH_PER_POWER * power,
  );
  // If no stage is too hard, the index is -1, which selects the last one.
  return (bossStages.at(firstHarderStage) ?? bossStages[0]).ID;
}
