export interface ManifestFile {
  /** Digest of the file as it is downloaded. */
  md5: string;
  /** Size in bytes. */
  size?: number;
  /** Whether the file is an archive, which is replaced by its contents. */
  compressed?: boolean;
}

/** Lists the files of a game version, and the addresses of newer ones. `packageUrl` ends with "/". */
export interface Manifest {
  version: string;
  packageUrl: string;
  remoteManifestUrl: string;
  remoteVersionUrl: string;
  assets: Record<string, ManifestFile>;
  /** Folders of the package that are searched before the rest of it. */
  searchPaths?: string[];
}

/** Whether a file name from a manifest is a plain relative path that stays within the target folder. */
export function isSafePath(name: string) {
  const isPlain = name !== "" && !/[\\:\p{Cc}]/u.test(name);
  return isPlain && name.split("/").every((part) => part !== "" && part !== "." && part !== "..");
}

/** Parses a manifest. Fails if it or any of its entries is invalid. */
export function parseManifest(text: string): Manifest {
  const { assets = {}, searchPaths = [], ...about } = JSON.parse(text) as Partial<Manifest>;
  for (const [name, { md5 }] of Object.entries(assets)) {
    if (!isSafePath(name)) throw new Error(`"${name}" points outside the package`);
    if (!/^[\da-f]{32}$/i.test(md5)) throw new Error(`"${name}" has no valid MD5 digest`);
  }
  const folders = searchPaths.map((folder) => folder.replace(/\/$/, ""));
  for (const folder of folders)
    if (!isSafePath(folder)) throw new Error(`"${folder}" points outside the package`);
  return {
    version: String(about.version ?? ""),
    packageUrl: about.packageUrl ?? "",
    remoteManifestUrl: about.remoteManifestUrl ?? "",
    remoteVersionUrl: about.remoteVersionUrl ?? "",
    assets,
    searchPaths: folders.map((folder) => `${folder}/`),
  };
}

/**
 * Returns a negative number if the second version is newer. Compares the parts as numbers. If they are equal,
 * a second version with more parts is newer.
 */
export function compareVersions(local: string, remote: string) {
  const [localParts, remoteParts] = [local, remote].map((version) =>
    version.split(".").map((part) => Number.parseInt(part, 10) || 0),
  );
  for (const [index, part] of localParts.entries()) {
    const difference = part - (remoteParts[index] ?? 0);
    if (difference !== 0) return difference;
  }
  return remoteParts.length > localParts.length ? -1 : 0;
}
