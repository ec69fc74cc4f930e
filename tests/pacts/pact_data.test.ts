import { beforeEach, describe, expect, it, vi } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Contract } from "#scripts/pacts/gamedata_contract";
import { Code } from "#server/game/request_error";
import { loadTablesFromFolder } from "#server/load_tables";
import { PACT_SCROLL_ID } from "../support/items";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";
import { type GameWithPacts, openGameWithPacts, SEAL_ID } from "./game_with_pacts";

let game: GameWithPacts;
let tips: unknown[];
beforeEach(async () => {
  game = await openGameWithPacts();
  tips = [];
  vi.spyOn(GF, "showTip").mockImplementation((text) => void tips.push(text));
  vi.spyOn(GF, "showObtainWay").mockImplementation((itemId) => void tips.push(itemId));
  return () => {
    Contract.stopAllAutoTask();
    vi.restoreAllMocks();
  };
});

describe("grades", () => {
  it.each([
    [1, "SSS"],
    [0.95, "SS"],
    [0.8, "S"],
    [0.46, "A"],
    [0.05, "E"],
    [0, "D"],
    [1.01, "D"],
  ])("%f is %s", (ratio, grade) => {
    expect(Contract.getAttrColor(ratio)?.attrColor).toBe(grade);
  });

  it("compare a value with the maximum of its own property", () => {
    const [row] = Contract.ContractConfigData.getContractCfg(1);
    const getRatio = (attr: string, value: number) => Contract.getAttrRatio(row, { attr, value });
    expect(getRatio("AttackProp", 2.3)).toBe(0.46);
    expect(getRatio("BossDmgProp", 1.425)).toBe(0.95);
    expect(getRatio("Unknown", 7)).toBe(1);
    // "DmgProp" is also a part of other names.
    expect(getRatio("DmgProp", 0.1)).toBe(1);
  });
});

it("shows the slots of a page, signed or not", async () => {
  game.setPact(1, 6, { 101: ["AttackProp", 2.3], 102: ["HpProp", 0.1, 1] });
  await game.logIn(game.player);
  const slots = Contract.getContractViewListDataByPageIdx(1);
  expect(slots.map(({ activeTime, attrQuality }) => [activeTime, attrQuality?.attrColor])).toEqual([
    [0, "A"],
    [0, "E"],
    [5, undefined],
    [95, undefined],
    [995, undefined],
  ]);
  const unsigned = Contract.getContractViewListDataByPageIdx(2).map(({ activeTime }) => activeTime);
  expect(unsigned).toEqual([0, 5, 11, 101, 1001]);
  expect(Contract.getRecommendProps(1)[1]).toEqual({ name: "HpProp", value: 1 });
  expect(Contract.getSoleProps(2)).toContain("CritExtProp");
  expect(Contract.getCanRineAttrs(1)[0]).toEqual(["AttackProp", "500%"]);
});

it.each([
  [1, 15, 0, undefined],
  [1, 14, 0, PACT_SCROLL_ID],
  [2, 20, 2, undefined],
  [2, 20, 1, SEAL_ID],
  [2, 19, 0, PACT_SCROLL_ID],
])(
  "checks both costs of two locks on page %i (%i scrolls, %i seals)",
  async (page, scrolls, seals, lackingItemId) => {
    game.setItemCount(PACT_SCROLL_ID, scrolls);
    game.setItemCount(SEAL_ID, seals);
    const [first, second] = Contract.ContractConfigData.getContractCfg(page);
    game.setPact(page, 6, { [first.ID]: ["HpProp", 0.1, 1], [second.ID]: ["HpProp", 0.1, 1] });
    await game.logIn(game.player);
    const cost = Contract.getContractRefineItemInfo(page);
    expect(cost?.lackItemId).toEqual(lackingItemId);
    expect(cost?.isEnough).toEqual(lackingItemId === undefined);
  },
);

describe("a signing by the player", () => {
  it("asks before it replaces a good property, unless that is locked", async () => {
    game.setItemCount(PACT_SCROLL_ID, 100);
    game.setPact(1, 6, { 101: ["AttackProp", 4], 102: ["HpProp", 0.1] });
    await game.logIn(game.player);
    const box = vi.spyOn(GF, "msgBox").mockImplementation(() => {});
    Contract.doRefineByBtnClick(1);
    expect(game.server.takeRequests()).toEqual([]);
    box.mock.lastCall?.[0].btns?.[1].callback?.();
    // A second tap before the response signs nothing.
    Contract.reqRefine(1);
    expect(game.server.takeRequests()).toEqual([{ name: "Quen_Ching", ID: 1, FromWindow: 1 }]);
    await game.server.respond("Quen_Ching", { Code: 0 });
    expect(game.server.takeRequests()).toEqual([]);

    game.setPact(1, 7, { 101: ["AttackProp", 4, 1] });
    await game.sync();
    Contract.doRefineByBtnClick(1);
    expect(game.server.takeRequests()).toEqual([{ name: "Quen_Ching", ID: 1, FromWindow: 0 }]);
    await game.server.respond("Quen_Ching", { Code: Code.TooFewItems });
    SystemInfo.contractRefineConfirm = 0;
    game.setPact(1, 7, { 101: ["AttackProp", 4] });
    await game.sync();
    Contract.doRefineByBtnClick(1);
    expect(game.server.takeRequests()).toHaveLength(1);
    await game.server.respond("Quen_Ching", { Code: 0 });
    expect(box).toHaveBeenCalledTimes(1);
  });

  it("shows where to get missing items", async () => {
    await game.logIn(game.player);
    Contract.doRefineByBtnClick(1);
    expect(tips).toEqual([PACT_SCROLL_ID]);
    expect(game.server.takeRequests()).toEqual([]);
  });
});

describe("auto-sign", () => {
  const anyS = { qualityId: 3, attrs: [] };
  const onlyHp = { qualityId: 3, attrs: [{ idx: 2, check: true, attr: "HpProp" }] };
  const isRunning = () => Contract.getAutoTaskData(1).isRunning;

  beforeEach(async () => {
    game.setItemCount(PACT_SCROLL_ID, 100);
    await game.logIn(game.player);
  });

  /** Waits for the next signing, and sends its result. */
  async function completeSigning(count: number, ...slot: [attr: string, value: number, lockState?: number]) {
    for (let step = 0; step < 2 && game.server.takeRequests().length === 0; step++) Contract.doUpdate();
    game.setPact(1, count, { 101: slot });
    await game.sync();
    await game.server.respond("Quen_Ching", { Code: 0 });
  }

  it("continues until a slot reaches the chosen grade", async () => {
    Contract.beginAutoTask(anyS, 1);
    await completeSigning(1, "AttackProp", 0.1);
    // Rolling the same value again still counts as a new result.
    await completeSigning(2, "AttackProp", 0.1);
    await completeSigning(3, "AttackProp", 5, 1);
    expect(isRunning()).toBe(true);
    expect(Contract.hasAutoTask()).toBe(true);
    expect(tips).toEqual([]);
    await completeSigning(4, "AttackProp", 3.1);
    expect(isRunning()).toBe(false);
    expect(Contract.hasAutoTask()).toBe(false);
    expect(tips).toEqual(["i18n_1072"]);
  });

  it("only stops at the selected properties, and remembers them for this player", async () => {
    Contract.beginAutoTask(onlyHp, 1);
    await completeSigning(1, "AttackProp", 5);
    expect(isRunning()).toBe(true);
    await completeSigning(2, "HpProp", 5);
    expect(isRunning()).toBe(false);
    expect(Contract.getAutoRefineCfg(1)).toEqual(onlyHp);
    expect(core.Storage.getItem("auto_refine_setting_uid_4300000001_pid_1")).toBe(JSON.stringify(onlyHp));
    expect(Contract.getAutoRefineCfg(2)).toBeUndefined();
  });

  it("ends when items run out, a signing is refused, or the connection is lost", async () => {
    Contract.beginAutoTask(anyS, 1);
    Contract.doUpdate();
    Contract.doUpdate();
    expect(game.server.takeRequests()).toHaveLength(1);
    await game.server.respond("Quen_Ching", { Code: Code.IllegalParameter });
    expect(isRunning()).toBe(false);

    Contract.beginAutoTask(anyS, 1);
    Contract.doUpdate();
    core.TCP.close();
    await game.play(11);
    expect(isRunning()).toBe(false);

    game.setItemCount(PACT_SCROLL_ID, 4);
    await game.logIn(game.player);
    tips = [];
    Contract.beginAutoTask(anyS, 1);
    Contract.doUpdate();
    expect(isRunning()).toBe(false);
    expect(tips).toEqual([PACT_SCROLL_ID]);
  });
});

it("finds the unlocked pages even if the tables load after the player's record", async () => {
  await game.logIn(game.player);
  Contract.pageUnLockStates = [];
  Contract.onLanLoaded(loadTablesFromFolder());
  expect(Contract.pageUnLockStates).toEqual([true, true, false, false, false, false]);
});

it("unlocks one page after the other", async () => {
  const opened = vi.fn();
  Notifier.listen(GameEventType.CONTRACT_SYSTEM_UNLOCK, opened, opened);
  game.player.MaxProgress = ALL_UNLOCKED_STAGE_ID;
  game.setPact(3, 2500, {});
  await game.logIn(game.player);
  // The third page has enough signings to unlock the fourth, but is itself locked until the second has
  // enough.
  expect(Contract.pageUnLockStates).toEqual([true, true, false, true, false, false]);
  game.setPact(2, 2499, {});
  await game.sync();
  expect(opened).not.toHaveBeenCalled();
  game.setPact(2, 2500, {});
  await game.sync();
  expect(opened).toHaveBeenCalledTimes(1);
  expect(Contract.pageUnLockStates[2]).toBe(true);
});
