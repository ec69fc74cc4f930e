import { type ChildProcess, spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdtempSync, openSync, readdirSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, it, onTestFinished, vi } from "vitest";
import { WebServer } from "#server/http";
import { PlayerClient } from "./game/player_client";

const folder = mkdtempSync(join(tmpdir(), "services-"));
const runningProcesses: ChildProcess[] = [];
afterAll(async () => {
  for (const services of runningProcesses.filter(
    ({ exitCode, signalCode }) => exitCode === null && !signalCode,
  )) {
    services.kill();
    await once(services, "exit");
  }
  rmSync(folder, { recursive: true });
});

/** Starts the server with this test's folder, and returns when it is ready or has exited. */
async function start(settings: Record<string, string> = {}, ...options: string[]) {
  const services = spawn("node", ["--import", "tsx", "server/main.ts", ...options], {
    env: { ...process.env, PORT: "0", DATA: folder, ...settings },
    stdio: ["ignore", "pipe", "pipe"],
  });
  runningProcesses.push(services);
  let said = "";
  const port = new Promise<number>((resolve) => {
    const addOutput = (part: Buffer) => {
      said += part;
      const found = said.match(/http:\S+:(\d+)\//);
      if (found) resolve(Number(found[1]));
    };
    services.stdout.on("data", addOutput);
    services.stderr.on("data", addOutput);
  });
  const ended = once(services, "close").then(([code]) => ({ code, said }));
  return { services, ...(await Promise.race([port.then((number) => ({ number, said })), ended])) };
}

async function signIn(port: number) {
  const login = `http://127.0.0.1:${port}/open/v6/user/LoginByUserIdPasswd?userId=7&password=secret`;
  const { result } = (await (await fetch(login)).json()) as { result: { authorCode: string } };
  const client = await PlayerClient.connect(port);
  await client.request("Login", { UserId: 7, AuthorCode: result.authorCode });
  return { client, authorCode: result.authorCode };
}

it("the server locks its data folder, saves a purchase before it confirms it, and copies its players after a restart", async () => {
  const first = await start();
  expect(first).toHaveProperty("number");
  expect(await start()).toMatchObject({ code: 1, said: expect.stringContaining(`${folder} is in use`) });
  // A copy would replace the players of the running game. Run this one in its own network, as in another
  // container, if the system allows it.
  const container = spawnSync("unshare", ["-rn", "true"]).status === 0 ? ["unshare", "-rn"] : ["env"];
  const [command, ...options] = [...container, "node", "--import", "tsx", "tools/copy_players.ts", folder];
  const copy = spawnSync(command, options, { encoding: "utf8" });
  expect(copy).toMatchObject({ status: 1, stderr: expect.stringContaining(`${folder} is in use`) });

  const { number } = first as { number: number };
  const { authorCode } = await signIn(number);
  const createOrder = (product: string, rest: object) =>
    new URLSearchParams({ userId: "7", authorCode, product: `H5_P20551_${product}`, ...rest });
  const buy = async (body: URLSearchParams) =>
    (await fetch(`http://127.0.0.1:${number}/open/v6/pay/Purchase`, { method: "POST", body })).json();
  const pass = createOrder("WeekBP_68", { order: "1-2" });
  expect(await buy(pass)).toEqual({ ret: 0 });
  expect(await buy(pass)).toEqual({ ret: 0 });
  first.services.kill("SIGKILL");
  await once(first.services, "exit");

  // The killed server no longer holds the lock.
  const restarted = (await start({ HOST: "0.0.0.0" })) as { number: number; said: string };
  const hostAddress = `http://127.0.0.1:${restarted.number}/`;
  expect(restarted.said, "where the host may have played before").toContain(hostAddress);
  const { client } = await signIn(restarted.number);
  expect(client.record.WeekBattlePassMgr.IsPaid).toBe(1);
  expect(client.record.ProductMgr.values().map(({ BuyCount }) => BuyCount)).toEqual([1]);
  const findCopies = () =>
    readdirSync(folder, { recursive: true }).filter((name) => /^copies\W\w+\Wplayers\.db$/.test(`${name}`));
  await vi.waitUntil(() => findCopies().length === 1, { timeout: 60_000 });
}, 120_000);

it("a new server only uses the given port, and prints its addresses and that it has no players", async () => {
  const createSettings = (name: string) => ({ DATA: join(folder, name) });
  const { number, said } = (await start({ ...createSettings("one"), HOST: "0.0.0.0" })) as {
    number: number;
    said: string;
  };
  expect(said).toContain(`${join(folder, "one")} has no players yet`);
  expect(said).not.toContain("your player is still there");
  const addresses = said.match(/http:\S+/g) ?? [];
  expect(addresses.length).toBeGreaterThan(0);
  for (const address of addresses) {
    expect(address).not.toContain("0.0.0.0");
    expect((await fetch(`${address}api/ip`)).status).toBe(200);
  }
  const second = await start({ ...createSettings("two"), HOST: "0.0.0.0", PORT: String(number) });
  expect(second).toMatchObject({ code: 1, said: expect.stringContaining("EADDRINUSE") });
}, 120_000);

it("the development server only serves the project's files that the page needs", async () => {
  const DATA = mkdtempSync("node_modules/players-");
  const started = await start({ DATA, STILL: "1" }, "--dev");
  onTestFinished(async () => {
    started.services.kill();
    await once(started.services, "exit");
    rmSync(DATA, { recursive: true });
  });
  const { number } = started as { number: number };
  const getStatus = async (file: string) => (await fetch(`http://127.0.0.1:${number}/${file}`)).status;
  const files = ["engine/clock.ts", "phone_app/phrases.ts", "package.json", `${DATA}/players.db`];
  expect(await Promise.all(files.map(getStatus))).toEqual([200, 200, 403, 403]);
}, 120_000);

it.runIf(existsSync("/dev/full"))(
  "the server continues when its log is full",
  async () => {
    const webServer = new WebServer();
    const number = await webServer.listen(0, "127.0.0.1");
    webServer.server.close();
    const log = openSync("/dev/full", "w");
    const services = spawn("node", ["--import", "tsx", "server/main.ts"], {
      env: { ...process.env, PORT: String(number), DATA: join(folder, "three") },
      stdio: ["ignore", log, log],
    });
    runningProcesses.push(services);
    await vi.waitFor(() => signIn(number), { timeout: 60_000, interval: 200 });
  },
  120_000,
);
