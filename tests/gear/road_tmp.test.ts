import { expect, it } from "vitest";
import { game as engine } from "#engine/game";
import { Node } from "#engine/node";
import { SceneManager } from "#scripts/client_core/scene_manager";
import { Notifier } from "#scripts/client_core/notifier";
import { GameEventType } from "#scripts/global/game_event";
import { GuideStyleBase } from "#scripts/guide/guide_style_base";
import { scheduler } from "#engine/scheduler";
import { GameObjectMap } from "#scripts/entity/game_map";
import { GameDataGuide } from "#scripts/game_data/gamedata_guide";
import { GuideUtils } from "#scripts/guide/guide_utils";
import { GuideManager } from "#scripts/guide/guide_manager";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import type { HallScene } from "#scripts/hall/hall_scene";
import { give } from "#server/game/bag";
import type { Player } from "#server/game/player";
import { openGame } from "../support/open_game";
import { startServices } from "../support/real_services";
import { comeTo } from "./open_gear";

it("road", { timeout: 90_000 }, async () => {
  const game = await openGame();
  const { service, signIn, players } = startServices();
  const player = players.get(1001) ?? (signIn() as Player);
  const { record } = player;
  await game.play(0.5);
  comeTo(record, 220101050, 51010012);
  record.GuideMgr.ID = 10193;
  give(record, [11031001, 11031002, 11032001].map((itemId) => ({ itemId, count: 4 })));
  service.deliver();
  signIn();
  await game.play(0.5);
  SceneManager.run("hall_scene");
  const scene = await game.until(() => engine.scene.getComponentInChildren<HallScene>("hall_scene"));
  await game.until(() => scene.mainView);
  const log: unknown[] = [];
  const canvas = (name: string) => GuideUtils.getCanvasChild(name)?.children.filter((c) => c.activeInHierarchy).map((c) => c.name).join();
  const proto = GuideStyleBase.prototype as any;
  const { clear } = proto;
  proto.clear = function () { scheduler.unschedule(this, this.tellTouched); clear.call(this); };
  Object.defineProperty(Object.getPrototypeOf(GameObjectMap.prototype), "size", { get() { return this._entries.size; } });
  let phase = 0;
  const { logGuide } = GuideUtils;
  GuideUtils.logGuide = (...words: unknown[]) => { if (!/try guide|touch|in guide|auto finish check|check cond|hide guide|check success|retry|send finish/.test(words.join())) log.push(`      ${words.join(" ")} ${canvas("window")}`); logGuide(...words); };
  for (let second = 0; second < 160; second++) {
    await game.play(1);
    const next = GameDataGuide.getNextGuideId();
    if (!phase && next >= 10219) { phase = 1; comeTo(record, 220102026, 51010024); give(record, [11051001, 11051002].map((itemId) => ({ itemId, count: 4 }))); service.deliver(); }
    if (phase === 1 && next >= 10500) { phase = 2; comeTo(record, 220102056, 51010033); give(record, [11041001, 11041002].map((itemId) => ({ itemId, count: 4 }))); service.deliver(); }
    const step = GuideManager.current;
    if (!step) { log.push(`- ${record.GuideMgr.ID} ${GameDataGuide.getNextGuideId()} ${canvas("view")} | ${canvas("window")} ${(GuideTargetHandler.getTarget({type:"role_weapon"}) as Node)?.name}`); const ok = GuideUtils.getCanvasChild("window")?.children.find((c) => c.name === "items_upgrade_window" && c.activeInHierarchy)?.getComponentInChildren<any>("items_upgrade_window");
      if (ok) ok.onClickOk(); else if (!canvas("window")) Notifier.trigger(GameEventType.GUIDE_TRY_START); continue; }
    const target = GuideTargetHandler.getTarget(step.target);
    log.push([step.id, target instanceof Node ? target.name : target, record.EquipManager.WeaponPos, record.EquipManager.ArmorPos].join());
    game.tap(target instanceof Node ? target : scene.node);
    await game.play(0.5);
  }
  console.log(log.join("\n"));
  service.close();
});
