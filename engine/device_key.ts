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
    const keys = database.transaction(PLACE, "readwrite").objectStore(PLACE);
    const kept: CryptoKey | undefined = await settled(keys.get("secrets"));
    if (!kept) await settled(keys.put(made, "secrets"));
    return kept ?? made;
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
