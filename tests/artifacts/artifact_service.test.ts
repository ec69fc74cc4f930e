import { beforeEach, describe, expect, it } from "vitest";
import { addGloop, give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { addGoods, setMainProgress } from "../gear/game_with_gear";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { ALL_UNLOCKED_STAGE_ID } from "../support/stages";

const RARE_ARTIFACT_IDS = [11133011, 11133012, 11133013];
const MYTHIC_ID = 11136011;
const MYTHIC_5_ID = 11136015;
const STONE_ID = 11012003;
const LEAF_ID = 19010001;
const SPROUT_ID = 19010002;

let player: Player;
beforeEach(() => {
  player = createNewPlayer();
  setMainProgress(player.record, ALL_UNLOCKED_STAGE_ID, 51010045);
  // Make the server old, because the feature unlocks some days after the server's opening.
  player.record.UgcManager.serverOpenTime = 1;
  addGloop(player.record, SPROUT_ID);
  // Unlocks the first mount now, because it raises the attack too.
  settle(player);
});

const getArtifactRecord = () => player.record.ArtifactManager;
const getCount = (id: number) => getArtifactRecord().Artifacts.get(id)?.Count ?? 0;
const getWornArtifact = (id: number) => {
  const { ArtifactId, AwakenArtifact } = player.record.GloopManager.get(id) ?? {};
  return [ArtifactId, AwakenArtifact];
};
const getCode = (name: Parameters<typeof sendRequest>[1], claims: object) =>
  sendRequest(player, name, claims).Code;

describe("wearing", () => {
  it("takes a free copy, and strengthens all gloops", () => {
    addGoods(getArtifactRecord().Artifacts, [RARE_ARTIFACT_IDS[0], 0, 1]);
    const attack = player.record.AttackProp.Value;
    const wear = { ItemId: RARE_ARTIFACT_IDS[0], GloopId: LEAF_ID, AwakenArtifactId: 0 };
    expect(getCode("ArtifactWear", wear)).toBe(Code.Ok);
    expect(player.record.AttackProp.Value).toBeCloseTo(1.2 * attack);
    expect(getCode("ArtifactWear", { ...wear, GloopId: SPROUT_ID })).toBe(Code.TooFewItems);
    expect(getCode("ArtifactWear", { ...wear, GloopId: 1 })).toBe(Code.GloopNotOwned);

    const move = { ...wear, GloopId: SPROUT_ID, FromGloopId: LEAF_ID };
    expect(getCode("ArtifactReplace", { ...move, ItemId: RARE_ARTIFACT_IDS[1] })).toBe(Code.NotServed);
    expect(getCode("ArtifactReplace", move)).toBe(Code.Ok);
    expect(getWornArtifact(LEAF_ID)).toEqual([0, 0]);
    expect(getWornArtifact(SPROUT_ID)).toEqual([RARE_ARTIFACT_IDS[0], 0]);
    expect(getCode("ArtifactUnWear", wear)).toBe(Code.NotServed);
    expect(getCode("ArtifactUnWear", { ...wear, GloopId: SPROUT_ID })).toBe(Code.Ok);
    expect(player.record.AttackProp.Value).toBeCloseTo(attack);
    setMainProgress(player.record, 0, 51010001);
    expect(getCode("ArtifactWear", wear)).toBe(Code.Locked);
  });
});

describe("stars", () => {
  it("cost spare copies, and return all of them on a reset", () => {
    addGoods(getArtifactRecord().Artifacts, [RARE_ARTIFACT_IDS[0], 0, 21]);
    const wear = { ItemId: RARE_ARTIFACT_IDS[0], AwakenArtifactId: 0 };
    sendRequest(player, "ArtifactWear", { ...wear, GloopId: LEAF_ID });
    expect(getCode("ArtifactUpgrade", { ItemId: RARE_ARTIFACT_IDS[0], GloopId: LEAF_ID })).toBe(Code.Ok);
    expect(getWornArtifact(LEAF_ID)).toEqual([RARE_ARTIFACT_IDS[1], 0]);
    expect(getCount(RARE_ARTIFACT_IDS[0])).toBe(10);
    expect(getCount(RARE_ARTIFACT_IDS[1])).toBe(1);
    // A copy can't pay for its own star, and a worn copy can't pay for another one.
    expect(getCode("ArtifactUpgrade", { ItemId: RARE_ARTIFACT_IDS[0], GloopId: 0 })).toBe(Code.TooFewItems);
    sendRequest(player, "ArtifactWear", { ...wear, GloopId: SPROUT_ID });
    expect(getCode("ArtifactUpgrade", { ItemId: RARE_ARTIFACT_IDS[1], GloopId: LEAF_ID })).toBe(
      Code.TooFewItems,
    );
    sendRequest(player, "ArtifactUnWear", { ...wear, GloopId: SPROUT_ID });
    expect(getCode("ArtifactUpgrade", { ItemId: RARE_ARTIFACT_IDS[1], GloopId: LEAF_ID })).toBe(Code.Ok);
    expect(getCount(RARE_ARTIFACT_IDS[0])).toBe(0);
    expect(getCount(RARE_ARTIFACT_IDS[2])).toBe(1);

    expect(getCode("ArtifactReset", { ItemId: RARE_ARTIFACT_IDS[2], GloopId: 0 })).toBe(Code.NotServed);
    expect(getCode("ArtifactReset", { ItemId: RARE_ARTIFACT_IDS[2], GloopId: LEAF_ID })).toBe(Code.Ok);
    expect(getWornArtifact(LEAF_ID)).toEqual([RARE_ARTIFACT_IDS[0], 0]);
    expect(getCount(RARE_ARTIFACT_IDS[0])).toBe(21);
    expect(getCount(RARE_ARTIFACT_IDS[2])).toBe(0);
    addGoods(getArtifactRecord().Artifacts, [MYTHIC_5_ID, 0, 1]);
    expect(getCode("ArtifactUpgrade", { ItemId: MYTHIC_5_ID, GloopId: 0 })).toBe(Code.HighestLevel);
  });
});

describe("awakening", () => {
  const charge = (Materials: unknown, claims = {}) =>
    sendRequest(player, "ArtifactCharge", {
      ItemId: 0,
      GloopId: 0,
      AwakenArtifactId: 0,
      Materials,
      ...claims,
    });

  it("turns a copy into an artifact of its own, which its wearer keeps", () => {
    addGoods(getArtifactRecord().Artifacts, [MYTHIC_5_ID, 0, 2], [MYTHIC_ID, 0, 2]);
    sendRequest(player, "ArtifactWear", { ItemId: MYTHIC_5_ID, GloopId: LEAF_ID, AwakenArtifactId: 0 });
    const target = { ItemId: MYTHIC_5_ID, GloopId: LEAF_ID };
    const awakened = charge([MYTHIC_ID], target);
    const { AwakenArtifactId } = awakened;
    expect(awakened.Code).toBe(Code.Ok);
    expect(getWornArtifact(LEAF_ID)).toEqual([AwakenArtifactId, 11137000]);
    expect(getCount(MYTHIC_5_ID)).toBe(1);
    expect(getCount(MYTHIC_ID)).toBe(1);
    const awaken = () => getCode("ArtifactAwaken", { AwakenArtifactId });
    expect(awaken()).toBe(Code.TooFewItems);
    give(player.record, [{ itemId: STONE_ID, count: 10 }]);
    expect(awaken()).toBe(Code.Ok);
    expect(getWornArtifact(LEAF_ID)).toEqual([AwakenArtifactId, 11137001]);
    expect(getCount(MYTHIC_ID)).toBe(0);
    const wear = () => getCode("ArtifactWear", { ItemId: 0, GloopId: SPROUT_ID, AwakenArtifactId });
    expect(wear(), "the player owns only one").toBe(Code.NotServed);
    sendRequest(player, "ArtifactUnWear", { ItemId: 0, GloopId: LEAF_ID, AwakenArtifactId });
    expect(wear()).toBe(Code.Ok);
    expect(getWornArtifact(LEAF_ID)).toEqual([0, 0]);
    expect(getWornArtifact(SPROUT_ID)).toEqual([AwakenArtifactId, 11137001]);
    // Without experience there is no further level.
    expect(awaken()).toBe(Code.NotServed);
    expect(charge([MYTHIC_5_ID], { AwakenArtifactId }).Code).toBe(Code.Ok);
    expect(getArtifactRecord().AwakenArtifacts.get(AwakenArtifactId)).toMatchObject({
      ArtifactID: 11137001,
      Exps: 5000,
    });
    expect(charge([RARE_ARTIFACT_IDS[0]], { AwakenArtifactId }).Code).toBe(Code.HighestLevel);
  });

  it("melts nothing that is worn, missing, or the target itself", () => {
    addGoods(getArtifactRecord().Artifacts, [MYTHIC_5_ID, 0, 1], [RARE_ARTIFACT_IDS[0], 0, 1]);
    const target = { ItemId: MYTHIC_5_ID };
    expect(charge([MYTHIC_5_ID], target).Code).toBe(Code.TooFewItems);
    expect(charge([RARE_ARTIFACT_IDS[0], RARE_ARTIFACT_IDS[0]], target).Code).toBe(Code.TooFewItems);
    expect(charge([], target).Code).toBe(Code.IllegalParameter);
    expect(charge("all", target).Code).toBe(Code.IllegalParameter);
    expect(charge([MYTHIC_5_ID], { ItemId: RARE_ARTIFACT_IDS[0] }).Code).toBe(Code.IllegalParameter);
    expect(charge([RARE_ARTIFACT_IDS[0]], { AwakenArtifactId: 9 }).Code).toBe(Code.IllegalParameter);
    expect(getCount(MYTHIC_5_ID)).toBe(1);
    expect(getCount(RARE_ARTIFACT_IDS[0])).toBe(1);
  });
});
