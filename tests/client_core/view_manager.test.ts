import { expect, it } from "vitest";
import { type EventName, FrameEvent, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseView } from "#scripts/client_core/screens/base_view";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import GameView from "#scripts/client_core/screens/game_view";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { ViewManager } from "#scripts/client_core/screens/view_manager";

/** Declares the events that the game would declare. */
class GameEvents {
  WINDOW_OPEN: EventName;
  WINDOW_CLOSE: EventName;
  VIEW_OPEN: EventName;
  VIEW_CLOSE: EventName;
  MAX_DISPLAY_TYPE: EventName<[type: DisplayType]>;
}

it("knows what is open and whether it covers the battle", () => {
  regEvent("game")(GameEvents);
  const events = FrameEvent as unknown as GameEvents;
  Notifier.trigger(FrameEvent.SYS_BOOT_SUCCESS);
  let shownType: DisplayType | undefined;
  Notifier.listen(events.MAX_DISPLAY_TYPE, (type) => {
    shownType = type;
  });
  const getState = () => [
    ViewManager.windows.length,
    ViewManager.existWindowAndView(),
    ViewManager.canShowWarFlyCoin(),
    shownType,
  ];
  const { Unknow, FreeFloat, MaskOpacity, FullCover } = DisplayType;
  const createWindow = (displayType: DisplayType, coverFight?: boolean) =>
    Object.assign(new BaseWindow(), { displayType, coverFight });
  const tip = createWindow(FreeFloat);
  const menu = createWindow(FullCover, false);
  const bag = createWindow(MaskOpacity);
  const page = new GameView();
  const steps: [step: () => void, ...state: unknown[]][] = [
    [() => tip.sendEnableEvent(), 1, true, true, FreeFloat],
    [() => menu.sendEnableEvent(), 2, true, true, FreeFloat],
    [() => bag.sendEnableEvent(), 3, true, false, MaskOpacity],
    [() => page.sendEnableEvent(), 3, true, false, FullCover],
    [() => bag.sendDisableEvent(), 2, true, false, FullCover],
    [() => [tip, menu].map((each: BaseView) => each.sendDisableEvent()), 0, true, false, FullCover],
    [() => page.sendDisableEvent(), 0, false, true, Unknow],
    [() => Object.assign(ViewManager, { testCoverFight: true }), 0, false, false, FullCover],
    [() => Object.assign(ViewManager, { testCoverFight: false }), 0, false, true, Unknow],
  ];
  for (const [step, ...after] of steps) {
    step();
    expect(getState()).toEqual(after);
  }
});
