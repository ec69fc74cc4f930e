import { expect, it, vi } from "vitest";
import { host } from "#engine/host";
import { net } from "#engine/net";
import { vault } from "#engine/storage";
import "#scripts/client_core/main";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import type { AndSDK } from "#scripts/client_core/phone/and_sdk";
import { Share } from "#scripts/client_core/phone/share";
import type { LoginData } from "#scripts/client_core/phone/user_info";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { writeResponse } from "#server/write_response";
import "#scripts/protocol/message";
import { messageManager } from "#scripts/protocol/message_manager";
import { advanceTime, sockets } from "./scripted_connections";

const SDK = core.SDK as AndSDK;
// The entries are properties of the object, as in the browser's own storage.
const storedValues: Record<string, string> = Object.create({
  getItem: (key: string) => storedValues[key] ?? null,
  setItem: (key: string, text: string) => {
    storedValues[key] = text;
  },
  removeItem: (key: string) => delete storedValues[key],
});
vi.stubGlobal("localStorage", storedValues);

const LOBBY = "http://lobby/";
const createSecret = (name: string) => `s3cret-${name}`;
const loginResponse = {
  userId: 7,
  token: createSecret("token"),
  jwttoken: createSecret("jwttoken"),
  authorCode: createSecret("author"),
  userPwd: createSecret("password"),
  tcpsrv: { ip: "10.0.0.5", port: 8080 },
};

it.each([false, true])("no credentials leave the program; debug mode: %s", async (debug) => {
  const outgoing: unknown[] = [];
  for (const name of ["error", "warn", "info", "log"] as const)
    vi.spyOn(console, name).mockImplementation((...line) => void outgoing.push(line));
  vi.spyOn(net, "send").mockImplementation(async (...request) => {
    // Ignore requests to the lobby, which identifies the player by the token.
    if (!request[0].startsWith(LOBBY)) outgoing.push(request);
    return { status: 200, statusText: "", text: JSON.stringify({ result: loginResponse }) };
  });
  vi.spyOn(host, "call").mockImplementation((_type, method, ...texts) => {
    // Ignore this call, because the app itself has passed the token to the game.
    if (method !== "loginByToken") outgoing.push([method, ...texts]);
  });
  await vault.open(() =>
    crypto.subtle.generateKey({ name: "AES-GCM", length: 256 }, false, ["encrypt", "decrypt"]),
  );
  Notifier.trigger(FrameEvent.SYS_START_BOOT);
  DEBUG_MODEL = debug;
  const reports = { errReportUrl: "http://chat/", errorLogServer: "http://err/", payErrReport: true };
  const salts = {
    sharePrefixSalt: createSecret("prefix"),
    shareSuffixSalt: createSecret("suffix"),
    logoffSalt: createSecret("salt"),
  };
  const robots = { debugErrReportToken: "r", onlineErrReportToken: "r", onlinePayErrReportToken: "r" };
  Object.assign(core.SystemInfo, {
    ...salts,
    ...reports,
    ...robots,
    appVersion: "22",
    buglyLogVer: 15,
    nativeGA: 1,
  });

  SDK.loginGame(() => {
    throw new Error("on purpose");
  });
  SDK.login(null, "guest");
  SDK.onLoginResult({ ...loginResponse, authInfo: createSecret("auth") } as LoginData);
  SDK.getToken();
  SDK.login();
  SDK.onLoginResult(loginResponse);

  core.TCP.connect(core.SystemInfo.webSocketUrl);
  sockets[sockets.length - 1].open();
  messageManager.request(ClientProtocols.Login, { UserId: 7, AuthorCode: loginResponse.authorCode });
  // Records are sent as lists, so no field name reveals what is secret.
  sockets[sockets.length - 1].receive(
    writeResponse("Login", { Code: 0, GamePlayer: [loginResponse.token] } as never, 7),
  );
  advanceTime(0.1);

  SDK.createOrder({ productId: "gem", price: 1, us_price: 1, displayName: "Gems" });
  SDK.onPayResponse({ errCode: 1, errStr: "No money" });
  Share.start({ shareInfo: { serverId: 3 }, notCheckCanShare: true });
  Share.handleSNSShare();
  Notifier.trigger(FrameEvent.ON_PAY_EXCEPTION, {
    errInfo: loginResponse,
    orderInfo: { token: loginResponse.token },
  });
  core.HTTP.get(LOBBY, {}, { author_code: loginResponse.authorCode });
  // Encryption takes some time.
  await vi.waitFor(() => expect(JSON.stringify(storedValues)).toContain("sealed:"));
  outgoing.push(core.SystemInfo.dump(), storedValues);
  DEBUG_MODEL = false;
  vi.restoreAllMocks();

  const text = JSON.stringify(outgoing);
  // Prove that the program has logged, reported, paid and stored something.
  for (const trace of ["onLoginResult", "on purpose", "getPayReq", "shareNative", "支付异常", "sealed:"])
    expect(text).toContain(trace);
  expect(text.match(/.{0,200}s3cret.{0,20}/g)).toBeNull();
});
