const PLACE = "keys";

/**
 * The key that hides secrets on this device. The page can use it, and nobody can read it, not even the page.
 * Fails where there is none: outside a browser, and on pages that travelled unencrypted.
 */
export async function openDeviceKey(): Promise<CryptoKey> {
  const made = await crypto.subtle.generateKey({ name: "AES-GCM", length: 256 }, false, [
    "encrypt",
    "decrypt",
  ]);
  const opening = indexedDB.open("device", 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore(PLACE);
  const database = await settled(opening);
  try {
    // One transaction, so that two pages that start together end up with the same key.
    const transaction = database.transaction(PLACE, "readwrite");
    const keys = transaction.objectStore(PLACE);
    const kept: CryptoKey | undefined = await settled(keys.get("secrets"));
    if (kept) return kept;
    keys.put(made, "secrets");
    // A full disk shows only here, and what a lost key has sealed nobody opens again.
    await completed(transaction);
    return made;
  } finally {
    database.close();
  }
}

function settled<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

function completed(transaction: IDBTransaction): Promise<void> {
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error);
  });
}
