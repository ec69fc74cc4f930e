import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { providers } from "#scripts/global/definitions/providers";
import { Util } from "#scripts/global/definitions/util";

const NAME = "common_head";
const PREFAB_PATH = "prefab/common/common_head";
const DEFAULT_HEAD_IMAGE = "head";
const DEFAULT_FRAME_ID = 11141000;

export interface HeadOwner {
  playerId?: number;
  scene?: number;
  /** Whether a tap opens the player's card. */
  click?: boolean;
  [detail: string]: unknown;
}

export interface HeadParams {
  /** URL, or ID of an image among the decorations. Empty for the default avatar. */
  url?: string | number;
  /** ID of the frame among the decorations. */
  urlFrame?: string | number;
  userInfo?: HeadOwner;
  /** Called on a tap that doesn't open a card. */
  clickCb?: () => void;
  parent?: Node;
  /** Called once the images have been requested. */
  callback?: (head: CommonHead) => void;
  scale?: number;
}

/** A player's avatar with its frame. */
@component("common_head")
export class CommonHead extends BaseComponent {
  @ncg("defaultHead") defaultHead: Node;
  @ncg({ path: "head", type: "Sprite" }) head: Sprite;
  @ncg("defaultHeadBox") defaultHeadFrame: Node;
  @ncg({ path: "head_box", type: "Sprite" }) headframe: Sprite;
  @ncg("click") button: Node;
  params: HeadParams = {};
  userInfo: HeadOwner | undefined = undefined;
  private clickCb: (() => void) | undefined = undefined;
  /**
   * Images that are currently shown. They aren't set again, because a list that updates several times a
   * second would flicker.
   */
  private shownHead: string | undefined = undefined;
  private shownFrame: HeadParams["urlFrame"] = undefined;

  /** Adds an avatar to `parent`, or updates the one that is already there. */
  static createHead(params: HeadParams) {
    const { parent } = params;
    const existing = parent?.getChildByName(NAME);
    if (existing) return getHeadComponent(existing).init(params);
    AssetsLoader.loadPrefab(PREFAB_PATH, (error, prefab) => {
      if (error || !prefab) return Log.w(NAME, "load error", error);
      // Reuse an avatar that another call has added in the meantime.
      const node = (parent?.isValid && parent.getChildByName(NAME)) || GF.instantiate(prefab);
      node.name = NAME;
      if (!parent?.isValid) Log.w(NAME, "没有父节点，需要在外面设置");
      else if (node.parent !== parent) parent.addChild(node);
      AssetsLoader.retainAssetRef(prefab);
      getHeadComponent(node).init(params);
    });
  }

  init(params: HeadParams) {
    if (params.userInfo) this.userInfo = params.userInfo;
    this.loadHeadImg(params);
  }

  loadHeadImg(head: HeadParams) {
    const params = this.isOwn ? withOwnAppearance(head) : head;
    this.params = params;
    this.clickCb = head.clickCb;
    // Hide the button if it has no action, so that taps reach what is behind the avatar.
    this.button.active = Boolean(this.userInfo?.click || head.clickCb);
    this.showHead(String(params.url || ""));
    this.showFrame(params.urlFrame || DEFAULT_FRAME_ID);
    if (params.scale) this.node.scale = params.scale;
    params.callback?.(this);
  }

  @ccg("click")
  onClick() {
    const { userInfo } = this;
    if (!userInfo?.click) return this.clickCb?.();
    providers.showCard({ ...userInfo, playerId: userInfo.playerId ?? 0 });
  }

  private get isOwn() {
    const { playerId } = this.userInfo ?? {};
    return Boolean(playerId) && playerId === UserInfo.playerId;
  }

  private showHead(url: string) {
    if (url === this.shownHead) return;
    this.shownHead = undefined;
    const isPhoto = Util.isUrl(url) && Boolean(SystemInfo.personalHead);
    const path = isPhoto ? url : Const.DecoratePath + (!url || Util.isUrl(url) ? DEFAULT_HEAD_IMAGE : url);
    this.showDefaultWhileLoading(path, this.head, this.defaultHead);
    // Ignore the image if the avatar shows another player by the time it has loaded.
    const isWanted = () => this.isAlive && String(this.params.url || "") === url;
    const show = () => {
      if (!isWanted()) return;
      this.shownHead = url;
      this.head.node.active = true;
      this.defaultHead.active = false;
    };
    if (isPhoto) void GF.loadImg(url, this.head, show, isWanted);
    else GF.setTexture(this.head, path, (error) => error || show(), isWanted);
  }

  private showFrame(frame: string | number) {
    if (frame === this.shownFrame) return;
    this.shownFrame = undefined;
    const path = `${Const.DecoratePath}${frame}`;
    this.showDefaultWhileLoading(path, this.headframe, this.defaultHeadFrame);
    const isWanted = () => this.isAlive && (this.params.urlFrame || DEFAULT_FRAME_ID) === frame;
    const show = (error?: unknown) => {
      if (error || !isWanted()) return;
      this.shownFrame = frame;
      this.headframe.node.active = true;
      this.defaultHeadFrame.active = false;
    };
    GF.setTexture(this.headframe, path, show, isWanted);
  }

  /**
   * Shows the default until the image has loaded. An image that is already in memory appears in the next
   * frame, so the default would only flicker.
   */
  private showDefaultWhileLoading(path: string, { node }: Sprite, defaultNode: Node) {
    if (AssetsLoader.getRes(path, "frame")) return;
    node.active = false;
    defaultNode.active = true;
  }
}

const getHeadComponent = (node: Node) => GF.addScriptComponent<CommonHead>(node, NAME);

/**
 * Replaces the player's own avatar and frame with the current ones, because the given ones may be outdated.
 */
function withOwnAppearance(params: HeadParams): HeadParams {
  const { avatarUrl, userHeadFrame } = UserInfo;
  if ((params.url || "") !== (avatarUrl || ""))
    Log.e(NAME, "自己头像与传入头像不一致！传入=>", params.url, "自己=>", avatarUrl);
  return { ...params, url: avatarUrl, urlFrame: toFrameId(userHeadFrame) };
}

/** Returns the frame's ID. Undefined until the player's decorations are known. */
const toFrameId = (frame: unknown) => (Number(frame) > 0 ? Number(frame) : undefined);
