import { fileStorage } from "#engine/update/file_storage";
import { MANIFEST } from "#engine/update/updater";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig {
    /** Update URL of a single client, whose number is in the key. */
    [client: `nativeManifest_${number}`]: string | undefined;
  }
}

/** Loads the manifest that came with the app. A web page has none. */
export function loadPackedManifest(path: string) {
  return new Promise<{ version?: string } | undefined>((resolve) => {
    if (!path) return resolve(undefined);
    AssetsLoader.loadRes({ res: path, type: "json" }, (_error, manifest) =>
      resolve(manifest?.json as object),
    );
  });
}

/** Returns the update URL for this client from the settings. "" means that the manifest's own URLs apply. */
function updateAddress() {
  const { androidManifestUrl, nativeManifestUrl, intClientId } = SystemInfo;
  const ofPlatform = core.Frame.IsAndPlatform()
    ? (androidManifestUrl ?? nativeManifestUrl)
    : nativeManifestUrl;
  const address = SystemInfo[`nativeManifest_${intClientId}`] ?? ofPlatform;
  return address ? address.replace(/\/?$/, "/") : "";
}

/**
 * Returns the manifest of the files in use, with the URLs for newer ones. Undefined if there is neither a
 * manifest nor a URL.
 */
export async function loadCustomManifest(packedPath: string): Promise<string | undefined> {
  const updated = await fileStorage.find(MANIFEST);
  const packed = updated ? JSON.parse(updated) : await loadPackedManifest(packedPath);
  const address = SystemInfo.loadRemoteManifest && updateAddress();
  if (!address) return packed && JSON.stringify(packed);
  return JSON.stringify({
    ...packed,
    packageUrl: `${address}res/`,
    remoteManifestUrl: `${address}project.manifest`,
    remoteVersionUrl: `${address}version.manifest`,
    version: SystemInfo.version.replace(/^[^v]*v/, ""),
  });
}
