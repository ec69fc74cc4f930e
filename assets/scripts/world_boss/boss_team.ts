import { component } from "#engine/component";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { type DuelSide, getDuelSides } from "#scripts/fight/duel_sides";
import { FightEventType } from "#scripts/fight/fight_events";
import type { FightReport } from "#scripts/fight/fight_manager";
import { isOwnSkill } from "#scripts/fight/fight_skins";
import { PvpBar } from "#scripts/fight/pvp_bar";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";

/** ID of the player's team in the events of a fight. */
const OWN_TEAM_ID = 0;

/** The player's gloops in the fight with the boss, with the damage of each. */
@component("BossTeam")
export class BossTeam extends BaseComponent {
  @ncg({ list: "gloop[1-6]", type: PvpBar }) bars: PvpBar[];
  private side: DuelSide | undefined = undefined;
  private readonly damageByGloop = new Map<number, number>();

  show(report: FightReport) {
    [this.side] = getDuelSides(report);
    this.damageByGloop.clear();
    for (const [i, bar] of this.bars.entries()) {
      const gloop = this.side.gloops[i];
      bar.node.active = gloop !== undefined;
      if (!gloop) continue;
      const { Level = 1, Star = 0 } = GameDataPlayer.getGamePlayer().GloopManager.get(gloop.id) ?? {};
      bar.init(gloop.id, [gloop.id, Level, Star]);
    }
    Notifier.listen(FightEventType.ARENA_PVP_DAMAGE, this.onDamage, this);
    Notifier.listen(FightEventType.ROLE_DEAD, this.onFallen, this);
    Notifier.listen(FightEventType.SKILL_COOLDOWN, this.onCooldown, this);
    Notifier.listen(FightEventType.CHANGE_SKILL_CD, this.onCooldownChanged, this);
  }

  stopListening() {
    Notifier.ignoreScope(this);
  }

  private onDamage({ teamId, gloopId, value }: { teamId: number; gloopId: number; value: number }) {
    const bar = teamId === OWN_TEAM_ID ? this.findBar(gloopId) : undefined;
    if (!bar) return;
    this.damageByGloop.set(gloopId, (this.damageByGloop.get(gloopId) ?? 0) + value);
    bar.changeEffect({ value });
    const maxDamage = Math.max(...this.damageByGloop.values());
    for (const each of this.bars) each.changeMax(maxDamage);
  }

  private onFallen(gloopId: number, team = OWN_TEAM_ID) {
    if (team === OWN_TEAM_ID) this.findBar(gloopId)?.dead();
  }

  private onCooldown(skillId: number, secondsLeft: number, cast: number, team: number, unitId: number) {
    this.findBarBySkill(skillId, team, unitId)?.cooldown(secondsLeft, cast);
  }

  private onCooldownChanged(skillId: number, change: number, team: number, unitId: number) {
    this.findBarBySkill(skillId, team, unitId)?.changeCooldown(change);
  }

  /** Returns a gloop's bar if the skill is the gloop's own. Cooldowns of other skills aren't shown. */
  private findBarBySkill(skillId: number, team: number, unitId: number) {
    const gloopId = team === OWN_TEAM_ID ? this.side?.gloopIdByUnitId.get(unitId) : undefined;
    return gloopId !== undefined && isOwnSkill(skillId, gloopId) ? this.findBar(gloopId) : undefined;
  }

  private findBar(gloopId: number): PvpBar | undefined {
    return this.bars[this.side?.gloops.findIndex(({ id }) => id === gloopId) ?? -1];
  }
}
