import { beforeEach, expect, it } from "vitest";
import { GameEntity } from "#scripts/entity/game_entity";
import { give } from "#server/game/bag";
import { GEM_ID, TOKEN_COIN_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

let player: Player;
beforeEach(() => {
  player = createNewPlayer();
  give(player.record, [{ itemId: TOKEN_COIN_ID, count: 100_000 }]);
});

const claimReward = (Id: unknown) => sendRequest(player, "TakeGuide", { Id });
const buy = (name: string) =>
  sendRequest(player, "GameTokenBuyProduct", { ProductId: `H5_P20551_${name}` }).Code;
const getStates = (chapter: number, count: number) =>
  player.record.chapterMgr
    .get(chapter)
    ?.taskStats.values()
    .slice(0, count)
    .map(({ Status }) => Status);

function setProgress(stage: number, depth = 0) {
  player.record.MaxProgress = stage;
  player.record.MineManager.Deep = depth;
  settle(player);
}

it("rewards a step once it is reached, and a senior one once the pass is bought", () => {
  expect(getStates(1, 3)).toEqual([0, 0, 0]);
  expect(claimReward(1).Code).toBe(Code.IllegalParameter);
  setProgress(220102035);
  expect(getStates(1, 3)).toEqual([2, 1, 0]);
  expect(claimReward(1)).toEqual({ Code: Code.Ok, Awards: { [GEM_ID]: 200 } });
  expect(claimReward(1).Code).toBe(Code.AlreadyClaimed);
  expect(claimReward(2).Code).toBe(Code.IllegalParameter);
  expect(buy("GJZN01")).toBe(Code.Ok);
  expect(buy("GJZN01")).toBe(Code.SoldOut);
  expect(getStates(1, 3)).toEqual([3, 2, 0]);
  expect(claimReward(2).Code).toBe(Code.Ok);
  expect(getStates(1, 3)).toEqual([3, 3, 0]);
  expect(claimReward("x").Code).toBe(Code.IllegalParameter);
  expect(claimReward(100_000).Code).toBe(Code.IllegalParameter);
  expect(claimReward(51).Code).toBe(Code.IllegalParameter);
});

it("reports the player's current chapters, with a snapshot of each", () => {
  const first = sendRequest(player, "RefreshChapter");
  expect(first.CurChapter).toBe(1);
  expect(first.CurMineChapter).toBe(201);
  setProgress(220203095, 50);
  const next = sendRequest(player, "RefreshChapter");
  expect(next.CurChapter).toBe(2);
  expect(next.CurMineChapter).toBe(201);
  expect(player.record.chapterMgr.get(1)?.unlockAll).toBe(1);
  const snapshots = [next.ChapterManagerData, next.MineChapterManagerData].map((snapshot) => {
    const chapter = new GameEntity.GameChapterManager();
    chapter.MsgReadFromBuffer(snapshot);
    return chapter.taskStats.values().filter(({ Status }) => Status > 0).length;
  });
  expect(snapshots).toEqual([1, 1]);
});
