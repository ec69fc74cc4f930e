import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween } from "#engine/tween";
import { Label } from "#engine/widgets/label";
import { palette } from "#kit/palette";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { gvg_city_data } from "../gvg_city_data";
import { getOwnGuildId } from "../map/war_sides";
import { CityOwners } from "./city_owners";
import { VICTORY_SOUND } from "./war_sounds";

/** Seconds between two texts. */
const INTERVAL_SECONDS = 1;
const RISE_SECONDS = 2;
const RISE_HEIGHT = 130;

/** Texts that rise from the map when the player's guild wins or loses a city. */
@component("gvg_fly_tip_ctrl")
export class GvgFlyTipCtrl extends BaseComponent {
  @ncg("tip") template: Node;
  private readonly pendingTips: { text: string; color: string; isWon: boolean }[] = [];
  private readonly owners = new CityOwners();

  override onLoad() {
    super.onLoad();
    this.template.active = false;
    Notifier.listen(GameEventType.GVG_CITY_GUILD_CHANGE, this.onCityChange, this);
    this.schedule(this.showNextTip, INTERVAL_SECONDS);
  }

  private onCityChange(cityId: number) {
    const { before, after } = this.owners.update(cityId);
    const ownGuildId = getOwnGuildId();
    if (!ownGuildId || before === after || ![before, after].includes(ownGuildId)) return;
    const name = gvg_city_data.getCity(cityId)?.CityName;
    const isWon = after === ownGuildId;
    this.pendingTips.push({
      text: `${isWon ? "i18n_31610040" : "i18n_31610041"}(${name})`,
      color: isWon ? palette.brightGreen : palette.brightRed,
      isWon,
    });
  }

  private showNextTip() {
    const next = this.pendingTips.shift();
    if (!next) return;
    const { isWon, ...labelProps } = next;
    if (isWon) AudioHelper.playEffect(VICTORY_SOUND);
    const tip = GF.instantiate(this.template);
    tip.active = true;
    this.node.addChild(tip);
    const label = tip.getComponentInChildren(Label);
    if (label) Object.assign(label, labelProps);
    tween(tip)
      .by(RISE_SECONDS, { y: RISE_HEIGHT })
      .to(0.3, { opacity: 0 })
      .call(() => tip.destroy())
      .start();
  }
}
