import { type Component, component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GF } from "#scripts/global/definitions/global_functions";
import { Cooldown } from "./cooldown";

const LETTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";

interface StarRow extends Component {
  setStar(count: number): void;
}

/** A gloop with its level and stars. For another player's gloop, only the replay contains these. */
type GloopInfo = readonly [id: unknown, level?: number, stars?: number];

/** A gloop on the screen around a duel: its cooldown and its statistics. */
@component("PvpBar")
export class PvpBar extends BaseComponent {
  @ncg({ path: "bar", type: "ProgressBar" }) bar: ProgressBar;
  @ncg({ path: "bar3", type: "ProgressBar" }) effectBar: ProgressBar;
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "name", type: "Label" }) nameLabel: Label;
  @ncg({ path: "effect", type: "Label" }) effectLabel: Label;
  @ncg("dead") deadMark: Node;
  @ncg("personal_role_star") starRow: Node;
  private readonly cooldownTimer = new Cooldown();
  private total = 0;
  private maximum = 0;

  init(gloopId: number, info: GloopInfo) {
    const { configData } = GameDataRole.getRoleAllDataById(gloopId);
    const [, level = 1, stars = 0] = info;
    this.cooldownTimer.start(0);
    this.total = 0;
    this.maximum = 0;
    tweens.stopTarget(this.effectBar);
    this.bar.progress = 0;
    this.effectBar.progress = 0;
    this.bar.node.active = true;
    this.deadMark.active = false;
    if (configData) {
      GF.setTexture(this.quality, GameDataConst.RoleQualityPath + configData.quality);
      GF.setTexture(this.icon, GF.getLocalItemPath(configData.noumenonId));
    }
    this.nameLabel.text = `${configData?.roleName ?? ""}  i18n_12330(${level})`;
    this.effectLabel.text = "0";
    GF.addScriptComponent<StarRow>(this.starRow, "personal_role_star").setStar(stars);
  }

  /** Starts the cooldown, which lasts for the cast and for `restMs` after it. */
  cooldown(restMs: number, castMs: number) {
    this.cooldownTimer.start(restMs + castMs);
    this.bar.progress = this.cooldownTimer.fractionLeft;
  }

  changeCooldown(milliseconds: number) {
    this.cooldownTimer.change(milliseconds);
    this.bar.progress = this.cooldownTimer.fractionLeft;
  }

  override update(seconds: number) {
    if (this.cooldownTimer.advance(seconds)) this.bar.progress = this.cooldownTimer.fractionLeft;
  }

  changeEffect({ value }: { value: number }) {
    this.total += value;
    this.effectLabel.text = this.formatNumber(this.total);
    this.showEffect();
  }

  /** Sets the highest amount of any gloop, to which all bars are relative. */
  changeMax(maximum: number) {
    this.maximum = maximum;
    this.showEffect();
  }

  dead() {
    this.deadMark.active = true;
    this.bar.node.active = false;
  }

  /** Shortens numbers more than elsewhere, because there is little space: 1,234 is "1A". */
  formatNumber(value: number, threshold = 1000) {
    const size = Math.abs(value);
    if (size < threshold) return String(Math.round(value));
    const power = Number(size.toExponential().split("e")[1]);
    const short = Math.round(size / 10 ** (power - (power % 3)));
    return `${value < 0 ? "-" : ""}${short}${LETTERS[Math.floor(power / 3) - 1] ?? ""}`;
  }

  private showEffect() {
    const progress = this.maximum > 0 ? this.total / this.maximum : 0;
    tweens.stopTarget(this.effectBar);
    tween(this.effectBar).to(0.3, { progress }).start();
  }
}
