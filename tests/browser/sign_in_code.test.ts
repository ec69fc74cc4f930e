import { afterAll, beforeAll, expect, it } from "vitest";
import type { AndSDK } from "#scripts/client_core/phone/and_sdk";
import { LOCAL_HOST_NAME, type RunningGame, startGame } from "./running_game";

/** The page's account service. */
declare const and: { SDK: AndSDK };

let game: RunningGame;
beforeAll(async () => {
  game = await startGame();
});
afterAll(() => game?.end());

/** Waits until the player is in the game, and returns the player's ID. */
async function enter() {
  await game.waitForNode("hall_main_view");
  return game.page.evaluate(() => localStorage.getItem("KEY_USER_ID"));
}

it("brings players back by name in the same browser, and by a link on another device, without HTTPS", async () => {
  const { page } = game;
  const buttons = page.locator("dialog button");
  await game.tap("agree:but");
  const player = await enter();
  await page.evaluate(() => and.SDK.logoutAccount());
  await buttons.getByText("New player").click();
  expect(await enter()).not.toBe(player);
  await page.evaluate(() => and.SDK.logoutAccount());
  // The latest player comes first.
  await buttons.nth(1).click();
  expect(await enter()).toBe(player);
  await page.evaluate(() => and.SDK.bindAccount({ channel: "google" }));
  await buttons.getByText("New code").click();
  // Some versions of Chrome do this if the player presses Escape several times. The code must stay.
  await page.locator("dialog:has(output)").evaluate(async (dialog: HTMLDialogElement) => {
    dialog.close();
    await new Promise((resolve) => dialog.addEventListener("close", resolve));
  });
  const link = new URL(await page.locator("dialog output").innerText());

  // The browser shares nothing with another address, as if that were on another device.
  const otherAddress = `http://${LOCAL_HOST_NAME}:${new URL(page.url()).port}/`;
  await page.goto(otherAddress + link.hash.replaceAll("-", " "));
  await game.tap("agree:but");
  await buttons.getByText("Sign in").click();
  expect(await enter()).toBe(player);
  expect(page.url()).toBe(otherAddress);
  await page.reload();
  expect(await enter()).toBe(player);
}, 120_000);
