import "#scripts/client_core/main";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { ClientCallBack } from "#scripts/battle/client/client_callback";
import { EFightInfo } from "#scripts/battle/definitions/fight_enum";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { FightClientEvent, FightEventType } from "#scripts/fight/fight_events";
import "#scripts/fight/fight_hud";
import { FightManager, type FightReport, fightPlayers } from "#scripts/fight/fight_manager";
import { FightRealtimePlayer } from "#scripts/fight/fight_realtime_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { resetPlayer } from "./hud";

/** Stage of a fight against the guild's boss. In this test, the fight has no screen of its own. */
const GUILD_BOSS_STAGE_ID = 370101001;
/** Stage of a fight for relics. In this test, the fight has no screen of its own. */
const RELICS_STAGE_ID = 330101001;
const model = { onFightMessage: () => {} };
const { live, report, loadReplayRes } = fightPlayers;

/** Functions that complete the current loads, oldest first. */
let loads: (() => void)[];
let over: unknown[];
let handlers: Map<string, (...details: unknown[]) => unknown>;

const createReport = (stage: number, changes: object = {}) => ({
  FightInfo: [
    { _type: EFightInfo.EFightInfo_Begin, _time_stamp: 0, _fight_id: 8, _fight_state_id: stage },
    { _type: EFightInfo.EFightInfo_FightEnd, _time_stamp: 5000, CorpID: 1 },
  ] as unknown as FightReport["FightInfo"],
  ...changes,
});

beforeEach(() => {
  resetPlayer();
  loads = [];
  over = [];
  handlers = new Map();
  fightPlayers.loadReplayRes = (done) => loads.push(() => done(undefined));
  Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, (type) => over.push(type), over);
  Notifier.listen(
    GameEventType.CLIENT_CALLBACK,
    (name, handler) => handler && handlers.set(name, handler),
    over,
  );
  const raise = (name: string, ...details: unknown[]) => handlers.get(name)?.(...details);
  vi.spyOn(ClientCallBack, "client_recall").mockImplementation(raise);
  FightManager.init(model);
});

afterEach(() => {
  FightManager.destroy();
  fightPlayers.loadReplayRes = loadReplayRes;
  Notifier.ignoreScope(over);
  vi.restoreAllMocks();
});

it.each([
  ["was refused", createReport(GUILD_BOSS_STAGE_ID, { Code: 5 })],
  ["is empty", { FightInfo: [] }],
  ["has an unknown stage", createReport(1)],
])("stays with the live fight when a replay %s", (_, refused) => {
  vi.spyOn(console, "error").mockReturnValue();
  FightManager.onFightResult(refused);
  expect(FightManager._fieldPlayer).toEqual(live);
  expect(loads).toEqual([]);
});

it("sends no more messages after the field was destroyed", () => {
  const onFightMessage = vi.spyOn(model, "onFightMessage");
  FightRealtimePlayer.instance.cache({ m: "Clear", a: {}, imd: true }, 1);
  FightManager.destroy();
  expect(onFightMessage).not.toHaveBeenCalled();
});

it("shows a replay and returns to the live fight, once", () => {
  FightManager.onFightResult(createReport(GUILD_BOSS_STAGE_ID));
  expect(FightManager.isLoading).toBe(true);
  loads[0]();
  report?.onUpdate(0.1);
  // The live fight ends while the replay is shown.
  handlers.get("EnterNextFight")?.();
  const { _fieldPlayer, isInFighting, isLoading } = FightManager;
  expect(_fieldPlayer).toEqual(report);
  expect(isInFighting).toBe(true);
  expect(isLoading).toBe(false);
  FightManager.endReport();
  expect(FightManager._fieldPlayer).toEqual(live);
  expect(FightManager.isInFighting).toBe(false);
  expect(over.length).toBe(1);
});

it("shows a replay that was still loading when the previous one ended", () => {
  FightManager.onFightResult(createReport(GUILD_BOSS_STAGE_ID));
  loads[0]();
  report?.onUpdate(0.1);
  FightManager.onFightResult(createReport(RELICS_STAGE_ID));
  report?.onUpdate(6);
  expect(FightManager._fieldPlayer).toEqual(live);
  expect(over.length).toBe(1);
  loads[1]();
  report?.onUpdate(0.1);
  expect(FightManager._fieldPlayer).toEqual(report);
  expect(FightManager._curCfg?.ID).toBe(RELICS_STAGE_ID);
});

it("continues a replay while the connection is lost", () => {
  const pauses: boolean[] = [];
  Notifier.listen(FightClientEvent.PauseStateChange, (paused) => pauses.push(paused), over);
  Notifier.trigger(FrameEvent.TCP_CLOSE);
  expect(pauses).toEqual([true]);
  FightManager.onFightResult(createReport(GUILD_BOSS_STAGE_ID));
  loads[0]();
  expect(pauses).toEqual([true, false]);
  Notifier.trigger(FrameEvent.TCP_RECONNECT);
  Notifier.trigger(FrameEvent.TCP_OPENED);
  expect(pauses).toEqual([true, false]);
});
