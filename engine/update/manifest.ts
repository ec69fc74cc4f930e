export interface ManifestFile {
  /** Digest of the file as it travels. */
  md5: string;
  /** Bytes. */
  size?: number;
  /** An archive, whose files take its place. */
  compressed?: boolean;
}

/** Tells which files a version of the game consists of, and where newer ones are. The addresses end with "/". */
export interface Manifest {
  version: string;
  packageUrl: string;
  remoteManifestUrl: string;
  remoteVersionUrl: string;
  assets: Record<string, ManifestFile>;
  /** Folders of the package that come before the rest of it. */
  searchPaths?: string[];
}

/** Names come from outside. Taken are plain ones that lead to a place below the folder that they are put in. */
export function staysInside(name: string) {
  const isPlain = name !== "" && !/[\\:\p{Cc}]/u.test(name);
  return isPlain && name.split("/").every((part) => part !== "" && part !== "." && part !== "..");
}

/** Fails for a text that is no manifest, and for one with a single file that cannot be taken. */
export function readManifest(text: string): Manifest {
  const { assets = {}, searchPaths = [], ...about } = JSON.parse(text) as Partial<Manifest>;
  for (const [name, { md5 }] of Object.entries(assets)) {
    if (!staysInside(name)) throw new Error(`"${name}" leads out of the package`);
    if (!/^[\da-f]{32}$/i.test(md5)) throw new Error(`"${name}" has no digest`);
  }
  const folders = searchPaths.map((folder) => folder.replace(/\/$/, ""));
  for (const folder of folders)
    if (!staysInside(folder)) throw new Error(`"${folder}" leads out of the package`);
  return {
    version: String(about.version ?? ""),
    packageUrl: about.packageUrl ?? "",
    remoteManifestUrl: about.remoteManifestUrl ?? "",
    remoteVersionUrl: about.remoteVersionUrl ?? "",
    assets,
    searchPaths: folders.map((folder) => `${folder}/`),
  };
}

/** Below 0 when the second version is newer: part by part as numbers, and then by having more parts. */
export function compareVersions(local: string, remote: string) {
  const [own, other] = [local, remote].map((version) =>
    version.split(".").map((part) => Number.parseInt(part, 10) || 0),
  );
  for (const [place, part] of own.entries()) {
    const difference = part - (other[place] ?? 0);
    if (difference !== 0) return difference;
  }
  return other.length > own.length ? -1 : 0;
}
