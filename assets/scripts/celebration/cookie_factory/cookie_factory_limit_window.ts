import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameDataCycle } from "#scripts/game_data/gamedata_cycle";
import { COOKIE_SOURCES, type CookieSource } from "#scripts/game_data/rules/cookie_rules";

/** The daily limits for free cookies, and how many of them the player has received. */
@component("cookie_factory_limit_window")
export class CookieFactoryLimitWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/cookie_factory/cookie_factory_limit_window";

  override mask = 0;
  override clickHide = true;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg("window.idle.count:lab") idleCountLabel: Label;
  @ncg("window.mine.count:lab") mine: Label;

  /** `pos` is the world position of the button that the window belongs to. */
  override onShow({ pos }: { pos: Point }) {
    const { x, y } = this.node.toLocal(pos.x, pos.y);
    this.windowNode?.setPosition(x, y);
    this.idleCountLabel.text = formatDailyCount("idle");
    this.mine.text = formatDailyCount("mine");
  }
}

function formatDailyCount(source: CookieSource) {
  const { maxPerDay, counterId } = COOKIE_SOURCES[source];
  return `${GameDataCycle.getDailyCycleByType(counterId)?.CurrValue ?? 0}/${maxPerDay}`;
}
