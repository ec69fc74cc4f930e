import { type Asset, assets } from "#engine/assets/assets";
import { PersistentType } from "#scripts/client_core/assets/asset_holds";
import { AssetsLoader, type LoadItem } from "#scripts/client_core/assets/assets_loader";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { Const } from "#scripts/global/definitions/const2";
import type { BgSkin } from "#scripts/global/widgets/bg_skins";
import { FightEventType } from "./fight_events";
import { GlobalData } from "./global_data";

export interface BgView {
  skinName: string;
  startMoveBg(value?: unknown): void;
  stopMoveBg(): void;
  moveBgBy(distance: number): void;
  startShake(id: number): void;
  resetBgPos(): void;
  setBgSkin(name: string, skin: BgSkin): void;
  setParSkin(name: string, skin: BgSkin): void;
  setRate(rate: number): void;
  setSpots(value: unknown): void;
}

const { BgSkinPath } = Const;

export const getLayerPath = (skin: string, index: number) => `${BgSkinPath}${skin}/bg${index}`;
/** Whether a layer is a prefab, because it consists of several images. */
export const isPrefabLayer = ({ bg }: BgSkin, index: number) => bg.type[index] === 1;
export const getPrefabPath = (skin: string, index: number) => `fight/bg/${skin}/bg${index}`;
export const getPiecePath = (skin: string, group: number, piece: number) =>
  `${BgSkinPath}${skin}/part${group}_${piece}`;

const skins: Readonly<Record<string, BgSkin | undefined>> = Const.BgSkinConfig;

/** A background that was requested. */
interface BackgroundLoad {
  /** Parts that have loaded so far. */
  parts: Asset[];
  /** Whether the background is no longer needed. */
  isReleased: boolean;
  /** Resolves once all parts have loaded or failed. */
  done: Promise<void>;
}

/** Loads the background of a fight and passes the fight's commands on to its view. */
class HallBgControlClass {
  view: BgView | undefined = undefined;
  isShake = 1;
  curSkinName = "";
  private readonly loads = new Map<string, BackgroundLoad>();

  constructor() {
    Notifier.listen(FightEventType.Notice_loadBgSkin, this.loadBgSkin, this);
    Notifier.listen(FightEventType.Notice_removeBgSkin, this.removeBgSkin, this);
    Notifier.listen(FightEventType.Notice_setBgSkin, this.setBgSkin, this);
    Notifier.listen(FightEventType.Notice_startMoveBg, (value) => this.view?.startMoveBg(value), this);
    Notifier.listen(FightEventType.Notice_stopMoveBg, () => this.view?.stopMoveBg(), this);
    Notifier.listen(FightEventType.Notice_moveBgBy, (distance) => this.view?.moveBgBy(distance), this);
    Notifier.listen(FightEventType.Notice_setRate, (rate) => this.view?.setRate(rate), this);
    Notifier.listen(FightEventType.Notice_startShark, this.startShake, this);
  }

  initView(view: BgView) {
    this.view = view;
    this.curSkinName = "";
    this.updateShake();
  }

  updateShake(value?: number) {
    this.isShake = value ?? Number(core.Storage.getItem(`shake_${UserInfo.playerId}`, 1));
  }

  setSpots(value: unknown) {
    this.view?.setSpots(value);
  }

  loadBgSkin(name: string, keep?: PersistentType, done?: (name: string) => void) {
    this.load(name, keep).then(() => done?.(name));
  }

  removeBgSkin(name: string) {
    const load = this.loads.get(name);
    if (!load) return;
    this.loads.delete(name);
    load.isReleased = true;
    for (const part of load.parts) AssetsLoader.unkeepAsset(part, PersistentType.MAP);
  }

  /** Shows a background once it has loaded, unless another one was requested after it. */
  setBgSkin(name: string) {
    const skin = skins[name];
    if (name === this.curSkinName || !skin) return;
    this.curSkinName = name;
    // Load the background again if parts of it were released since it was last shown.
    if (this.loads.get(name)?.parts.some((part) => !assets.isLoaded(part))) this.removeBgSkin(name);
    this.load(name).then(() => {
      if (name !== this.curSkinName || !this.view || this.view.skinName === name) return;
      if (skin.resetX) this.view.resetBgPos();
      this.view.setBgSkin(name, skin);
      this.view.setParSkin(name, skin);
    });
  }

  startShake(id: number) {
    if (GlobalData.FightCameraVisibility && this.isShake) this.view?.startShake(id);
  }

  private load(name: string, pType?: PersistentType): Promise<void> {
    const existing = this.loads.get(name);
    if (existing) return existing.done;
    const load: BackgroundLoad = { parts: [], isReleased: false, done: Promise.resolve() };
    this.loads.set(name, load);
    const items = getParts(name).map((part) => ({ ...part, pType }));
    load.done = new Promise((done) => {
      AssetsLoader.loads(items, done, (_share, asset, { path }) => {
        if (!asset) Log.e("[HallBg]", "load bg skin error :  load error ! ", path);
        else if (load.isReleased) AssetsLoader.unkeepAsset(asset, PersistentType.MAP);
        else load.parts.push(asset);
      });
    });
    return load.done;
  }
}

function getParts(name: string): LoadItem[] {
  const skin = skins[name];
  if (!skin) return [];
  const layers = skin.bg.pos.flatMap((offset, i): LoadItem[] => {
    if (!offset) return [];
    return [
      isPrefabLayer(skin, i)
        ? { path: getPrefabPath(name, i), type: "prefab" }
        : { path: getLayerPath(name, i), type: "frame" },
    ];
  });
  const pieces = skin.part.count.flatMap((count, group) =>
    Array.from({ length: count ?? 0 }, (_, piece): LoadItem => {
      return { path: getPiecePath(name, group, piece), type: "frame" };
    }),
  );
  return [...layers, ...pieces];
}

export const HallBgControl = new HallBgControlClass();
