import { beforeEach, describe, expect, it } from "vitest";
import { addGloop, give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { settle } from "#server/game/settle";
import { addGoods, setMainProgress } from "../gear/open_gear";
import { createNewPlayer, sendRequest } from "../server/game/new_player";

const RARE_ARTIFACTS = [11133011, 11133012, 11133013];
const MYTHIC = 11136011;
const MYTHIC_5 = 11136015;
const STONE = 11012003;
const LEAF = 19010001;
const SPROUT = 19010002;

let player: Player;
beforeEach(() => {
  player = createNewPlayer();
  setMainProgress(player.record, 220999999, 51010045);
  // Make the server old, because the feature unlocks some days after the server's opening.
  player.record.UgcManager.serverOpenTime = 1;
  addGloop(player.record, SPROUT);
  // Unlocks the first mount now, because it raises the attack too.
  settle(player);
});

const artifacts = () => player.record.ArtifactManager;
const countOf = (id: number) => artifacts().Artifacts.get(id)?.Count ?? 0;
const wornArtifact = (id: number) => {
  const { ArtifactId, AwakenArtifact } = player.record.GloopManager.get(id) ?? {};
  return [ArtifactId, AwakenArtifact];
};
const code = (name: Parameters<typeof sendRequest>[1], claims: object) =>
  sendRequest(player, name, claims).Code;

describe("wearing", () => {
  it("takes a free copy, and strengthens all gloops", () => {
    addGoods(artifacts().Artifacts, [RARE_ARTIFACTS[0], 0, 1]);
    const attack = player.record.AttackProp.Value;
    const wear = { ItemId: RARE_ARTIFACTS[0], GloopId: LEAF, AwakenArtifactId: 0 };
    expect(code("ArtifactWear", wear)).toBe(Code.Ok);
    expect(player.record.AttackProp.Value).toBeCloseTo(1.2 * attack);
    expect(code("ArtifactWear", { ...wear, GloopId: SPROUT })).toBe(Code.TooFewItems);
    expect(code("ArtifactWear", { ...wear, GloopId: 1 })).toBe(Code.GloopNotOwned);

    const move = { ...wear, GloopId: SPROUT, FromGloopId: LEAF };
    expect(code("ArtifactReplace", { ...move, ItemId: RARE_ARTIFACTS[1] })).toBe(Code.NotServed);
    expect(code("ArtifactReplace", move)).toBe(Code.Ok);
    expect([wornArtifact(LEAF), wornArtifact(SPROUT)]).toEqual([
      [0, 0],
      [RARE_ARTIFACTS[0], 0],
    ]);
    expect(code("ArtifactUnWear", wear)).toBe(Code.NotServed);
    expect(code("ArtifactUnWear", { ...wear, GloopId: SPROUT })).toBe(Code.Ok);
    expect(player.record.AttackProp.Value).toBeCloseTo(attack);
    setMainProgress(player.record, 0, 51010001);
    expect(code("ArtifactWear", wear)).toBe(Code.Locked);
  });
});

describe("stars", () => {
  it("cost spare copies, and return all of them on a reset", () => {
    addGoods(artifacts().Artifacts, [RARE_ARTIFACTS[0], 0, 21]);
    const wear = { ItemId: RARE_ARTIFACTS[0], AwakenArtifactId: 0 };
    sendRequest(player, "ArtifactWear", { ...wear, GloopId: LEAF });
    expect(code("ArtifactUpgrade", { ItemId: RARE_ARTIFACTS[0], GloopId: LEAF })).toBe(Code.Ok);
    expect([wornArtifact(LEAF), countOf(RARE_ARTIFACTS[0]), countOf(RARE_ARTIFACTS[1])]).toEqual([
      [RARE_ARTIFACTS[1], 0],
      10,
      1,
    ]);
    // A copy can't pay for its own star, and a worn copy can't pay for another one.
    expect(code("ArtifactUpgrade", { ItemId: RARE_ARTIFACTS[0], GloopId: 0 })).toBe(Code.TooFewItems);
    sendRequest(player, "ArtifactWear", { ...wear, GloopId: SPROUT });
    expect(code("ArtifactUpgrade", { ItemId: RARE_ARTIFACTS[1], GloopId: LEAF })).toBe(Code.TooFewItems);
    sendRequest(player, "ArtifactUnWear", { ...wear, GloopId: SPROUT });
    expect(code("ArtifactUpgrade", { ItemId: RARE_ARTIFACTS[1], GloopId: LEAF })).toBe(Code.Ok);
    expect([countOf(RARE_ARTIFACTS[0]), countOf(RARE_ARTIFACTS[2])]).toEqual([0, 1]);

    expect(code("ArtifactReset", { ItemId: RARE_ARTIFACTS[2], GloopId: 0 })).toBe(Code.NotServed);
    expect(code("ArtifactReset", { ItemId: RARE_ARTIFACTS[2], GloopId: LEAF })).toBe(Code.Ok);
    expect([wornArtifact(LEAF), countOf(RARE_ARTIFACTS[0]), countOf(RARE_ARTIFACTS[2])]).toEqual([
      [RARE_ARTIFACTS[0], 0],
      21,
      0,
    ]);
    addGoods(artifacts().Artifacts, [MYTHIC_5, 0, 1]);
    expect(code("ArtifactUpgrade", { ItemId: MYTHIC_5, GloopId: 0 })).toBe(Code.HighestLevel);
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
    addGoods(artifacts().Artifacts, [MYTHIC_5, 0, 2], [MYTHIC, 0, 2]);
    sendRequest(player, "ArtifactWear", { ItemId: MYTHIC_5, GloopId: LEAF, AwakenArtifactId: 0 });
    const target = { ItemId: MYTHIC_5, GloopId: LEAF };
    const awakened = charge([MYTHIC], target);
    const { AwakenArtifactId } = awakened;
    expect(awakened.Code).toBe(Code.Ok);
    expect(wornArtifact(LEAF)).toEqual([AwakenArtifactId, 11137000]);
    expect(countOf(MYTHIC_5)).toBe(1);
    expect(countOf(MYTHIC)).toBe(1);
    const awaken = () => code("ArtifactAwaken", { AwakenArtifactId });
    expect(awaken()).toBe(Code.TooFewItems);
    give(player.record, [{ itemId: STONE, count: 10 }]);
    expect(awaken()).toBe(Code.Ok);
    expect(wornArtifact(LEAF)).toEqual([AwakenArtifactId, 11137001]);
    expect(countOf(MYTHIC)).toBe(0);
    const wear = () => code("ArtifactWear", { ItemId: 0, GloopId: SPROUT, AwakenArtifactId });
    expect(wear(), "the player owns only one").toBe(Code.NotServed);
    sendRequest(player, "ArtifactUnWear", { ItemId: 0, GloopId: LEAF, AwakenArtifactId });
    expect(wear()).toBe(Code.Ok);
    expect(wornArtifact(LEAF)).toEqual([0, 0]);
    expect(wornArtifact(SPROUT)).toEqual([AwakenArtifactId, 11137001]);
    // Without experience there is no further level.
    expect(awaken()).toBe(Code.NotServed);
    expect(charge([MYTHIC_5], { AwakenArtifactId }).Code).toBe(Code.Ok);
    expect(artifacts().AwakenArtifacts.get(AwakenArtifactId)).toMatchObject({
      ArtifactID: 11137001,
      Exps: 5000,
    });
    expect(charge([RARE_ARTIFACTS[0]], { AwakenArtifactId }).Code).toBe(Code.HighestLevel);
  });

  it("melts nothing that is worn, missing, or the target itself", () => {
    addGoods(artifacts().Artifacts, [MYTHIC_5, 0, 1], [RARE_ARTIFACTS[0], 0, 1]);
    const target = { ItemId: MYTHIC_5 };
    expect(charge([MYTHIC_5], target).Code).toBe(Code.TooFewItems);
    expect(charge([RARE_ARTIFACTS[0], RARE_ARTIFACTS[0]], target).Code).toBe(Code.TooFewItems);
    expect(charge([], target).Code).toBe(Code.IllegalParameter);
    expect(charge("all", target).Code).toBe(Code.IllegalParameter);
    expect(charge([MYTHIC_5], { ItemId: RARE_ARTIFACTS[0] }).Code).toBe(Code.IllegalParameter);
    expect(charge([RARE_ARTIFACTS[0]], { AwakenArtifactId: 9 }).Code).toBe(Code.IllegalParameter);
    expect([countOf(MYTHIC_5), countOf(RARE_ARTIFACTS[0])]).toEqual([1, 1]);
  });
});
