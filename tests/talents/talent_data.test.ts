import { beforeEach, expect, it, vi } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import mastery, { MasteryPointState } from "#scripts/commons/talents/gamedata_mastery";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { BREAKTHROUGH_POINT_ID, TALENT_POINT_ID } from "#server/game/items";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";
import { type GameWithTalents, openGameWithTalents } from "./game_with_talents";

const { Locked, Unlocked, Researching, Complete } = MasteryPointState;

let game: GameWithTalents;
beforeEach(async () => {
  game = await openGameWithTalents();
  return () => vi.restoreAllMocks();
});

const getStates = (...ids: number[]) => ids.map((id) => mastery.getMasteryPointState(id));

it("chooses the version of the trees once, when the server and the tables are known", async () => {
  await game.logIn(game.player);
  const getVersion = (serverId: number | undefined) => {
    UserInfo.serverId = serverId;
    return mastery.getMasterServerType();
  };
  const before = UserInfo.serverId;
  mastery.serverType = 0;
  getVersion(undefined);
  expect(mastery.serverType).toBe(0);
  const rows = vi.spyOn(ConfigLoad.GlobalConfigData, "getOne").mockReturnValue(undefined);
  getVersion(5);
  expect(mastery.serverType).toBe(0);
  rows.mockRestore();
  expect(getVersion(5)).toBe(1);
  expect(getVersion(6)).toBe(1);
  expect(mastery.getRoot(1)).toBe(1011);
  expect(mastery.getRoot(2)).toBe(2011);
  mastery.serverType = 0;
  expect(getVersion(6)).toBe(2);
  expect(mastery.getRoot(1)).toBe(11011);
  expect(mastery.getRoot(2)).toBe(12011);
  UserInfo.serverId = before;
});

it("unlocks a talent when its parents have reached the required stage", async () => {
  await game.logIn(game.player);
  expect(getStates(1011, 2011, 1021, 11011)).toEqual([Unlocked, Unlocked, Locked, Locked]);
  expect(mastery.needReset(1)).toBe(false);
  expect(mastery.getMasteryPointStage(1011)).toBe(0);
  game.setStages({ 1011: 4, 1101: 20, 1102: 19, 2201: 1 });
  await game.sync();
  expect(getStates(1011, 1021, 1211, 2311)).toEqual([Researching, Locked, Locked, Unlocked]);
  // An unlocked talent may be stored with stage 0, even before its parents are complete.
  game.setStages({ 1011: 5, 1102: 20, 1032: 0, 1101: 999 });
  await game.sync();
  expect(getStates(1011, 1021, 1211, 1032, 1101)).toEqual([Complete, Unlocked, Unlocked, Unlocked, Complete]);
  expect(mastery.needReset(1)).toBe(true);
  expect(mastery.needReset(2)).toBe(false);
});

it("marks affordable talents in unlocked trees", async () => {
  await game.logIn(game.player);
  expect(mastery.isRed()).toBe(false);
  const changed = vi.fn();
  Notifier.listen(GameEventType.MASTERY_POINT_UPDATE, changed, changed);
  game.setItemCount(BREAKTHROUGH_POINT_ID, 1000);
  await game.sync();
  expect(mastery.isRed()).toBe(true);
  expect(mastery.isMasteryTypeRed(1)).toBe(false);
  expect(mastery.isMasteryTypeRed(2)).toBe(true);
  const locks = vi.spyOn(SystemLock, "isUnlock").mockImplementation((key) => key !== "BreakProficiency");
  expect(mastery.isRed()).toBe(false);
  expect(mastery.isMasteryTypeRed(2)).toBe(false);
  game.setItemCount(TALENT_POINT_ID, 1);
  await game.sync();
  expect(mastery.isRed()).toBe(true);
  expect(mastery.isMasteryPointRed(1011, 1)).toBe(true);
  locks.mockReturnValue(false);
  expect(mastery.isRed()).toBe(false);

  game.setStages({ 1011: 5 });
  await game.sync();
  expect(changed.mock.calls).toEqual([[{ masteryPointId: 1011 }]]);
  expect(mastery.isMasteryPointRed(1011, 1)).toBe(false);
  expect(mastery.isMasteryPointRed(1021, 1)).toBe(true);
});

it("shows its badge as soon as the trees are unlocked", async () => {
  const hasBadge = () => Boolean(RedDotSystem.getInstance().getRedDot(RedDotKey.PersonalMastery));
  game.player.MaxProgress = 220101015;
  game.setItemCount(TALENT_POINT_ID, 1);
  await game.logIn(game.player);
  await game.play(0.1);
  expect(hasBadge()).toBe(false);
  game.player.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  await game.sync();
  await game.play(0.1);
  expect(hasBadge()).toBe(true);
});
