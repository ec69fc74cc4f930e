import { beforeAll, describe, expect, it, onTestFinished, vi } from "vitest";
import { ClientCallBack } from "#scripts/battle/client/client_callback";
import { SkillEffectName } from "#scripts/battle/definitions/skill_enum";
import { SkillActionContext } from "#scripts/battle/skill_script/skill_context";
import type { FightUnit } from "#scripts/battle/unit/fight_unit";
import { getModifiedFightProp } from "#scripts/battle/unit/modified_props";
import type { GamePlayer } from "#scripts/entity/game_player";
import { GloopWithHp } from "#scripts/entity/guild_war_records";
import { GameGloop, GameGoods } from "#scripts/entity/roster_records";
import type { LoadedTables } from "#scripts/game_data/tables/table_rows";
import { AppConst } from "#scripts/protocol/app_const";
import { createPlayer, createStageRow, GLOOP_IDS, MONSTER_IDS, useStages } from "./field_fixture";
import { TestFight, useTables } from "./unit_fixture";

const ARTIFACT_ID = 11133011;
const PET_ID = 11041001;
const LAMP_BOSS_ID = 21025001;
const { GloopBattle } = AppConst.SpecialMultiArea;

const useDefaultTables = () =>
  useTables({
    ArtifactConfigData: [{ ID: ARTIFACT_ID, BattleAttributes: ["AttackProp:0.5"] }],
    ArenaCommonData: [{ ID: 1, RecoverRate: 0.5 }],
  });

beforeAll(useDefaultTables);

/** Gives the player their first gloop, with an artifact if an ID is given. */
function ownGloop(player: GamePlayer, artifact = 0) {
  const gloop = new GameGloop();
  Object.assign(gloop, { ID: GLOOP_IDS[0], Level: 40, ArtifactId: artifact });
  player.GloopManager.add(GLOOP_IDS[0], gloop);
  if (artifact) player.ArtifactManager.Artifacts.add(artifact, new GameGoods());
  return player;
}

describe("a gloop's properties", () => {
  it("multiply the base value by its bonuses, but take the battle bonus only from the artifact", () => {
    const player = createPlayer(GLOOP_IDS);
    player.AttackProp.MultiArea.add(1, 0.5);
    player.AttackProp.MultiArea.add(2, 1);
    player.AttackProp.MultiArea.add(GloopBattle, 100);
    player.AttackProp.Delta = 3;
    player.CritProp.MultiArea.add(1, 0.25);
    player.SkillCDProp.MultiArea.add(1, 0.9);
    player.RecoverProp.BaseVal = 4;
    player.HpProp.MultiArea.add(1, 1);
    const props = new TestFight(player).hero._props;
    expect(props.AttackValue).toEqual(10 * 1.5 * 2 + 3);
    expect(props.CritProp).toBe(0.25);
    expect(props.SkillCD).toBe(0.2);
    expect(props.HpProp).toBe(200);
    expect(props.Hp).toBe(200);
    expect(props.RecoverProp).toBe(8);
    expect(new TestFight(ownGloop(player, ARTIFACT_ID)).hero._props.AttackValue).toBe(10 * 1.5 * 2 * 1.5 + 3);
  });

  it("always include a minimum of attack", () => {
    expect(
      new TestFight(createPlayer(GLOOP_IDS, { attack: 0, hp: 1, speed: 1 })).hero._props.AttackValue,
    ).toBe(10);
  });

  it.each([
    { damage: 0.5, extension: 2, result: 0.5 },
    { damage: 1.5, extension: 0, result: 1.5 },
    { damage: 1.5, extension: 2, result: 3 },
  ])("extend critical damage of $damage by $extension to $result", ({ damage, extension, result }) => {
    const player = createPlayer(GLOOP_IDS);
    player.CritDmgProp.BaseVal = damage;
    player.OtherPropMgr.CritExtProp.BaseVal = extension;
    expect(new TestFight(player).hero._props.CritDmgProp).toBe(result);
  });

  it("shorten the cooldown of its own skill once, however often it is initialized", () => {
    const player = ownGloop(createPlayer(GLOOP_IDS));
    player.OtherPropMgr.GloopSkillCDProp.BaseVal = 0.25;
    const hero = new TestFight(player).hero as FightUnit;
    const getModifier = () => hero._props.SkillValueManager.get(10 * 913001 + SkillEffectName.CoolDown)?.Per;
    expect(hero._self_skill_id).toBe(913001001);
    expect(getModifier()).toBe(-0.25);
    hero.initGamePlayerUnit(player, GLOOP_IDS[0]);
    expect(getModifier()).toBe(-0.25);
  });

  it("are changed by skills, for one skill group or for all", () => {
    const { hero } = new TestFight();
    const skill = { GroupID: 913001 } as Parameters<typeof getModifiedFightProp>[2];
    hero.setSkillEffect(913001, SkillEffectName.HpProp, 0.5, 0);
    hero.setSkillEffect(-1, SkillEffectName.HpProp, 0, 60);
    hero.setSkillEffect(-1, SkillEffectName.HpProp, 0, 100, 0, 60);
    hero._props.FireDmgProp = 2;
    expect(getModifiedFightProp(hero, "HpProp", skill)).toBe(250);
    expect(getModifiedFightProp(hero, "HpProp")).toBe(200);
    expect(getModifiedFightProp(hero, "FireDmgProp", skill)).toBe(2);
  });
});

describe("in fights between players", () => {
  const createGloop = (fightId: number, player: GamePlayer) => new TestFight(player, fightId).hero;

  it.each([
    { attack: 1_000_000, result: 1_381_557 },
    { attack: 2, result: 69_315 },
    { attack: 0, result: 10 },
  ])("an attack of $attack counts as $result", ({ attack, result }) => {
    const player = createPlayer(GLOOP_IDS, { attack, hp: 100, speed: 2 });
    const { _props } = createGloop(AppConst.ArenaPVPType, player);
    expect(_props.AttackValue).toEqual(result);
    expect(_props.MoveSpeed).toBe(0);
  });

  it("pets get their share of the scaled attack, and the player's record isn't changed", () => {
    const player = ownGloop(createPlayer(GLOOP_IDS, { attack: 2, hp: 100, speed: 2 }), ARTIFACT_ID);
    player.AttackProp.Value = 2;
    const pet = new GameGoods();
    pet.Level = 1;
    player.PartnerManager.Partners.add(PET_ID, pet);
    const hero = createGloop(AppConst.ArenaPVPType, player);
    // The attack is scaled logarithmically first, and then raised by the artifact's bonus of 50%.
    expect(hero._props.AttackValue).toBe(Math.floor(69_315.0646 * 1.5));
    const partner = hero.addOnePartnerUnit(0, PET_ID);
    expect(partner?._props.AttackValue).toBeCloseTo(0.2 * hero._props.AttackValue);
    expect(player.AttackProp.Value).toBe(2);
  });

  it("gloops enter a guild war with their remaining energy and health", () => {
    const player = createPlayer(GLOOP_IDS);
    player.RecoverProp.BaseVal = 2;
    const newProps = createGloop(AppConst.ArenaPVPType, player)._props;
    const hurt = new GloopWithHp();
    Object.assign(hurt, { ID: GLOOP_IDS[0], Hp: 40 });
    player.GVGMgr.GVGBattleArray.add(0, hurt);
    player.GVGMgr.Energy = 50;
    const tired = createGloop(AppConst.GuildGVGType, player)._props;
    expect(tired.AttackValue).toBe(newProps.AttackValue / 2);
    expect(tired.HpProp).toBe(newProps.HpProp / 2);
    expect(tired.Hp).toBeCloseTo(0.4 * tired.HpProp);
    expect(newProps.RecoverProp).toEqual(69_315 / 2);
    expect(tired.RecoverProp).toEqual(69_315 / 2);
  });
});

describe("a boss that counts damage", () => {
  function setUpFight(fightId: number) {
    const { enemy, hero } = new TestFight(createPlayer(GLOOP_IDS), fightId);
    const context = new SkillActionContext();
    return { foe: enemy, hit: (amount: number) => enemy.handleDamage(hero._unit_id, amount, context) };
  }

  it("counts the smallest hit, however much health it has, and ignores healing", () => {
    const { foe, hit } = setUpFight(AppConst.WorldBossType);
    Object.assign(foe._props, { HpProp: 4e20, Hp: 4e20 });
    for (const amount of [30, 7, 3]) hit(amount);
    foe.setHP(4e20);
    expect(foe.getDamagedHp()).toBe(40);
  });

  it("of the lamp loses one health bar after another, and dies with the last", () => {
    onTestFinished(useDefaultTables);
    useStages([createStageRow(1)], {
      ZonesAttPowerConfigData: [1, 2, 5].map((LampHPPower, index) => ({ ID: index + 1, LampHPPower })),
      NpcAttributeData: [MONSTER_IDS[0], LAMP_BOSS_ID].map((ID) => ({ ID, Attack: 1, Hp: 10, Speed: 0 })),
    } as unknown as LoadedTables);
    const { foe, hit } = setUpFight(AppConst.DungeonTypeLampId);
    const bars = [4, 16, 1, 60].map((amount) => {
      hit(amount);
      return [foe._fight_field._fight_level, foe._props.Hp, foe._props.HpProp];
    });
    expect(bars).toEqual([
      [0, 6, 10],
      [1, 10, 20],
      [1, 9, 20],
      [2, 0, 50],
    ]);
    expect(foe.isDying()).toBe(true);
    expect(foe.getDamagedHp()).toBe(81);
  });

  it("of the guild reports all damage of this fight", () => {
    const { foe, hit } = setUpFight(AppConst.GuildBossType);
    const client_recall = vi.spyOn(ClientCallBack, "client_recall");
    Object.assign(foe._props, { HpProp: 100, Hp: 100 });
    for (const amount of [30, 0, 40]) hit(amount);
    const damages = client_recall.mock.calls
      .filter(([name]) => name === "BossDamaged")
      .map(([, , , sum]) => sum);
    expect(damages).toEqual([30, 70]);
    client_recall.mockRestore();
  });
});
