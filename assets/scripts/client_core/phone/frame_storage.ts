import { storage, vault } from "#engine/storage";
import { core } from "#scripts/client_core/modules/core_module";

const UUID_KEY = "LOCAL_UUID";

function createUUID() {
  const digits = [...crypto.getRandomValues(new Uint8Array(16))]
    .map((byte) => byte.toString(16).padStart(2, "0"))
    .join("");
  return digits.replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12})$/, "$1-$2-4$3-a$4-$5");
}

/**
 * Stores strings on the device. Stored numbers are returned as strings, but a default is returned unchanged.
 * Callers store objects as JSON.
 */
export class StorageInterface {
  constructor() {
    core.setModule("Storage", this);
  }

  getItem(key: string): string | undefined;
  /** `_flag` has no effect, since all keys are in one place. Old callers still pass it. */
  getItem<Default>(key: string, fallback: Default, _flag?: boolean): string | Default;
  getItem(key: string, fallback?: unknown) {
    return storage.get(key) ?? fallback;
  }

  setItem(key: string, value: unknown, _flag?: boolean) {
    storage.set(key, String(value));
  }

  removeItem(key: string) {
    storage.remove(key);
  }

  getItemFromLocalStorage<Default>(key: string, fallback?: Default) {
    return this.getItem(key, fallback);
  }

  setItemToLocalStorage(key: string, value: unknown) {
    this.setItem(key, value);
  }

  /**
   * Returns a stored secret: a token, a password or anything that contains one. Secrets are encrypted on the
   * device, unless the page was loaded without https. "" means none.
   */
  getSecret(key: string) {
    return vault.get(key) ?? "";
  }

  setSecret(key: string, text: string) {
    vault.set(key, text);
  }

  /** Returns an ID that is unique to this installation. */
  getLocalUUID(): string {
    const storedId = this.getItem(UUID_KEY);
    if (storedId) return storedId;
    const uuid = createUUID();
    this.setItem(UUID_KEY, uuid);
    return uuid;
  }
}

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    Storage: StorageInterface;
  }
}
