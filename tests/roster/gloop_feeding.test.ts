import { beforeEach, describe, expect, it, vi } from "vitest";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import type { GameGloop } from "#scripts/entity/roster_records";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";
import { GloopFeeding } from "#scripts/roster/gloop_feeding";
import { EXPERIENCE_CRYSTAL_ID } from "#server/game/items";
import { logIn, reports, serverRecord, sync } from "../game_data/signed_in";
import { socket } from "../protocol/scripted_socket";
import { addGloop, GLOOP_A_ID, GLOOP_S_ID, GLOOP_SSS_ID, setItem } from "./gloops";

const showObtainWay = vi.spyOn(GF, "showObtainWay").mockReturnValue();
const getGloop = (id: number) => GameDataRole.getRoleOwnDataById(id) as GameGloop;

let feeding: GloopFeeding;

function start(id: number, values: Partial<GameGloop>, crystals: number) {
  addGloop(serverRecord, id, values);
  setItem(serverRecord, EXPERIENCE_CRYSTAL_ID, crystals);
  logIn();
  socket.takeRequests();
}

const feed = (id: number, steps: number) => {
  const fed: number[] = [];
  for (let step = 0; step < steps; step++) {
    feeding.feed(id);
    fed.push(feeding.curLevelUp);
  }
  return fed;
};

const takeCounts = () => {
  const requests = socket.takeRequests().map(({ fields }) => (fields as { Count: number }).Count);
  if (requests.length > 0) socket.respond("GloopUpgrade", { Code: 0 });
  return requests;
};

beforeEach(() => {
  feeding = new GloopFeeding();
  showObtainWay.mockClear();
});

describe("a press", () => {
  it("speeds up over time, and sends one request", () => {
    start(GLOOP_SSS_ID, { Level: 200, Star: 9 }, 1000);
    expect(feed(GLOOP_SSS_ID, 17)).toEqual([1, 2, 3, 4, 5, 6, 8, 10, 12, 14, 16, 21, 26, 31, 41, 51, 66]);
    expect(GameDataPlayer.getItemCount(EXPERIENCE_CRYSTAL_ID)).toBe(934);
    expect(feeding.end(GLOOP_SSS_ID, 17)).toBe(66);
    expect(takeCounts()).toEqual([66]);
    expect(reports).toHaveBeenCalledWith("c_tech", {
      name: "gloop_upgrade",
      gloop_id: GLOOP_SSS_ID,
      stage: "17_66",
    });
    expect(feeding.curLevelUp).toBe(0);
  });

  it("ends a step at a level that unlocks something", () => {
    start(GLOOP_A_ID, { Level: 4 }, 1000);
    feeding.curLevelUp = 60;
    feeding.feed(GLOOP_A_ID);
    expect(getGloop(GLOOP_A_ID).Level).toBe(5);
    expect(feeding.curLevelUp).toBeLessThan(75);
  });

  it("only spends available crystals, and then shows where to get more", () => {
    start(GLOOP_A_ID, { Level: 30 }, 3);
    feeding.curLevelUp = 60;
    feeding.feed(GLOOP_A_ID);
    expect(feeding.curLevelUp).toBe(63);
    expect(GameDataPlayer.getItemCount(EXPERIENCE_CRYSTAL_ID)).toBe(0);
    expect(showObtainWay.mock.calls).toEqual([]);
    feeding.feed(GLOOP_A_ID);
    expect(feeding.curLevelUp).toBe(63);
    expect(showObtainWay.mock.calls).toEqual([[EXPERIENCE_CRYSTAL_ID]]);
  });

  it("spends no crystal if the gloop is at its maximum", () => {
    start(GLOOP_A_ID, { Level: 100, Exp: 900 }, 5);
    feeding.feed(GLOOP_A_ID);
    expect(feeding.curLevelUp).toBe(0);
    expect(GameDataPlayer.getItemCount(EXPERIENCE_CRYSTAL_ID)).toBe(5);
  });

  it.each([
    // Steps of the button, spent crystals, reported crystals.
    [1, 0, [1]],
    [1, 1, [1]],
    [9, 0, []],
    [2, 5, [5]],
  ])("with %i steps and %i crystals reports %o to the server", (steps, spent, reported) => {
    feeding.curLevelUp = spent;
    feeding.end(GLOOP_A_ID, steps);
    expect(takeCounts()).toEqual(reported);
  });

  it("isn't reverted by the responses to earlier presses", async () => {
    start(GLOOP_S_ID, { Level: 30 }, 5);
    const getState = () => [
      getGloop(GLOOP_S_ID).Level,
      getGloop(GLOOP_S_ID).Exp,
      GameDataPlayer.getItemCount(EXPERIENCE_CRYSTAL_ID),
    ];
    const [first, second, third] = [1, 2, 3].map(() => {
      feeding.feed(GLOOP_S_ID);
      feeding.end(GLOOP_S_ID, 1);
      return getState();
    });
    const respond = async ([Level, Exp, Count]: number[], Code = 0) => {
      addGloop(serverRecord, GLOOP_S_ID, { Level, Exp });
      setItem(serverRecord, EXPERIENCE_CRYSTAL_ID, Count);
      sync();
      socket.respond("GloopUpgrade", { Code });
      await Promise.resolve();
    };
    await respond(first);
    expect(getState()).toEqual(third);
    await respond(second);
    expect(getState()).toEqual(third);
    // After a refusal, the server's values count.
    await respond(second, 3);
    expect(getState()).toEqual(second);
  });

  it("reports the button's steps instead of the spent crystals if the check is disabled", () => {
    SystemInfo.gloopUpgradeCheckSmallerCount = 0;
    feeding.curLevelUp = 5;
    feeding.end(GLOOP_A_ID, 2);
    SystemInfo.gloopUpgradeCheckSmallerCount = 1;
    expect(takeCounts()).toEqual([2]);
  });
});
