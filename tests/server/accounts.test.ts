import { execFile } from "node:child_process";
import { promisify } from "node:util";
import { describe, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { Accounts, prepareInspectionCopy } from "#server/accounts";
import { packToBuffer, Store } from "#server/store";
import { createTemporaryFolder } from "../support/temporary_folder";

const folder = createTemporaryFolder();
const store = new Store(folder);
const accounts = new Accounts(store);

it("issues other tokens in a copy of the game, which aren't valid in the game itself", () => {
  const { token = "" } = accounts.login(9, "mine") ?? {};
  const copyFolder = createTemporaryFolder();
  store.copyTo(copyFolder);
  const copy = new Store(copyFolder);
  prepareInspectionCopy(copy, 9);
  const found = new Accounts(copy).login(9, "copy");
  expect(found).toMatchObject({ userId: 9, token: expect.not.stringMatching(token) });
});

it("doesn't create an account that can't be saved, even at a second attempt", () => {
  const fullStore = new Store();
  const unsavedAccounts = new Accounts(fullStore);
  const commit = vi.spyOn(fullStore, "commit").mockImplementation(() => {
    throw new Error("the disk is full");
  });
  for (let attempt = 0; attempt < 2; attempt++) expect(() => unsavedAccounts.login(7, "s3cret")).toThrow();
  commit.mockRestore();
  expect(unsavedAccounts.login(7, "another")).toBeDefined();
});

it("refuses false tokens without reading the store, because a request can have a thousand in its cookies", () => {
  const read = vi.spyOn(store, "read");
  for (const token of ["", "1", "abc_1", "z".repeat(64)]) expect(accounts.isToken(1, token)).toBe(false);
  expect(read).not.toHaveBeenCalled();
  read.mockRestore();
});

describe("a sign-in code", () => {
  it("leaves the browser signed in that has created it, even if another device uses it first", () => {
    accounts.login(30, "s3cret");
    const older = accounts.loginByCode(accounts.replaceCode(30));
    const { signInCode, token } = accounts.createCode(30);
    accounts.loginByCode(signInCode);
    expect([token, `${older?.token}`].map((password) => accounts.login(30, password)?.userId)).toEqual([
      30,
      undefined,
    ]);
  });

  it("ends all older logins when it is first used", () => {
    const { token = "", authorCode = "" } = accounts.login(31, "s3cret") ?? {};
    const { signInCode } = accounts.createCode(31);
    const areValid = () => [
      accounts.login(31, "s3cret") !== undefined,
      accounts.login(31, token) !== undefined,
      accounts.isAuthor(31, authorCode),
    ];
    expect(areValid()).toEqual([true, true, true]);
    accounts.loginByCode(signInCode);
    expect(areValid()).toEqual([false, false, false]);
  });

  it("also ends the logins of a code that was never used, even if the clock was set back since", () => {
    accounts.login(28, "s3cret");
    const unused = accounts.createCode(28);
    const now = vi.spyOn(clock, "now").mockReturnValue(Date.now() - 3_600_000);
    accounts.replaceCode(28);
    now.mockRestore();
    expect(accounts.login(28, unused.token)).toBeUndefined();
    expect(accounts.isAuthor(28, unused.authorCode)).toBe(false);
  });

  it("stays replaced if the host has gone back to an older server for a while", () => {
    const replacedCode = accounts.replaceCode(32);
    // The older server didn't remove the replaced code.
    store.put("codes", 32, Buffer.from("hash-of-the-next-code 1"));
    store.commit();
    expect(accounts.loginByCode(replacedCode)).toBeUndefined();
  });

  it("keeps logins valid that are newer than a restored copy of the players", () => {
    accounts.login(27, "s3cret");
    const copyFolder = createTemporaryFolder();
    store.copyTo(copyFolder);
    const { token = "" } = accounts.loginByCode(accounts.replaceCode(27)) ?? {};
    expect(accounts.login(27, "s3cret"), "the old password").toBeUndefined();
    expect(new Accounts(new Store(copyFolder)).login(27, token)?.token).toBe(token);
  });

  it("is replaced by the host's tool while the game runs", async () => {
    accounts.login(24, "s3cret");
    const lostCode = accounts.replaceCode(24);
    store.putSummary(24, "Nana", packToBuffer({ name: "Nana" }));
    store.commit();
    const env = { ...process.env, DATA: folder };
    const running = promisify(execFile)("node", ["--import", "tsx", "tools/sign_in_code.ts"], { env });
    running.child.stdin?.end("nana\n");
    const { stdout } = await running;
    const [newCode] = /\S+$/.exec(stdout.trim()) ?? [];
    expect([lostCode, `${newCode}`].map((code) => accounts.loginByCode(code)?.userId)).toEqual([
      undefined,
      24,
    ]);
  }, 60_000);
});
