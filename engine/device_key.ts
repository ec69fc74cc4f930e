const KEYS_STORE = "keys";

/**
 * Returns the key that encrypts secrets on this device. The page can use the key, but not read it. Fails
 * outside a browser, and on pages loaded without https, except from localhost.
 */
export async function openDeviceKey(): Promise<CryptoKey> {
  const newKey = await crypto.subtle.generateKey({ name: "AES-GCM", length: 256 }, false, [
    "encrypt",
    "decrypt",
  ]);
  const opening = indexedDB.open("device", 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore(KEYS_STORE);
  const database = await awaitRequest(opening);
  try {
    // Use one transaction, so that two pages that start together end up with the same key.
    const transaction = database.transaction(KEYS_STORE, "readwrite");
    const keys = transaction.objectStore(KEYS_STORE);
    const storedKey: CryptoKey | undefined = await awaitRequest(keys.get("secrets"));
    if (storedKey) return storedKey;
    keys.put(newKey, "secrets");
    // Wait until the key is stored, because errors such as a full disk are only reported here. Without the
    // key, nothing could decrypt the secrets later.
    await awaitTransaction(transaction);
    return newKey;
  } finally {
    database.close();
  }
}

function awaitRequest<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

function awaitTransaction(transaction: IDBTransaction): Promise<void> {
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error);
  });
}
