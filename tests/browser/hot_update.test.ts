import { readFileSync } from "node:fs";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { md5 } from "js-md5";
import { afterAll, beforeAll, expect, it } from "vitest";
import { type RunningGame, startGame } from "./running_game";

const page = readFileSync("dist/index.html", "utf8").replace(/<title>.*<\/title>/, "<title>Updated</title>");
const assets = { "index.html": { md5: md5(page), size: page.length } };
const files: Record<string, string> = {
  "/version.manifest": '{"version":"99.0"}',
  "/project.manifest": JSON.stringify({ version: "99.0", assets }),
  "/res/index.html": page,
};

let game: RunningGame;
let updates: Server;

beforeAll(async () => {
  updates = createServer((request, response) => {
    const file = files[request.url ?? ""];
    response.writeHead(file ? 200 : 404, { "access-control-allow-origin": "*" }).end(file);
  });
  await new Promise<void>((resolve) => updates.listen(0, "127.0.0.1", resolve));
  const androidManifestUrl = `http://127.0.0.1:${(updates.address() as AddressInfo).port}/`;
  game = await startGame();
  // Without an automatic login, the player stays on the screen that leads to the repair.
  const settings = { isShowPrivacy: false, autoLogin: 0 };
  await game.page.addInitScript(
    (PlatformConfig) => {
      (globalThis as Record<string, unknown>).$Global = { PlatformConfig };
    },
    { androidManifestUrl, loadRemoteManifest: true, updateOverHttp: true, ...settings },
  );
});

afterAll(async () => {
  await game?.end();
  updates.close();
});

const waitForTitle = (title: string) => game.page.waitForFunction((title) => document.title === title, title);

it("an update stays active after a restart and after a reload, until the player repairs the game", async () => {
  await game.page.reload();
  await waitForTitle("Updated");
  await game.page.reload();
  expect(await game.page.title()).toBe("Updated");

  await game.waitForNode("login:but");
  files["/version.manifest"] = '{"version":"1.0"}';
  await game.tap("set");
  await game.tap("right:but");
  await waitForTitle("Gloops");
  expect(game.errors).toEqual([]);
});
