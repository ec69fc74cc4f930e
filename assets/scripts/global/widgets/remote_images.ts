import { assets } from "#engine/assets/assets";
import { Node } from "#engine/node";
import type { SpriteFrame } from "#engine/sprite_frame";
import { Sprite } from "#engine/widgets/sprite";
import { Log } from "#scripts/client_core/reports/log";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { Util } from "#scripts/global/definitions/util";

type ImageDone = (error: null, frame: SpriteFrame) => void;
type ImageFilter = (error: null, url: string) => boolean;

/** URL that was last requested for each sprite. */
const requestedUrls = new WeakMap<Sprite, string>();

/** Shows images from remote URLs, such as players' avatars. */
export class RemoteImagesAbility {
  /** Loaded images by URL. */
  declare cacheSpriteFrames: Map<string, SpriteFrame>;

  getCacheSpriteFrame(url: string) {
    return this.cacheSpriteFrames.get(url);
  }

  /**
   * Shows the image at a URL, unless `filter` rejects it after loading. Without a filter, the last request
   * for a sprite wins. With `apply` false, the caller has to show the image.
   */
  async loadImg(
    url: string,
    target: Node | Sprite | undefined,
    done?: ImageDone,
    filter?: ImageFilter,
    _unused?: unknown,
    apply = true,
  ) {
    if (!target) return Log.e("loadImg", "sprite error !!!");
    if (!Util.isUrl(url)) return Log.e("loadImg", "not url : ", url);
    const sprite = target instanceof Node ? target.getComponent(Sprite) : target;
    if (sprite && apply) requestedUrls.set(sprite, url);
    let frame = this.getCacheSpriteFrame(url);
    if (!frame) {
      try {
        frame = await assets.remote.loadFrame(Util.dealHeadIconUrl(url).url);
      } catch (error) {
        Log.w("loadImg", `err:[${JSON.stringify(String(error))}]${url}`);
        return;
      }
      this.cacheSpriteFrames.set(url, frame);
      if (!target.isValid) return;
      const isAccepted = filter ? filter(null, url) : !sprite || !apply || requestedUrls.get(sprite) === url;
      if (!isAccepted) return;
    }
    if (apply && sprite) UIUtils.setSpriteFrame(sprite, frame, true);
    else if (apply) Log.w("loadImg", ` err : sprite error ${url}`);
    done?.(null, frame);
  }
}
