import { connect } from "node:net";
import { beforeEach, expect, it, vi } from "vitest";
import { repeatWhile } from "#server/repeat_while";
import { accounts, address, credit, store } from "../support/account_service";

beforeEach(() => void credit.mockClear());

const post = (path: string, fields: Record<string, string>) =>
  fetch(`${address}open/v6/${path}`, { method: "POST", body: new URLSearchParams(fields) });

const getCredentials = (userId: number) => ({
  userId: `${userId}`,
  authorCode: `${accounts.login(userId, "s3cret")?.authorCode}`,
});

/** Sends an order, as the phone's store does. */
const buy = (userId: number, order = "") => post("pay/Purchase", { ...getCredentials(userId), order });

it("saves sign-ups and purchases to the disk before it confirms them, without blocking others", async () => {
  let finishFlush = () => {};
  const disk = new Promise<void>((resolve) => {
    finishFlush = resolve;
  });
  const flushToDisk = vi.spyOn(store, "flushToDisk").mockReturnValue(disk);
  const signIn = (userId: string) => post("user/LoginByUserIdPasswd", { userId, password: "s3cret" });
  const notifications: string[] = [];
  const waiting = [
    signIn("73").then(() => notifications.push("account")),
    buy(7).then(() => notifications.push("goods")),
  ];
  await vi.waitFor(() => expect(flushToDisk).toHaveBeenCalledTimes(2));
  expect((await signIn("7")).status).toBe(200);
  expect(notifications).toEqual([]);
  finishFlush();
  await Promise.all(waiting);
  flushToDisk.mockRestore();
});

it("refuses an order number that is longer than any store's", async () => {
  const pay = async (order: string) => (await buy(7, order)).json();
  expect(await pay("1-2")).toEqual({ ret: 0 });
  expect(await pay("1".repeat(1000))).toEqual({ ret: 1 });
  expect(credit).toHaveBeenCalledTimes(1);
});

it("doesn't read a request that is longer than any order, and responds with an error", async () => {
  const errors = vi.spyOn(console, "error").mockImplementation(() => {});
  const body = "x=1&".repeat(25_000);
  expect((await fetch(`${address}open/v6/pay/Purchase`, { method: "POST", body })).status).toBe(500);
  errors.mockRestore();
});

it("handles other messages between purchases, however many arrive at once", async () => {
  const body = String(new URLSearchParams(getCredentials(7)));
  const purchase = `POST /open/v6/pay/Purchase HTTP/1.1\r\nHost: shop\r\nContent-Length: ${body.length}\r\n\r\n${body}`;
  let loopRounds = 0;
  const counting = setInterval(() => loopRounds++, 0);
  const order: number[] = [];
  credit.mockImplementation(() => {
    const end = performance.now() + 2;
    repeatWhile(() => performance.now() < end);
    return order.push(loopRounds) > 0;
  });
  const buyers = Array.from({ length: 20 }, () => connect(Number(new URL(address).port), "127.0.0.1"));
  for (const buyer of buyers) buyer.write(purchase);
  await vi.waitFor(() => expect(order).toHaveLength(20));
  expect(new Set(order).size).toBe(20);
  clearInterval(counting);
  for (const buyer of buyers) buyer.destroy();
  credit.mockImplementation(() => true);
});

it("doesn't make players wait for all purchases of another player", async () => {
  let finishFirst = (_isPaid: boolean) => {};
  const first = new Promise<boolean>((resolve) => {
    finishFirst = resolve;
  });
  credit.mockReturnValueOnce(first as never);
  const isAuthor = vi.spyOn(accounts, "isAuthor");
  const greedy = Array.from({ length: 20 }, () => buy(7));
  await vi.waitFor(() => expect(isAuthor).toHaveBeenCalledTimes(20));
  const modest = buy(8);
  await vi.waitFor(() => expect(isAuthor).toHaveBeenCalledTimes(21));
  finishFirst(true);
  await Promise.all([...greedy, modest]);
  expect(credit.mock.calls.map(([{ userId }]) => userId).indexOf(8)).toBe(2);
  isAuthor.mockRestore();
});
