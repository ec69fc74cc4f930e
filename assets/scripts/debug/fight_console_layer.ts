import { component } from "#engine/component";
import type { EditBox } from "#engine/widgets/edit_box";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { EffectSkinManager } from "#scripts/fight/effect_skin_manager";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { Const } from "#scripts/global/definitions/const2";
import { FightAutoPlay } from "./fight_auto_play";
import { FightStage } from "./fight_stage";

const HIT_DELAY_SECONDS = 0.3;
const MAX_SPEED = 4;

/** Returns a function that returns the next entry of a list on each call, and starts over at the end. */
function createCycle<T>(list: () => readonly T[]) {
  let index = -1;
  return () => {
    const entries = list();
    index = (index + 1) % entries.length;
    return entries[index];
  };
}

/** The buttons with which testers control the fighters of a test fight. */
@component("fight_console_layer")
export class FightConsoleLayer extends BaseComponent {
  @ncg("delay:edi") delay: EditBox;
  @ncg("skill:edi") skill: EditBox;
  @ncg("speed:edi") speed: EditBox;
  @ncg("shake:edi") shake: EditBox;
  @ncg("role:edi") role: EditBox;
  private readonly stage = new FightStage();
  private readonly nextHero = createCycle(() => ConfigLoad.GloopHandBookData.getAllRoleId());
  private readonly nextEnemy = createCycle(() => ConfigLoad.NpcAttributeData.cfgs.map(({ ID }) => ID));
  private readonly nextSkill = createCycle(() => EffectSkinManager.getSkillIds());
  private readonly nextBackground = createCycle(() => Object.keys(Const.BgSkinConfig));
  private readonly autoPlay = new FightAutoPlay([
    () => this.onStrike(),
    () => this.onStrike(),
    () => this.onNextSkill(),
    () => this.onAddEnemy(),
    () => this.onNextSkill(),
    () => this.onDefeatEnemy(),
    () => this.onNextHero(),
  ]);

  /** Shows the first background, hero and enemy. */
  begin() {
    this.onNextBackground();
    this.onNextHero();
    this.onNextEnemy();
  }

  override onDestroy() {
    super.onDestroy();
    this.autoPlay.stop();
  }

  @ccg("auto:but")
  onAutoPlay() {
    if (this.autoPlay.isPlaying) this.autoPlay.stop();
    else this.autoPlay.start();
  }

  @ccg("faster:but")
  onFaster() {
    const scale = FightManager.getTimeScale() * 2;
    FightManager.setTimeScale(scale > MAX_SPEED ? 1 : scale);
  }

  /** Shows the hero whose ID was typed, or the next one. */
  @ccg("hero:but")
  onNextHero() {
    this.stage.setHero(Number(this.role.text) || this.nextHero());
  }

  @ccg("enemy:but")
  onNextEnemy() {
    this.stage.setEnemy(this.nextEnemy());
  }

  @ccg("add:but")
  onAddEnemy() {
    this.stage.addEnemy();
  }

  @ccg("cast:but")
  onCast() {
    const skin = ConfigLoad.SkillData.getDataById(Number(this.skill.text))?.SkinId;
    this.stage.cast(skin || this.skill.text, this.hitDelaySeconds);
  }

  @ccg("next_skill:but")
  onNextSkill() {
    const skin = this.nextSkill();
    this.skill.text = skin;
    this.stage.cast(skin, this.hitDelaySeconds);
  }

  @ccg("strike:but")
  onStrike() {
    this.stage.strike(this.hitDelaySeconds);
  }

  @ccg("coins:but")
  onDefeatEnemy() {
    this.stage.defeatFirstEnemy();
  }

  @ccg("background:but")
  onNextBackground() {
    Notifier.trigger(FightEventType.Notice_setBgSkin, this.nextBackground());
    const speed = Number(this.speed.text);
    if (speed) Notifier.trigger(FightEventType.Notice_startMoveBg, speed);
    else Notifier.trigger(FightEventType.Notice_stopMoveBg);
  }

  @ccg("shake:but")
  onShake() {
    Notifier.trigger(FightEventType.Notice_startShark, Number(this.shake.text) || 1);
  }

  private get hitDelaySeconds() {
    return Math.max(0, Number(this.delay.text)) || HIT_DELAY_SECONDS;
  }
}
