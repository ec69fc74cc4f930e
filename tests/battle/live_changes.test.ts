import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { ClientBase, type FightingPlayer, GameClientObj } from "#scripts/battle/client_base";
import { ClientCallBack } from "#scripts/battle/client_callback";
import { ClientCommand } from "#scripts/battle/client_command";
import { DataChange } from "#scripts/battle/data_change";
import "#scripts/battle/fight_commands";
import type { FightField } from "#scripts/battle/battle_types";
import { GameEventManager } from "#scripts/battle/game_event_manager";
import type { createHero } from "#scripts/battle/hero";
import { handleDirtys } from "#scripts/entity/watchers";
import { buildConfigLoad } from "#scripts/game_data/config_load";
import type { LoadedTables } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { settle } from "#server/game/upkeep";
import { loadTablesFromFolder } from "#server/load_tables";
import { ARTIFACT, fighter } from "./fighter";

const { MainFieldType, GuildBossType } = AppConst;

let player: ReturnType<typeof fighter>;
let record: FightingPlayer;

const command = (...words: unknown[]) => ClientCommand._console_cmds[words[0] as string](words);
const runningFight = () => record._fight_fields?.[MainFieldType] as FightField;

beforeAll(() => {
  // Its bonus counts in battle only: the player's own numbers are without it.
  const artifact = { ID: ARTIFACT, BattleAttributes: ["AttackProp:0.5", "HpProp:0.5"] };
  const tables = { ...loadTablesFromFolder(), ArtifactConfigData: [artifact] };
  buildConfigLoad(tables as unknown as LoadedTables);
  DataChange.InitRegister();
  DataChange.registerFightPropAllCallBacks();
});

beforeEach(() => {
  ClientBase.initEventManager(new GameEventManager());
  ClientCallBack.client_recall = () => undefined;
  player = fighter(50);
  record = player.record;
  handleDirtys(record);
  ClientBase.addclient(1, Object.assign(new GameClientObj(), { _player: record }));
  command("main_fight_multiple_roles");
  runningFight().nextFight();
});

it("upgrades in mid-fight make a gloop and its pets what they would be in a new fight", () => {
  const numbers = (unit: ReturnType<typeof createHero>) => {
    const pets = unit?._unit_controller?._partner_list ?? [];
    const attacks = [unit, ...pets.filter(Boolean)].map((each) => each?._props.AttackValue ?? 0);
    return [...attacks, unit?._props.HpProp ?? 0, unit?._props.Hp ?? 0].map(Math.round);
  };
  const before = numbers(runningFight()._fight_controller?._unit ?? undefined);
  for (const level of [100, 300, 301]) {
    for (const prop of [record.AttackProp, record.HpProp]) prop.Level = level;
    settle(player);
    handleDirtys(record);
  }
  const now = numbers(runningFight()._fight_controller?._unit ?? undefined);
  command("switch_fight", MainFieldType, 1, 1, 0);
  expect(now.length).toBe(5);
  expect(now[0]).toBeGreaterThan(before[0]);
  expect(now).toEqual(numbers(runningFight()._fight_controller?._unit ?? undefined));
});

it("a fight that the tables have no stage for leaves the one under way alone", () => {
  const complaint = vi.spyOn(console, "error").mockReturnValue();
  const field = runningFight();
  command("switch_fight", GuildBossType, 999);
  expect(complaint).toHaveBeenCalledOnce();
  complaint.mockRestore();
  expect([runningFight() === field, field._units.size > 0, record._cur_fight_id]).toEqual([
    true,
    true,
    MainFieldType,
  ]);
});
