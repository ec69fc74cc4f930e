import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { Cooldown } from "./cooldown";
import { FightEventType } from "./fight_events";

const ICON_WIDTH = 50;
/** Size of the padlock or plus in a slot without a skill. */
const SIGN_WIDTH = 38;

/** A slot of the skill bar: a skill with its cooldown, or a button to get one. */
@component("FightSkillItem")
export class FightSkillItem extends BaseComponent {
  /** Images for the states of the slot, from the prefab. */
  spfNormal = "";
  spfGray = "";
  spfUsing = "";
  spfLock = "";
  spfAdd = "";
  @ncg({ path: "bg", type: "Sprite" }) bg: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "cd", type: "ProgressBar" }) cd: ProgressBar;
  @ncg("left:lab") cooldownLabel: Label;
  @ncg("skill_light") glow: Node;
  private readonly cooldownTimer = new Cooldown();
  /** Seconds of the cooldown during which the skill is still being cast. */
  private castSecondsLeft = 0;
  private slot = 0;
  private groupId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.showState, this);
  }

  init(slot: number, groupId: number, _skillId?: number) {
    // Look up the nodes now, because the skill bar calls this before the slot itself has loaded.
    this.initParse();
    this.slot = slot;
    // Keep the cooldown of a skill that stays in its slot.
    if (groupId !== this.groupId) this.cooldown(0, 0);
    this.groupId = groupId;
    this.showState();
  }

  /**
   * Starts the cooldown, in milliseconds. It lasts for the cast and for `restMs` after it. Two zeros
   * make the skill ready immediately.
   */
  cooldown(restMs: number, castMs: number) {
    this.cooldownTimer.start(restMs + castMs);
    this.castSecondsLeft = this.cooldownTimer.secondsLeft > 0 ? castMs / 1000 : 0;
    this.showState();
  }

  changeCooldown(milliseconds: number) {
    if (this.cooldownTimer.secondsLeft > 0) this.cooldownTimer.change(milliseconds);
  }

  override update(seconds: number) {
    const before = this.cooldownTimer.secondsLeft;
    if (!this.cooldownTimer.advance(seconds)) return;
    const { secondsLeft } = this.cooldownTimer;
    this.showCooldown();
    const wasCasting = this.castSecondsLeft > 0;
    this.castSecondsLeft -= before - secondsLeft;
    if (secondsLeft === 0) this.flash();
    if (secondsLeft === 0 || (wasCasting && this.castSecondsLeft <= 0)) this.showState();
  }

  onClickRootNode() {
    const lock = SystemTargetType.SKILL_POS + this.slot;
    if (this.groupId === 0) {
      if (SystemLock.isUnlock(lock)) Jump.to(JumpTarget.Skill);
      else GF.showTip(SystemLock.getDesc(lock));
      return;
    }
    const skill = GameDataPlayer.getGamePlayer().SkillManager.takeEffectSkills.get(this.groupId);
    if (skill && this.cooldownTimer.secondsLeft === 0) Notifier.trigger(FightEventType.USE_SKILL, skill.ID);
  }

  private showState() {
    const { groupId } = this;
    const isOpen = groupId !== 0 || SystemLock.isUnlock(SystemTargetType.SKILL_POS + this.slot);
    this.bg.frame = groupId === 0 ? this.spfGray : this.castSecondsLeft > 0 ? this.spfUsing : this.spfNormal;
    const skill = `${GameDataConst.SkillIconPath}${groupId}001`;
    this.icon.frame = groupId !== 0 ? skill : isOpen ? this.spfAdd : this.spfLock;
    const size = groupId !== 0 ? ICON_WIDTH : SIGN_WIDTH;
    this.icon.node.setSize(size, size);
    this.showCooldown();
  }

  private showCooldown() {
    const { secondsLeft, fractionLeft } = this.cooldownTimer;
    this.cd.progress = fractionLeft;
    this.cooldownLabel.text = secondsLeft > 0 ? String(Math.ceil(secondsLeft)) : "";
  }

  /** Flashes when the skill is ready again. */
  private flash() {
    tweens.stopTarget(this.glow);
    this.glow.active = true;
    Object.assign(this.glow, { opacity: 255, scale: 0.85 });
    tween(this.glow).to(0.35, { scale: 1.1, opacity: 0 }, { easing: "quadOut" }).hide().start();
  }
}
