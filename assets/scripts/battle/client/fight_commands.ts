import { ChampionShipFightField } from "#scripts/battle/field/champion_ship_fight_field";
import { FightField } from "#scripts/battle/field/fight_field";
import { MainLineFightField } from "#scripts/battle/field/main_line_fight_field";
import { createHero, createSkill, learnSkillsInEffect } from "#scripts/battle/unit/hero";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { FIRST_STAGE_ID } from "#scripts/game_data/rules/new_player_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { ClientBase, type FightingPlayer, type GameClientObj, getCurrentField } from "./client_base";
import { notifyView } from "./client_callback";
import { ClientCommand, type CommandHandler } from "./client_command";
import { GameClient } from "./game_client";

const { MainFieldType, TournamentType, GuildBossType, DungeonTypes, CorpType } = AppConst;

/** Converts a token to a number. Missing, empty and 0 become the fallback. */
function toNumber(token: unknown, fallback: number) {
  return token ? Number(token) : fallback;
}

function findClient(clientId: unknown): { client?: GameClientObj; player?: FightingPlayer } {
  const client = ClientBase._clients[toNumber(clientId, 1)];
  return { client, player: client?._player };
}

/** Logs that a client has no player. Does nothing without a client. */
function logMissingPlayer(client: GameClientObj | undefined) {
  if (client) console.log("====================================no player.....");
}

/** Returns the IDs of the gloops in the main line-up by position, the leader first. */
function getMainLineup(player: FightingPlayer): number[] {
  return (player.LineupMgr.get(MainFieldType)?.GloopIds.values() ?? []).map(Number);
}

function closeFields(player: FightingPlayer) {
  const fields = player._fight_fields ?? {};
  player._fight_fields = {};
  for (const field of Object.values(fields)) field.closeField(0);
}

function getProgress(player: FightingPlayer) {
  return player.CurProgress || FIRST_STAGE_ID;
}

function setCurrentField(player: FightingPlayer, fightId: number, field: FightField) {
  field._fight_id = fightId;
  player._fight_fields ??= {};
  player._fight_fields[fightId] = field;
  player._cur_fight_id = fightId;
}

type FieldClass<F> = new (seed: number, events: typeof ClientBase._global_event_manager) => F;

function createField<F extends FightField>(Field: FieldClass<F>, player: FightingPlayer, fightId: number): F {
  const field = new Field(player.RandomSeed, ClientBase._global_event_manager);
  field._fight_id = fightId;
  return field;
}

/** Notifies the presentation, which starts the field once its scene is ready. */
function notifyPrepared(field: FightField, stageId: number) {
  notifyView("PrepareFight", field, stageId);
}

function findBattleGloopId(player: FightingPlayer) {
  return player.GloopManager.values().find((gloop) => gloop.isBattle === 1)?.ID;
}

function startMainFight([, clientId]: unknown[]) {
  const { client, player } = findClient(clientId);
  if (!client || !player) return logMissingPlayer(client);
  if (client._main_fight === MainFieldType) return 0;
  const gloopId = findBattleGloopId(player);
  if (!gloopId) return 0;
  closeFields(player);
  const field = createField(FightField, player, MainFieldType);
  client._main_fight = MainFieldType;
  const hero = createHero(field, gloopId, player);
  if (!hero) return 0;
  field.createFieldController().initFieldController(getProgress(player), hero);
  setCurrentField(player, MainFieldType, field);
  field.startFightField();
  return undefined;
}

function startMainLineupFight([, clientId]: unknown[]) {
  const { client, player } = findClient(clientId);
  if (!client || !player) return logMissingPlayer(client);
  const lineup = getMainLineup(player);
  if (!lineup[0]) return 0;
  closeFields(player);
  const field = createField(MainLineFightField, player, MainFieldType);
  client._main_fight = MainFieldType;
  field.initSubstituteUnitIds(lineup);
  const hero = createHero(field, lineup[0], player);
  if (!hero) return 0;
  const stageId = getProgress(player);
  field.createFieldController().initFieldController(stageId, hero);
  setCurrentField(player, MainFieldType, field);
  notifyPrepared(field, stageId);
  return undefined;
}

/**
 * Returns the first stage of a dungeon's level, or the player's current stage in the main line. For guild
 * bosses, `level` is the stage's ID. Undefined if the tables have no such stage.
 */
function findFirstStage(player: FightingPlayer, fightId: number, level: number): number | undefined {
  if (fightId === GuildBossType) return ConfigLoad.FieldStateData.getDataById(level)?.ID;
  const type = DungeonTypes[fightId as keyof typeof DungeonTypes];
  if (type === undefined) return getProgress(player);
  return ConfigLoad.FieldStateData.findConfigsByLevelType(level, type)[0]?.ID;
}

function switchFight([, fight, fightLevel, clientId, multiRole]: unknown[]) {
  const fightId = toNumber(fight, MainFieldType);
  const level = toNumber(fightLevel, 1);
  const { player } = findClient(clientId);
  if (!player) return undefined;
  const isMulti = multiRole === undefined || multiRole === null ? 1 : Number(multiRole);
  if (fightId === MainFieldType && isMulti === 1)
    return startMainLineupFight(["main_fight_multiple_roles", clientId]);
  const [gloopId] = getMainLineup(player);
  if (!gloopId) return 0;
  // Keep the current fight if the tables have no stage for this level.
  const stageId = findFirstStage(player, fightId, level);
  if (stageId === undefined) {
    console.error("关卡配置没有!!!", player.DungeonMgr?.Records);
    return undefined;
  }
  closeFields(player);
  const field = createField(FightField, player, fightId);
  field._fight_level = level;
  const hero = createHero(field, gloopId, player);
  if (!hero) return 0;
  field.createFieldController().initFieldController(stageId, hero);
  setCurrentField(player, fightId, field);
  notifyPrepared(field, stageId);
  return undefined;
}

function startChampionFight([, clientId, lineup]: unknown[]) {
  const { client, player } = findClient(clientId);
  if (!client || !player) return logMissingPlayer(client);
  const [gloopId, ...others] = String(lineup || FIRST_GLOOP_ID)
    .split(",")
    .map(Number);
  if (gloopId === -1) return 0;
  closeFields(player);
  const field = createField(ChampionShipFightField, player, TournamentType);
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
  setCurrentField(player, TournamentType, field);
  notifyPrepared(field, stageId);
  return undefined;
}

/** Ends the current fight as won and enters the stage. */
function goToStage(clientId: unknown, fightId: number, stageId: number) {
  const controller = findClient(clientId).player?._fight_fields?.[fightId]?._fight_controller;
  const stage = ConfigLoad.FieldStateData.getDataById(stageId);
  if (controller && stage) controller.handleNotifyEndField(CorpType.Self, stage.ParentID, stageId);
}

function requestBossFight([, clientId]: unknown[]) {
  const { client, player } = findClient(clientId);
  if (!client || !player) return undefined;
  const stage = getCurrentField(player)?._fight_controller?.getFieldStateData();
  if (!client._main_fight || !stage) return 0;
  if (stage.BossFieldID > 0 && player.CurProgressLoop === 1)
    send(client, ClientProtocols.FightEnterBossFight.protoId, [0, player.CurProgress]);
  return undefined;
}

function send({ _client_id: clientId }: GameClientObj, messageId: number, fields: unknown[]) {
  GameClient.sendData(clientId, messageId, fields);
}

/** Creates a command that requests a fight simulated by the server. The response contains its replay. */
const createServerFightHandler =
  (messageId: number): CommandHandler =>
  ([, clientId]) => {
    const { client } = findClient(clientId);
    if (client) send(client, messageId, []);
  };

function requestArenaFight([, clientId]: unknown[]) {
  const { client, player } = findClient(clientId);
  if (!client || !player) return console.log("arena_pvp Error, not find player", clientId);
  const opponents = player.ArenaInfo?.CurrChallengeList;
  const key = opponents?.keys().find((id) => Number(id) && opponents.get(id));
  console.log("arena_pvp send msg ", key);
  if (Number(key)) send(client, ClientProtocols.ArenaChallenge.protoId, [Number(key)]);
}

function getFightSnapshot([, clientId]: unknown[]) {
  const field = getCurrentField(findClient(clientId).player);
  if (!field) return undefined;
  const eventHandlers: Record<string, number> = {};
  for (const [key, handlers] of field._event_manager._event_handlers) eventHandlers[key] = handlers.length;
  return { eventHandlers };
}

/** Starts a main-line fight with two fixed skills, and with two fixed pets if the player owns them. */
function startTestFight([, clientId]: unknown[]) {
  const { client, player } = findClient(clientId);
  if (!client || !player) return logMissingPlayer(client);
  const gloopId = client._main_fight === MainFieldType ? undefined : findBattleGloopId(player);
  if (!gloopId) return 0;
  const field = createField(FightField, player, MainFieldType);
  client._main_fight = MainFieldType;
  player._auto_skill = true;
  const hero = field.createFightUnit(field.createUnitController(), gloopId, CorpType.Self, player);
  if (!hero) return 0;
  hero.addPartnerUnit();
  for (const [slot, partnerId] of [11041001, 11041013].entries())
    if (player.PartnerManager.Partners.get(partnerId)) hero.addOnePartnerUnit(slot + 1, partnerId);
  hero.learnSkill(-1, createSkill(913091001, 1), 0);
  hero.learnSkill(-1, createSkill(913092001, 1), 0, hero.isInitSkill(913092001));
  field.createFieldController().initFieldController(getProgress(player), hero);
  setCurrentField(player, MainFieldType, field);
  field.startFightField();
  return undefined;
}

/** Unit ID of the leader, which is the first unit that a field creates. */
const LEADER_UNIT_ID = 1;

function learnTestSkill([, clientId, skillId, groupId]: unknown[]) {
  const { client, player } = findClient(clientId);
  if (!player) return logMissingPlayer(client);
  const skill = createSkill(Number(skillId), 1, toNumber(groupId, Math.floor(Number(skillId) / 1000)));
  getCurrentField(player)?.getFightUnit(LEADER_UNIT_ID)?.learnSkill(-1, skill, 0);
}

function removeTestSkill([, clientId, skillId]: unknown[]) {
  const { client, player } = findClient(clientId);
  if (!player) return logMissingPlayer(client);
  const unit = getCurrentField(player)?.getFightUnit(LEADER_UNIT_ID);
  const skill = unit?.findSkill(Number(skillId));
  if (skill) unit?.removeSkill(skill._skill_index);
}

Object.assign(ClientCommand._console_cmds, {
  main_fight: startMainFight,
  main_fight_multiple_roles: startMainLineupFight,
  switch_fight: switchFight,
  champion_fight: startChampionFight,
  champion_next_fight: ([, stageId, clientId]) => goToStage(clientId, TournamentType, toNumber(stageId, 0)),
  dungeon_next_fight: ([, dungeonId, stageId, clientId]) =>
    goToStage(clientId, toNumber(dungeonId, AppConst.DungeonTypeBossRushId), toNumber(stageId, 0)),
  boss_fight: requestBossFight,
  stop_fight: ([, clientId]) => {
    const { client, player } = findClient(clientId);
    if (player) closeFields(player);
    if (client) client._main_fight = undefined;
  },
  arena_pvp: requestArenaFight,
  fight_snapshot: getFightSnapshot,
  test_fight: startTestFight,
  test_learn_skill: learnTestSkill,
  test_remove_skill: removeTestSkill,
} satisfies Record<string, CommandHandler>);

ClientCommand._registrations.push(() => {
  const register = (name: string, messageId: number) =>
    ClientCommand.register(name, messageId, createServerFightHandler(messageId));
  register("lamp_fight", ClientProtocols.LampFightResult.protoId);
  register("world_boss_fight", ClientProtocols.WorldBossFightResult.protoId);
  register("champion_fight1", ClientProtocols.ChanmpionFightResult.protoId);
});
