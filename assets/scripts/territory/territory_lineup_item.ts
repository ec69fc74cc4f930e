import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { fitFigure } from "#scripts/commons/heroes/gloop_figure";
import { FIGHTER_COUNT } from "#scripts/game_data/rules/lineup_slots";
import { GameEventType } from "#scripts/global/definitions/game_event";

/** Maximum size of a figure above its feet. */
const MAX_SIZE = { width: 110, height: 96 };
const MAX_SCALE = 0.56;

/** A slot in a territory line-up, either the player's or the opponent's. */
@component("territory_lineup_item")
export class TerritoryLineupItem extends BaseComponent {
  static readonly resPath = "prefab/hall/territory/territory_lineup_item";

  @ncg("lock") lock: Node;
  @ncg({ path: "spine:ske", type: "Skeleton" }) figure: Skeleton;
  @ncg({ path: "wing:ske", type: "Skeleton" }) wing: Skeleton;
  @ncg("f_main") mainFrame: Node;
  @ncg("f_aid") aidFrame: Node;
  @ncg("txt_bg_main") mainPlate: Node;
  @ncg("txt_bg_aid") aidPlate: Node;
  @ncg({ path: "des:lab", type: "Label" }) caption: Label;
  private slot = 0;
  /** The line-up, which changes while the player edits it. */
  private list: number[] = [];
  private isEnemy = false;
  private isUnlocked = true;
  private appearance = { wing: 0, fashion: 0, seniorWing: 0 };

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TERRITORY_SElECT_HERO_UPDATE, this.refreshView, this);
  }

  updateView(
    slot: number,
    list: number[],
    isEnemy: boolean,
    isUnlocked: boolean,
    wing = 0,
    fashion = 0,
    seniorWing = 0,
  ) {
    this.slot = slot;
    this.list = list;
    this.isEnemy = isEnemy;
    this.isUnlocked = isUnlocked;
    this.appearance = { wing, fashion, seniorWing };
    this.refreshView();
  }

  @ccg("click")
  onClick() {
    if (this.isEnemy || !this.isUnlocked || !this.list[this.slot]) return;
    this.list.splice(this.slot, 1);
    Notifier.trigger(GameEventType.TERRITORY_SElECT_HERO_UPDATE, this.list);
  }

  private refreshView() {
    const isMain = this.slot < FIGHTER_COUNT;
    this.mainFrame.active = this.mainPlate.active = isMain;
    this.aidFrame.active = this.aidPlate.active = !isMain;
    this.caption.text = isMain ? "i18n_5" : "i18n_405";
    this.lock.active = !this.isUnlocked;
    const gloopId = this.isUnlocked ? (this.list[this.slot] ?? 0) : 0;
    this.figure.node.active = this.wing.node.active = gloopId > 0;
    if (gloopId) this.draw(gloopId);
  }

  private draw(gloopId: number) {
    const { wing, fashion, seniorWing } = this.appearance;
    const view = this.isEnemy
      ? GameDataRole.getViewRoleId(gloopId, fashion)
      : GameDataRole.getSelfViewRoleId(gloopId);
    const facing = this.isEnemy ? -1 : 1;
    fitFigure(this.figure, view, MAX_SIZE, MAX_SCALE, { facing });
    this.wing.node.scaleX = facing * this.wing.node.scaleY;
    if (this.isEnemy) getFeature("GameDataWing").setOhterPlayerWingSpine(this.wing, wing, seniorWing);
    else getFeature("GameDataWing").setWingSpine(this.wing, gloopId);
  }
}
