import { afterAll, beforeAll, expect, it } from "vitest";
import { serveConfig } from "#server/config";
import { WebServer } from "#server/http";

const webServer = new WebServer();
let address: string;

beforeAll(async () => {
  serveConfig(webServer);
  address = `http://127.0.0.1:${await webServer.listen(0, "127.0.0.1")}/`;
});

afterAll(() => {
  webServer.server.closeAllConnections();
  webServer.server.close();
});

it("returns the operators' settings in three steps, and accepts every report", async () => {
  const get = async (path: string) => (await fetch(address + path)).json();
  const read = async (query: string) => JSON.parse((await get(`api/storage5/conf/get/ver?${query}`)).val);
  const version = (await read("key=route&ver=v.route")).default.default;
  const settings = await read(`key=route&ver=${version}`);
  expect(settings).toMatchObject({ buglyLogVer: expect.any(Number), useTimeZone: 0 });
  expect(await read("key=client&ver=v3.2.90")).toEqual({});
  expect(await get("api/ip")).toMatchObject({ ip: "127.0.0.1" });
  for (const path of ["api/bilog5/ga", "api/bilog5/text/error", "robot/send?access_token=1"]) {
    expect((await fetch(address + path, { method: "POST", body: "text" })).status).toBe(200);
    const { headers } = await fetch(address + path, { method: "OPTIONS" });
    expect(headers.get("access-control-allow-headers")).toBe("content-type");
  }
});
