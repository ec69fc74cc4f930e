import { ChampionShipFightField } from "#scripts/battle/field/champion_ship_fight_field";
import { FightField } from "#scripts/battle/field/fight_field";
import { MainLineFightField } from "#scripts/battle/field/main_line_fight_field";
import { createHero, createSkill, learnSkillsInEffect } from "#scripts/battle/unit/hero";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { FIRST_GLOOP } from "#scripts/game_data/rules/first_gloop";
import { FIRST_STAGE } from "#scripts/game_data/rules/new_player_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { ClientBase, currentField, type FightingPlayer, type GameClientObj } from "./client_base";
import { notifyView } from "./client_callback";
import { ClientCommand, type CommandHandler } from "./client_command";
import { GameClient } from "./game_client";

const { MainFieldType, TournamentType, GuildBossType, DungeonTypes, CorpType } = AppConst;

/** Converts a token to a number. Missing, empty and 0 become the fallback. */
function number(token: unknown, fallback: number) {
  return token ? Number(token) : fallback;
}

function playerOf(clientId: unknown): { client?: GameClientObj; player?: FightingPlayer } {
  const client = ClientBase._clients[number(clientId, 1)];
  return { client, player: client?._player };
}

/** Logs that a client has no player. Does nothing without a client. */
function logMissingPlayer(client: GameClientObj | undefined) {
  if (client) console.log("====================================no player.....");
}

/** Returns the gloops of the main line-up by position, the leader first. */
function mainLineup(player: FightingPlayer): number[] {
  return (player.LineupMgr.get(MainFieldType)?.GloopIds.values() ?? []).map(Number);
}

function closeFields(player: FightingPlayer) {
  const fields = player._fight_fields ?? {};
  player._fight_fields = {};
  for (const field of Object.values(fields)) field.closeField(0);
}

function progressOf(player: FightingPlayer) {
  return player.CurProgress || FIRST_STAGE;
}

function enter(player: FightingPlayer, fightId: number, field: FightField) {
  field._fight_id = fightId;
  player._fight_fields ??= {};
  player._fight_fields[fightId] = field;
  player._cur_fight_id = fightId;
}

type FieldClass<F> = new (seed: number, events: typeof ClientBase._global_event_manager) => F;

function newField<F extends FightField>(Field: FieldClass<F>, player: FightingPlayer, fightId: number): F {
  const field = new Field(player.RandomSeed, ClientBase._global_event_manager);
  field._fight_id = fightId;
  return field;
}

/** Notifies the presentation, which starts the field once its scene is ready. */
function prepare(field: FightField, stageId: number) {
  notifyView("PrepareFight", field, stageId);
}

function battleGloop(player: FightingPlayer) {
  return player.GloopManager.values().find((gloop) => gloop.isBattle === 1)?.ID;
}

function mainFight([, clientId]: unknown[]) {
  const { client, player } = playerOf(clientId);
  if (!client || !player) return logMissingPlayer(client);
  if (client._main_fight === MainFieldType) return 0;
  const gloopId = battleGloop(player);
  if (!gloopId) return 0;
  closeFields(player);
  const field = newField(FightField, player, MainFieldType);
  client._main_fight = MainFieldType;
  const hero = createHero(field, gloopId, player);
  if (!hero) return 0;
  field.createFieldController().initFieldController(progressOf(player), hero);
  enter(player, MainFieldType, field);
  field.startFightField();
  return undefined;
}

function mainFightMultipleRoles([, clientId]: unknown[]) {
  const { client, player } = playerOf(clientId);
  if (!client || !player) return logMissingPlayer(client);
  const lineup = mainLineup(player);
  if (!lineup[0]) return 0;
  closeFields(player);
  const field = newField(MainLineFightField, player, MainFieldType);
  client._main_fight = MainFieldType;
  field.initSubstituteUnitIds(lineup);
  const hero = createHero(field, lineup[0], player);
  if (!hero) return 0;
  const stageId = progressOf(player);
  field.createFieldController().initFieldController(stageId, hero);
  enter(player, MainFieldType, field);
  prepare(field, stageId);
  return undefined;
}

/** Returns the first stage of a kind of fight at this level; undefined if the tables have none. */
function firstStage(player: FightingPlayer, fightId: number, level: number): number | undefined {
  if (fightId === GuildBossType) return ConfigLoad.FieldStateData.getDataById(level)?.ID;
  const type = DungeonTypes[fightId as keyof typeof DungeonTypes];
  if (type === undefined) return progressOf(player);
  return ConfigLoad.FieldStateData.findConfigsByLevelType(level, type)[0]?.ID;
}

function switchFight([, fight, fightLevel, clientId, multiRole]: unknown[]) {
  const fightId = number(fight, MainFieldType);
  const level = number(fightLevel, 1);
  const { player } = playerOf(clientId);
  if (!player) return undefined;
  const isMulti = multiRole === undefined || multiRole === null ? 1 : Number(multiRole);
  if (fightId === MainFieldType && isMulti === 1)
    return mainFightMultipleRoles(["main_fight_multiple_roles", clientId]);
  const [gloopId] = mainLineup(player);
  if (!gloopId) return 0;
  // Keep the current fight if the tables have no stage for this level.
  const stageId = firstStage(player, fightId, level);
  if (stageId === undefined) {
    console.error("关卡配置没有!!!", player.DungeonMgr?.Records);
    return undefined;
  }
  closeFields(player);
  const field = newField(FightField, player, fightId);
  field._fight_level = level;
  const hero = createHero(field, gloopId, player);
  if (!hero) return 0;
  field.createFieldController().initFieldController(stageId, hero);
  enter(player, fightId, field);
  prepare(field, stageId);
  return undefined;
}

function championFight([, clientId, lineup]: unknown[]) {
  const { client, player } = playerOf(clientId);
  if (!client || !player) return logMissingPlayer(client);
  const [gloopId, ...others] = String(lineup || FIRST_GLOOP)
    .split(",")
    .map(Number);
  if (gloopId === -1) return 0;
  closeFields(player);
  const field = newField(ChampionShipFightField, player, TournamentType);
  client._main_fight = TournamentType;
  field.initSubstituteUnitIds(others);
  const hero = field.createFightUnit(field.createUnitController(), gloopId, CorpType.Self, player);
  if (!hero) return 0;
  hero.addPartnerUnit();
  hero.learnSelfSkill();
  learnSkillsInEffect(hero, player, hero.getBlopSelfSkill(hero.getPlayerBattleBlopId(player)));
  hero.learnWingSkill();
  hero.learnSeniorWingSkill();
  hero.learnMountSkill();
  const stageId = field.getFirstZoneId(player.ChampionMgr?.Score || 0);
  field.createFieldController().initFieldController(stageId, hero);
  enter(player, TournamentType, field);
  prepare(field, stageId);
  return undefined;
}

/** Ends the current fight as won and enters the stage. */
function nextFight(clientId: unknown, fightId: number, stageId: number) {
  const controller = playerOf(clientId).player?._fight_fields?.[fightId]?._fight_controller;
  const stage = ConfigLoad.FieldStateData.getDataById(stageId);
  if (controller && stage) controller.handleNotifyEndField(CorpType.Self, stage.ParentID, stageId);
}

function bossFight([, clientId]: unknown[]) {
  const { client, player } = playerOf(clientId);
  if (!client || !player) return undefined;
  const stage = currentField(player)?._fight_controller?.getFieldStateData();
  if (!client._main_fight || !stage) return 0;
  if (stage.BossFieldID > 0 && player.CurProgressLoop === 1)
    send(client, ClientProtocols.FightEnterBossFight.protoId, [0, player.CurProgress]);
  return undefined;
}

function send({ _client_id: clientId }: GameClientObj, messageId: number, fields: unknown[]) {
  GameClient.sendData(clientId, messageId, fields);
}

/** Creates a command that requests a fight simulated by the server. The response contains its replay. */
const serverFight =
  (messageId: number): CommandHandler =>
  ([, clientId]) => {
    const { client } = playerOf(clientId);
    if (client) send(client, messageId, []);
  };

function arenaPvp([, clientId]: unknown[]) {
  const { client, player } = playerOf(clientId);
  if (!client || !player) return console.log("arena_pvp Error, not find player", clientId);
  const list = player.ArenaInfo?.CurrChallengeList;
  const key = list?.keys().find((id) => Number(id) && list.get(id));
  console.log("arena_pvp send msg ", key);
  if (Number(key)) send(client, ClientProtocols.ArenaChallenge.protoId, [Number(key)]);
}

function fightSnapshot([, clientId]: unknown[]) {
  const field = currentField(playerOf(clientId).player);
  if (!field) return undefined;
  const eventHandlers: Record<string, number> = {};
  for (const [key, handlers] of field._event_manager._event_handlers) eventHandlers[key] = handlers.length;
  return { eventHandlers };
}

/** Starts a main-line fight with two fixed skills, and with two fixed pets if the player owns them. */
function testFight([, clientId]: unknown[]) {
  const { client, player } = playerOf(clientId);
  if (!client || !player) return logMissingPlayer(client);
  const gloopId = client._main_fight === MainFieldType ? undefined : battleGloop(player);
  if (!gloopId) return 0;
  const field = newField(FightField, player, MainFieldType);
  client._main_fight = MainFieldType;
  player._auto_skill = true;
  const hero = field.createFightUnit(field.createUnitController(), gloopId, CorpType.Self, player);
  if (!hero) return 0;
  hero.addPartnerUnit();
  for (const [slot, partnerId] of [11041001, 11041013].entries())
    if (player.PartnerManager.Partners.get(partnerId)) hero.addOnePartnerUnit(slot + 1, partnerId);
  hero.learnSkill(-1, createSkill(913091001, 1), 0);
  hero.learnSkill(-1, createSkill(913092001, 1), 0, hero.isInitSkill(913092001));
  field.createFieldController().initFieldController(progressOf(player), hero);
  enter(player, MainFieldType, field);
  field.startFightField();
  return undefined;
}

/** Unit ID of the leader, which is the first unit that a field creates. */
const LEADER_ID = 1;

function testLearnSkill([, clientId, skillId, groupId]: unknown[]) {
  const { client, player } = playerOf(clientId);
  if (!player) return logMissingPlayer(client);
  const skill = createSkill(Number(skillId), 1, number(groupId, Math.floor(Number(skillId) / 1000)));
  currentField(player)?.getFightUnit(LEADER_ID)?.learnSkill(-1, skill, 0);
}

function testRemoveSkill([, clientId, skillId]: unknown[]) {
  const { client, player } = playerOf(clientId);
  if (!player) return logMissingPlayer(client);
  const unit = currentField(player)?.getFightUnit(LEADER_ID);
  const skill = unit?.findSkill(Number(skillId));
  if (skill) unit?.removeSkill(skill._skill_index);
}

Object.assign(ClientCommand._console_cmds, {
  main_fight: mainFight,
  main_fight_multiple_roles: mainFightMultipleRoles,
  switch_fight: switchFight,
  champion_fight: championFight,
  champion_next_fight: ([, stageId, clientId]) => nextFight(clientId, TournamentType, number(stageId, 0)),
  dungeon_next_fight: ([, dungeonId, stageId, clientId]) =>
    nextFight(clientId, number(dungeonId, AppConst.DungeonTypeBossRushId), number(stageId, 0)),
  boss_fight: bossFight,
  stop_fight: ([, clientId]) => {
    const { client, player } = playerOf(clientId);
    if (player) closeFields(player);
    if (client) client._main_fight = undefined;
  },
  arena_pvp: arenaPvp,
  fight_snapshot: fightSnapshot,
  test_fight: testFight,
  test_learn_skill: testLearnSkill,
  test_remove_skill: testRemoveSkill,
} satisfies Record<string, CommandHandler>);

ClientCommand._registrations.push(() => {
  const register = (name: string, messageId: number) =>
    ClientCommand.register(name, messageId, serverFight(messageId));
  register("lamp_fight", ClientProtocols.LampFightResult.protoId);
  register("world_boss_fight", ClientProtocols.WorldBossFightResult.protoId);
  register("champion_fight1", ClientProtocols.ChanmpionFightResult.protoId);
});
