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
const MYTHIC_5_ID = 11136015;
const AWAKENED_KEY = 3;

const createStones = (Count: number) => Object.assign(new GameEntity.GameItem(), { ItemId: 11012003, Count });

let game: Awaited<ReturnType<typeof openGameWithArtifacts>>;
beforeEach(async () => {
  game = await openGameWithArtifacts();
});

const createHelpers = (window: BaseWindow) => {
  const find = (path: string) => window.node.find(path) as Node;
  return {
    find,
    getText: (path: string) => find(path).getComponent<Label>("Label")?.text,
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
  const param = { gloopId: LEAF_ID, artifactId, awaken: awakened };
  const window = await game.openWindow<BaseWindow>("personal_artifact_window", param);
  const getItems = () =>
    window.node
      .getComponentsInChildren<PersonalArtifactItem>("personal_artifact_item")
      .filter((item) => item.node.activeInHierarchy);
  return { ...createHelpers(window), window, getItems };
}

it("sends players without artifacts to the forge", async () => {
  const { find } = await open();
  expect(
    ["empty", "unselected", "detail", "buttons"].map((name) => find(`windowNode.${name}`).active),
  ).toEqual([true, false, false, false]);
});

it("lets a gloop take an artifact from another one, and shows it afterwards", async () => {
  setSpareCopies(game.player, { [RARE_ID]: 1, [EPIC_ID]: 1 });
  wearArtifact(game.player, SPROUT_ID, EPIC_ID);
  const { getItems, press, find, getText } = await open();
  await game.waitUntil(() => getItems().length === 2);
  expect(find("windowNode.unselected").active).toBe(true);
  await press(getItems()[0].node.find("btn") as Node);
  expect(getText("windowNode.detail.take.row1.value:lab")).toBe("+50%");
  expect(getText("windowNode.detail.battle.row1.value:lab")).toBe("+40%");
  await press("windowNode.buttons.btn_equip");
  expect(game.server.takeRequests()).toEqual([
    {
      name: "ArtifactReplace",
      ItemId: EPIC_ID,
      GloopId: LEAF_ID,
      FromGloopId: SPROUT_ID,
      AwakenArtifactId: 0,
    },
  ]);
  wearArtifact(game.player, SPROUT_ID, 0);
  wearArtifact(game.player, LEAF_ID, EPIC_ID);
  await game.sync();
  await game.server.respond("ArtifactReplace", { Code: 0 });
  await game.play(0.5);
  expect(ArtifactManager.selectObj).toEqual({ itemId: EPIC_ID, gloopId: LEAF_ID, awakenId: 0 });
  expect(getItems().map(({ selection, worn }) => [selection.active, worn.active])).toEqual([
    [true, true],
    [false, false],
  ]);
  expect(find("windowNode.buttons.btn_unequip").active).toBe(true);

  // The artifact was taken off, but the response was lost. After the login, no gloop wears it.
  wearArtifact(game.player, LEAF_ID, 0);
  await game.logIn(game.player);
  expect(ArtifactManager.selectObj).toEqual({ itemId: 0, gloopId: 0, awakenId: 0 });
  expect(find("windowNode.unselected").active).toBe(true);
});

it("takes nothing from another gloop if there is an equal spare copy, or if the gloop wears one already", async () => {
  setSpareCopies(game.player, { [EPIC_ID]: 2 });
  wearArtifact(game.player, SPROUT_ID, EPIC_ID);
  const { getItems, press } = await open();
  const lent = await game.waitUntil(() => getItems().find((item) => item.wornByOtherMark.active));
  await press(lent.node.find("btn") as Node);
  await press("windowNode.buttons.btn_equip");
  expect(game.server.takeRequests()).toEqual([
    { name: "ArtifactWear", ItemId: EPIC_ID, GloopId: LEAF_ID, AwakenArtifactId: 0 },
  ]);
  wearArtifact(game.player, LEAF_ID, EPIC_ID);
  await game.sync();
  await game.server.respond("ArtifactWear", { Code: 0 });
  await game.play(0.5);

  await press(
    getItems()
      .find((item) => item.wornByOtherMark.active)
      ?.node.find("btn") as Node,
  );
  await press("windowNode.buttons.btn_equip");
  expect(game.server.takeRequests()).toEqual([]);
  expect(ArtifactManager.selectObj).toEqual({ itemId: EPIC_ID, gloopId: LEAF_ID, awakenId: 0 });
});

it("keeps the artifact that the player selected after sending the request", async () => {
  setSpareCopies(game.player, { [RARE_ID]: 11, [EPIC_ID]: 1 });
  wearArtifact(game.player, LEAF_ID, RARE_ID);
  const { getItems, press } = await open(RARE_ID);
  await press("windowNode.buttons.btn_upgrade");
  const other = await game.waitUntil(() => getItems().find((item) => !item.worn.active));
  await press(other.node.find("btn") as Node);
  const selection = { ...ArtifactManager.selectObj };
  setSpareCopies(game.player, { [RARE_ID]: 0, [RARE_2_ID]: 1 });
  wearArtifact(game.player, LEAF_ID, RARE_2_ID);
  await game.sync();
  await game.server.respond("ArtifactUpgrade", { Code: 0 });
  expect(ArtifactManager.selectObj).toEqual(selection);
});

it("raises stars, and resets them after a confirmation", async () => {
  setSpareCopies(game.player, { [RARE_ID]: 11 });
  wearArtifact(game.player, LEAF_ID, RARE_ID);
  const { press, getText, canPress } = await open(RARE_ID);
  expect(getText("windowNode.buttons.btn_upgrade.face.cost.cost:lab")).toBe("10/10");
  expect(canPress("windowNode.buttons.btn_reset")).toBe(false);
  await press("windowNode.buttons.btn_upgrade");
  expect(game.server.takeRequests()).toEqual([
    { name: "ArtifactUpgrade", ItemId: RARE_ID, GloopId: LEAF_ID },
  ]);
  setSpareCopies(game.player, { [RARE_ID]: 0, [RARE_2_ID]: 1 });
  wearArtifact(game.player, LEAF_ID, RARE_2_ID);
  await game.sync();
  await game.server.respond("ArtifactUpgrade", { Code: 0 });
  // The tip blocks touches while it appears.
  await game.play(0.5);
  expect(canPress("windowNode.buttons.btn_upgrade")).toBe(false);

  await press("windowNode.buttons.btn_reset");
  const question = createHelpers(await game.findWindow<BaseWindow>("artifact_refund_window"));
  expect(question.getText("window.count:lab")).toBe("x10");
  await question.press("window.sure:but");
  expect(game.server.takeRequests()).toEqual([
    { name: "ArtifactReset", ItemId: RARE_2_ID, GloopId: LEAF_ID },
  ]);
  await game.server.respond("ArtifactReset", { Code: 0 });
  expect(ArtifactManager.selectObj).toEqual({ itemId: RARE_ID, gloopId: LEAF_ID, awakenId: 0 });
});

it("melts down as much as a level needs, and announces the new level", async () => {
  setSpareCopies(game.player, { [MYTHIC_5_ID]: 1, [RARE_ID]: 1, 11135015: 1, 11136011: 2 });
  const { press, getItems } = await open();
  const mythic = await game.waitUntil(() => getItems().find(({ entry }) => entry?.ID === MYTHIC_5_ID));
  await press(mythic.node.find("btn") as Node);
  await press("windowNode.buttons.btn_awake");
  const awaking = createHelpers(await game.findWindow<BaseWindow>("artifact_awake_window"));
  const growth = "windowNode.growth";
  expect(["btn_charge", "btn_awake"].map((name) => awaking.canPress(`${growth}.${name}`))).toEqual([
    false,
    false,
  ]);
  expect(awaking.find("windowNode.battle.row4.new").activeInHierarchy).toBe(true);
  const longName = awaking.find("windowNode.battle.row3.name:lab").getComponent<Label>("Label");
  expect(longName?.text).toBe("Damage Reflection");
  expect(longName?.fitScale).toBe(1);

  await awaking.press(`${growth}.btn_select`);
  const choice = createHelpers(await game.findWindow<BaseWindow>("artifact_awake_select_window"));
  await choice.press("window.qualities.Toggle3");
  await choice.press("window.ok:but");
  const getSelectedIds = () =>
    awaking
      .find(growth)
      .getComponentsInChildren<ArtifactAwakeItem>("artifact_awake_item")
      .flatMap(({ selection, material }) => (selection.active ? material?.id : []));
  expect(getSelectedIds()).toEqual([RARE_ID, 11135015]);
  await awaking.press(`${growth}.btn_charge`);
  expect(game.server.takeRequests()).toEqual([
    {
      name: "ArtifactCharge",
      ItemId: MYTHIC_5_ID,
      GloopId: 0,
      AwakenArtifactId: 0,
      Materials: [RARE_ID, 11135015],
    },
  ]);
  setSpareCopies(game.player, { [MYTHIC_5_ID]: 0, [RARE_ID]: 0, 11135015: 0 });
  addAwakenedArtifact(game.player, AWAKENED_KEY, 11137000, 2705);
  game.player.BagManager.add(11012003, createStones(10));
  await game.sync();
  await game.server.respond("ArtifactCharge", { Code: 0, AwakenArtifactId: AWAKENED_KEY });
  await game.play(0.5);
  expect(ArtifactManager.selectObj).toEqual({ itemId: 11137000, gloopId: 0, awakenId: AWAKENED_KEY });
  await awaking.press(`${growth}.btn_awake`);
  expect(game.server.takeRequests()).toEqual([{ name: "ArtifactAwaken", AwakenArtifactId: AWAKENED_KEY }]);
  addAwakenedArtifact(game.player, AWAKENED_KEY, 11137001, 1705);
  await game.sync();
  await game.server.respond("ArtifactAwaken", { Code: 0 });
  const popup = createHelpers(await game.findWindow<BaseWindow>("artifact_awake_up_window"));
  expect(popup.getText("window.name:lab")).toMatch(/ \+1$/);
});

it("never proposes to melt copies that an awakening needs, now or later", async () => {
  const neededId = 11136011;
  const otherId = 11136021;
  const freeId = 11136031;
  setSpareCopies(game.player, { [MYTHIC_5_ID]: 1, [neededId]: 15, [otherId]: 1 });
  await game.logIn(game.player);
  ArtifactManager.selectAwaken = { artifactId: 11137000, gloopId: 0, awakenId: 0 };
  await game.openWindow<BaseWindow>("artifact_awake_window");
  const getProposedIds = async () => {
    const choice = createHelpers(await game.openWindow<BaseWindow>("artifact_awake_select_window"));
    await choice.press("window.qualities.Toggle4");
    await choice.press("window.ok:but");
    return ArtifactManager.awakeUnusedList.flatMap(({ id, select }) => (select ? id : []));
  };
  expect(await getProposedIds()).toEqual([otherId]);
  addAwakenedArtifact(game.player, AWAKENED_KEY, 11137100);
  setSpareCopies(game.player, { [freeId]: 1 });
  await game.sync();
  expect(await getProposedIds()).toEqual([freeId]);
  setSpareCopies(game.player, { [neededId]: 16, [otherId]: 0, [freeId]: 0 });
  await game.sync();
  expect(await getProposedIds()).toEqual([neededId]);
  const tip = vi.spyOn(GF, "showTip");
  setSpareCopies(game.player, { [neededId]: 15 });
  await game.sync();
  expect(await getProposedIds()).toEqual([]);
  expect(tip.mock.lastCall).toEqual(["i18n_31160006"]);
});

it("draws a worn artifact from its item ID and key alone", async () => {
  const { window } = await open();
  let icon = undefined as unknown as Node;
  UIUtils.addView("artifact_item", window.node, undefined, (node) => {
    icon = node;
  });
  await game.waitUntil(() => icon);
  const item = icon.getComponent("artifact_item") as ArtifactItem;
  const getVisibleParts = () => ["frame", "tag"].map((name) => icon.find(`face.${name}`)?.active);
  item.initData({ artifactId: 77, awakenId: 11137106 });
  expect(getVisibleParts()).toEqual([true, true]);
  expect(item.face.level.text).toBe("+6");
  item.initData({ artifactId: RARE_2_ID, awakenId: 0 });
  expect(getVisibleParts()).toEqual([false, false]);
  expect(icon.find("face.star")?.children.filter(({ active }) => active).length).toBe(2);
});
