import { beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ArtifactAwakeItem } from "#scripts/artifacts/artifact_awake_item";
import type { ArtifactItem } from "#scripts/artifacts/artifact_item";
import { ArtifactManager } from "#scripts/artifacts/gamedata_artifact";
import type { PersonalArtifactItem } from "#scripts/artifacts/personal_artifact_item";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { GameEntity } from "#scripts/entity/game_entity";
import { GF } from "#scripts/global/definitions/global_functions";
import { addAwakened, LEAF, openArtifacts, SPROUT, setSpareCopies, wearArtifact } from "./open_artifacts";

const RARE = 11133011;
const RARE_2 = 11133012;
const EPIC = 11134011;
const MYTHIC_5 = 11136015;
const KEY = 3;

const stoneStack = (Count: number) => Object.assign(new GameEntity.GameItem(), { ItemId: 11012003, Count });

let game: Awaited<ReturnType<typeof openArtifacts>>;
beforeEach(async () => {
  game = await openArtifacts();
});

const helpers = (window: BaseWindow) => {
  const find = (path: string) => window.node.find(path) as Node;
  return {
    find,
    textAt: (path: string) => find(path).getComponent<Label>("Label")?.text,
    canPress: (path: string) =>
      find(path).activeInHierarchy && find(path).getComponent<Button>("Button")?.interactable,
    async press(node: Node | string) {
      game.tap(typeof node === "string" ? find(node) : node);
      // Buttons are disabled for a moment after two quick taps.
      await game.play(0.4);
    },
  };
};

async function open(artifactId = 0, awakened = 0) {
  await game.logIn(game.player);
  const param = { gloopId: LEAF, artifactId, awaken: awakened };
  const window = await game.openWindow<BaseWindow>("personal_artifact_window", param);
  const items = () =>
    window.node
      .getComponentsInChildren<PersonalArtifactItem>("personal_artifact_item")
      .filter((item) => item.node.activeInHierarchy);
  return { ...helpers(window), window, items };
}

it("sends players without artifacts to the forge", async () => {
  const { find } = await open();
  expect(
    ["empty", "unselected", "detail", "buttons"].map((name) => find(`windowNode.${name}`).active),
  ).toEqual([true, false, false, false]);
});

it("lets a gloop take an artifact from another one, and shows it afterwards", async () => {
  setSpareCopies(game.player, { [RARE]: 1, [EPIC]: 1 });
  wearArtifact(game.player, SPROUT, EPIC);
  const { items, press, find, textAt } = await open();
  await game.waitUntil(() => items().length === 2);
  expect(find("windowNode.unselected").active).toBe(true);
  await press(items()[0].node.find("btn") as Node);
  expect(textAt("windowNode.detail.take.row1.value:lab")).toBe("+50%");
  expect(textAt("windowNode.detail.battle.row1.value:lab")).toBe("+40%");
  await press("windowNode.buttons.btn_equip");
  expect(game.server.requests()).toEqual([
    { name: "ArtifactReplace", ItemId: EPIC, GloopId: LEAF, FromGloopId: SPROUT, AwakenArtifactId: 0 },
  ]);
  wearArtifact(game.player, SPROUT, 0);
  wearArtifact(game.player, LEAF, EPIC);
  await game.sync();
  await game.server.respond("ArtifactReplace", { Code: 0 });
  await game.play(0.5);
  expect(ArtifactManager.selectObj).toEqual({ itemId: EPIC, gloopId: LEAF, awakenId: 0 });
  expect(items().map(({ select, worn }) => [select.active, worn.active])).toEqual([
    [true, true],
    [false, false],
  ]);
  expect(find("windowNode.buttons.btn_unequip").active).toBe(true);

  // The artifact was taken off, but the response was lost. After the login, no gloop wears it.
  wearArtifact(game.player, LEAF, 0);
  await game.logIn(game.player);
  expect(ArtifactManager.selectObj).toEqual({ itemId: 0, gloopId: 0, awakenId: 0 });
  expect(find("windowNode.unselected").active).toBe(true);
});

it("takes nothing from another gloop if there is an equal spare copy, or if the gloop wears one already", async () => {
  setSpareCopies(game.player, { [EPIC]: 2 });
  wearArtifact(game.player, SPROUT, EPIC);
  const { items, press } = await open();
  const lent = await game.waitUntil(() => items().find((item) => item.lent.active));
  await press(lent.node.find("btn") as Node);
  await press("windowNode.buttons.btn_equip");
  expect(game.server.requests()).toEqual([
    { name: "ArtifactWear", ItemId: EPIC, GloopId: LEAF, AwakenArtifactId: 0 },
  ]);
  wearArtifact(game.player, LEAF, EPIC);
  await game.sync();
  await game.server.respond("ArtifactWear", { Code: 0 });
  await game.play(0.5);

  await press(
    items()
      .find((item) => item.lent.active)
      ?.node.find("btn") as Node,
  );
  await press("windowNode.buttons.btn_equip");
  expect(game.server.requests()).toEqual([]);
  expect(ArtifactManager.selectObj).toEqual({ itemId: EPIC, gloopId: LEAF, awakenId: 0 });
});

it("keeps the artifact that the player selected after sending the request", async () => {
  setSpareCopies(game.player, { [RARE]: 11, [EPIC]: 1 });
  wearArtifact(game.player, LEAF, RARE);
  const { items, press } = await open(RARE);
  await press("windowNode.buttons.btn_upgrade");
  const other = await game.waitUntil(() => items().find((item) => !item.worn.active));
  await press(other.node.find("btn") as Node);
  const selection = { ...ArtifactManager.selectObj };
  setSpareCopies(game.player, { [RARE]: 0, [RARE_2]: 1 });
  wearArtifact(game.player, LEAF, RARE_2);
  await game.sync();
  await game.server.respond("ArtifactUpgrade", { Code: 0 });
  expect(ArtifactManager.selectObj).toEqual(selection);
});

it("raises stars, and resets them after a confirmation", async () => {
  setSpareCopies(game.player, { [RARE]: 11 });
  wearArtifact(game.player, LEAF, RARE);
  const { press, textAt, canPress } = await open(RARE);
  expect(textAt("windowNode.buttons.btn_upgrade.face.cost.cost:lab")).toBe("10/10");
  expect(canPress("windowNode.buttons.btn_reset")).toBe(false);
  await press("windowNode.buttons.btn_upgrade");
  expect(game.server.requests()).toEqual([{ name: "ArtifactUpgrade", ItemId: RARE, GloopId: LEAF }]);
  setSpareCopies(game.player, { [RARE]: 0, [RARE_2]: 1 });
  wearArtifact(game.player, LEAF, RARE_2);
  await game.sync();
  await game.server.respond("ArtifactUpgrade", { Code: 0 });
  // The tip blocks touches while it appears.
  await game.play(0.5);
  expect(canPress("windowNode.buttons.btn_upgrade")).toBe(false);

  await press("windowNode.buttons.btn_reset");
  const question = helpers(await game.findWindow<BaseWindow>("artifact_refund_window"));
  expect(question.textAt("window.count:lab")).toBe("x10");
  await question.press("window.sure:but");
  expect(game.server.requests()).toEqual([{ name: "ArtifactReset", ItemId: RARE_2, GloopId: LEAF }]);
  await game.server.respond("ArtifactReset", { Code: 0 });
  expect(ArtifactManager.selectObj).toEqual({ itemId: RARE, gloopId: LEAF, awakenId: 0 });
});

it("melts down as much as a level needs, and announces the new level", async () => {
  setSpareCopies(game.player, { [MYTHIC_5]: 1, [RARE]: 1, 11135015: 1, 11136011: 2 });
  const { press, items } = await open();
  const mythic = await game.waitUntil(() => items().find(({ entry }) => entry?.ID === MYTHIC_5));
  await press(mythic.node.find("btn") as Node);
  await press("windowNode.buttons.btn_awake");
  const awaking = helpers(await game.findWindow<BaseWindow>("artifact_awake_window"));
  const growth = "windowNode.growth";
  expect(["btn_charge", "btn_awake"].map((name) => awaking.canPress(`${growth}.${name}`))).toEqual([
    false,
    false,
  ]);
  expect(awaking.find("windowNode.battle.row4.new").activeInHierarchy).toBe(true);
  const longName = awaking.find("windowNode.battle.row3.name:lab").getComponent<Label>("Label");
  expect([longName?.text, longName?.fitScale]).toEqual(["Damage Reflection", 1]);

  await awaking.press(`${growth}.btn_select`);
  const choice = helpers(await game.findWindow<BaseWindow>("artifact_awake_select_window"));
  await choice.press("window.qualities.Toggle3");
  await choice.press("window.ok:but");
  const melted = () =>
    awaking
      .find(growth)
      .getComponentsInChildren<ArtifactAwakeItem>("artifact_awake_item")
      .flatMap(({ select, material }) => (select.active ? material?.id : []));
  expect(melted()).toEqual([RARE, 11135015]);
  await awaking.press(`${growth}.btn_charge`);
  expect(game.server.requests()).toEqual([
    {
      name: "ArtifactCharge",
      ItemId: MYTHIC_5,
      GloopId: 0,
      AwakenArtifactId: 0,
      Materials: [RARE, 11135015],
    },
  ]);
  setSpareCopies(game.player, { [MYTHIC_5]: 0, [RARE]: 0, 11135015: 0 });
  addAwakened(game.player, KEY, 11137000, 2705);
  game.player.BagManager.add(11012003, stoneStack(10));
  await game.sync();
  await game.server.respond("ArtifactCharge", { Code: 0, AwakenArtifactId: KEY });
  await game.play(0.5);
  expect(ArtifactManager.selectObj).toEqual({ itemId: 11137000, gloopId: 0, awakenId: KEY });
  await awaking.press(`${growth}.btn_awake`);
  expect(game.server.requests()).toEqual([{ name: "ArtifactAwaken", AwakenArtifactId: KEY }]);
  addAwakened(game.player, KEY, 11137001, 1705);
  await game.sync();
  await game.server.respond("ArtifactAwaken", { Code: 0 });
  const popup = helpers(await game.findWindow<BaseWindow>("artifact_awake_up_window"));
  expect(popup.textAt("window.name:lab")).toMatch(/ \+1$/);
});

it("never proposes to melt copies that an awakening needs, now or later", async () => {
  const needed = 11136011;
  const other = 11136021;
  const free = 11136031;
  setSpareCopies(game.player, { [MYTHIC_5]: 1, [needed]: 10, [other]: 1 });
  await game.logIn(game.player);
  ArtifactManager.selectAwaken = { artifactId: 11137000, gloopId: 0, awakenId: 0 };
  await game.openWindow<BaseWindow>("artifact_awake_window");
  const proposed = async () => {
    const choice = helpers(await game.openWindow<BaseWindow>("artifact_awake_select_window"));
    await choice.press("window.qualities.Toggle4");
    await choice.press("window.ok:but");
    return ArtifactManager.awakeUnusedList.flatMap(({ id, select }) => (select ? id : []));
  };
  expect(await proposed()).toEqual([other]);
  addAwakened(game.player, KEY, 11137100);
  setSpareCopies(game.player, { [free]: 1 });
  await game.sync();
  expect(await proposed()).toEqual([free]);
  setSpareCopies(game.player, { [needed]: 11, [other]: 0, [free]: 0 });
  await game.sync();
  expect(await proposed()).toEqual([needed]);
  const tip = vi.spyOn(GF, "showTip");
  setSpareCopies(game.player, { [needed]: 10 });
  await game.sync();
  expect([await proposed(), tip.mock.lastCall]).toEqual([[], ["i18n_31160006"]]);
});

it("draws a worn artifact from its item ID and key alone", async () => {
  const { window } = await open();
  let icon = undefined as unknown as Node;
  UIUtils.addView("artifact_item", window.node, undefined, (node) => {
    icon = node;
  });
  await game.waitUntil(() => icon);
  const item = icon.getComponent("artifact_item") as ArtifactItem;
  const visibleParts = () => ["frame", "tag"].map((name) => icon.find(`face.${name}`)?.active);
  item.initData({ artifactId: 77, awakenId: 11137106 });
  expect([visibleParts(), item.face.level.text]).toEqual([[true, true], "+6"]);
  item.initData({ artifactId: RARE_2, awakenId: 0 });
  expect([visibleParts(), icon.find("face.star")?.children.filter(({ active }) => active).length]).toEqual([
    [false, false],
    2,
  ]);
});
