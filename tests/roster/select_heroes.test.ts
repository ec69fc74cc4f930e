import { beforeEach, describe, expect, it, vi } from "vitest";
import type { ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import { Skeleton } from "#engine/widgets/skeleton";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { SelectHeroesItem } from "#scripts/commons/heroes/select_heroes_item";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";
import { type GameWithRoster, openGameWithRoster } from "./game_with_roster";
import { addGloop, GLOOP_A_ID, GLOOP_S_ID, GLOOP_SS_ID, GLOOP_SSS_ID, setLineup } from "./gloops";

const { MainFieldType, MountType, WestJourney } = AppConst;

let game: GameWithRoster;

beforeEach(async () => {
  game = await openGameWithRoster();
  for (const id of [GLOOP_A_ID, GLOOP_S_ID, GLOOP_SS_ID, GLOOP_SSS_ID])
    addGloop(game.player, id, { Level: 50 });
  setLineup(game.player, MainFieldType, [GLOOP_A_ID, GLOOP_S_ID]);
});

async function open(name: ComponentName, param: object) {
  const screen = await game.open(name, param);
  const getItems = () => screen.window.node.getComponentsInChildren<SelectHeroesItem>("select_heroes_item");
  await game.waitUntil(() => getItems().length === 4);
  return {
    ...screen,
    getItems,
    pick: (id: number) => game.tap(getItems().find((item) => item.roleId === id)?.node as Node),
    getChosenIds: () => getItems().flatMap((item) => (item.select.active ? item.roleId : [])),
  };
}

/** Accepts the requests to save a line-up, and returns them. */
async function acceptSaves() {
  const requests = game.server.takeRequests();
  if (requests.length > 0) await game.server.respond("SetBattleLineup", { Code: 0 });
  return requests;
}

const createRequest = (Type: number, ids: readonly number[]) => ({
  name: "SetBattleLineup",
  Type,
  BlopIds: ids.join(","),
});

describe("the line-up of the main line", () => {
  it("doesn't restart its figures when stages are cleared behind it", async () => {
    await open("select_heroes_window", {});
    await game.play(1);
    const play = vi.spyOn(Skeleton.prototype, "play");
    Notifier.trigger(GameEventType.UPDATE_MAX_PROGRESS);
    await game.play(0.5);
    expect(play).not.toHaveBeenCalled();
  });

  it("lists the strongest gloops first, and accepts as many as there are slots", async () => {
    game.player.MaxProgress = 220310106;
    const { getItems, getChosenIds, pick, press, window } = await open("select_heroes_window", {});
    expect(getItems().map((item) => item.roleId)).toEqual([
      GLOOP_SSS_ID,
      GLOOP_SS_ID,
      GLOOP_S_ID,
      GLOOP_A_ID,
    ]);
    expect(getChosenIds()).toEqual([GLOOP_S_ID, GLOOP_A_ID]);
    pick(GLOOP_SS_ID);
    pick(GLOOP_SSS_ID);
    expect(getChosenIds()).toEqual([GLOOP_SS_ID, GLOOP_S_ID, GLOOP_A_ID]);
    // The next gloop takes the free slot, even the captain's.
    pick(GLOOP_A_ID);
    pick(GLOOP_SSS_ID);
    // The next difficulty of the main line unlocks one more slot.
    game.player.MaxProgress += 1e5;
    await game.sync();
    pick(GLOOP_A_ID);
    await press("sheet.save:but");
    expect(await acceptSaves()).toEqual([
      createRequest(MainFieldType, [GLOOP_SSS_ID, GLOOP_S_ID, GLOOP_SS_ID, GLOOP_A_ID]),
    ]);
    expect(window.isShow).toBe(true);
  });

  it("closes when it was saved, or if nothing has changed", async () => {
    const first = await open("select_heroes_window", { fieldType: MainFieldType });
    first.pick(GLOOP_A_ID);
    await first.press("sheet.save:but");
    // The gloops after the free slot move up.
    expect(await acceptSaves()).toEqual([createRequest(MainFieldType, [GLOOP_S_ID])]);
    setLineup(game.player, MainFieldType, [GLOOP_S_ID]);
    await game.sync();
    expect(first.window.isShow).toBe(false);

    const second = await open("select_heroes_window", { fieldType: MainFieldType });
    await second.press("sheet.save:but");
    expect(second.window.isShow).toBe(false);
    expect(await acceptSaves()).toEqual([]);
  });
});

describe("a line-up with helpers", () => {
  it("stays open if the player has changed it again since saving", async () => {
    const { pick, press, window } = await open("select_heroes_window2", {
      aidCount: 1,
      fightType: MountType,
    });
    const saves: boolean[] = [];
    pick(GLOOP_A_ID);
    await press("sheet.save:but");
    pick(GLOOP_S_ID);
    for (const ids of [[GLOOP_A_ID], [GLOOP_A_ID, GLOOP_S_ID]]) {
      expect(await acceptSaves()).toEqual([createRequest(MountType, ids)]);
      setLineup(game.player, MountType, ids);
      await game.sync();
      saves.push(window.isShow);
      if (window.isShow) await press("sheet.save:but");
    }
    expect(saves).toEqual([true, false]);
  });

  it("can't be saved without a captain", async () => {
    const { pick, press, getChosenIds } = await open("select_heroes_window2", {
      aidCount: 1,
      fightType: MountType,
    });
    await press("sheet.save:but");
    for (const id of [GLOOP_A_ID, GLOOP_S_ID, GLOOP_SS_ID, GLOOP_SSS_ID]) pick(id);
    await press("main.place1");
    expect(getChosenIds()).toEqual([GLOOP_SSS_ID, GLOOP_SS_ID, GLOOP_S_ID]);
    await press("sheet.save:but");
    expect(await acceptSaves()).toEqual([]);
    await press("sheet.optimize:but");
    await press("sheet.save:but");
    expect(await acceptSaves()).toEqual([
      createRequest(MountType, [GLOOP_SSS_ID, GLOOP_SS_ID, GLOOP_S_ID, GLOOP_A_ID]),
    ]);
  });

  it("sorts the strongest gloops by skill level, then by quality, stars and level", async () => {
    const highLevel = 19010005;
    const starred = 19010008;
    const skilled = 19010011;
    addGloop(game.player, highLevel, { Level: 90 });
    addGloop(game.player, starred, { Level: 60, Star: 1 });
    addGloop(game.player, skilled, { Star: 3 });
    const { press } = await game.open("select_heroes_window2", { aidCount: 2, fightType: MountType });
    await press("sheet.optimize:but");
    await press("sheet.save:but");
    expect(await acceptSaves()).toEqual([
      createRequest(MountType, [skilled, GLOOP_SSS_ID, GLOOP_SS_ID, starred, highLevel]),
    ]);
  });

  it("keeps the gloop that the journey adds", async () => {
    const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
    const { pick, press } = await open("select_heroes_window3", { aidCount: 3, noClickIdxs: [1] });
    await press("aid.place1");
    expect(tip).toHaveBeenCalledExactlyOnceWith("i18n_31480052");
    tip.mockRestore();
    for (const id of [GLOOP_A_ID, GLOOP_S_ID, GLOOP_SS_ID, GLOOP_SSS_ID]) pick(id);
    await press("sheet.save:but");
    expect(await acceptSaves()).toEqual([
      createRequest(WestJourney, [GLOOP_A_ID, 19010013, GLOOP_SSS_ID, GLOOP_S_ID, 0, GLOOP_SS_ID]),
    ]);
  });
});
