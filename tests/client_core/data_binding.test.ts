import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { component } from "#engine/component";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { Prefab } from "#engine/prefab";
import "#engine/widgets/all";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Obs } from "#scripts/client_core/binding/obs";
import type { BindingChange } from "#scripts/client_core/binding/obs_agency";
import { obs } from "#scripts/client_core/binding/obs_decorator";
import { BindType, ObsOpt } from "#scripts/client_core/binding/obs_enum";
import { Observer } from "#scripts/client_core/binding/observer";
import { Log } from "#scripts/client_core/reports/log";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameMap } from "#scripts/entity/game_map";

const { Add, Delete, Update, Refresh } = ObsOpt;

@component("following_view")
class FollowingView extends BaseView {
  heard: [key: string, value: unknown, opt: ObsOpt][] = [];
  onChange({ key, newVal, opt }: BindingChange) {
    this.heard.push([key, newVal, opt]);
  }
  take() {
    return this.heard.splice(0);
  }
}

let view: FollowingView;

beforeEach(() => {
  game.runScene(new Node("scene"));
  view = game.scene.addChild(new Node("view")).addComponent(FollowingView);
});

afterEach(() => vi.restoreAllMocks());

describe("a handler", () => {
  it("is notified of how a field has changed, and follows an object that replaces another one", () => {
    const user = { coins: 0, guild: { name: "Reds" } as { name: string } | undefined };
    view.bindData(user, "coins", view.onChange);
    view.bindData(user, "guild.name", view.onChange);
    for (const coins of [5, 5, 7, 0]) user.coins = coins;
    expect(view.take()).toEqual([
      ["coins", 5, Add],
      ["coins", 7, Update],
      ["coins", 0, Delete],
    ]);
    const before = user.guild as { name: string };
    user.guild = undefined;
    user.guild = { name: "Blues" };
    user.guild.name = "Greens";
    before.name = "nobody hears";
    expect(view.take()).toEqual([
      ["guild.name", undefined, Delete],
      ["guild.name", "Blues", Add],
      ["guild.name", "Greens", Update],
    ]);
    expect(JSON.stringify(user)).toBe('{"coins":0,"guild":{"name":"Greens"}}');
  });

  it("is notified of changes by a setter of the object", () => {
    class Lamp {
      private level = 0;
      get isOn() {
        return this.level > 0;
      }
      set isOn(on: boolean) {
        this.level = on ? 3 : 0;
      }
    }
    const lamp = new Lamp();
    view.bindData(lamp, "isOn", view.onChange);
    lamp.isOn = true;
    lamp.isOn = true;
    expect(view.take()).toEqual([["isOn", true, Add]]);
    expect(lamp.isOn).toBe(true);
  });

  it("pauses with its component, and then gets the current value once", () => {
    const user = { coins: 1 };
    view.bindData(user, "coins", view.onChange);
    view.node.active = false;
    user.coins = 2;
    user.coins = 3;
    expect(view.take()).toEqual([]);
    view.node.active = true;
    expect(view.take()).toEqual([["coins", 3, Refresh]]);
    user.coins = 4;
    expect(view.take()).toEqual([["coins", 4, Update]]);
  });

  it("lasts until the screen is hidden, the owner is destroyed, or it is unbound", () => {
    const user = { coins: 1, gems: 1, keys: 1 };
    view.bindData(user, "coins", view.onChange);
    view.bindData(user, "coins", view.onChange);
    view.bindData(user, "gems", view.onChange, BindType.Retain);
    view.bindData(user, "keys", view.onChange);
    view.unbindData(user, "keys", view.onChange);
    const change = () => {
      for (const key of ["coins", "gems", "keys"] as const) user[key]++;
      return view.take().map(([key]) => key);
    };
    expect(change()).toEqual(["coins", "gems"]);
    view.refreshObs(user, ["gems"]);
    expect(view.take()).toEqual([["gems", 2, Refresh]]);
    view.doHide();
    expect(change()).toEqual(["gems"]);
    view.node.destroy();
    expect(change()).toEqual([]);
    expect(Observer.getObs(user)?.ignoreScope(view)).toBe(0);
  });

  it("that fails doesn't stop the others", () => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    const user = { coins: 1 };
    view.bindData(user, "coins", () => {
      throw new Error("broken");
    });
    view.bindData(user, "coins", view.onChange);
    user.coins = 2;
    expect(view.take()).toEqual([["coins", 2, Update]]);
    expect(error).toHaveBeenCalledTimes(1);
  });
});

it("a class can bind the visibility of nodes and calls of methods to a value", () => {
  const shop = { open: true };
  @component("shop_entrance")
  class ShopEntrance extends BaseView {
    isLock = true;
    titles: unknown[] = [];
    @ncg("entrance") @obs(shop, "open") entrance: Node;
    @ncg("advert") @obs(SystemInfo, "showAd") advert: Node;
    @ncg("lock") @obs($this, "isLock") lock: Node;
    @obs(shop, "open") onOpen({ newVal }: BindingChange) {
      this.titles.push(newVal);
    }
  }
  const children = ["entrance", "advert", "lock"].map((name) => ({ name }));
  const node = UIUtils.instantiate(new Prefab({ name: "shop", children }), "shop_entrance");
  const entrance = node.getComponent(ShopEntrance) as ShopEntrance;
  const getActiveStates = () => node.children.map((child) => child.active);
  expect(getActiveStates()).toEqual([true, true, true]);
  shop.open = false;
  entrance.isLock = false;
  SystemInfo.loadConfig({ showAd: 0 });
  expect(getActiveStates()).toEqual([false, false, false]);
  expect(entrance.titles).toEqual([true, false]);
  entrance.doHide();
  SystemInfo.loadConfig({ showAd: 1 });
  expect(getActiveStates()).toEqual([false, true, false]);
});

describe("the player's record", () => {
  it("reports the entries of a map once it is connected", () => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    const bag = new GameMap<number>();
    view.bindData(bag, "7", view.onChange);
    expect(error.mock.calls[0].slice(0, 2)).toEqual([
      "AgencyGameObjectMap",
      "getRecord register_handler invalid...",
    ]);
    let watcher: (map: unknown, key: string, before: unknown, now: unknown) => void = () => {};
    Obs.initGameObject(
      (_map, added) => {
        watcher = added as typeof watcher;
      },
      () => {},
    );
    view.bindData(bag, "7", view.onChange);
    const changes = [
      [7, undefined, 5],
      [7, 5, 5],
      [8, 0, 1],
      [7, 5, 0],
    ];
    for (const [key, before, now] of changes) watcher(bag, String(key), before, now);
    expect(view.take()).toEqual([
      ["7", 5, Add],
      ["7", 0, Delete],
    ]);
  });

  it("reports a record's fields through one watcher for all records of a class", () => {
    class GameFarm {
      _dirtys = {};
      Level = 1;
      Crop = { Age: 0 };
    }
    const watchers: ((changed: GameFarm) => void)[] = [];
    Obs.initGameObjectProto(
      (record, path) => path.split(".").reduce((value, name) => (value as never)[name], record as unknown),
      (_record, _field, updater) => void watchers.push(updater as (typeof watchers)[0]),
    );
    const farm = new GameFarm();
    const other = new GameFarm();
    view.bindData(farm, "Crop.Age", view.onChange);
    view.bindData(other, "Crop.Age", view.onChange);
    expect(watchers).toHaveLength(1);
    farm.Crop.Age = 3;
    watchers[0](farm);
    watchers[0](farm);
    expect(view.take()).toEqual([["Crop.Age", 3, Add]]);
  });
});
