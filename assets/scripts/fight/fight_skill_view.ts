import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Toggle } from "#engine/widgets/toggle";
import type { FightingPlayer } from "#scripts/battle/client/client_base";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";
import { FightEventType } from "./fight_events";
import { type FightKinds, LINEUP_DUELS, ROUND_FIGHTS } from "./fight_kinds";
import { FightSkillItem } from "./fight_skill_item";

const SLOT_COUNT = 6;
/** Degrees per second by which the toggle's icon turns while it is on. */
const DEGREES_PER_SECOND = 90;

/** Fights in which players don't control their skills. */
const AUTOMATIC_FIGHTS: FightKinds = [
  ...LINEUP_DUELS,
  ...ROUND_FIGHTS,
  AppConst.TournamentType,
  AppConst.GuildBossType,
  AppConst.WorldBossType,
];

interface CooldownStart {
  skillId: number;
  cd: number;
  duration: number;
}

/** The skills below the fight, and the toggle that uses them automatically. */
@component("FightSkillView")
export class FightSkillView extends BaseComponent {
  /** Prefab of a slot. */
  pfbItem: Prefab | undefined = undefined;
  @ncg("layout") layout: Node;
  @ncg({ path: "layout.auto", type: "Toggle", check: true }) auto: Toggle;
  @ncg("layout.auto.on.line.circle") nCircle: Node;
  @ncg("block") nBlock: Node;
  private readonly items = new Map<number, FightSkillItem>();
  private queue: CooldownStart[] = [];

  override onLoad() {
    super.onLoad();
    this.auto.interactable = !!(GameDataPlayer.getGamePlayer() as FightingPlayer)._auto_skill;
    this.buildSlots();
    Notifier.listen(FightEventType.BEGIN, this.onBegin, this);
    Notifier.listen(FightEventType.SKILL_COOLDOWN, this.onCooldown, this);
    Notifier.listen(FightEventType.CHANGE_SKILL_CD, this.onChangeCooldown, this);
    Notifier.listen(FightEventType.REFRESH_CD, this.onRefresh, this);
    Notifier.listen(GameEventType.GAME_DATA_SKILL_RECODE, this.buildSlots, this);
    Notifier.listen(
      GameEventType.HALL_SKILLVIEW_STATE,
      (isShown: boolean) => (this.node.active = isShown),
      this,
    );
  }

  /** Starts one cooldown per frame, because many begin together at the start of a fight. */
  override update(seconds: number) {
    if (this.auto.isChecked) this.nCircle.angle -= DEGREES_PER_SECOND * seconds;
    const start = this.queue.shift();
    if (start) this.findItem(start.skillId)?.cooldown(start.cd, start.duration);
  }

  onCheckAuto() {
    Notifier.trigger(FightEventType.AUTO_SKILL, this.auto.isChecked);
  }

  @ccg("block.btn")
  onClickBlock() {
    GF.showTip("i18n_859");
  }

  private buildSlots() {
    this.items.clear();
    const wornSkills = GameDataPlayer.getGamePlayer().SkillManager.WearSkillRecord;
    for (let slot = 1; slot <= SLOT_COUNT; slot++) {
      const node = this.layout.children[slot] ?? this.addSlot();
      const item = GF.addScriptComponent(node, FightSkillItem);
      const skillId = Number(wornSkills.get(slot)) || undefined;
      const groupId = (skillId && ConfigLoad.SkillConfigData.getField(skillId, "GroupID")) || 0;
      item.init(slot, groupId, skillId);
      if (groupId) this.items.set(groupId, item);
    }
  }

  private addSlot() {
    return this.layout.addChild(GF.instantiate(this.pfbItem as Prefab));
  }

  private onBegin({ Type }: FieldStateConfig) {
    const isLocked =
      AUTOMATIC_FIGHTS.includes(Type) || (Type === AppConst.DungeonTypeLamp && SystemInfo.serverLampFight);
    // Turn automatic skills on. They stay on after this fight, until the player turns them off.
    if (isLocked) {
      Notifier.trigger(FightEventType.AUTO_SKILL, true);
      this.auto.setQuietly(true);
    }
    this.auto.enabled = !isLocked;
    this.nBlock.active = isLocked;
  }

  private onCooldown(skillId: number, cd: number, duration: number) {
    this.queue.push({ skillId, cd, duration });
  }

  private onChangeCooldown(skillId: number, change: number) {
    this.findItem(skillId)?.changeCooldown(change);
  }

  private onRefresh() {
    // Drop waiting cooldowns, which began earlier.
    this.queue = [];
    for (const item of this.items.values()) item.cooldown(0, 0);
  }

  private findItem(skillId: number) {
    const groupId = ConfigLoad.SkillData.getDataById(skillId)?.GroupID;
    return groupId === undefined ? undefined : this.items.get(groupId);
  }
}
