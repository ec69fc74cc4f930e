import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { host } from "#engine/host";
import { net } from "#engine/net";
import "#scripts/client_core/main";
import { core } from "#scripts/client_core/modules/core_module";
import { BIEventType } from "#scripts/client_core/reports/ga_event";
import { BIlog, GALog } from "#scripts/client_core/reports/ga_log";

const { SystemInfo, UserInfo, Device, SDK } = core;
const send = vi.spyOn(net, "send");
const call = vi.spyOn(host, "call");
const getPostedBody = () => String(send.mock.lastCall?.[1]?.body);
const uuid = core.Storage.getLocalUUID();

beforeEach(() => {
  send.mockClear().mockResolvedValue({ status: 200, statusText: "", text: "{}" });
  call.mockClear().mockReturnValue();
  Object.assign(SystemInfo, {
    gaServer: "http://ga/",
    biLogServer: "http://bi/",
    errorLogServer: "http://err/",
  });
  Object.assign(SystemInfo, {
    cloudId: 150,
    gameId: 2,
    clientId: "c",
    version: "v1",
    nativeGA: 0,
    AFEvents: [],
  });
  Object.assign(UserInfo, { userId: 7, roleId: 8, serverId: 9, brand: "B", model: "M" });
});

afterEach(() => {
  Object.assign(SystemInfo, { closeGA: 0, closeBI: 0 });
  GALog.$open = true;
  SDK.ipLocInfo = {};
  Device.isNetworkConnected = true;
});

it("posts an event with the player's data and the registered properties", () => {
  GALog.regGAProperties(({ data }) => {
    data.proj_fp = 77;
  });
  GALog.ga("c_open_view", { name: "mine", proj_name: "x", ver: "mine" });
  const record = JSON.parse(getPostedBody());
  expect(send.mock.lastCall).toMatchObject(["http://ga/", { headers: { "content-type": "text/plain" } }]);
  expect(record).toMatchObject({
    type: "track",
    event: "c_open_view",
    client_id: "c",
    device_id: uuid,
    user_id: 7,
  });
  expect(Object.entries(record.properties)).toEqual(
    Object.entries({
      game_id: 2,
      ip_address: "0",
      phone_maker: "B",
      phone_model: "M",
      proj_cloud_id: 150,
      proj_role_id: 8,
      proj_server_id: 9,
      proj_fp: 77,
      proj_chapter_level: 0,
      proj_vip_level: 0,
      proj_new_vip_level: 0,
      proj_ver: "mine",
      proj_name: "mine",
    }),
  );
});

it("passes events on to the phone app, and those for advertisers under more detailed names", () => {
  Object.assign(SystemInfo, { nativeGA: 1, AFEvents: ["c_gift"] });
  GALog.ga("c_gift", { stage: "start", productId: 7 });
  GALog.ga("c_click", { name: "x" });
  expect(call.mock.calls.map(([, method, event]) => [method, event])).toEqual([
    ["nativeGA", "c_gift"],
    ["appsflyer", "c_gift_start_7"],
    ["firebaseAnalytics", "c_gift_start_7"],
    ["nativeGA", "c_click"],
  ]);
  expect(JSON.parse(call.mock.calls[0][3])).toMatchObject({ cloud_id: 150, ver: "v1", productId: 7 });
  expect(send).not.toHaveBeenCalled();
});

const playerFields = ["8", "9", "v1"];
const createZeros = (count: number) => Array(count).fill("0");

it.each([
  ["no values", [], [...createZeros(7), ...playerFields]],
  ["an empty list", [[]], [...createZeros(7), ...playerFields]],
  ["single values", ["a\tb\n", 1, 2], ["a b ", "1", "2", ...createZeros(4), ...playerFields]],
  ["nine values", [[1, 2, 3, 4, 5, 6, 7, 8, 9]], ["1", "2", "3", "4", "5", "6", "7", ...playerFields]],
  [
    "twelve values",
    [[1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 0, 0]],
    ["1", "2", "3", "4", "5", "6", "7", "8", "9", "10"],
  ],
])("writes %s as one line", (_case, values, written) => {
  BIlog.stat(BIEventType.LoginStart, ...values);
  const request = getPostedBody();
  expect(request.endsWith("\n")).toBe(true);
  const fields = request.slice(0, -1).split("\t");
  const time = fields.splice(2, 1);
  expect(Number(time)).toBeGreaterThan(0);
  const common = ["150", "1", "0", "0", "12990021", "7", "2", "c", uuid, "#IP", "0", "B", "M", "0"];
  expect(fields).toEqual([...common, ...written]);
});

it("reports problems while there is a network", () => {
  GALog.uploadLogTimely("broken", "err_mem", { scene: "hall" });
  const record = JSON.parse(getPostedBody());
  expect(record).toMatchObject({ err_type: "err_mem", log_msg: "broken", user_id: 7, client_zone: "-8" });
  expect(record.log_time).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d:\d{1,3}$/);
  expect(record.extra_info).toMatchObject({ wxVersion: "6.6.1", scene: "hall" });
  expect(record).not.toHaveProperty("client_ip");
  SDK.ipLocInfo = { ip: "10.0.0.1" };
  GALog.uploadLogTimely("broken");
  expect(JSON.parse(getPostedBody())).toMatchObject({ client_ip: "10.0.0.1", err_type: "err_unknow" });
  send.mockClear();
  for (const message of ["", undefined, { a: 1 }]) GALog.uploadLogTimely(message);
  Device.isNetworkConnected = false;
  GALog.uploadLogTimely("broken");
  expect(send).not.toHaveBeenCalled();
});

it("reports the outcome of a rewarded video, and also logs an error", () => {
  GALog.adRewardEvent({ event: 2, info: "no fill" });
  GALog.adRewardEvent({ event: "7" });
  const [error, failed, unknown] = send.mock.calls.map(([, request]) => JSON.parse(String(request?.body)));
  expect(error).toMatchObject({ err_type: "err_ad", log_msg: "no fill" });
  expect(failed.properties).toMatchObject({ proj_stage: "ad_fail", proj_info: "no fill" });
  expect(unknown.properties.proj_stage).toBe("unknown");
});

it("sends nothing if it is disabled", () => {
  Object.assign(SystemInfo, { closeGA: 1, closeBI: 1 });
  GALog.ga("c_click");
  GALog.stat(BIEventType.LoginStart);
  Object.assign(SystemInfo, { closeGA: 0, closeBI: 0 });
  GALog.$open = false;
  GALog.ga("c_click");
  GALog.stat(BIEventType.LoginStart);
  GALog.uploadLogTimely("errors are told all the same");
  expect(send).toHaveBeenCalledOnce();
});
