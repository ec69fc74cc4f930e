import { assets } from "#engine/assets/assets";
import { core } from "#scripts/client_core/core_module";
import { Log } from "#scripts/client_core/log";
import { Notifier } from "#scripts/client_core/notifier";
import { UserInfo } from "#scripts/client_core/user_info";
import { Const } from "#scripts/global/const2";
import { FightEventType } from "./fight_events";
import { GlobalData } from "./global_data";

/** Layers and scattered pieces of one scenery. */
export interface BgSkin {
  resetX?: boolean;
  bg: {
    pos: readonly (readonly number[] | null)[];
    type?: readonly (number | undefined)[];
    rate: readonly number[];
    zIndex: readonly number[];
  };
  part: {
    pos: readonly (readonly (readonly number[])[] | readonly number[] | null)[];
    rate: readonly number[];
    zIndex: readonly number[];
    count: readonly (number | null)[];
  };
}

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

export const BgSkinPath = "images/fighting_bg/";

export const layerPath = (skin: string, index: number) => `${BgSkinPath}${skin}/bg${index}`;
/** Layers that are made of several pictures are prefabs. */
export const isPrefab = ({ bg }: BgSkin, index: number) => bg.type?.[index] === 1;
export const prefabPath = (skin: string, index: number) => `fight/bg/${skin}/bg${index}`;
export const piecePath = (skin: string, group: number, piece: number) =>
  `${BgSkinPath}${skin}/part${group}_${piece}`;

const skins = Const.BgSkinConfig as unknown as Readonly<Record<string, BgSkin | undefined>>;

/** Brings in the scenery of a fight and hands the commands of the fight on to the picture of it. */
class HallBgControlClass {
  view: BgView | undefined = undefined;
  isShake = 1;
  curSkinName = "";
  /** Skins whose pictures were asked for; settled once all came or failed. */
  private readonly loads = new Map<string, Promise<void>>();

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

  loadBgSkin(name: string, _keep?: number, done?: (name: string) => void) {
    this.load(name).then(() => done?.(name));
  }

  removeBgSkin(name: string) {
    this.loads.delete(name);
  }

  /** The last scenery asked for is shown, once it is there. */
  setBgSkin(name: string) {
    const skin = skins[name];
    if (name === this.curSkinName || !skin) return;
    this.curSkinName = name;
    this.load(name).then(() => {
      if (name !== this.curSkinName || !this.view) return;
      if (skin.resetX) this.view.resetBgPos();
      this.view.setBgSkin(name, skin);
      this.view.setParSkin(name, skin);
    });
  }

  startShake(id: number) {
    if (GlobalData.FightCameraVisibility && this.isShake) this.view?.startShake(id);
  }

  private load(name: string): Promise<void> {
    const known = this.loads.get(name);
    if (known) return known;
    const parts = skins[name] ? partsOf(name, skins[name]) : [];
    const all = parts.map(([path, kind]) =>
      assets.load(path, kind).catch(() => Log.e("[HallBg]", "load bg skin error :  load error ! ", path)),
    );
    const load = Promise.all(all).then(() => {});
    this.loads.set(name, load);
    return load;
  }
}

type Part = readonly [path: string, kind: "frame" | "prefab"];

function partsOf(name: string, skin: BgSkin): Part[] {
  const layers = skin.bg.pos.flatMap((place, i): Part[] => {
    if (!place) return [];
    return [isPrefab(skin, i) ? [prefabPath(name, i), "prefab"] : [layerPath(name, i), "frame"]];
  });
  const pieces = skin.part.count.flatMap((count, group) =>
    Array.from({ length: count ?? 0 }, (_, piece): Part => [piecePath(name, group, piece), "frame"]),
  );
  return [...layers, ...pieces];
}

export const HallBgControl = new HallBgControlClass();
