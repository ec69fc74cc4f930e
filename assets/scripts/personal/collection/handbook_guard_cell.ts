import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { hasNewBonus } from "#scripts/game_data/rules/guard_rules";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { mayAffectItem } from "#scripts/global/items/item_change";
import { type Guard, guards } from "./guards";
import type { HandbookGuardHole } from "./handbook_guard_hole";
import "./handbook_guard_hole";

/**
 * A guard: its stat bonuses, the gloop that it is assigned to, and its training. If the player doesn't have
 * it yet, shows the level of the collection book that unlocks it.
 */
@component("handbook_guard_cell")
export class HandbookGuardCell extends BaseView {
  @ncg({ path: "picture", type: "Sprite" }) image: Sprite;
  @ncg("name:lab") nameLabel: Label;
  @ncg("need") requirement: Node;
  @ncg("need.text:lab") requirementLabel: Label;
  @ncg("owned") ownedNode: Node;
  @ncg("owned.holes") holesNode: Node;
  @ncg({ path: "owned.wearer", type: "Sprite" }) wearer: Sprite;
  @ncg({ path: "owned.wear", type: "Button" }) wearButton: Button;
  @ncg("owned.wear.face.label:lab") wearLabel: Label;
  @ncg("owned.replace") replaceNode: Node;
  @ncg("owned.train.face.cost.cost:lab") costLabel: Label;
  private guard: Guard | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_HANDBOOK, this.redraw, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
  }

  override onEnable() {
    super.onEnable();
    this.redraw();
  }

  updateView(_index: number, guard: Guard) {
    this.guard = guard;
    this.redraw();
  }

  @ccg("owned.wear")
  onClickWear() {
    if (this.guard) guards.wear(this.guard.ID);
  }

  @ccg("owned.train")
  onClickTrain() {
    if (!this.guard) return;
    guards.train(this.guard);
    AudioHelper.playEffect(Const.Music.Intensify);
  }

  @ccg("owned.replace")
  onClickReplace() {
    if (this.guard) guards.takeNewGifts(this.guard.ID);
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    if (this.guard && mayAffectItem(itemId, guards.getCost(this.guard).itemId)) this.redraw();
  }

  private redraw() {
    const { guard } = this;
    if (!guard || !this.node.activeInHierarchy) return;
    const ownedGuard = guards.getOwnedGuard(guard.ID);
    this.nameLabel.text = guard.Name;
    GF.setTexture(this.image, `images/guard/guard_${guard.ID}`);
    this.image.gray = !ownedGuard;
    this.requirement.active = !ownedGuard;
    this.ownedNode.active = ownedGuard !== undefined;
    if (ownedGuard) this.showOwnedGuard(guard, ownedGuard.GloopId);
    else this.requirementLabel.text = `i18n_31110006(${guards.getBookLevel()}/${guard.BookLevel})`;
  }

  private showOwnedGuard(guard: Guard, gloopId: number) {
    const holes = guards.getHoles(guard.ID);
    for (const [index, node] of this.holesNode.children.entries()) {
      node.active = index < holes.length;
      if (!node.active) continue;
      const holeView = GF.addScriptComponent(node, "handbook_guard_hole") as HandbookGuardHole;
      holeView.initData(guard.ID, holes[index]);
    }
    this.replaceNode.active = holes.some(hasNewBonus);
    const isWorn = guards.isWornByCaptain(guard.ID);
    this.wearButton.actionKey = isWorn;
    this.wearLabel.text = isWorn ? "i18n_15709" : "i18n_15708";
    const wearer = GameDataRole.getRoleCfgDataById(gloopId);
    this.wearer.node.active = wearer !== undefined;
    if (wearer) GF.setTexture(this.wearer, GF.getLocalItemPath(wearer.noumenonId));
    const { itemId, count } = guards.getCost(guard);
    this.costLabel.text = `${Util.formatNumber(GameDataPlayer.getItemCount(itemId))}/${count}`;
  }
}
