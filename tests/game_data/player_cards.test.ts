import { setImmediate } from "node:timers/promises";
import { beforeEach, expect, it } from "vitest";
import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataSocial, socialScene } from "#scripts/game_data/gamedata_social";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";
import { socket } from "../protocol/scripted_socket";
import { clock, publishTables } from "./feature_managers";

publishTables();

beforeEach(() => {
  GameDataSocial.socialData = {};
  socket.takeRequests();
});

const requestCard = (playerId: number, scene = socialScene.chat) =>
  GameDataSocial.getUserInfoById({ playerId, scene });
const takeRequests = () => socket.takeRequests().map(({ values }) => values);
const respond = (id: number, fp = 0) =>
  socket.respond("DisplayCardInfo", { Code: 0, Data: { 0: id, 5: fp } });

it("keeps a card for five minutes, for all its readers", async () => {
  const first = requestCard(7);
  expect(takeRequests()).toEqual([[7, socialScene.chat]]);
  respond(7, 100);
  (await first).Fp = 1;
  clock.advance(299_000);
  // Each reader gets a copy, so that its changes don't affect the others.
  expect((await requestCard(7, socialScene.guild)).Fp).toBe(100);
  expect(takeRequests()).toEqual([]);
  clock.advance(1000);
  const next = requestCard(7, socialScene.guild);
  expect(takeRequests()).toEqual([[7, socialScene.guild]]);
  respond(7, 200);
  expect((await next).Fp).toBe(200);
});

it("returns the right card to each of two simultaneous requests", async () => {
  const cards = [requestCard(7), requestCard(8)];
  respond(7);
  respond(8);
  expect((await Promise.all(cards)).map(({ PlayerUid }) => PlayerUid)).toEqual([7, 8]);
  expect(GameDataSocial.dealUserData(GameDataSocial.socialData[8]?.userData ?? {}).PlayerUid).toBe(8);
});

it("requests a card again after the next login if the connection was lost", async () => {
  const card = requestCard(7);
  socket.disconnect();
  await setImmediate();
  socket.takeRequests();
  socket.open();
  socket.respond("Login", { Code: 0 });
  Notifier.trigger(GameEventType.GAME_PLAYER_INIT);
  await setImmediate();
  scheduler.step(0);
  expect(takeRequests()).toEqual([[7, socialScene.chat]]);
  respond(7);
  expect((await card).PlayerUid).toBe(7);
});

it("doesn't keep a card that was refused or that belongs to another player", async () => {
  const refused = requestCard(7);
  socket.respond("DisplayCardInfo", { Code: 12 });
  await expect(refused).rejects.toBe(12);
  const foreign = requestCard(7);
  respond(9);
  await expect(foreign).rejects.toBe("i18n_1159");
  expect(GameDataSocial.socialData).toEqual({});
});

it("generates the card of a robot", async () => {
  const robot = { scene: socialScene.pvp, isRobot: true, userName: "Robbi", headUrl: "head", serverId: 3 };
  const card = await GameDataSocial.getUserInfoById({ ...robot, playerId: -4 });
  expect(card).toMatchObject({
    PlayerUid: -4,
    Name: "Robbi",
    ImageUrl: "head",
    ServerId: 3,
    RegionId: 9,
    Fp: 2460,
  });
  expect(card.PropInfo.get(0)).toMatchObject({ Name: "AttackProp", Value: 205 });
  expect(card.EquipInfo.keys()).toEqual(["1", "2"]);
  expect(card.SkillInfo.get(1)).toMatchObject({ ID: 11051002, Level: 7, Count: 1 });
  expect(card.GloopInfo.get(19010008)).toMatchObject({ ID: 19010008, Level: 6 });
  expect(card.LineupInfo.get(AppConst.ArenaPVPType)?.GloopIds.values()).toEqual([19010003, 19010008]);
  await expect(GameDataSocial.getUserInfoById({ ...robot, playerId: -99999 })).rejects.toBe("i18n_1159");
  expect(takeRequests()).toEqual([]);
});

it("opens the window that the operators have chosen", () => {
  const openedWindows: unknown[] = [];
  Notifier.listen(FrameEvent.VIEW_EVENT, ({ name }) => openedWindows.push(name));
  const query = { playerId: 7, scene: socialScene.guild };
  for (const version of [2, 1, 3]) {
    SystemInfo.SocialWindowVersion = version;
    GameDataSocial.openSocialWindow(query);
  }
  SystemInfo.closeSocial = 1;
  GameDataSocial.openSocialWindow(query);
  expect(openedWindows).toEqual([
    "social_personal_v2_window",
    "social_personal_window",
    "social_personal_window",
  ]);
});
