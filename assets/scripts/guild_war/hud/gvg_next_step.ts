import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GVGState } from "#scripts/entity/server_constants";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { setButtonImage } from "#scripts/global/widgets/button_look";
import { openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { GameDataGVG } from "../gamedata_gvg";
import { GVGCityMarchType, type gvg_city_data } from "../gvg_city_data";
import { gvg_player_data } from "../gvg_player_data";
import { getCitySide } from "../map/war_sides";
import { getSpeedUpCost, getSpeedUpWaitSeconds, speedUpMarch } from "./speed_up";

const { STAY, March, PVC, PVP, DIE } = GVGState;
const { Preview, Safe, GVGEnd } = GVGTimeNodeType;
const CAPTION_Y_ABOVE_COST = 9;
/** Width of the text beside a time or a button, and alone. */
const TEXT_WIDTHS = { beside: 296, alone: 580 };
const MARCH_ICON = "images/icon/march";
const SWORDS_IMAGE = "gvg/images/map/crossed_swords";

interface Step {
  icon: string;
  text: string;
  /** Time at which the step ends, in milliseconds. */
  until?: number;
  action?: { caption: string; cost?: number; do(): void };
}

/** Shows what the player's team is doing, and what the player can do next. */
@component("gvg_next_step")
export class GvgNextStep extends BaseComponent {
  @ncg("panel") panel: Node;
  @ncg("panel.icon:spr") icon: Sprite;
  @ncg("panel.text:lab") textLabel: Label;
  @ncg("panel.time:lab") timeLabel: Label;
  @ncg({ path: "panel.btn", type: "Button" }) button: Button;
  @ncg("panel.btn.face.label:lab") captionLabel: Label;
  @ncg("panel.btn.face.cost") cost: Node;
  @ncg("panel.btn.face.cost.cost:lab") costLabel: Label;
  private action: Step["action"];

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GVG_PLAYER_STATE_CHANGE, this.refresh, this);
    Notifier.listen(GameEventType.GVG_ACT_TIME_UPDATE, this.refresh, this);
    this.setTimer(0.5, this.refresh);
  }

  @ccg("panel.btn")
  onClick() {
    this.action?.do();
  }

  private refresh() {
    const step = getNextStep();
    this.action = step?.action;
    this.panel.active = step !== undefined;
    if (!step) return;
    this.icon.frame = step.icon;
    this.textLabel.text = step.text;
    const secondsLeft = ((step.until ?? 0) - ServerTime.getServerTimeMS()) / 1000;
    this.timeLabel.text = secondsLeft > 0 ? TimeUtils.getFormatTime2(Math.ceil(secondsLeft)) : "";
    this.button.node.active = step.action !== undefined;
    this.textLabel.node.width = this.timeLabel.text || step.action ? TEXT_WIDTHS.beside : TEXT_WIDTHS.alone;
    setButtonImage(this.button, `images/kit/button_${step.action?.cost ? "orange" : "green"}`);
    this.captionLabel.text = step.action?.caption ?? "";
    this.cost.active = Boolean(step.action?.cost);
    this.costLabel.text = step.action?.cost ?? "";
    this.captionLabel.node.y = this.cost.active ? CAPTION_Y_ABOVE_COST : 0;
  }
}

/**
 * Returns what to show for the team's state. Undefined after the war, and while the team waits to be revived
 * or for a new line-up, because other panels cover that.
 */
function getNextStep(): Step | undefined {
  const phase = GameDataGVG.GvgTimeNodeType;
  if (phase === GVGEnd) return undefined;
  if (phase === Preview) return { icon: "images/icon/eye", text: "i18n_31610020" };
  const ownPlayer = gvg_player_data.getSelfPlayer();
  const city = ownPlayer.getCurStayCity();
  const until = ownPlayer.getData()?.StateEndTime;
  switch (ownPlayer.State) {
    case STAY:
      return city && getStepInCity(city);
    case March: {
      const speedUp = getSpeedUpWaitSeconds() > 0 ? undefined : createSpeedUpAction();
      return { icon: MARCH_ICON, text: `i18n_31610022(${city?.CityName})`, until, action: speedUp };
    }
    case PVC:
      return { icon: SWORDS_IMAGE, text: `i18n_31610023(${city?.CityName})`, until };
    case PVP:
      return { icon: SWORDS_IMAGE, text: "i18n_31610024", until };
    case DIE:
      return ownPlayer.getData() && { icon: "images/icon/warning", text: "i18n_31610038" };
    default:
      return undefined;
  }
}

const createSpeedUpAction = () => ({
  caption: "i18n_31610028",
  cost: getSpeedUpCost().count,
  do: speedUpMarch,
});

function getStepInCity(city: gvg_city_data): Step {
  const { cityId, CityName } = city;
  const isOwn = getCitySide(city) === "own";
  const openList = (type: GVGCityMarchType) => ({
    caption: "i18n_11197",
    do: () => openWindow("gvg_city_march_window", { cityId, type }),
  });
  if (isOwn && [...gvg_player_data.getAllPlayers().values()].some((player) => player.isCanBeFight()))
    return {
      icon: SWORDS_IMAGE,
      text: `i18n_31610039(${CityName})`,
      action: openList(GVGCityMarchType.Attack),
    };
  if (isOwn) return { icon: MARCH_ICON, text: "i18n_31610021" };
  if (city.isHome && GameDataGVG.GvgTimeNodeType === Safe)
    return { icon: "images/icon/lock", text: "i18n_31610027" };
  if (city.isHaveDefendPlayer())
    return {
      icon: SWORDS_IMAGE,
      text: `i18n_31610026(${CityName})`,
      action: openList(GVGCityMarchType.Defend),
    };
  const attack = () => void runExclusively("gvg attack", () => GameDataGVG.c2sGVGFightCity(cityId));
  return {
    icon: SWORDS_IMAGE,
    text: `i18n_31610025(${CityName})`,
    action: { caption: "i18n_11197", do: attack },
  };
}
