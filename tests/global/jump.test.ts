import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { JumpModule } from "#scripts/global/definitions/jump_module";

const owner = {};
let notifications: unknown[][];

beforeEach(() => {
  notifications = [];
  Notifier.listen(GameEventType.HALL_SELECT_VIEW, (...args) => notifications.push(args), owner);
  Notifier.listen(
    FrameEvent.VIEW_EVENT,
    (request) => notifications.push([request.name ?? request.action, request.param]),
    owner,
  );
});

afterEach(() => {
  Notifier.ignoreScope(owner);
  vi.unstubAllGlobals();
});

it.each([
  [JumpTarget.Dungeon, 2, undefined],
  [JumpTarget.Shop, 4, undefined],
  [JumpTarget.Skill, 0, { pages: 1 }],
  [JumpTarget.Contract, 0, { pages: 4 }],
  [JumpTarget.ShopView, 4, "data"],
  [JumpTarget.PersonalView, 0, "data"],
  [JumpTarget.TerritoryMineView, 1, "data"],
  [JumpTarget.HOMELAND, 3, "data"],
  [JumpTarget.GuildView, 3, "data"],
  [JumpTarget.ShopDraw, 4, { pages: 0 }],
  [JumpTarget.ShopSpecial, 4, { pages: 4 }],
  [JumpTarget.ShopVip, 4, { pages: 1, jumpData: "data" }],
])("%s leads to the hall's tab %i", (target, tab, jumpData) => {
  Jump.to(target, "data");
  expect(notifications).toEqual([[tab, { checkIndex: true, jumpData }]]);
});

it("opens the subscriptions window, and nothing for an unknown target", () => {
  Jump.to(JumpTarget.SubScribeWindow, 5);
  Jump.to("nowhere");
  expect(notifications).toEqual([["subscribe_window", { jumpData: 5 }]]);
});

it("calls the handler that a feature has registered for a target", () => {
  const onHandleJump = vi.fn();
  const extra = { onJumpCheck() {} };
  JumpModule.registerTarget(JumpTarget.Dungeon, { onHandleJump });
  Jump.to(JumpTarget.Dungeon, 1, extra);
  expect(onHandleJump.mock.calls).toEqual([[1, extra]]);
  expect(notifications).toEqual([]);
  JumpModule.unregisterTarget(JumpTarget.Dungeon);
  expect(() => JumpModule.handleJump("dungeon")).toThrow("No handler registered for target: dungeon");
});

it("opens the screen where an item can be obtained, and passes the data as a string", () => {
  const jumpTargets: Record<number, string> = { 1: "ShopView:2:3", 2: "" };
  vi.stubGlobal("ConfigLoad", {
    ItemConfigData: { getItemInfo: (id: number) => ({ goToSystem: jumpTargets[id] }) },
  });
  Jump.goToItemGetWay(2);
  expect(notifications).toEqual([]);
  Jump.goToItemGetWay(1);
  expect(notifications).toEqual([
    ["hideAll", undefined],
    [4, { checkIndex: true, jumpData: "2:3" }],
  ]);
});
