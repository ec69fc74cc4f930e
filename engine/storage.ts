import { openDeviceKey } from "./device_key";

/**
 * Strings that the browser stores. If it refuses to store one, it is kept in memory while the page is open, and the game
 * goes on.
 */
class TextStorage {
  private readonly unsaved = new Map<string, string>();

  /** `getArea` throws an error if the browser blocks all storage. */
  constructor(private readonly getArea: () => Storage) {}

  /** Whether the browser blocks all storage, even cookies. Then the player can't be recognized next time. */
  get isForbidden() {
    try {
      this.getArea();
      return false;
    } catch {
      return true;
    }
  }

  keys(): string[] {
    try {
      return Object.keys(this.getArea());
    } catch {
      return [];
    }
  }

  get(key: string): string | undefined {
    const unsaved = this.unsaved.get(key);
    if (unsaved !== undefined) return unsaved;
    try {
      return this.getArea().getItem(key) ?? undefined;
    } catch {
      return undefined;
    }
  }

  set(key: string, text: string) {
    try {
      this.getArea().setItem(key, text);
      this.unsaved.delete(key);
    } catch {
      this.unsaved.set(key, text);
    }
  }

  remove(key: string) {
    this.unsaved.delete(key);
    try {
      this.getArea().removeItem(key);
    } catch {
      // Ignore the error: without access, there is nothing to remove.
    }
  }
}

/** Lasts on this device. All tabs share it. */
export const storage = new TextStorage(() => globalThis.localStorage);
/** Lasts until the tab is closed, also when the page reloads. */
export const tabStorage = new TextStorage(() => globalThis.sessionStorage);

/**
 * Maximum number of milliseconds that `Vault.open` waits for the encryption key, because the browser's
 * database may not respond.
 */
const TIMEOUT_MS = 3000;

/** Prefix of encrypted strings. Tools store unencrypted ones, to play as another player. */
const ENCRYPTED_PREFIX = "sealed:";

const isEncrypted = (name: string) => Boolean(storage.get(name)?.startsWith(ENCRYPTED_PREFIX));

/** Whether the page can encrypt at all. Browsers only allow that with https, and on localhost. */
const canEncrypt = () => Boolean(globalThis.crypto?.subtle);

/**
 * Secrets such as tokens, which are stored encrypted. While the encryption key isn't available, new secrets
 * stay in memory only, and stored ones can't be read. Pages that can't encrypt at all store secrets as they
 * are, because a browser's tokens are useless without the login's cookie.
 */
export class Vault {
  private readonly secretsByName = new Map<string, string>();
  private key: CryptoKey | undefined;

  /** Makes the stored secrets readable. The game waits for this at its start, and may call it again later. */
  async open(openKey: () => Promise<CryptoKey> = openDeviceKey) {
    await Promise.race([this.unlock(openKey), new Promise((resolve) => setTimeout(resolve, TIMEOUT_MS))]);
  }

  /** Loads the key, then decrypts the stored secrets. Continues even if `open` no longer waits for it. */
  private async unlock(openKey: () => Promise<CryptoKey>) {
    this.key ??= await openKey().catch(() => undefined);
    if (!this.key) return;
    for (const [name, text] of this.secretsByName) void this.storeEncrypted(this.key, name, text);
    for (const name of storage.keys()) await this.loadEncrypted(this.key, name);
  }

  get(name: string): string | undefined {
    const text = this.secretsByName.get(name);
    if (text !== undefined) return text;
    const plain = storage.get(name);
    if (!plain || isEncrypted(name)) return undefined;
    this.set(name, plain);
    return plain;
  }

  /** Whether a secret is stored, but can't be decrypted now. */
  isLocked(name: string) {
    return !this.secretsByName.has(name) && isEncrypted(name);
  }

  /**
   * Stores a secret, or removes it if empty. Resolves once the device has stored it, or immediately if there
   * is no encryption key.
   */
  async set(name: string, text: string) {
    if (text) this.secretsByName.set(name, text);
    else this.secretsByName.delete(name);
    if (text && this.key) return this.storeEncrypted(this.key, name, text);
    if (text && isEncrypted(name)) return;
    if (text && !canEncrypt()) storage.set(name, text);
    else storage.remove(name);
  }

  private async storeEncrypted(key: CryptoKey, name: string, text: string) {
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const encryptedText = await crypto.subtle.encrypt(
      { name: "AES-GCM", iv },
      key,
      new TextEncoder().encode(text),
    );
    const bytes = [...iv, ...new Uint8Array(encryptedText)];
    // Don't overwrite a later value, which may have been encrypted first.
    if (this.secretsByName.get(name) === text)
      storage.set(name, ENCRYPTED_PREFIX + btoa(String.fromCharCode(...bytes)));
  }

  private async loadEncrypted(key: CryptoKey, name: string) {
    const stored = storage.get(name);
    if (!stored?.startsWith(ENCRYPTED_PREFIX) || this.secretsByName.has(name)) return;
    try {
      const bytes = Uint8Array.from(atob(stored.slice(ENCRYPTED_PREFIX.length)), (letter) =>
        letter.charCodeAt(0),
      );
      const iv = bytes.subarray(0, 12);
      const plain = await crypto.subtle.decrypt({ name: "AES-GCM", iv }, key, bytes.subarray(12));
      this.secretsByName.set(name, new TextDecoder().decode(plain));
    } catch {
      // Remove the text. Its key no longer exists, so it can't be recovered.
      storage.remove(name);
    }
  }
}

export const vault = new Vault();
