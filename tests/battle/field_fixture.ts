import "#scripts/entity/game_entity";
import { ClientCallBack } from "#scripts/battle/client/client_callback";
import type * as battle from "#scripts/battle/definitions/battle_types";
import type { FightField } from "#scripts/battle/field/fight_field";
import { GameEventManager } from "#scripts/battle/skill_script/game_event_manager";
import { createHero } from "#scripts/battle/unit/hero";
import { GamePlayer } from "#scripts/entity/game_player";
import { GameGoods, LineupManager } from "#scripts/entity/roster_records";
import { rebuildAccessors } from "#scripts/game_data/config_load";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { loadTablesFromFolder } from "#server/load_tables";

type Stage = TableRow<"FieldStateConfigData">;

/** Small monsters. The first one has 4 attack and 20 health, the second one 5 and 16. */
export const MONSTER_IDS = [21001001, 21001002];
export const GLOOP_IDS = [19010001, 19010002, 19010003];

const gameTables = loadTablesFromFolder();

export const createStageRow = (ID: number, changes: Partial<Stage> = {}): Stage => ({
  ...(gameTables.FieldStateConfigData as Stage[])[0],
  ID,
  UnitIDs: MONSTER_IDS.join(";"),
  PosesX: "10,12",
  ZoneSkills: [],
  ATKPower: 1,
  HPPower: 1,
  NextID: ID + 1,
  IncomeId: ID + 1,
  ParentID: ID - 1,
  BossFieldID: 0,
  ...changes,
});

/** Loads the game's tables with only these stages. Each table in `tables` replaces the game's own. */
export function useStages(stages: Stage[], tables: LoadedTables = {}) {
  rebuildAccessors({ ...gameTables, ...tables, FieldStateConfigData: stages });
}

export function createPlayer(lineup: readonly number[], numbers = { attack: 10, hp: 100, speed: 2 }) {
  const player = new GamePlayer();
  player.PlayerUid = 7;
  player.AttackProp.BaseVal = numbers.attack;
  player.HpProp.BaseVal = numbers.hp;
  player.MoveSpeedProp.BaseVal = numbers.speed;
  player.AttackSpeedProp.BaseVal = 1;
  player.SkillCDProp.BaseVal = 1;
  player.BaseAttackProp.BaseVal = 1;

  const attack = new GameGoods();
  attack.ID = AppConst.PlayerNormalAttckId;
  attack.Level = 1;
  player.SkillManager.takeEffectSkills.add(Math.floor(attack.ID / 1000), attack);
  const positions = new LineupManager();
  for (const [position, gloop] of lineup.entries()) positions.GloopIds.add(position, gloop);
  player.LineupMgr.add(AppConst.MainFieldType, positions);
  return player;
}

/** The fight clock, and a log of all calls that a fight makes to its listeners. */
export class FightClock {
  readonly manager = new GameEventManager();
  /** Recorded calls, each with its name and arguments. For most, the first argument is the client ID. */
  readonly calls: [name: string, ...details: unknown[]][] = [];
  areTablesValid = true;

  constructor() {
    this.manager._time_now = 1000;
    ClientCallBack.client_recall = (name, ...details) => {
      this.calls.push([name, ...details]);
      return name === "CheckMd5" ? this.areTablesValid : undefined;
    };
  }

  get now() {
    return this.manager._time_now;
  }

  run(milliseconds: number, step = 100) {
    for (let passed = 0; passed < milliseconds; passed += step) {
      this.manager._time_now += step;
      this.manager.raiseExpireEvent(this.now);
      this.manager.handleEvents();
    }
  }

  /** Returns the details of all calls with this name since the last `takeCalls`. */
  takeCalls(name: string) {
    const messages = this.calls.filter(([called]) => called === name).map(([, ...details]) => details);
    this.calls.length = 0;
    return messages;
  }
}

/** Prepares a stage on a field, with the player's first gloop. The fight hasn't begun yet. */
export function prepareField<Field extends FightField>(field: Field, player: GamePlayer, stageId: number) {
  const gloop = player.LineupMgr.get(AppConst.MainFieldType)?.GloopIds.get(0) ?? 0;
  const hero = createHero(field, gloop, player) as battle.FightUnit;
  field.createFieldController().initFieldController(stageId, hero);
  return field;
}

/** Kills a unit, removes it from its field, and ends the fight if that decides it. */
export function killUnit(field: FightField, unit: battle.FightUnit) {
  unit.setHP(0);
  field.removeFightUnit(unit);
  field.checkFightEnd(unit);
}

export const getSideUnits = (field: FightField, corp: number) => [...field._corp_units[corp - 1].values()];
