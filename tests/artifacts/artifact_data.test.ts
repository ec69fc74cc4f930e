import { beforeEach, describe, expect, it, vi } from "vitest";
import { ArtifactManager } from "#scripts/artifacts/gamedata_artifact";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Code } from "#server/game/request_error";
import { addAwakened, LEAF, openArtifacts, SPROUT, setSpareCopies, wearArtifact } from "./open_artifacts";

const RARE = 11133011;
const RARE_2 = 11133012;
const EPIC = 11134011;
const MYTHIC = 11136011;
const MYTHIC_5 = 11136015;
const KEY = 3;

let game: Awaited<ReturnType<typeof openArtifacts>>;
let tips: unknown[];
beforeEach(async () => {
  game = await openArtifacts();
  tips = [];
  vi.spyOn(GF, "showTip").mockImplementation((text) => void tips.push(text));
});

async function enter(change: (player: typeof game.player) => void) {
  change(game.player);
  await game.logIn(game.player);
}

const shownArtifacts = () =>
  ArtifactManager.getShowList(LEAF).map(({ ID, Count, gloopId, awakenId }) => [ID, Count, gloopId, awakenId]);

describe("the player's artifacts", () => {
  it("are listed one by one if worn, and as a stack if not", async () => {
    await enter((player) => {
      setSpareCopies(player, { [RARE]: 3, [RARE_2]: 0, [EPIC]: 2 });
      addAwakened(player, KEY, 11137003);
      wearArtifact(player, LEAF, RARE);
      wearArtifact(player, SPROUT, RARE);
    });
    expect(shownArtifacts()).toEqual([
      [RARE, 1, LEAF, 0],
      [RARE, 1, SPROUT, 0],
      [11137003, 1, 0, KEY],
      [EPIC, 2, 0, 0],
      [RARE, 1, 0, 0],
    ]);
    expect(ArtifactManager.getUnusedArtifactCount(RARE)).toBe(1);
    setSpareCopies(game.player, { [RARE]: 2 });
    wearArtifact(game.player, SPROUT, KEY, 11137003);
    await game.sync();
    expect(shownArtifacts()).toEqual([
      [11137003, 1, SPROUT, KEY],
      [RARE, 1, LEAF, 0],
      [EPIC, 2, 0, 0],
      [RARE, 1, 0, 0],
    ]);
    expect([...ArtifactManager.getEquipArtifact()]).toEqual([
      [RARE, [LEAF]],
      [KEY, [SPROUT]],
    ]);
    expect(ArtifactManager.getRoleArtifactItemId(KEY, 11137003)).toBe(11137003);
    expect([
      ArtifactManager.getArtifactStarLevel(KEY, 1),
      ArtifactManager.getArtifactStarLevel(RARE_2, 0),
      ArtifactManager.getArtifactStarLevel(1, 0),
    ]).toEqual([5, 2, 5]);
  });

  it("can be melted down, except worn ones and one copy of the target", async () => {
    await enter((player) => {
      setSpareCopies(player, { [MYTHIC]: 2, [RARE]: 2, [RARE_2]: 1 });
      wearArtifact(player, LEAF, RARE);
    });
    const ids = (target: number) => ArtifactManager.getUnusedList(target).map(({ id }) => id);
    expect(ids(0)).toEqual([RARE, RARE_2, MYTHIC, MYTHIC]);
    expect(ids(MYTHIC)).toEqual([RARE, RARE_2, MYTHIC]);
    const [first, second] = ArtifactManager.awakeUnusedList;
    first.select = second.select = true;
    expect(ArtifactManager.getSelectExps(ArtifactManager.awakeUnusedList)).toBe(5 + 55);
  });

  it("light the badge once there are enough spare copies for another star", async () => {
    await enter((player) => setSpareCopies(player, { [RARE]: 10 }));
    const badge = () => Boolean(RedDotSystem.getInstance().getRedDot(RedDotKey.Artifact));
    expect([ArtifactManager.getCanUseNum(RARE, 0), ArtifactManager.isUpgradeGoods(), badge()]).toEqual([
      9,
      false,
      false,
    ]);
    wearArtifact(game.player, LEAF, RARE);
    await game.sync();
    expect([ArtifactManager.getUseGloopId(RARE_2), ArtifactManager.getCanUseNum(RARE, LEAF)]).toEqual([
      LEAF,
      9,
    ]);
    setSpareCopies(game.player, { [RARE]: 11 });
    await game.sync();
    await game.play(1);
    expect([ArtifactManager.isUpgradeGoods(), badge()]).toEqual([true, true]);
    expect(ArtifactManager.getCanUseNum(EPIC, 0)).toBe(0);
  });
});

describe("requests", () => {
  it("identify an awakened artifact by its key alone, and only report successes to the player", async () => {
    await enter(() => {});
    const wearing = ArtifactManager.artifactWear(11137000, LEAF, KEY);
    expect(game.server.requests()).toEqual([
      { name: "ArtifactWear", ItemId: 0, GloopId: LEAF, AwakenArtifactId: KEY },
    ]);
    await game.server.respond("ArtifactWear", { Code: Code.IllegalParameter });
    expect(await wearing).toBe(false);
    // This is the text for a success. Another module shows the errors.
    expect(tips.splice(0)).not.toContain("i18n_1018");
    const moving = ArtifactManager.artifactReplace(RARE, LEAF, SPROUT);
    expect(game.server.requests()).toEqual([
      { name: "ArtifactReplace", ItemId: RARE, GloopId: LEAF, FromGloopId: SPROUT, AwakenArtifactId: 0 },
    ]);
    await game.server.respond("ArtifactReplace", { Code: 0 });
    expect([await moving, tips]).toEqual([true, ["i18n_1018"]]);
  });

  it("pay for a star once, however often its button is tapped", async () => {
    await enter((player) => setSpareCopies(player, { [RARE]: 30 }));
    const request = { name: "ArtifactUpgrade", ItemId: RARE, GloopId: 0 };
    const taps = [1, 2].map(() => ArtifactManager.artifactUpgrade(RARE, 0));
    await game.server.respond("ArtifactUpgrade", { Code: 0 });
    expect([await Promise.all(taps), game.server.requests()]).toEqual([[true, false], [request]]);
    ArtifactManager.artifactUpgrade(RARE, 0);
    expect(game.server.requests()).toEqual([request]);
  });

  it("keep a copy selected when it becomes an awakened artifact, and when that gains levels", async () => {
    await enter((player) => setSpareCopies(player, { [MYTHIC_5]: 1, [RARE]: 1 }));
    const events: number[] = [];
    Notifier.listen(GameEventType.AWAKEN_ARTIFACT_UPDATE, (id: number) => void events.push(id), events);
    expect(ArtifactManager.getAwakenCostCfg(11137000, 0)).toMatchObject({ curExps: 0, maxExps: 1000 });
    const charging = ArtifactManager.artifactCharge({ itemId: MYTHIC_5, gloopId: LEAF, materials: [RARE] });
    await game.server.respond("ArtifactCharge", { Code: 0, AwakenArtifactId: KEY });
    await charging;
    expect(ArtifactManager.selectAwaken).toEqual({ artifactId: 11137000, gloopId: LEAF, awakenId: KEY });
    expect(events.splice(0)).toEqual([11137000]);

    addAwakened(game.player, KEY, 11137001, 30);
    addAwakened(game.player, KEY + 1, 11137105);
    await game.sync();
    expect(ArtifactManager.selectAwaken.artifactId).toBe(11137001);
    expect(ArtifactManager.getSelectAwakenCostCfg()).toEqual({
      curExps: 30,
      maxExps: 1250,
      costCount: "11012003:12,11136011:1",
    });
    expect(events).toEqual(expect.arrayContaining([-1, 11137001, 11137105]));
  });

  it("select the awakened artifact even if the response was lost, so that no other copy is charged", async () => {
    await enter((player) => setSpareCopies(player, { [MYTHIC_5]: 2, [RARE]: 1 }));
    const charging = ArtifactManager.artifactCharge({ itemId: MYTHIC_5, materials: [RARE] });
    core.TCP.close();
    await game.play(1.1);
    const latest = KEY + 1;
    await enter((player) => {
      addAwakened(player, latest, 11137000, 5);
      player.ArtifactManager.Counter = latest;
    });
    expect([await charging, ArtifactManager.selectAwaken.awakenId]).toEqual([false, latest]);
  });
});
