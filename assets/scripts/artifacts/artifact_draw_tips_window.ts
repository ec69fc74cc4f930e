import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { showItemImages } from "#scripts/commons/goods/item_images";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { Util } from "#scripts/global/definitions/util";
import { PopUp } from "#scripts/global/windows/pop_up";
import Forge from "./gamedata_artifact_forge";

/** Maximum number of tickets at a time. With more, the results would be too many to look at. */
const MAX_TICKETS = 100;
const STEPS = [-10, -1, 1, 10];

interface TicketChoice {
  drawType: number;
  /** Receives the number of tickets. */
  use(count: number): void;
}

/** Asks how many tickets to use. */
@component("artifact_draw_tips_window")
export class ArtifactDrawTipsWindow extends PopUp {
  static readonly resPath = "prefab/hall/artifact/artifact_draw_tips_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.None;

  @ncg("window.quality:spr") quality: Sprite;
  @ncg("window.icon:spr") icon: Sprite;
  @ncg("window.held:lab") ownedCountLabel: Label;
  @ncg("window.count:lab") countLabel: Label;
  private count = 1;
  private ownedCount = 0;

  override onShow({ drawType }: TicketChoice) {
    const ticket = Forge.getDrawCost(drawType);
    this.ownedCount = GameDataPlayer.getItemCount(ticket);
    showItemImages(this.quality, this.icon, ticket);
    this.ownedCountLabel.text = `x${Util.formatNumber(this.ownedCount)}`;
    this.setCount(this.ownedCount);
  }

  @ccg(STEPS.map((step, index) => ({ node: `window.step${index + 1}`, customEventData: step })))
  onClickStep(_touch: unknown, step: number) {
    this.setCount(this.count + step);
  }

  @ccg("window.use:but")
  onClickUse() {
    const { use } = this.showParam as TicketChoice;
    this.close();
    use(this.count);
  }

  private setCount(count: number) {
    this.count = Math.max(1, Math.min(count, this.ownedCount, MAX_TICKETS));
    this.countLabel.text = this.count;
  }
}
