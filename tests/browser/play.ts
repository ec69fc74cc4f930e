import { spawn } from "node:child_process";
import { mkdtempSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium, type Page } from "playwright-core";
import { findChromium } from "../../tools/chromium.mjs";

export interface Play {
  page: Page;
  /** Errors that the page reported, in its console or by throwing. */
  errors: string[];
  /** Bytes that travelled so far. */
  received(): number;
  end(): Promise<void>;
}

/** Starts the built client and its services on a free port and opens the game in a browser of phone size. */
export async function play(path = ""): Promise<Play> {
  const server = await startServer();
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage({ viewport: { width: 360, height: 640 }, deviceScaleFactor: 2 });
  const errors: string[] = [];
  page.on("pageerror", (error) => errors.push(String(error)));
  page.on("console", (message) => message.type() === "error" && errors.push(message.text()));

  let bytes = 0;
  const session = await page.context().newCDPSession(page);
  await session.send("Network.enable");
  session.on("Network.loadingFinished", ({ encodedDataLength }) => {
    bytes += encodedDataLength;
  });
  await page.goto(server.address + path);
  const end = async () => {
    await browser.close();
    server.process.kill();
  };
  return { page, errors, received: () => bytes, end };
}

function startServer() {
  const process = spawn("node", ["--import", "tsx", "server/main.ts"], {
    env: { ...globalThis.process.env, PORT: "0", DATA: mkdtempSync(join(tmpdir(), "gloops-")) },
    stdio: ["ignore", "pipe", "inherit"],
  });
  return new Promise<{ address: string; process: typeof process }>((resolve, reject) => {
    let printed = "";
    process.stdout.on("data", (part) => {
      printed += part;
      const address = printed.match(/http:\S+\//)?.[0];
      if (address) resolve({ address, process });
    });
    process.on("exit", (code) => reject(new Error(`the server ended with ${code}\n${printed}`)));
  });
}
