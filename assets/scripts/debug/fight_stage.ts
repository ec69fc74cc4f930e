import { Notifier } from "#scripts/client_core/events/notifier";
import { FightEventType } from "#scripts/fight/fight_events";
import type { RoleEnter } from "#scripts/fight/fight_messages";
import { FightRecordPlayer } from "#scripts/fight/fight_player_record";
import { ConfigLoad } from "#scripts/game_data/config_load";

const HERO_ID = 1;
const HERO_X = -150;
const ENEMY_X = 130;
const ENEMY_STEP = 70;
const FIGHTER_HEALTH = 1000;

/** A fight without rules, in which the tester controls all fighters. */
export class FightStage {
  private heroSid = 0;
  private enemySid = 0;
  private enemies: number[] = [];
  private lastId = HERO_ID;

  setHero(sid: number) {
    this.heroSid = sid;
    this.addFighter(HERO_ID, sid, { hero: true, teamId: 0, dir: 1, x: HERO_X });
  }

  setEnemy(sid: number) {
    this.enemySid = sid;
    for (const id of this.enemies) this.removeFighter(id);
    this.enemies = [];
    this.addEnemy();
  }

  addEnemy() {
    const id = ++this.lastId;
    const index = this.enemies.length % 4;
    this.addFighter(id, this.enemySid, {
      teamId: 1,
      dir: -1,
      x: ENEMY_X + index * ENEMY_STEP,
      y: (index % 2) * -24,
    });
    this.enemies.push(id);
  }

  /** Starts the hero's normal attack. It hits after `delay` seconds. */
  strike(delay: number) {
    const skinId = ConfigLoad.UnitData.getDataById(this.heroSid)?.AttackSkinId ?? "";
    this.useAbility("Attack", skinId, delay);
  }

  cast(skinId: string, delay: number) {
    this.useAbility("Skill", skinId, delay);
  }

  /** Defeats the first enemy, which drops coins. */
  defeatFirstEnemy() {
    const id = this.enemies.shift();
    if (id !== undefined) this.removeFighter(id, 3);
    if (this.enemies.length === 0) this.addEnemy();
  }

  private useAbility(evt: "Attack" | "Skill", skinId: string, delay: number) {
    const [target] = this.enemies;
    if (target === undefined || !skinId) return;
    const player = FightRecordPlayer.instance;
    player.push({
      m: "RoleUpdate",
      a: { id: HERO_ID, evt, skinId, skillIdx: 0, target, time: delay, interval: delay / 2 },
    });
    const dhp = { value: 10 + Math.floor(Math.random() * 90), info: "" } as const;
    player.push(
      { m: "RoleUpdate", a: { id: target, evt: "Hitted", skinId, stageId: 1, dhp, _test: true } },
      delay * 1000,
    );
    Notifier.trigger(FightEventType.SKILL_USED, 0, this.heroSid, 0);
  }

  private removeFighter(id: number, coin = 0) {
    FightRecordPlayer.instance.push({ m: "RoleOut", a: { id, hp: 0, coin } });
  }

  private addFighter(id: number, sid: number, overrides: Partial<RoleEnter>) {
    const plain = { fashionId: 0, hero: false, y: 0, modelScale: 1, hideHp: false, hpCount: 0 };
    const bare = { isAssistor: false, isActor: false, wingGroupId: 0, wingSeniorId: 0, mountId: 0 };
    const row = ConfigLoad.UnitData.getDataById(sid);
    const look = { skinId: row?.SkinID ?? 0, hpBarType: row?.HpBarType ?? 0 };
    const role = {
      ...plain,
      ...bare,
      ...look,
      id,
      sid,
      hp: FIGHTER_HEALTH,
      maxHp: FIGHTER_HEALTH,
      ...overrides,
    } as RoleEnter;
    FightRecordPlayer.instance.push({ m: "RoleEnter", a: role });
  }
}
