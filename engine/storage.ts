import { openDeviceKey } from "./device_key";

/**
 * Texts that stay on the device. Browsers may refuse to keep any, or any more: those live as long as the page
 * does, and the game goes on.
 */
class DeviceStorage {
  private readonly refused = new Map<string, string>();

  /** The player allows the page no storage at all, and no cookies either: nobody will know him again. */
  get isForbidden() {
    try {
      void globalThis.localStorage;
      return false;
    } catch {
      return true;
    }
  }

  keys(): string[] {
    try {
      return Object.keys(localStorage);
    } catch {
      return [];
    }
  }

  get(key: string): string | undefined {
    const refused = this.refused.get(key);
    if (refused !== undefined) return refused;
    try {
      return localStorage.getItem(key) ?? undefined;
    } catch {
      return undefined;
    }
  }

  set(key: string, text: string) {
    try {
      localStorage.setItem(key, text);
      this.refused.delete(key);
    } catch {
      this.refused.set(key, text);
    }
  }

  remove(key: string) {
    this.refused.delete(key);
    try {
      localStorage.removeItem(key);
    } catch {
      // Then it never held it.
    }
  }
}

export const storage = new DeviceStorage();

/** Milliseconds after which a database that has not answered counts as one that fails. */
const PATIENCE = 3000;

/** Tells an encrypted text from a plain one, which tools put there to play as somebody. */
const MARK = "sealed:";

const isSealed = (name: string) => Boolean(storage.get(name)?.startsWith(MARK));

/**
 * Texts that nobody may read off the device, such as tokens. They are stored encrypted, under their own keys. While
 * there is no key for that, new ones live in memory only, and what is stored waits for the key.
 */
export class Vault {
  private readonly texts = new Map<string, string>();
  private key: CryptoKey | undefined;

  /** Makes the stored secrets readable; the game waits for it before it starts, and may try again later. */
  async open(openKey: () => Promise<CryptoKey> = openDeviceKey) {
    await Promise.race([this.unlock(openKey), new Promise((resolve) => setTimeout(resolve, PATIENCE))]);
  }

  /** Also does its work when nobody waits for it any more. */
  private async unlock(openKey: () => Promise<CryptoKey>) {
    this.key ??= await openKey().catch(() => undefined);
    if (!this.key) return;
    for (const [name, text] of this.texts) void this.write(this.key, name, text);
    for (const name of storage.keys()) await this.read(this.key, name);
  }

  get(name: string): string | undefined {
    const text = this.texts.get(name);
    if (text !== undefined) return text;
    const plain = storage.get(name);
    if (!plain || isSealed(name)) return undefined;
    this.set(name, plain);
    return plain;
  }

  /** A text is there, but can't be read now. */
  isLocked(name: string) {
    return !this.texts.has(name) && isSealed(name);
  }

  /** An empty text leaves nothing behind. Who waits for the end finds it on the device. */
  async set(name: string, text: string) {
    if (text) this.texts.set(name, text);
    else this.texts.delete(name);
    if (text && this.key) await this.write(this.key, name, text);
    else if (!text || !isSealed(name)) storage.remove(name);
  }

  private async write(key: CryptoKey, name: string, text: string) {
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const hidden = await crypto.subtle.encrypt({ name: "AES-GCM", iv }, key, new TextEncoder().encode(text));
    const bytes = [...iv, ...new Uint8Array(hidden)];
    // A later value may have been quicker.
    if (this.texts.get(name) === text) storage.set(name, MARK + btoa(String.fromCharCode(...bytes)));
  }

  private async read(key: CryptoKey, name: string) {
    const sealed = storage.get(name);
    if (!sealed?.startsWith(MARK) || this.texts.has(name)) return;
    try {
      const bytes = Uint8Array.from(atob(sealed.slice(MARK.length)), (letter) => letter.charCodeAt(0));
      const iv = bytes.subarray(0, 12);
      const plain = await crypto.subtle.decrypt({ name: "AES-GCM", iv }, key, bytes.subarray(12));
      this.texts.set(name, new TextDecoder().decode(plain));
    } catch {
      // Its key is gone, and with it the secret.
      storage.remove(name);
    }
  }
}

export const vault = new Vault();
