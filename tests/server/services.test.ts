import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, it } from "vitest";
import { PlayerClient } from "./game/player_client";

const folder = mkdtempSync(join(tmpdir(), "services-"));
const running: ChildProcess[] = [];
afterAll(async () => {
  for (const services of running.filter(({ exitCode, signalCode }) => exitCode === null && !signalCode)) {
    services.kill();
    await once(services, "exit");
  }
  rmSync(folder, { recursive: true });
});

/** Starts the services on the one folder of this test, and answers once they are there or have given up. */
async function start() {
  const services = spawn("node", ["--import", "tsx", "server/main.ts"], {
    env: { ...process.env, PORT: "0", DATA: folder },
    stdio: ["ignore", "pipe", "pipe"],
  });
  running.push(services);
  let said = "";
  const port = new Promise<number>((resolve) => {
    const hear = (part: Buffer) => {
      said += part;
      const found = said.match(/http:\S+:(\d+)\//);
      if (found) resolve(Number(found[1]));
    };
    services.stdout.on("data", hear);
    services.stderr.on("data", hear);
  });
  const ended = once(services, "close").then(([code]) => ({ code, said }));
  return { services, ...(await Promise.race([port.then((number) => ({ number })), ended])) };
}

async function signIn(number: number) {
  const login = `http://127.0.0.1:${number}/open/v6/user/LoginByUserIdPasswd?userId=7&password=secret`;
  const { result } = (await (await fetch(login)).json()) as { result: { authorCode: string } };
  const client = await PlayerClient.connect(number);
  await client.ask("Login", { UserId: 7, AuthorCode: result.authorCode });
  return { client, authorCode: result.authorCode };
}

it("own their players alone, and have saved a purchase before the store hears of it", async () => {
  const first = await start();
  expect(first).toHaveProperty("number");
  const second = await start();
  expect(second).toMatchObject({ code: 1, said: expect.stringContaining(`${folder} is in use`) });

  const { number } = first as { number: number };
  const { authorCode } = await signIn(number);
  const order = (product: string, rest: object) =>
    new URLSearchParams({ userId: "7", authorCode, product: `H5_P20551_${product}`, ...rest });
  const buy = async (body: URLSearchParams) =>
    (await fetch(`http://127.0.0.1:${number}/open/v6/pay/Purchase`, { method: "POST", body })).json();
  const pass = order("WeekBP_68", { order: "1-2" });
  expect([await buy(pass), await buy(pass)]).toEqual([{ ret: 0 }, { ret: 0 }]);
  first.services.kill("SIGKILL");
  await once(first.services, "exit");

  // The one that was killed owns nothing any more.
  const again = (await start()) as { number: number };
  const { client } = await signIn(again.number);
  expect(client.record.WeekBattlePassMgr.IsPaid).toBe(1);
  expect(client.record.ProductMgr.values().map(({ BuyCount }) => BuyCount)).toEqual([1]);
}, 120_000);
