import { GuildJoinType } from "#scripts/game_data/rules/guild_rules";
import { AppConst } from "#scripts/protocol/app_const";
import { allGuilds } from "#server/game/guild/guild_store";
import type { AutoPlayer } from "./auto_player";
import { shop } from "./choices";
import { catchChest, claim, watchAds } from "./claims";
import { playEvents } from "./events";
import type { Fighter } from "./fights";
import { raiseHeroes, summonHeroes } from "./heroes";
import type { Purse } from "./purchases";
import { farm, mine, playTerritory } from "./territory";
import {
  forge,
  learn,
  raiseMounts,
  raiseRelics,
  raiseWings,
  signPacts,
  strengthen,
  summon,
  trainGuard,
  wearBest,
} from "./upgrades";

/**
 * Ways to get stronger, in the order in which they are tried: the first ones may need what the later ones
 * would spend.
 */
const growing: Record<string, (me: AutoPlayer) => void> = {
  "hero draws": summonHeroes,
  heroes: raiseHeroes,
  summons: summon,
  gear: wearBest,
  coins: strengthen,
  talents: learn,
  relics: raiseRelics,
  wings: raiseWings,
  mounts: raiseMounts,
  rings: forge,
  guards: trainGuard,
  pacts: signPacts,
};

/** A player's visits: they take what is free, fight wherever they can, and spend everything they have. */
export class Habits {
  constructor(
    private readonly me: AutoPlayer,
    private readonly fighter: Fighter,
    private readonly purse?: Purse,
    /** Called before fights on the main line, when the player is as strong as possible. */
    private readonly onReady = () => {},
  ) {}

  /** Spends `seconds` on the main line, in several walks. What each one earns is spent before the next. */
  visit(seconds: number, walks: number, isShort = false) {
    const { me } = this;
    me.logIn();
    me.trackGains("idle box", () => me.succeeds("Get_Hook_Reward"));
    me.trackGains("purchases", () => this.purse?.spend());
    me.trackGains("paid rewards", () => this.purse?.collect());
    claim(me);
    if (!isShort) me.trackGains("ads", () => watchAds(me));
    for (let walk = 0; walk < walks; walk++) {
      this.grow();
      this.onReady();
      me.trackGains("road", () => this.fighter.walk(seconds / walks));
      me.trackGains("ads", () => catchChest(me));
      me.claimMainQuests();
    }
    this.fightElsewhere();
    me.trackGains("guild", () => this.meetGuild());
    me.trackGains("mine", () => mine(me));
    me.trackGains("farm", () => farm(me));
    me.trackGains("land", () => playTerritory(me));
    playEvents(me);
    me.trackGains("shops", () => shop(me));
    claim(me);
    this.grow();
    me.logOut();
  }

  private grow() {
    const { me } = this;
    me.settle();
    for (const [name, raise] of Object.entries(growing)) me.trackGains(name, () => raise(me));
    me.claimMainQuests();
  }

  private fightElsewhere() {
    const { me, fighter } = this;
    const fights: Record<string, () => unknown> = {
      "boss rush": () => fighter.climb(AppConst.DungeonTypeBossRushId),
      "coin cave": () => fighter.climb(AppConst.DungeonTypeCoinId),
      "relic village": () => fighter.climb(AppConst.DungeonTypeRemainsId),
      lamp: () => fighter.lamp(),
      "world boss": () => me.repeat("WorldBossFightResult"),
      journey: () => fighter.journey(),
      "mount trial": () => fighter.ride(),
      arena: () => fighter.duel(),
      race: () => fighter.race(),
    };
    for (const [name, fight] of Object.entries(fights)) me.trackGains(name, fight);
  }

  private meetGuild() {
    const { me, fighter } = this;
    if (!me.record.GuildManager.GuildId)
      allGuilds(me.player.players)
        .filter(({ joinType }) => joinType === GuildJoinType.Free)
        .some(({ id: GuildId }) => me.succeeds("GuildJoin", { GuildId }));
    me.succeeds("GuildMainInfo");
    me.succeeds("GuildSign");
    me.settle();
    fighter.guildBoss();
    me.succeeds("GVGSignUp");
  }
}
