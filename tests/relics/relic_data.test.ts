import { beforeEach, expect, it } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GameDataRemains } from "#scripts/relics/gamedata_remains";
import { PersonalRemains } from "#scripts/relics/personal_remains";
import { getOrCreateStack } from "#server/game/bag";
import { addGoods, type GameWithGear, openGameWithGear } from "../gear/game_with_gear";

const LADLE_ID = 810010001;
const SECOND_RELIC_ID = 810010002;
const NEW_SERVER = 16;

let game: GameWithGear;
beforeEach(async () => {
  game = await openGameWithGear();
  SystemInfo.PersonalRemainsTime = 1;
});

const addRelics = (count: number) =>
  addGoods(
    game.player.RemainsManager.Remains,
    ...[...GameDataRemains.getAllRemainsByType().values()]
      .flat()
      .slice(0, count)
      .map((id): [number] => [id]),
  );

it("adds up the relics' bonuses, and reports whether relics can be found or equipped", async () => {
  const { player } = game;
  addGoods(player.RemainsManager.Remains, [LADLE_ID, 2], [SECOND_RELIC_ID]);
  getOrCreateStack(player, 11013001).Count = 35;
  await game.logIn(player);
  expect(GameDataRemains.getMaxLevel()).toBe(150);
  expect(GameDataRemains.getAllOwnAdd()).toEqual([
    { prop: "AttackProp", add: expect.closeTo(84.2) },
    { prop: "HpProp", add: expect.closeTo(84.2) },
  ]);
  expect(GameDataRemains.isRed()).toBe(false);
  expect(GameDataRemains.isIndexCanEquip(1)).toBe(true);
  expect(GameDataRemains.isIndexCanEquip(2)).toBe(false);

  const changes: unknown[] = [];
  Notifier.listen(GameEventType.GAME_DATA_REMAINS_RECORDE, (...change) => void changes.push(change), changes);
  getOrCreateStack(player, 11013001).Count = 36;
  player.RemainsManager.BattleRecord.add(1, LADLE_ID);
  await game.sync();
  player.RemainsManager.BattleRecord.add(1, SECOND_RELIC_ID);
  await game.sync();
  expect(changes).toEqual([
    [1, undefined, LADLE_ID],
    [1, LADLE_ID, SECOND_RELIC_ID],
  ]);
  expect(GameDataRemains.isRed()).toBe(true);
  expect(GameDataRemains.ishaveCanEquipIndex()).toBe(false);

  // There is no badge until the page is unlocked.
  const hasBadge = () => Boolean(RedDotSystem.getInstance().getRedDot(RedDotKey.PersonalRemainsFind));
  game.setProgress(220101015);
  await game.sync();
  expect(hasBadge()).toBe(false);
  game.setProgress();
  await game.sync();
  expect(hasBadge()).toBe(true);
});

it("unlocks one type per day at midnight, but only on newer servers", async () => {
  const { player } = game;
  player.UgcManager.serverOpenTime = ServerTime.getServerTimeMS();
  player.ServerId = NEW_SERVER - 1;
  addRelics(3);
  await game.logIn(player);
  expect(PersonalRemains.isOpen()).toBe(false);
  expect(PersonalRemains.getUnlockIds().length).toBe(7);

  player.ServerId = NEW_SERVER;
  await game.logIn(player);
  expect(PersonalRemains.isOpen()).toBe(true);
  expect(PersonalRemains.getUnlockIds()).toEqual([1]);
  const midnight = ServerTime.getCurDayStartTime().sec;
  expect(PersonalRemains.getOpenTime(2)).toBe(midnight + TIME_ONE_DAY_SEC);
  // The fifth relic belongs to the second type; after the last relic there is no wait.
  const waits: number[] = [];
  for (const count of [3, 4, 28]) {
    addRelics(count);
    await game.sync();
    waits.push(PersonalRemains.getUnlockDay());
  }
  expect(waits).toEqual([0, 1, 0]);
  expect(GameDataRemains.getDrawInfo()).toBeUndefined();
  SystemInfo.PersonalRemainsTime = 0;
  expect(PersonalRemains.getUnlockIds()).toHaveLength(7);
});
