import { afterEach, beforeAll, describe, expect, it, vi } from "vitest";
import { Node } from "#engine/node";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { bootOrder, GameDataManager } from "#scripts/commons/start/gamedata_manager";
import { GameDataMain } from "#scripts/game_data/gamedata_main";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { requestedWindows, setManager } from "./signed_in";

const startedNames: string[] = [];
const createManager = (name: string) => ({ init: () => void startedNames.push(name) });
const equipment = createManager("gamedata_equip");
const wings = createManager("GameDataWing");

const logLines: unknown[][] = [];

beforeAll(() => {
  setManager("VipData", createManager("VipData"));
  setManager("gamedata_mail", { getInstance: () => createManager("gamedata_mail") });
  setManager("gamedata_equip", equipment);
  setManager("GameDataWing", wings);
  setManager("gamedata_role", {
    init() {
      throw new Error("broken");
    },
  });
  setManager("GameDataPlayer", createManager("GameDataPlayer"));
  const debug = vi.spyOn(Log, "d").mockImplementation((...line) => void logLines.push(line));
  const error = vi.spyOn(Log, "e").mockReturnValue();
  Notifier.trigger(FrameEvent.SYS_START_BOOT);
  Notifier.trigger(FrameEvent.SYS_START_BOOT);
  debug.mockRestore();
  error.mockRestore();
});

describe("the boot", () => {
  it("starts each manager once, in a fixed order, even if others fail", () => {
    expect(new Set(bootOrder).size, "no manager starts twice").toBe(bootOrder.length);
    // The number may grow. Lower it when a manager is removed from the game.
    expect(bootOrder.length, "every manager starts").toBeGreaterThanOrEqual(52);
    expect(startedNames).toEqual([
      "GameDataPlayer",
      "gamedata_equip",
      "gamedata_mail",
      "GameDataWing",
      "VipData",
    ]);
  });

  it("skips features that the game lacks, and logs them in one line", () => {
    const managerLines = logLines.filter(([tag]) => tag === "[GameDataManager]");
    expect(managerLines).toHaveLength(1);
    expect(managerLines[0].join(" ")).toContain("gamedata_mine, gamedata_research, ");
  });
});

describe("a tapped item", () => {
  const SWORD_ID = 11031007;
  const WING_ID = 11150001;
  const HATS_ID = 11180301;
  const UNKNOWN = 5;
  const node = Object.assign(new Node("icon"), { position: { x: 3, y: 4 } });

  it.each([
    [SWORD_ID, "items_detail_window", { item: SWORD_ID, showBtn: false, info: { level: 2 } }],
    [WING_ID, "gift_item_tips", { itemId: WING_ID, pos: { x: 3, y: 4 }, info: { level: 2 } }],
    [HATS_ID, "select_reward_window", { boxCfg: { ID: HATS_ID }, showGet: false }],
    [UNKNOWN, "gift_item_tips", { itemId: UNKNOWN }],
  ])("%i opens %s", (itemId, name, param) => {
    GameDataManager.clickItemIntroduce(itemId, node, { level: 2 });
    expect(requestedWindows).toMatchObject([[name, param]]);
  });

  it("is handled by the manager for its kind", () => {
    const managers = [SWORD_ID, WING_ID, HATS_ID].map((itemId) => GameDataManager.getGoodsTypeModel(itemId));
    expect(managers).toEqual([equipment, wings, undefined]);
  });
});

describe("a fight outside of the main line", () => {
  const tip = vi.spyOn(GF, "showTip").mockReturnValue();
  const original = SystemInfo.mainForbidJumpFightTypes;
  beforeAll(() => GameDataMain.init());
  afterEach(() => {
    SystemInfo.mainForbidJumpFightTypes = original;
    tip.mockClear();
  });

  it.each([
    [3, original, true],
    [8, original, false],
    [3, [], false],
  ])("of type %i can't be left if %j have to be finished: %s", (type, types, isHeld) => {
    SystemInfo.mainForbidJumpFightTypes = types;
    Notifier.trigger(GameEventType.ENTER_INSTANCE, type);
    expect(GameDataMain.checkForbidJumpFightType()).toBe(isHeld);
    expect(tip.mock.calls).toEqual(isHeld ? [["i18n_13688"]] : []);
    Notifier.trigger(GameEventType.EXIT_INSTANCE);
    expect(GameDataMain.isInForbidJumpFightType()).toBe(false);
  });
});
