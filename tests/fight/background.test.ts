import "#scripts/client_core/main";
import { beforeEach, expect, it, vi } from "vitest";
import { type Asset, assets } from "#engine/assets/assets";
import { PersistentType } from "#scripts/client_core/assets/asset_holds";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { Notifier } from "#scripts/client_core/events/notifier";
import { FightEventType } from "#scripts/fight/fight_events";
import { type BgView, getLayerPath, HallBgControl } from "#scripts/fight/hall_bg_control";
import { play } from "../client_core/test_scene";

const view = {
  skinName: "",
  setBgSkin: vi.fn(),
  setParSkin: vi.fn(),
  resetBgPos: vi.fn(),
  startShake: vi.fn(),
};
const getDrawnSkins = () => view.setBgSkin.mock.calls.map(([name]) => name);
/** Returns how many owners keep the first layer of a background loaded. */
const countHolders = (skin: string) => {
  const layer = assets.get(getLayerPath(skin, 0), "frame");
  return layer ? AssetsLoader.getPersistentCount(assets.getId(layer) ?? "") : 0;
};

beforeEach(() => {
  vi.clearAllMocks();
  view.skinName = "";
  view.setBgSkin.mockImplementation((name) => {
    view.skinName = name;
  });
  HallBgControl.initView(view as unknown as BgView);
});

it("keeps a background while its stages last, and releases one that is canceled while it loads", async () => {
  const ready = vi.fn();
  Notifier.trigger(FightEventType.Notice_loadBgSkin, "grass", PersistentType.MAP, ready);
  expect(ready).not.toHaveBeenCalled();
  await play(2);
  expect(ready.mock.calls).toEqual([["grass"]]);
  expect(countHolders("grass")).toBe(1);
  Notifier.trigger(FightEventType.Notice_removeBgSkin, "grass");
  Notifier.trigger(FightEventType.Notice_loadBgSkin, "desert", PersistentType.MAP, ready);
  Notifier.trigger(FightEventType.Notice_removeBgSkin, "desert");
  await play(2);
  expect(ready).toHaveBeenCalledTimes(2);
  expect(countHolders("grass")).toBe(0);
  expect(countHolders("desert")).toBe(0);
});

it("draws only the background that was requested last, and only once", async () => {
  for (const skin of ["seabed", "heaven", "heaven"]) Notifier.trigger(FightEventType.Notice_setBgSkin, skin);
  await play(2);
  for (const skin of ["seabed", "heaven"]) Notifier.trigger(FightEventType.Notice_setBgSkin, skin);
  await play(2);
  expect(getDrawnSkins()).toEqual(["heaven"]);
});

it("reloads a background that was released since it was shown", async () => {
  const show = async (skin: string) => {
    Notifier.trigger(FightEventType.Notice_setBgSkin, skin);
    await play(2);
    return assets.get(getLayerPath("valley", 0), "frame");
  };
  const layer = (await show("valley")) as Asset;
  // If another user of the image retains and releases it, it is unloaded, because the background hasn't
  // retained it.
  assets.retain(layer);
  assets.release(layer);
  expect(await show("arena")).toBeUndefined();
  expect(await show("valley")).toBeDefined();
});
