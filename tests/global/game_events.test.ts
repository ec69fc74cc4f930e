import { afterEach, expect, it, vi } from "vitest";
import { game as engine } from "#engine/game";
import "#scripts/client_core/main";
import { type EventName, FrameEvent, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { game } from "#scripts/client_core/modules/game_manager";
import { Log } from "#scripts/client_core/reports/log";
import { GameEventType } from "#scripts/global/definitions/game_event";

const owner = {};

afterEach(() => {
  vi.restoreAllMocks();
  Notifier.ignoreScope(owner);
  Notifier.throttleEnable = false;
  DEBUG_MODEL = false;
});

it("the game's list of events includes those of the framework, and none without a name", () => {
  expect(GameEventType.TCP_SEND).toBe(FrameEvent.TCP_SEND);
  expect(game.EventType).toBe(GameEventType);
  expect(GameEventType.SElECT_HERO_POS_UPDATE).toMatch(/SElECT_HERO_POS_UPDATE$/);
});

it("messages of the socket aren't logged by the event bus", () => {
  DEBUG_MODEL = true;
  const info = vi.spyOn(Log, "i").mockReturnValue();
  Notifier.trigger(GameEventType.TCP_RECEIVE, { data: [] });
  expect(info).not.toHaveBeenCalled();
  Notifier.trigger(GameEventType.HIDE_HEAD, true);
  expect(info).toHaveBeenCalledOnce();
});

it("events that the server raises in bursts are delivered once per frame, unless that is disabled", () => {
  // This group is loaded after the game's list of events.
  @regEvent("pacts")
  class PactEvents {
    CONTRACT_AUTO_REFINE: EventName;
  }
  vi.spyOn(Log, "e").mockReturnValue();
  const { CONTRACT_AUTO_REFINE } = FrameEvent as unknown as PactEvents;
  Notifier.trigger(FrameEvent.SYS_START_BOOT);
  const listener = vi.fn();
  const events = [GameEventType.GAME_DATA_GOODS, CONTRACT_AUTO_REFINE];
  for (const event of events) Notifier.listen(event, listener, owner);
  const raiseTwice = () => [...events, ...events].forEach((event) => void Notifier.trigger(event));
  Notifier.throttleEnable = true;
  raiseTwice();
  expect(listener).not.toHaveBeenCalled();
  engine.step(0.1);
  expect(listener).toHaveBeenCalledTimes(2);
  Notifier.throttleEnable = false;
  raiseTwice();
  expect(listener).toHaveBeenCalledTimes(6);
});
