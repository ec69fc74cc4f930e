import { expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { FieldStateConfig } from "#scripts/battle/facts/battle_rows";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ViewManager } from "#scripts/client_core/screens/view_manager";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { FightEventType } from "#scripts/fight/fight_events";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GuideManager } from "#scripts/guide/guide_manager";
import type { FightResultFail } from "#scripts/hall/fight_result_fail";
import { AppConst } from "#scripts/protocol/app_const";
import { heard, openHall } from "./open_hall";

/** In the row of a stage: the fight with the boss itself. */
const BOSS = -1;

it("advises after a lost fight what the player can do already, and leads there", async () => {
  const hall = await openHall();
  const advice = async () => {
    const window = await hall.openWindow<FightResultFail>("fight_result_fail");
    const items = window.items.filter(({ active }) => active);
    return { items, texts: items.map((item) => item.find("text:lab")?.getComponent<Label>("Label")?.text) };
  };
  const tapGo = async (item: Node) => {
    hall.tap(item.find("go:but") as Node);
    await hall.play(0.5);
  };
  const jumps = heard(GameEventType.HALL_SELECT_VIEW);

  const early = await advice();
  expect(early.texts).toEqual(["Level up your heroes", "Raise ATK and HP"]);
  await tapGo(early.items[1]);
  expect(jumps).toEqual([]);

  SystemInfo.unLockAll = true;
  const late = await advice();
  expect(late.items).toHaveLength(4);
  await tapGo(late.items[1]);
  expect(jumps).toMatchObject([[0, { jumpData: { pages: 1 } }]]);
});

it("comforts once an hour after a lost boss, and nobody who is led by the hand", async () => {
  const hall = await openHall();
  core.Storage.setItem("POP_RESULT_FAIL_TIME", 0);
  const guiding = vi.spyOn(GuideManager, "isGuiding").mockReturnValue(true);
  /** Whether the advice opened by itself. */
  const lose = async (BossFieldID: number, Type: number = AppConst.MainFieldType) => {
    const stage = { Type, BossFieldID, Map: "grass" } as FieldStateConfig;
    Notifier.trigger(FightEventType.BEGIN, stage, 60_000);
    Notifier.trigger(FightEventType.END, AppConst.EndReason.Lose, stage, 0, "");
    await hall.play(0.5);
    const [window] = ViewFactory.findView("fight_result_fail");
    (window?.getMainComp() as FightResultFail | undefined)?.close();
    // The words of comfort pass by themselves.
    await hall.until(() => !ViewManager.existWindowAndView());
    return window !== undefined;
  };
  expect(await lose(BOSS)).toBe(false);
  guiding.mockReturnValue(false);
  expect([await lose(5), await lose(BOSS, AppConst.WorldBossType)]).toEqual([false, false]);
  expect([await lose(BOSS), await lose(BOSS)]).toEqual([true, false]);
});

it("covers the field between two fights, but not the gloop that waits for the first", async () => {
  const { find, play } = await openHall();
  const stage = { Type: AppConst.MainFieldType, BossFieldID: 5, Map: "grass" } as FieldStateConfig;
  const end = async () => {
    Notifier.trigger(FightEventType.END, AppConst.EndReason.Break, stage, 0, "");
    await play(1.1);
    return find("main.hall_main_view.fighting.mask").opacity;
  };
  expect(await end()).toBe(0);
  Notifier.trigger(FightEventType.BEGIN, stage, 60_000);
  expect(await end()).toBe(255);
});
