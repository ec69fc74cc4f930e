import { beforeEach, describe, expect, it, vi } from "vitest";
import { game } from "#engine/game";
import type { Node } from "#engine/node";
import { touches } from "#engine/touch";
import { Toggle } from "#engine/widgets/toggle";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEntity } from "#scripts/entity/game_entity";
import { FightClientEvent, FightEventType } from "#scripts/fight/fight_events";
import "#scripts/fight/fight_skill_view";
import skillView from "#prefab/fight/fight_skill_view";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";
import { getTextAt, player, resetPlayer, showPrefab } from "./hud";

/** IDs of skill books. `ZAP`, `BONK` and `SNACK` are the groups of their skills. */
const BOOK_IDS = [11051001, 11051002, 11051003];
const ZAP = 914001;
const BONK = 914002;
const SNACK = 914003;
const getSkillId = (group: number) => group * 1000 + 4;

let bar: Node;
let toggle: Toggle;

const getRemainingText = (slot: number) => getTextAt(bar, `layout.skill${slot}.left:lab`);
const triggerBegin = (Type: number) =>
  Notifier.trigger(FightEventType.BEGIN, { Type } as FieldStateConfig, 1000);
const startCooldown = (group: number, rest: number, cast = 0) =>
  Notifier.trigger(FightEventType.SKILL_COOLDOWN, getSkillId(group), rest, cast, 0, 1);

function equipSkills(books: readonly number[]) {
  const { WearSkillRecord } = player.SkillManager;
  for (const [i, book] of books.entries()) WearSkillRecord.add(i + 1, book);
}

function open(hasAuto = true) {
  Object.assign(resetPlayer(), { _auto_skill: hasAuto });
  equipSkills(BOOK_IDS);
  const learned = Object.assign(new GameEntity.GameGoods(), { ID: getSkillId(ZAP), Level: 4 });
  player.SkillManager.takeEffectSkills.add(ZAP, learned);
  bar = showPrefab(skillView);
  toggle = bar.find("layout.auto")?.getComponent(Toggle) as Toggle;
}

beforeEach(() => open());

describe("cooldowns", () => {
  it("start one per frame, and wait while the bar is hidden", () => {
    for (const group of [ZAP, BONK, SNACK]) startCooldown(group, 5000);
    bar.active = false;
    game.step(0.1);
    expect([1, 2, 3].map(getRemainingText)).toEqual(["", "", ""]);
    Notifier.trigger(GameEventType.HALL_SKILLVIEW_STATE, true);
    game.step(0.1);
    expect([1, 2, 3].map(getRemainingText)).toEqual(["5", "", ""]);
    game.step(0.1);
    expect([1, 2, 3].map(getRemainingText)).toEqual(["5", "5", ""]);
  });

  it("end immediately with a refresh, including those that haven't been shown yet", () => {
    startCooldown(ZAP, 5000);
    game.step(0.1);
    startCooldown(BONK, 5000);
    Notifier.trigger(FightEventType.REFRESH_CD);
    game.step(0.1);
    expect([1, 2].map(getRemainingText)).toEqual(["", ""]);
  });

  it("include the cast time, follow the speed of the fight, and can be changed while they run", () => {
    startCooldown(ZAP, 6000, 2000);
    startCooldown(999001, 6000);
    game.step(0);
    expect(getRemainingText(1)).toBe("8");
    Notifier.trigger(GameEventType.TimeScaleChange, 2);
    game.step(1.5);
    expect(getRemainingText(1)).toBe("5");
    Notifier.trigger(FightClientEvent.PauseStateChange, true);
    game.step(10);
    Notifier.trigger(FightClientEvent.PauseStateChange, false);
    Notifier.trigger(GameEventType.TimeScaleChange, 1);
    expect(getRemainingText(1)).toBe("5");
    Notifier.trigger(FightEventType.CHANGE_SKILL_CD, getSkillId(ZAP), -3000, 0, 1);
    game.step(0.1);
    expect(getRemainingText(1)).toBe("2");
    game.step(2);
    expect(getRemainingText(1)).toBe("");
  });

  it("continue when other slots change", () => {
    startCooldown(ZAP, 5000);
    game.step(0.1);
    equipSkills([BOOK_IDS[0], 0]);
    Notifier.trigger(GameEventType.GAME_DATA_SKILL_RECODE);
    startCooldown(BONK, 5000);
    game.step(0.1);
    expect([1, 2].map(getRemainingText)).toEqual(["5", ""]);
  });
});

describe("taps", () => {
  it("use a skill that is ready, at the level that the player has learned", () => {
    const used = vi.fn();
    Notifier.listen(FightEventType.USE_SKILL, used, bar);
    const slot = bar.find("layout.skill1") as Node;
    touches.tap(slot);
    expect(used.mock.calls).toEqual([[getSkillId(ZAP)]]);
    startCooldown(ZAP, 5000);
    game.step(1);
    touches.tap(slot);
    expect(used).toHaveBeenCalledOnce();
    Notifier.ignoreScope(bar);
  });
});

describe("the toggle", () => {
  const { ArenaPVPType, MainFieldType, DungeonTypeLamp } = AppConst;
  const listener = vi.fn();

  beforeEach(() => {
    listener.mockClear();
    Notifier.listen(FightEventType.AUTO_SKILL, listener, listener);
    return () => Notifier.ignoreScope(listener);
  });

  it("reports the player's choice", () => {
    touches.tap(toggle.node);
    touches.tap(toggle.node);
    expect(listener.mock.calls).toEqual([[false], [true]]);
  });

  it("is locked in fights that the player can't control, and switched on afterwards", () => {
    toggle.setQuietly(false);
    triggerBegin(ArenaPVPType);
    const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
    touches.tap(toggle.node);
    expect(tip.mock.calls).toEqual([["i18n_859"]]);
    triggerBegin(MainFieldType);
    expect(toggle.isChecked).toBe(true);
    expect(listener.mock.calls).toEqual([[true]]);
    touches.tap(toggle.node);
    expect(listener).toHaveBeenLastCalledWith(false);
  });

  it.each([true, false])(
    "in the lamp's dungeon is locked only if the server simulates the fight: %s",
    (byServer) => {
      Object.assign(SystemInfo, { serverLampFight: byServer });
      triggerBegin(DungeonTypeLamp);
      expect(toggle.enabled).toBe(!byServer);
      Object.assign(SystemInfo, { serverLampFight: true });
    },
  );

  it("is disabled while the player can't turn it off", () => {
    open(false);
    expect(toggle.interactable).toBe(false);
  });
});
