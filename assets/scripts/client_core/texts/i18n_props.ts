import { Component, component } from "#engine/component";
import { Skeleton } from "#engine/widgets/skeleton";
import { Sprite } from "#engine/widgets/sprite";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { I18N } from "./i18n";
import { I18N_LANGUAGE } from "./i18n_const";

/** Position and anchor of a node in one language. */
interface LanguageParams {
  name: string;
  paramsToThis: { key: "anchorX" | "anchorY" | "x" | "y"; value: number }[];
}

/** An image or figure that differs by language, optionally with a different position. */
@component("i18n_props")
export class i18n_props extends Component {
  static override readonly values = ["i18n_key", "cn", "en"];

  /** Key in the table of images, such as "i18n_s100006". */
  i18n_key = "";
  /** Position and anchor for all main languages except English. */
  cn: LanguageParams | undefined = undefined;
  en: LanguageParams | undefined = undefined;

  override onLoad() {
    // The image has already loaded in the right language, so only react to changes.
    Notifier.listen(FrameEvent.SYS_LAN_BUNDLE_LOADED, this.setRes, this);
  }

  override onDestroy() {
    Notifier.ignoreScope(this);
  }

  private setRes() {
    I18N.logD("i18Sprite setRes done!");
    if (!this.i18n_key || !I18N.lanBundleName) return;
    const path = I18N.langResCfg.i18SpriteRes[this.i18n_key];
    if (!path) return;
    const sprite = this.getComponent(Sprite);
    const skeleton = this.getComponent(Skeleton);
    if (sprite) core.UIUtils.setTexture(sprite, path);
    else if (skeleton) this.setSpine(skeleton, path);
    this.applyParams(skeleton !== undefined);
  }

  private setSpine(skeleton: Skeleton, path: string) {
    const playing = skeleton.current;
    core.UIUtils.setSpine(skeleton, path, (error) => {
      if (!error && playing && skeleton.isValid) skeleton.play(playing.name, { loop: playing.loop });
    });
  }

  private applyParams(isFigure: boolean) {
    const { paramsToThis = [] } = (I18N.lang === I18N_LANGUAGE.EN ? this.en : this.cn) ?? {};
    for (const { key, value } of paramsToThis) {
      // Skip the anchor of a figure, which is always its own origin.
      if (isFigure && key.startsWith("anchor")) continue;
      if (key === "anchorX") this.node.setAnchor(value, this.node.anchorY);
      else if (key === "anchorY") this.node.setAnchor(this.node.anchorX, value);
      else this.node[key] = value;
    }
  }
}
