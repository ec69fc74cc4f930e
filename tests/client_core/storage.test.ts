import { EventEmitter, once } from "node:events";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Vault, vault } from "#engine/storage";
import { StorageInterface } from "#scripts/client_core/phone/frame_storage";
import { Log } from "#scripts/client_core/reports/log";

const createKey = () =>
  crypto.subtle.generateKey({ name: "AES-GCM", length: 256 }, false, ["encrypt", "decrypt"]);

let device: Record<string, string>;
let storage: StorageInterface;

beforeEach(() => {
  vi.spyOn(Log, "e").mockReturnValue();
  // The entries are properties of the object, as in the browser's own storage.
  device = Object.create({
    getItem: (key: string) => device[key] ?? null,
    setItem(key: string, text: string) {
      if (text.length > 5000) throw new Error("QuotaExceededError");
      device[key] = text;
    },
    removeItem: (key: string) => delete device[key],
  });
  vi.stubGlobal("localStorage", device);
  storage = new StorageInterface();
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it("returns stored values as strings, and defaults unchanged", () => {
  expect(storage.getItem("unset")).toBeUndefined();
  expect(storage.getItem("unset", 0)).toBe(0);
  storage.setItem("sound", 1, true);
  storage.setItemToLocalStorage("place", "here");
  expect(storage.getItem("sound", 0, true)).toBe("1");
  expect(storage.getItem("place")).toBe("here");
  expect(storage.getItemFromLocalStorage("sound", 0)).toBe("1");
  storage.removeItem("sound");
  expect(storage.getItem("sound", 0)).toBe(0);
});

it("has a different ID for each installation", () => {
  const id = storage.getLocalUUID();
  expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-a[\da-f]{3}-[\da-f]{12}$/);
  expect(storage.getLocalUUID()).toBe(id);
  storage.removeItem("LOCAL_UUID");
  expect(storage.getLocalUUID()).not.toBe(id);
});

it("remembers until the end of the session what a full device refuses", () => {
  storage.setItem("list", "short");
  storage.setItem("list", "x".repeat(6000));
  expect(storage.getItem("list")).toHaveLength(6000);
  storage.setItem("list", "short again");
  expect(storage.getItem("list")).toBe("short again");
  expect(device.list).toBe("short again");
});

it("works if the browser stores nothing at all", () => {
  vi.stubGlobal("localStorage", undefined);
  storage.setItem("sound", 1);
  expect(storage.getItem("sound", 0)).toBe("1");
  storage.removeItem("sound");
  expect(storage.getItem("sound", 0)).toBe(0);
});

it("keeps secrets in memory if they can't be encrypted, and removes old unencrypted ones from the device", () => {
  device.old_token = "s3cret";
  expect(storage.getSecret("old_token")).toBe("s3cret");
  storage.setSecret("new_token", "s3cret too");
  expect(storage.getSecret("new_token")).toBe("s3cret too");
  expect(storage.getSecret("none")).toBe("");
  expect(Object.keys(device)).toEqual([]);
  vault.set("old_token", "");
  expect(storage.getSecret("old_token")).toBe("");
});

it("stores secrets as they are on pages without https, where browsers can't encrypt", async () => {
  const getRandomValues = crypto.getRandomValues.bind(crypto);
  vi.stubGlobal("crypto", { getRandomValues });
  const openVault = async () => {
    const vault = new Vault();
    await vault.open();
    return vault;
  };
  const first = await openVault();
  first.set("token", "s3cret");
  first.set("old_token", "s3cret");
  first.set("old_token", "");
  const next = await openVault();
  expect(next.get("token")).toBe("s3cret");
  expect(next.get("old_token")).toBeUndefined();
});

it("encrypts secrets on the device with a key", async () => {
  const key = await createKey();
  const openVault = async () => {
    const vault = new Vault();
    await vault.open(async () => key);
    return vault;
  };
  const first = await openVault();
  device.old_token = "s3cret";
  expect(first.get("old_token")).toBe("s3cret");
  first.set("token", "too early");
  first.set("token", "s3cret too, ü");
  await vi.waitFor(() =>
    expect(Object.values(device).filter((text) => /^sealed:/.test(text))).toHaveLength(2),
  );
  expect(JSON.stringify(device)).not.toMatch(/s3cret/);

  device.broken = "sealed:AAAA";
  const next = await openVault();
  expect(next.get("old_token")).toBe("s3cret");
  expect(next.get("token")).toBe("s3cret too, ü");
  expect(next.get("broken")).toBeUndefined();
  next.set("token", "");
  expect(next.get("token")).toBeUndefined();
  expect(Object.keys(device)).toEqual(["old_token"]);
});

it("doesn't touch encrypted secrets while their key is unavailable, and reads them later", async () => {
  const key = await createKey();
  const first = new Vault();
  await first.open(async () => key);
  first.set("account", "mine");
  first.set("token", "old");
  await vi.waitFor(() => expect(Object.keys(device)).toHaveLength(2));
  const sealed = { ...device };

  const next = new Vault();
  await next.open(() => Promise.reject(new Error("Connection to Indexed Database server lost")));
  next.set("token", "new");
  expect(next.isLocked("account")).toBe(true);
  expect(next.get("account")).toBeUndefined();
  expect(next.get("token")).toBe("new");
  expect({ ...device }).toEqual(sealed);
  await next.open(async () => key);
  expect(next.isLocked("account")).toBe(false);
  expect(next.get("account")).toBe("mine");
  expect(next.get("token")).toBe("new");
  await vi.waitFor(() => expect(device.token).not.toBe(sealed.token));
});

it("continues without a key that doesn't arrive, and uses it when it does", async () => {
  const key = await createKey();
  const database = new EventEmitter();
  const vault = new Vault();
  vi.useFakeTimers();
  const opened = vault.open(async () => (await once(database, "answer"))[0]);
  await vi.advanceTimersByTimeAsync(5000);
  await opened;
  vi.useRealTimers();
  vault.set("token", "s3cret");
  expect(vault.get("token")).toBe("s3cret");
  expect(Object.keys(device)).toEqual([]);
  database.emit("answer", key);
  await vi.waitFor(() => expect(device.token).toMatch(/^sealed:/));
});
