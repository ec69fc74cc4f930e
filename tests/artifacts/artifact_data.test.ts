import { beforeEach, describe, expect, it, vi } from "vitest";
import { ArtifactManager } from "#scripts/artifacts/gamedata_artifact";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Code } from "#server/game/request_error";
import {
  addAwakenedArtifact,
  LEAF_ID,
  openGameWithArtifacts,
  SPROUT_ID,
  setSpareCopies,
  wearArtifact,
} from "./game_with_artifacts";

const RARE_ID = 11133011;
const RARE_2_ID = 11133012;
const EPIC_ID = 11134011;
const MYTHIC_ID = 11136011;
const MYTHIC_5_ID = 11136015;
const AWAKENED_KEY = 3;

let game: Awaited<ReturnType<typeof openGameWithArtifacts>>;
let tips: unknown[];
beforeEach(async () => {
  game = await openGameWithArtifacts();
  tips = [];
  vi.spyOn(GF, "showTip").mockImplementation((text) => void tips.push(text));
});

async function logInWith(change: (player: typeof game.player) => void) {
  change(game.player);
  await game.logIn(game.player);
}

const listArtifacts = () =>
  ArtifactManager.getShowList(LEAF_ID).map(({ ID, Count, gloopId, awakenId }) => [
    ID,
    Count,
    gloopId,
    awakenId,
  ]);

describe("the player's artifacts", () => {
  it("are listed one by one if worn, and as a stack if not", async () => {
    await logInWith((player) => {
      setSpareCopies(player, { [RARE_ID]: 3, [RARE_2_ID]: 0, [EPIC_ID]: 2 });
      addAwakenedArtifact(player, AWAKENED_KEY, 11137003);
      wearArtifact(player, LEAF_ID, RARE_ID);
      wearArtifact(player, SPROUT_ID, RARE_ID);
    });
    expect(listArtifacts()).toEqual([
      [RARE_ID, 1, LEAF_ID, 0],
      [RARE_ID, 1, SPROUT_ID, 0],
      [11137003, 1, 0, AWAKENED_KEY],
      [EPIC_ID, 2, 0, 0],
      [RARE_ID, 1, 0, 0],
    ]);
    expect(ArtifactManager.getUnusedArtifactCount(RARE_ID)).toBe(1);
    setSpareCopies(game.player, { [RARE_ID]: 2 });
    wearArtifact(game.player, SPROUT_ID, AWAKENED_KEY, 11137003);
    await game.sync();
    expect(listArtifacts()).toEqual([
      [11137003, 1, SPROUT_ID, AWAKENED_KEY],
      [RARE_ID, 1, LEAF_ID, 0],
      [EPIC_ID, 2, 0, 0],
      [RARE_ID, 1, 0, 0],
    ]);
    expect([...ArtifactManager.getEquipArtifact()]).toEqual([
      [RARE_ID, [LEAF_ID]],
      [AWAKENED_KEY, [SPROUT_ID]],
    ]);
    expect(ArtifactManager.getRoleArtifactItemId(AWAKENED_KEY, 11137003)).toBe(11137003);
    expect(ArtifactManager.getArtifactStarLevel(AWAKENED_KEY, 1)).toBe(5);
    expect(ArtifactManager.getArtifactStarLevel(RARE_2_ID, 0)).toBe(2);
    expect(ArtifactManager.getArtifactStarLevel(1, 0)).toBe(5);
  });

  it("can be melted down, except worn ones and one copy of the artifact that gains the experience", async () => {
    await logInWith((player) => {
      setSpareCopies(player, { [MYTHIC_ID]: 2, [RARE_ID]: 2, [RARE_2_ID]: 1 });
      wearArtifact(player, LEAF_ID, RARE_ID);
    });
    const getMaterialIds = (target: number) => ArtifactManager.getUnusedList(target).map(({ id }) => id);
    expect(getMaterialIds(0)).toEqual([RARE_ID, RARE_2_ID, MYTHIC_ID, MYTHIC_ID]);
    expect(getMaterialIds(MYTHIC_ID)).toEqual([RARE_ID, RARE_2_ID, MYTHIC_ID]);
    const [first, second] = ArtifactManager.awakeUnusedList;
    first.select = second.select = true;
    expect(ArtifactManager.getSelectExps(ArtifactManager.awakeUnusedList)).toBe(5 + 55);
  });

  it("light the badge once there are enough spare copies for another star", async () => {
    await logInWith((player) => setSpareCopies(player, { [RARE_ID]: 10 }));
    const isBadgeLit = () => Boolean(RedDotSystem.getInstance().getRedDot(RedDotKey.Artifact));
    expect(ArtifactManager.getCanUseNum(RARE_ID, 0)).toBe(9);
    expect(ArtifactManager.isUpgradeGoods()).toBe(false);
    expect(isBadgeLit()).toBe(false);
    wearArtifact(game.player, LEAF_ID, RARE_ID);
    await game.sync();
    expect(ArtifactManager.getUseGloopId(RARE_2_ID)).toBe(LEAF_ID);
    expect(ArtifactManager.getCanUseNum(RARE_ID, LEAF_ID)).toBe(9);
    setSpareCopies(game.player, { [RARE_ID]: 11 });
    await game.sync();
    await game.play(1);
    expect(ArtifactManager.isUpgradeGoods()).toBe(true);
    expect(isBadgeLit()).toBe(true);
    expect(ArtifactManager.getCanUseNum(EPIC_ID, 0)).toBe(0);
  });
});

describe("requests", () => {
  it("identify an awakened artifact by its key alone, and only report successes to the player", async () => {
    await logInWith(() => {});
    const wearing = ArtifactManager.artifactWear(11137000, LEAF_ID, AWAKENED_KEY);
    expect(game.server.takeRequests()).toEqual([
      { name: "ArtifactWear", ItemId: 0, GloopId: LEAF_ID, AwakenArtifactId: AWAKENED_KEY },
    ]);
    await game.server.respond("ArtifactWear", { Code: Code.IllegalParameter });
    expect(await wearing).toBe(false);
    // This is the text for a success. Another module shows the errors.
    expect(tips.splice(0)).not.toContain("i18n_1018");
    const moving = ArtifactManager.artifactReplace(RARE_ID, LEAF_ID, SPROUT_ID);
    expect(game.server.takeRequests()).toEqual([
      {
        name: "ArtifactReplace",
        ItemId: RARE_ID,
        GloopId: LEAF_ID,
        FromGloopId: SPROUT_ID,
        AwakenArtifactId: 0,
      },
    ]);
    await game.server.respond("ArtifactReplace", { Code: 0 });
    expect(await moving).toBe(true);
    expect(tips).toEqual(["i18n_1018"]);
  });

  it("pay for a star once, however often its button is tapped", async () => {
    await logInWith((player) => setSpareCopies(player, { [RARE_ID]: 30 }));
    const request = { name: "ArtifactUpgrade", ItemId: RARE_ID, GloopId: 0 };
    const taps = [1, 2].map(() => ArtifactManager.artifactUpgrade(RARE_ID, 0));
    await game.server.respond("ArtifactUpgrade", { Code: 0 });
    expect(await Promise.all(taps)).toEqual([true, false]);
    expect(game.server.takeRequests()).toEqual([request]);
    ArtifactManager.artifactUpgrade(RARE_ID, 0);
    expect(game.server.takeRequests()).toEqual([request]);
  });

  it("keep a copy selected when it becomes an awakened artifact, and when that gains levels", async () => {
    await logInWith((player) => setSpareCopies(player, { [MYTHIC_5_ID]: 1, [RARE_ID]: 1 }));
    const events: number[] = [];
    Notifier.listen(GameEventType.AWAKEN_ARTIFACT_UPDATE, (id: number) => void events.push(id), events);
    expect(ArtifactManager.getAwakenCostCfg(11137000, 0)).toMatchObject({ curExps: 0, maxExps: 1000 });
    const charging = ArtifactManager.artifactCharge({
      itemId: MYTHIC_5_ID,
      gloopId: LEAF_ID,
      materials: [RARE_ID],
    });
    await game.server.respond("ArtifactCharge", { Code: 0, AwakenArtifactId: AWAKENED_KEY });
    await charging;
    expect(ArtifactManager.selectAwaken).toEqual({
      artifactId: 11137000,
      gloopId: LEAF_ID,
      awakenId: AWAKENED_KEY,
    });
    expect(events.splice(0)).toEqual([11137000]);

    addAwakenedArtifact(game.player, AWAKENED_KEY, 11137001, 30);
    addAwakenedArtifact(game.player, AWAKENED_KEY + 1, 11137105);
    await game.sync();
    expect(ArtifactManager.selectAwaken.artifactId).toBe(11137001);
    expect(ArtifactManager.getSelectAwakenCostCfg()).toEqual({
      curExps: 30,
      maxExps: 1250,
      costCount: "11012003:20,11136011:1",
    });
    expect(events).toEqual(expect.arrayContaining([-1, 11137001, 11137105]));
  });

  it("select the awakened artifact even if the response was lost, so that no other copy is charged", async () => {
    await logInWith((player) => setSpareCopies(player, { [MYTHIC_5_ID]: 2, [RARE_ID]: 1 }));
    const charging = ArtifactManager.artifactCharge({ itemId: MYTHIC_5_ID, materials: [RARE_ID] });
    core.TCP.close();
    await game.play(1.1);
    const latest = AWAKENED_KEY + 1;
    await logInWith((player) => {
      addAwakenedArtifact(player, latest, 11137000, 5);
      player.ArtifactManager.Counter = latest;
    });
    expect(await charging).toBe(false);
    expect(ArtifactManager.selectAwaken.awakenId).toEqual(latest);
  });
});
