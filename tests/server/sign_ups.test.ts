import { expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { SignUpLimit } from "#server/sign_ups";
import { accounts, address } from "../support/account_service";
import { TestBrowser } from "../support/test_browser";

it("limits the sign-ups per address, without affecting other addresses", async () => {
  const signUps = new SignUpLimit();
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  const start = Math.floor(clock.steady());
  const time = vi.spyOn(clock, "steady").mockReturnValue(start);
  let lastId = 0;
  const take = (address: string, count = 1) =>
    Array.from({ length: count }, () => signUps.take(address, `${++lastId}`)).filter(Boolean).length;
  expect(take("203.0.113.9", 400)).toBe(300);
  expect(take("203.0.113.8")).toBe(1);
  expect(take("127.0.0.1", 400)).toBe(400);
  expect(take("::1", 400)).toBe(400);
  // One person can have all addresses with the same prefix, however they are written.
  for (const [first, same, other] of [
    ["2001:db8:1:2::5", "2001:db8:1:2:3:4:5:6", "2001:db8:1:3::5"],
    ["2001:db8::5", "2001:db8::6:0:0:1", "2001:db8::6:0:0:0:1"],
  ]) {
    expect(take(first, 300)).toBe(300);
    expect(take(same)).toBe(0);
    expect(take(other)).toBe(1);
  }
  time.mockReturnValue(start + 10_000);
  expect(take("203.0.113.9", 400)).toBe(10);
  const pupil = "100000";
  const attempts = [0, 3000, 5000].map((milliseconds) => {
    time.mockReturnValue(start + 10_000 + milliseconds);
    take("203.0.113.9", 400);
    return signUps.take("203.0.113.9", pupil);
  });
  expect(attempts, "a script can't keep out a player who waits").toEqual([false, false, true]);
  time.mockReturnValue(start + 3_600_000);
  expect(take("203.0.113.9", 400)).toBe(300);
  expect(warn.mock.calls, "one warning for the host").toEqual([[expect.any(String), "203.0.113.9"]]);

  const takeOne = vi.spyOn(SignUpLimit.prototype, "take").mockReturnValue(false);
  const path = `${address}open/v6/user/LoginByUserIdPasswd`;
  const login = (userId: number) => fetch(`${path}?userId=${userId}&password=s3cret&guest=new`);
  accounts.login(70, "s3cret");
  expect((await login(70)).status).toBe(200);
  expect((await login(71)).status).toBe(429);
  expect(accounts.hasAccount(71)).toBe(false);
  // Each new browser takes space in the store, too, whoever signs in there.
  const createBrowser = (secret: string) => new TestBrowser({ [`gloops-${accounts.databaseId}`]: secret });
  const browser = createBrowser("new");
  const body = "guest=known&userId=70&password=s3cret";
  for (const each of [browser, createBrowser("other")])
    expect((await each.fetch(path, { method: "POST", body })).status).toBe(429);
  const [firstId, secondId] = takeOne.mock.calls.slice(-2).map(([, id]) => id);
  expect(firstId, "a script with one player and many browsers never counts as one who waits").not.toBe(
    secondId,
  );
  // Without a player, nothing is stored. A script mustn't use up the limit in this way.
  expect((await browser.fetch(path, { method: "POST", body: "guest=new" })).status).toBe(200);
  // An invalid user ID doesn't count toward the limit.
  expect((await login(-1)).status).toBe(200);
  vi.restoreAllMocks();
});
