import "#scripts/client_core/main";
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import type { MsgBoxWindow } from "#scripts/global/windows/msg_box_window";
import { LoginManager } from "#scripts/launch/login_manager";
import { AskFailure, ask } from "#scripts/protocol/ask";
import { stackOf } from "#server/game/bag";
import { openSummons } from "../server/game/newcomer";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playWithEverything, startAfresh } from "../support/real_services";

const [GEM, TICKET] = [11011001, 11014001];
const LEGEND = 11061039;
const NEWCOMERS = 9999;
const EVERYTHING_OPEN = 220999999;

let game: OpenGame;
let play: Play;
beforeAll(async () => {
  game = await openGame();
  play = await playWithEverything(game);
  const { record } = play.player;
  await play.change(() => {
    openSummons(play.player);
    record.MaxProgress = EVERYTHING_OPEN;
    // The first servers open everything at once.
    record.ServerId = 0;
    record.LegendGloopDrawManager.GuaranteeItem = LEGEND;
    for (const item of [GEM, TICKET]) stackOf(record, item).Count = 1_000_000;
  });
  void ask("GloopDrawMainInfo");
  await game.play(0.5);
}, 60_000);
beforeEach(() => startAfresh(game));

/** Draws, and loses the line before the answer; back in the game, answers what the player is told. */
async function drawInCut(name: Parameters<typeof ask>[0], fields: object) {
  const answer = ask(name, fields);
  play.services.cut();
  vi.restoreAllMocks();
  expect((await answer).Code).toBe(AskFailure.ConnectionLost);
  await game.play(1.5);
  play.services.reopen();
  await game.until(() => LoginManager.completed);
  await game.play(2);
  const [box] = ViewFactory.findWindow("msg_box_window");
  return (box?.getMainComp() as unknown as MsgBoxWindow | undefined)?.content.text;
}

it.each([
  ["Draw_Card", { drawType: "1", drawMode: "min_draw" }],
  ["RoleDraw", { DrawCount: 1 }],
  ["LegendBlopDraw", { DrawCount: 1 }],
  ["GloopDrawCard", { poolId: NEWCOMERS, drawCnt: 1 }],
  ["WingDraw", { DrawCount: 1 }],
  ["ArtifactDraw", { DrawType: 1, DrawCount: 1 }],
] as const)("%s: who has paid and seen nothing hears that it is his", async (name, fields) => {
  vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  expect(await drawInCut(name, fields)).toMatch(/^The connection broke off/);
});

it("says nothing of a draw that the server never heard of", async () => {
  vi.spyOn(core.TCP, "sendMsg").mockReturnValue();
  expect(await drawInCut("Draw_Card", { drawType: "1", drawMode: "min_draw" })).toBeUndefined();
});
