import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { WebSocket } from "ws";
import { game } from "#engine/game";
import { host } from "#engine/host";
import { net } from "#engine/net";
import { MockApp } from "#phone_app/mock_app";
import "#scripts/load_list";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Launcher } from "#scripts/launch/launcher";
import "#scripts/launch/load_manager";
import "#scripts/launch/login_manager";
import { Message } from "#scripts/protocol/message";
import { openResources } from "../../assets/resources/bundle";
import { diskFiles } from "../../tools/resources/disk_files";
import { openEmptyScene } from "../client_core/test_scene";

const DATA_FOLDER = mkdtempSync(join(tmpdir(), "gloops-"));
const server = spawn("node", ["--import", "tsx", "server/main.ts"], {
  env: { ...process.env, PORT: "0", DATA: DATA_FOLDER },
  stdio: ["ignore", "pipe", "inherit"],
});
let address: string;

beforeAll(async () => {
  address = await new Promise((resolve) => {
    server.stdout.on("data", (text) => {
      const [found] = String(text).match(/http:\S+/) ?? [];
      if (found) resolve(found);
    });
  });
  await openResources(diskFiles);
});

afterAll(async () => {
  core.TCP.close();
  server.kill();
  await once(server, "exit");
  rmSync(DATA_FOLDER, { recursive: true });
});

it("leads a new player through all tasks to the hall, even if the first connection is lost", async () => {
  vi.spyOn(Log, "e").mockReturnValue();
  let connections = 0;
  net.openSocket = (url) => {
    const socket = new WebSocket(url);
    if (++connections === 1) socket.once("open", () => socket.terminate());
    return socket as never;
  };
  host.call = new MockApp(async () => 1).call;
  SystemInfo.onModuleInitStart();
  Message.onModuleInitEnd();
  const lobby = { loginUrl: address, loadBalanceServerUrls: [address] };
  Object.assign(SystemInfo, { ...lobby, isShowPrivacy: false });
  openEmptyScene("login_scene");
  Launcher.init();
  const owner = {};
  const steps: string[] = [];
  Notifier.listen(FrameEvent.ON_LOADTASK_PROGRESS, ({ tips = [] }) => void steps.push(tips[0]), owner);
  // Log in as a guest, as the login scene does for a player without an account.
  Notifier.listen(FrameEvent.ON_START_LOGIN, () => core.SDK.login(null, "guest"), owner);
  const hall = vi.spyOn(Launcher, "enterHallScene").mockReturnValue();

  Launcher.start();
  await vi.waitUntil(
    () => {
      game.step(0.05);
      return hall.mock.calls.length > 0;
    },
    { timeout: 15_000, interval: 5 },
  );
  const order = ["12091", "12089", "12691", "12090", "12702", "12066", "12086"];
  expect(steps.slice(0, -1)).toEqual(order.map((key) => `i18n_${key}`));
  expect(connections).toBe(2);
  expect(core.LoginManager.isContentServer).toBe(true);
}, 60_000);
