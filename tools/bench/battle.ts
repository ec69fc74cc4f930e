import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";
import type { FightingPlayer } from "#scripts/battle/client/client_base";
import { ClientCallBack, createListener } from "#scripts/battle/client/client_callback";
import { MainLineFightField } from "#scripts/battle/field/main_line_fight_field";
import { GameEventManager } from "#scripts/battle/skill_script/game_event_manager";
import { createHero } from "#scripts/battle/unit/hero";
import { TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import { rebuildAccessors } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { addGloop } from "#server/game/bag";
import { createPlayer } from "#server/game/new_player";
import { Players } from "#server/game/players";
import { settle } from "#server/game/settle";
import { loadTablesFromFolder } from "#server/load_tables";
import { Store } from "#server/store";

const GLOOP_IDS = [19010001, 19010002, 19010003, 19010004, 19010005];
const MONSTER_IDS = Array.from({ length: 20 }, (_, i) => [21001001, 21001002, 21001003, 21002001][i % 4]);
const FRAME_MS = 1000 / 30;
const MINUTE_COUNT = 60;

const MIN_SPEED = 500;
/** Maximum number of megabytes that a fight may retain after an hour. */
const MAX_GROWTH_MEGABYTES = 2;

/**
 * Starts a fight of five gloops against waves of twenty monsters, which is more than the main line ever has.
 */
function startFight() {
  const tables = loadTablesFromFolder();
  const [first] = tables.FieldStateConfigData ?? [];
  const stage = {
    ...first,
    UnitIDs: MONSTER_IDS.join(";"),
    PosesX: MONSTER_IDS.map((_, i) => 10 + (i % 10) / 2).join(),
    HPPower: 200,
    ATKPower: 0.1,
  };
  const player = createPlayer(new Players(new Store()), 1);
  const { record } = player;
  for (const id of GLOOP_IDS.slice(1)) addGloop(record, id);
  record.AttackProp.Level = 200;
  record.HpProp.Level = 500;
  settle(player);
  (record as FightingPlayer)._auto_skill = true;
  rebuildAccessors({ ...tables, FieldStateConfigData: [stage] });
  ClientCallBack.client_recall = createListener({ CheckMd5: () => true });

  const time = new GameEventManager();
  const field = new MainLineFightField(7, time);
  field._fight_id = AppConst.MainFieldType;
  const heroes = GLOOP_IDS.map((id) => createHero(field, id, record));
  const [leader] = heroes;
  if (!leader) throw new Error(`gloop ${GLOOP_IDS[0]} could not enter the fight`);
  for (const hero of heroes) hero?.learnSelfSkill();
  field.createFieldController().initFieldController(stage.ID, leader);
  field.nextFight();

  return function play(milliseconds: number) {
    for (let passed = 0; passed < milliseconds; passed += FRAME_MS) {
      time._time_now += FRAME_MS;
      time.raiseExpireEvent(time._time_now);
      time.handleEvents();
      if (field._fight_result < 0) continue;
      // Repeat the wave. In the game, the server's response does this.
      field._fight_controller?.handleNotifyEndField(field._fight_result, stage.ID, stage.ID);
      field.nextFight();
    }
  };
}

setFlagsFromString("--expose_gc");
const collectGarbage = runInNewContext("gc") as () => void;
function measureUsedMegabytes() {
  collectGarbage();
  return process.memoryUsage().heapUsed / 1e6;
}

const play = startFight();
play(5 * TIME_ONE_MIN_MSEC);
const before = measureUsedMegabytes();
const speeds = Array.from({ length: MINUTE_COUNT }, () => {
  const start = performance.now();
  play(TIME_ONE_MIN_MSEC);
  return TIME_ONE_MIN_MSEC / (performance.now() - start);
});
const growth = measureUsedMegabytes() - before;
const speed = speeds.sort((a, b) => a - b)[MINUTE_COUNT >> 1];

const getCheckMark = (isGood: boolean) => (isGood ? "✓" : "✗");
console.log(
  `${getCheckMark(speed >= MIN_SPEED)} simulating a fight of 5 against 20: ${speed.toFixed(0)} times real time (at least ${MIN_SPEED})`,
);
console.log(
  `${getCheckMark(growth <= MAX_GROWTH_MEGABYTES)} memory growth in an hour of that fight: ${growth.toFixed(1)} MB (at most ${MAX_GROWTH_MEGABYTES})`,
);
