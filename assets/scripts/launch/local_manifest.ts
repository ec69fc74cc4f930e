import { fileStorage } from "#engine/update/file_storage";
import { MANIFEST_FILE } from "#engine/update/updater";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig {
    /**
     * Update URL for apps with this client ID (`intClientId`). It takes precedence over the platform's URL.
     */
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
function getUpdateUrl() {
  const { androidManifestUrl, nativeManifestUrl, intClientId } = SystemInfo;
  const platformUrl = core.Frame.IsAndPlatform()
    ? (androidManifestUrl ?? nativeManifestUrl)
    : nativeManifestUrl;
  const url = SystemInfo[`nativeManifest_${intClientId}`] ?? platformUrl;
  return url ? url.replace(/\/?$/, "/") : "";
}

/**
 * Returns the manifest of the files in use, with the URLs for newer ones. Undefined if there is neither a
 * manifest nor a URL.
 */
export async function loadCustomManifest(packedPath: string): Promise<string | undefined> {
  const updated = await fileStorage.findText(MANIFEST_FILE);
  const packedManifest = updated ? JSON.parse(updated) : await loadPackedManifest(packedPath);
  const updateUrl = SystemInfo.loadRemoteManifest && getUpdateUrl();
  if (!updateUrl) return packedManifest && JSON.stringify(packedManifest);
  return JSON.stringify({
    ...packedManifest,
    packageUrl: `${updateUrl}res/`,
    remoteManifestUrl: `${updateUrl}project.manifest`,
    remoteVersionUrl: `${updateUrl}version.manifest`,
    version: SystemInfo.version.replace(/^[^v]*v/, ""),
  });
}
