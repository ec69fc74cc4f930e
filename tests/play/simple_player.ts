import type { FightingPlayer } from "#scripts/battle/client/client_base";
import { GameClient } from "#scripts/battle/client/game_client";
import type { GameObjectMap } from "#scripts/entity/game_map";
import { getPlayerProp } from "#scripts/entity/player_props";
import type { GameGoods } from "#scripts/entity/roster_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols, type MessageName } from "#scripts/protocol/client_protocols";
import { COIN_ID, EXPERIENCE_CRYSTAL_ID, GEM_ID } from "#server/game/items";
import { HERO_TICKET_ID } from "../support/items";

export const CLIENT_ID = 1;
export const USER_ID = 1001;

const PROPERTIES = ["AttackProp", "HpProp", "RecoverProp", "AttackSpeedProp", "CritProp", "CritDmgProp"];
/** Item that pays for a summon, and quest that unlocks it, by pool. */
const SUMMON_CONDITIONS = {
  1: [11024102, 51010011],
  2: [11024103, 51010023],
  3: [11024101, 51010032],
} as const;
const POOLS = [1, 2, 3] as const;

export const send = (name: MessageName, ...values: unknown[]) =>
  GameClient.sendData(CLIENT_ID, ClientProtocols[name].protoId, values);

const getBestIds = (goods: GameObjectMap<GameGoods>, allowedIds?: readonly number[]) =>
  goods
    .keys()
    .map(Number)
    .filter((id) => !allowedIds || allowedIds.includes(id))
    .sort((a, b) => b - a);

/**
 * A player who claims everything that is free, spends everything on the cheapest upgrades, and keeps
 * fighting.
 */
export class SimplePlayer {
  private drawCount = 0;

  constructor(readonly record: FightingPlayer) {}

  /** The level on the main line, which has a hundred levels per difficulty. */
  get level() {
    const [difficulty, chapter, level] = [100_000, 1000, 10].map(
      (size) => Math.floor(this.record.MaxProgress / size) % 100,
    );
    return 100 * (difficulty - 1) + 10 * (chapter - 1) + level;
  }

  spend() {
    this.collect();
    this.summon();
    this.drawHeroes();
    if (this.getItemCount(EXPERIENCE_CRYSTAL_ID))
      send("GloopUpgrade", this.record.GloopManager.keys()[0], this.getItemCount(EXPERIENCE_CRYSTAL_ID));
    this.strengthen();
    if (this.record.CurProgressLoop) GameClient.doConsoleCommand(["boss_fight"]);
  }

  private getItemCount(item: number) {
    return this.record.BagManager.get(item)?.Count ?? 0;
  }

  private collect() {
    if (this.record.MailMgr.Mails.values().some((mail) => !mail.IsSee)) send("Get_Mail_Rewards", 0);
    const { TaskConfigData } = ConfigLoad;
    const done = this.record.GameSimpleTaskManager.values().filter(
      ({ ID, count, getReward }) => !getReward && count >= (TaskConfigData.getField(ID, "count") ?? 0),
    );
    if (done.length > 0) send("TasksGetReward", done.map(({ ID }) => ID).join());
  }

  private summon() {
    const quests = this.record.GameSimpleTaskManager.keys().map(Number);
    const main = quests.find((id) => ConfigLoad.TaskConfigData.isTaskType(id, AppConst.TaskType.Main)) ?? 0;
    for (const pool of POOLS) {
      const [ticket, quest] = SUMMON_CONDITIONS[pool];
      const draws =
        main > quest ? Math.floor(this.getItemCount(ticket) / 10 + this.getItemCount(GEM_ID) / 500) : 0;
      for (let i = 0; i < draws; i++) send("Draw_Card", pool, "min_draw");
    }
    const drawn = this.record.DrawManager.values().reduce((sum, card) => sum + card.drawCardCount, 0);
    if (drawn > this.drawCount) this.wearBestItems();
    this.drawCount = drawn;
  }

  private drawHeroes() {
    if (this.getItemCount(HERO_TICKET_ID) >= 10) send("RoleDraw", 10);
  }

  private wearBestItems() {
    const { EquipManager, SkillManager, PartnerManager } = this.record;
    const { ItemConfigData } = ConfigLoad;
    for (const [i, pieces] of [ItemConfigData.getAllWeapon(), ItemConfigData.getAllArmor()].entries()) {
      const [piece] = getBestIds(EquipManager.Equips, pieces);
      if (!piece) continue;
      send("EquipUpgrade", 0, i + 1);
      send("EquipWear", piece, i + 1);
    }
    send("SkillUpgrade", 0);
    send("SkillWearMulti", getBestIds(SkillManager.Skills));
    send("PartnerUpgrade", 0);
    send("PartnerWearMulti", getBestIds(PartnerManager.Partners));
  }

  private strengthen() {
    const { MainPlayerData } = ConfigLoad;
    let coins: number;
    do {
      coins = this.getItemCount(COIN_ID);
      const offers = PROPERTIES.map((name) => {
        const level = getPlayerProp(this.record, name)?.Level ?? 0;
        return { name, price: MainPlayerData.getPropExpend(name, level) };
      });
      const [{ name, price }] = offers.sort((a, b) => a.price - b.price);
      if (price <= coins) send("PropUpgrade", USER_ID, name, 5, 0);
    } while (this.getItemCount(COIN_ID) < coins);
  }
}
