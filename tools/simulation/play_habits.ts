import { GuildJoinType } from "#scripts/game_data/rules/guild_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { getGuilds } from "#server/game/guild/guild_store";
import type { AutoPlayer } from "./auto_player";
import { buyItems } from "./choices";
import { claimAll, openFlyBox, watchAds } from "./claims";
import { playEvents } from "./events";
import type { Fighter } from "./fights";
import { raiseHeroes, summonHeroes } from "./heroes";
import type { Budget } from "./purchases";
import { playFarm, playMine, playTerritory } from "./territory";
import {
  buyTreeStages,
  drawArtifacts,
  raiseMounts,
  raiseRelics,
  raiseWings,
  signPacts,
  summon,
  trainGuard,
  upgradeAttributes,
  wearBestItems,
} from "./upgrades";

/**
 * Ways to get stronger, in the order in which they are tried: the first ones may need what the later ones
 * would spend.
 */
const upgrades: Record<string, (me: AutoPlayer) => void> = {
  "hero draws": summonHeroes,
  heroes: raiseHeroes,
  summons: summon,
  gear: wearBestItems,
  coins: upgradeAttributes,
  talents: buyTreeStages,
  relics: raiseRelics,
  wings: raiseWings,
  mounts: raiseMounts,
  rings: drawArtifacts,
  guards: trainGuard,
  pacts: signPacts,
};

/** Plays a player's visits: takes what is free, fights wherever it is possible, and spends everything. */
export class Habits {
  constructor(
    private readonly me: AutoPlayer,
    private readonly fighter: Fighter,
    private readonly budget?: Budget,
    /** Called before fights on the main line, when the player is as strong as possible. */
    private readonly onReady = () => {},
  ) {}

  /**
   * Plays one visit: claims rewards, spends `seconds` on the main line, and then plays everything else. The
   * time on the main line is divided into `rounds`, and what each one earns is spent before the next. A short
   * visit leaves out the ads.
   */
  visit(seconds: number, rounds: number, isShort = false) {
    const { me } = this;
    me.logIn();
    me.trackGains("idle box", () => me.tryRequest("Get_Hook_Reward"));
    me.trackGains("purchases", () => this.budget?.spend());
    me.trackGains("paid rewards", () => this.budget?.claimRewards());
    claimAll(me);
    if (!isShort) me.trackGains("ads", () => watchAds(me));
    for (let round = 0; round < rounds; round++) {
      this.upgradeEverything();
      this.onReady();
      me.trackGains("road", () => this.fighter.playMainLine(seconds / rounds));
      me.trackGains("ads", () => openFlyBox(me));
      me.claimMainQuests();
    }
    this.fightElsewhere();
    me.trackGains("guild", () => this.playGuild());
    me.trackGains("mine", () => playMine(me));
    me.trackGains("farm", () => playFarm(me));
    me.trackGains("land", () => playTerritory(me));
    playEvents(me);
    me.trackGains("shops", () => buyItems(me));
    claimAll(me);
    this.upgradeEverything();
    me.logOut();
  }

  private upgradeEverything() {
    const { me } = this;
    me.settle();
    for (const [name, raise] of Object.entries(upgrades)) me.trackGains(name, () => raise(me));
    me.claimMainQuests();
  }

  private fightElsewhere() {
    const { me, fighter } = this;
    const fights: Record<string, () => unknown> = {
      "boss rush": () => fighter.fightDungeon(AppConst.DungeonTypeBossRushId),
      "coin cave": () => fighter.fightDungeon(AppConst.DungeonTypeCoinId),
      "relic village": () => fighter.fightDungeon(AppConst.DungeonTypeRemainsId),
      lamp: () => fighter.fightLamp(),
      "world boss": () => me.repeatRequest("WorldBossFightResult"),
      journey: () => fighter.fightJourney(),
      "mount trial": () => fighter.fightMountTrials(),
      arena: () => fighter.fightArena(),
      race: () => fighter.runRaces(),
    };
    for (const [name, fight] of Object.entries(fights)) me.trackGains(name, fight);
  }

  private joinGuild() {
    for (const { id, joinType } of getGuilds(this.me.player.players))
      if (joinType === GuildJoinType.Free && this.me.tryRequest("GuildJoin", { GuildId: id })) return;
  }

  private playGuild() {
    const { me, fighter } = this;
    if (!me.record.GuildManager.GuildId) this.joinGuild();
    me.tryRequest("GuildMainInfo");
    me.tryRequest("GuildSign");
    me.settle();
    fighter.fightGuildBoss();
    me.tryRequest("GVGSignUp");
  }
}
