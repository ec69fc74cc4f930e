import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { game } from "#engine/game";
import type { Prefab } from "#engine/prefab";
import { Skeleton } from "#engine/widgets/skeleton";
import { AssetsDownload } from "#scripts/client_core/assets/assets_download";
import { AssetsLoader, type LoadDone } from "#scripts/client_core/assets/assets_loader";
import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import "#scripts/entity/game_entity";
import { GamePlayer } from "#scripts/entity/game_player";
import { GameGloop } from "#scripts/entity/roster_records";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { LoadtaskBase } from "#scripts/launch/loadtask_base";
import { LoadtaskManager } from "#scripts/launch/loadtask_manager";
import { LoadtaskResLoading } from "#scripts/launch/loadtask_resloading";
import { LoadtaskSpineLoading } from "#scripts/launch/loadtask_spineloading";
import { PlayerAssetsKey } from "#scripts/launch/player_assets";
import { openResources } from "../../assets/resources/bundle";
import { diskFiles } from "../../tools/resources/disk_files";
import { pass, signIn, signOut } from "./game_server";

let player = new GamePlayer();
GameDataPlayer.getGamePlayer = () => player;

const onComplete = vi.fn();
const runTask = (task: LoadtaskBase) => new LoadtaskManager([() => task], onComplete).start();

beforeEach(() => {
  signIn();
  player = new GamePlayer();
});
afterEach(() => {
  signOut();
  onComplete.mockClear();
});

describe("the screens of the hall", () => {
  let requests: { res: string; complete: LoadDone<Prefab> }[];

  beforeEach(() => {
    requests = [];
    vi.spyOn(AssetsLoader, "loadPrefab").mockImplementation(
      (request) => void requests.push(request as never),
    );
  });

  const getRequestedNames = () => requests.map(({ res }) => res.slice(res.lastIndexOf("/") + 1));

  it.each([
    [220101014, 0, 0, 4, ["hall_upgrade_item", "guide_view"], ["shop_view"]],
    [220101015, 0, 0, 11, ["shop_view", "msg_box_window"], ["personal_skill_view", "personal_mastery_view"]],
    [220107045, 179, 1, 13, ["personal_skill_view", "personal_remains_view"], ["personal_mastery_view"]],
    [220110055, 180, 1, 15, ["personal_contract_view", "personal_mastery_view"], []],
    [220101015, 0, 2, 12, ["personal_mastery_view"], ["personal_skill_view"]],
  ])(
    "are chosen for stage %i, mine depth %i and %i gloops",
    (stage, depth, gloops, count, expectedNames, unexpectedNames) => {
      player.MaxProgress = stage;
      player.MineManager.Deep = depth;
      // The entry with ID 0 isn't a gloop, so it doesn't count.
      for (let id = 0; id <= gloops; id++)
        player.GloopManager.add(id, Object.assign(new GameGloop(), { ID: id }));
      runTask(new LoadtaskResLoading());
      expect(requests.length).toBe(count);
      expect(getRequestedNames()).toEqual(expect.arrayContaining(expectedNames));
      for (const other of unexpectedNames) expect(getRequestedNames()).not.toContain(other);
    },
  );

  it("count as loaded if they fail, and delay the start by 20 seconds at most", () => {
    runTask(new LoadtaskResLoading());
    for (const { complete } of requests) complete(new Error("no such screen"));
    expect(onComplete).toHaveBeenCalledTimes(1);
    expect(AssetsDownload.pauseKeys.has("resloading")).toBe(false);
    const lateRequests = requests.splice(0);
    runTask(new LoadtaskResLoading());
    pass(20.1);
    expect(onComplete).toHaveBeenCalledTimes(2);
    for (const { complete } of [...lateRequests, ...requests]) complete();
    expect(onComplete).toHaveBeenCalledTimes(2);
    expect(vi.mocked(GALog.stat).mock.calls).toEqual([[12991006], [12991006]]);
  });
});

describe("the figures of earlier fights", () => {
  const getDrawnFigures = () => game.scene.getComponentsInChildren(Skeleton).map(({ path }) => path);

  beforeEach(() => {
    SystemInfo.SpineCache = 1;
  });
  afterEach(() => {
    SystemInfo.SpineCache = 0;
    core.Storage.removeItem(PlayerAssetsKey);
  });

  it.each([undefined, "", "{broken", "null", '{"SkeletonData":{},"Prefab":{}}'])(
    "aren't loaded if the stored list is %j",
    (stored) => {
      if (stored !== undefined) core.Storage.setItem(PlayerAssetsKey, stored);
      runTask(new LoadtaskSpineLoading());
      expect(onComplete).toHaveBeenCalledTimes(1);
      expect(getDrawnFigures()).toEqual([]);
    },
  );

  it("are drawn invisibly, including those inside prefabs", async () => {
    await openResources(diskFiles);
    const record = {
      SkeletonData: { "animation/gloop/tonk": 2 },
      Prefab: { "prefab/launch/login_waiting_window": 1, "prefab/gone": 1 },
      SpriteFrame: { "images/kit/panel": 1 },
    };
    core.Storage.setItem(PlayerAssetsKey, JSON.stringify(record));
    runTask(new LoadtaskSpineLoading());
    await vi.waitUntil(() => {
      pass(0.1);
      return onComplete.mock.calls.length > 0;
    });
    expect(getDrawnFigures().sort()).toEqual(["animation/gloop/sir_rollo", "animation/gloop/tonk"]);
    expect(game.scene.find("Canvas.spineCache")?.opacity).toBe(0);
  });
});
