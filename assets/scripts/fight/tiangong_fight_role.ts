import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { PersonalRoleStar } from "#scripts/commons/heroes/personal_role_star";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { Cooldown } from "./cooldown";

interface FightingGloop {
  quality?: string;
  noumenonId?: number;
  roleName?: string;
  lv?: number;
  star?: number;
}

/** Card of a gloop next to a fight in rounds: its health or statistics, and the cooldown of its skill. */
@component("TianGongFightRole")
export class TianGongFightRole extends BaseComponent {
  @ncg("item1.icon:spr") icon: Sprite;
  @ncg("item1.quality:spr") quality: Sprite;
  @ncg({ path: "item1.personal_role_star", comp: PersonalRoleStar, type: PersonalRoleStar })
  stars: PersonalRoleStar;
  @ncg("bar:pro") bar: ProgressBar;
  @ncg("skill_count_down") countDown: Node;
  @ncg("skill_count_down.mask:spr") mask: Sprite;
  @ncg("skill_count_down.count:lab") count: Label;
  @ncg("dead") deadMark: Node;
  @ncg("chosen") chosenNode: Node;
  @ncg("layout.name:lab") nameLabel: Label;
  @ncg("layout.level:lab") levelLabel: Label;
  @ncg("power:lab") powerLabel: Label;
  private readonly cooldownTimer = new Cooldown();
  private total = 0;

  init({ quality, noumenonId = 0, roleName = "", lv = 1, star = 0 }: FightingGloop) {
    this.coolDown(0, 0);
    this.total = 0;
    this.powerLabel.text = "";
    this.deadMark.active = false;
    this.chosenNode.active = false;
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + quality);
    GF.setTexture(this.icon, GF.getLocalItemPath(noumenonId));
    this.nameLabel.text = roleName;
    this.levelLabel.text = `i18n_12330(${lv})`;
    this.stars.setStar(star);
  }

  /**
   * Adds damage or healing to the gloop's total. `maximum` is the highest total of any gloop, to which the
   * bar is relative.
   */
  changeEffect(maximum: number, amount: number) {
    if (amount !== 0) {
      this.total += amount;
      this.powerLabel.text = Util.formatNumber(this.total);
    }
    this.bar.progress = maximum > 0 ? this.total / maximum : 0;
  }

  /** Starts the cooldown, which lasts for the cast and for `restMs` after it. */
  coolDown(restMs: number, castMs: number) {
    this.cooldownTimer.start(restMs + castMs);
    this.showCooldown();
  }

  changeCoolDown(milliseconds: number) {
    this.cooldownTimer.change(milliseconds);
    this.showCooldown();
  }

  override update(seconds: number) {
    if (this.cooldownTimer.advance(seconds)) this.showCooldown();
  }

  setBloodPrecent(fraction: number) {
    this.bar.progress = Math.max(0, Math.min(1, fraction));
  }

  setRoleDead() {
    this.coolDown(0, 0);
    this.deadMark.active = true;
    this.chosenNode.active = false;
  }

  /** Marks the gloop that is currently in front. */
  setInFront(isInFront: boolean) {
    this.chosenNode.active = isInFront;
  }

  /** Sum of the gloop's damage and healing. */
  get shownTotal() {
    return this.total;
  }

  get isDead() {
    return this.deadMark.active;
  }

  private showCooldown() {
    this.countDown.active = this.cooldownTimer.secondsLeft > 0;
    this.mask.fillRange = this.cooldownTimer.fractionLeft;
    this.count.text = this.cooldownTimer.secondsLeft.toFixed(1);
  }
}
