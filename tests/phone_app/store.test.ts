import { beforeEach, expect, it, vi } from "vitest";
import { type HttpResponse, net } from "#engine/net";
import { scheduler } from "#engine/scheduler";
import "#scripts/client_core/main";
import { core } from "#scripts/client_core/modules/core_module";
import { credit, hasReceivedAll } from "../support/account_service";
import { type Page, PlayerBrowser } from "../support/player_browser";

let browser: PlayerBrowser;
beforeEach(() => {
  browser = new PlayerBrowser();
  credit.mockClear();
});

/** Result of a successful purchase. There is no text, because the game itself shows the items. */
const PAID = { errCode: 0, errStr: "" };

it("sells after the player's confirmation, and reports items that can't be delivered", async () => {
  const { call, signIn } = browser.openPage();
  const { userId } = await signIn();
  const buy = async () =>
    (await call("getPayReq", "gems_1", "4.99", "A bag of gems", "1", "", "roleId:5"))[1];
  expect(await buy()).toEqual(PAID);
  expect(browser.questions[0].text).toBe("A bag of gems for $4.99 (no real money)");
  const order = expect.stringMatching(/^\d+(-\d+){3}$/);
  expect(credit.mock.calls).toEqual([[{ userId, product: "gems_1", extraProduct: "", order }]]);
  credit.mockReturnValueOnce(false);
  expect(await buy()).toEqual({ errCode: 1, errStr: expect.stringMatching(/could not/) });
  browser.answer = false;
  expect(await buy()).toEqual({ errCode: 1, errStr: "" });
  expect(credit).toHaveBeenCalledTimes(2);
  core.I18N.setLang("en", "pt");
  await buy();
  expect(browser.questions.at(-1)).toMatchObject({
    title: "Loja",
    text: "A bag of gems por $4.99 (sem dinheiro de verdade)",
  });
  core.I18N.setLang("en");
});

it("repeats an order until it is confirmed, even after a reload, and sells nothing else before", async () => {
  const buy = async ({ call }: Page) => (await call("getPayReq", "gems_1", "4.99", "Gems"))[1];
  const countOrderNumbers = () => new Set(credit.mock.calls.map(([{ order }]) => order)).size;
  const page = browser.openPage();
  await page.signIn();
  // The server receives each order, but its responses are lost.
  const { send } = net;
  const sendSpy = vi.spyOn(net, "send").mockImplementation(async (...request) => {
    await send(...request);
    throw new Error("cut");
  });
  expect(await buy(page)).toEqual({ errCode: 1, errStr: expect.stringMatching(/does not answer/) });
  expect(await buy(page)).toEqual({ errCode: 1, errStr: expect.stringMatching(/still on its way/) });
  expect(browser.questions.length).toBe(1);
  expect(countOrderNumbers()).toBe(1);

  // The page is closed during the next attempt to send the order.
  sendSpy.mockClear().mockReturnValue(new Promise(() => {}));
  await vi.waitUntil(() => {
    scheduler.step(1);
    return sendSpy.mock.calls.length > 0;
  });
  sendSpy.mockRestore();
  const reloaded = browser.openPage();
  await reloaded.signIn();
  expect((await reloaded.call("queryAllProductDetail"))[1]).toEqual(PAID);
  expect(countOrderNumbers()).toBe(1);
  expect(await buy(reloaded)).toEqual(PAID);
  expect(countOrderNumbers()).toBe(2);

  vi.spyOn(net, "send").mockRejectedValueOnce(new Error("cut"));
  expect(await buy(reloaded)).toEqual(PAID);
  // The notification may have been sent over a dead connection, so the order is sent a few more times.
  credit.mockClear();
  hasReceivedAll.mockResolvedValueOnce(false).mockResolvedValueOnce(false);
  expect(await buy(reloaded)).toEqual(PAID);
  expect(credit).toHaveBeenCalledTimes(3);
  expect(countOrderNumbers()).toBe(1);
});

it("keeps a pending order, even if another tab gets the response to an earlier one", async () => {
  const [first, second, next] = Array.from({ length: 3 }, () => browser.openPage());
  for (const { signIn } of [first, second, next]) await signIn();
  const send = vi.spyOn(net, "send");
  /** Starts a purchase. Returns a function that delivers the response. */
  const buy = async ({ app }: Page) => {
    let deliverResponse = (_response: HttpResponse) => {};
    send.mockClear().mockReturnValueOnce(new Promise((resolve) => (deliverResponse = resolve)));
    app.call("", "getPayReq", "gems_1", "4.99", "Gems");
    await vi.waitFor(() => expect(send).toHaveBeenCalledOnce());
    return () => deliverResponse({ status: 200, statusText: "", text: '{"ret":0}' });
  };
  const deliverFirstResponse = await buy(first);
  // The player opens the game in another tab, which completes the order. Then they buy again there.
  await second.call("queryAllProductDetail");
  await buy(second);
  deliverFirstResponse();
  await vi.waitFor(() => {
    scheduler.step(1);
    expect(browser.responses).toHaveLength(2);
  });
  expect((await next.call("queryAllProductDetail"))[1].errCode).toBe(0);
  send.mockRestore();
});
