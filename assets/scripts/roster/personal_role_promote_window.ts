import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { PersonalRoleStar } from "#scripts/commons/heroes/personal_role_star";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { PromoteItemNode } from "./promote_item_node";
import { SkillEffectRow } from "./skill_effect_row";
import { getStarGain } from "./star_gain";

/** The benefits of a gloop's next star, and its price. */
@component("personal_role_promote_window")
export class PersonalRolePromoteWindow extends PopUp {
  static readonly resPath = "prefab/hall/personal/role/personal_role_promote_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.None;

  @ncg({ list: "window.stars.star[1-2]", comp: PersonalRoleStar, type: PersonalRoleStar })
  stars: PersonalRoleStar[];
  @ncg({ list: "window.levels.[1-2]", type: "Label" }) levels: Label[];
  @ncg("window.attack") attackRow: Node;
  @ncg({ list: "window.attack.[1-2]", type: "Label" }) attack: Label[];
  @ncg("window.none") noSkill: Node;
  @ncg({ list: "window.skill[1-2]", comp: SkillEffectRow, type: SkillEffectRow }) skills: SkillEffectRow[];
  @ncg({ list: "window.costs.cost[1-2]", comp: PromoteItemNode, type: PromoteItemNode })
  costs: PromoteItemNode[];
  @ncg("window.break:but") button: Button;
  private gloopId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, () => this.isShow && this.updateCosts(), this);
    // Redraw after a login, because the gloop may have received the star although the response was lost.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, () => this.isShow && this.showNextStar(), this);
  }

  override onShow({ gloopId }: { gloopId: number }) {
    this.gloopId = gloopId;
    this.showNextStar();
  }

  private showNextStar() {
    const { gloopId } = this;
    const star = GameDataRole.getCurrentStar(gloopId);
    const gain = getStarGain(gloopId, GameDataRole.getNextStar(gloopId));
    if (!gain) return this.close();
    this.stars.forEach((row, index) => {
      row.setStar(star + index);
    });
    this.levels.forEach((label, index) => {
      label.text = gain.levels[index];
    });
    this.attack.forEach((label, index) => {
      label.text = gain.attack[index];
    });
    this.noSkill.active = !gain.skillEffects.some(({ showSkillId }) => showSkillId);
    this.skills.forEach((row, index) => {
      row.show(gain.skillEffects[index]);
    });
    this.updateCosts();
  }

  private get price() {
    return GameDataRole.getBreakConsume(this.gloopId, GameDataRole.getNextStar(this.gloopId));
  }

  private updateCosts() {
    const { price } = this;
    for (const [index, cost] of this.costs.entries()) {
      cost.node.active = price[index] !== undefined;
      if (price[index]) cost.initData(price[index]);
    }
    const isReady = GameDataRole.canBreak(this.gloopId);
    GF.setNodeGray(this.button.node, !isReady, true);
  }

  /** Buys the next star. It arrives before the response, and opens the window that shows it. */
  @ccg("window.break:but")
  async onClickBreak() {
    const missing = this.price.find(([itemId, count]) => GameDataPlayer.getItemCount(itemId) < count);
    if (missing) return GF.showObtainWay(missing[0]);
    const response = await sendRequestOnce("GloopPromote", { GloopId: this.gloopId });
    if (response?.Code === 0 && this.isAlive) this.close();
  }
}
