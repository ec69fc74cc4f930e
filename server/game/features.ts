import * as dailyMessages from "#server/chat/daily_messages";
import * as accumulatedRecharge from "./accumulated_recharge";
import * as ads from "./ads";
import * as adventurer from "./adventurer";
import * as appVersions from "./app_versions";
import * as arena from "./arena";
import * as artifactForge from "./artifact_forge";
import * as artifacts from "./artifacts";
import * as bag from "./bag";
import * as battlePass from "./battle_pass";
import * as bingo from "./bingo";
import * as blessings from "./blessings";
import * as cakeParty from "./cake_party";
import * as celebrationTasks from "./celebration_tasks";
import * as collections from "./collections";
import * as cookieFactory from "./cookie_factory";
import * as crossover from "./crossover";
import * as crossoverCards from "./crossover_cards";
import * as crossoverInvites from "./crossover_invites";
import * as cuju from "./cuju";
import * as dayMarks from "./day_marks";
import * as decorations from "./decorations";
import * as development from "./development";
import * as digTreasure from "./dig_treasure";
import * as draws from "./draws";
import * as dungeonTickets from "./dungeon_tickets";
import * as dungeons from "./dungeons";
import * as eventGifts from "./event_gifts";
import * as events from "./events";
import * as exchangeShops from "./exchange_shops";
import * as farm from "./farm";
import * as farmThieves from "./farm_thieves";
import * as farmWheel from "./farm_wheel";
import * as fightChecks from "./fight_checks";
import * as firstRecharge from "./first_recharge";
import * as flyBoxes from "./fly_boxes";
import * as freeOffers from "./free_offers";
import * as funds from "./funds";
import * as gameServers from "./game_servers";
import * as gear from "./gear";
import * as gloopDraws from "./gloop_draws";
import * as gloops from "./gloops";
import * as guards from "./guards";
import * as guildBoss from "./guild_boss";
import * as guildLeaders from "./guild_leaders";
import * as guildRanks from "./guild_ranks";
import * as guildScience from "./guild_science";
import * as guildWar from "./guild_war";
import * as guilds from "./guilds";
import type { Feature, Handlers } from "./handler";
import * as heroPools from "./hero_pools";
import * as idleRewards from "./idle_rewards";
import * as journey from "./journey";
import * as limitedGifts from "./limited_gifts";
import * as lineupRewards from "./lineup_rewards";
import * as lineups from "./lineups";
import * as luckyCards from "./lucky_cards";
import * as mail from "./mail";
import * as mainLine from "./main_line";
import * as mine from "./mine";
import * as mineChampionship from "./mine_championship";
import * as mineRegion from "./mine_region";
import * as mountTrial from "./mount_trial";
import * as mounts from "./mounts";
import * as pacts from "./pacts";
import * as playerCards from "./player_cards";
import * as privilegeCards from "./privilege_cards";
import * as profile from "./profile";
import * as progressChampion from "./progress_champion";
import * as purchases from "./purchases";
import * as quests from "./quests";
import * as ranks from "./ranks";
import * as redeemCodes from "./redeem_codes";
import * as relics from "./relics";
import * as research from "./research";
import * as rosterFashions from "./roster_fashions";
import * as runChampionship from "./run_championship";
import * as sevenDays from "./seven_days";
import * as sevenWelfare from "./seven_welfare";
import * as skills from "./skills";
import * as subscriptions from "./subscriptions";
import * as talents from "./talents";
import * as temple from "./temple";
import * as tenThousandDraw from "./ten_thousand_draw";
import * as territory from "./territory";
import * as territoryFights from "./territory_fights";
import * as territoryReports from "./territory_reports";
import * as tokenEvent from "./token_event";
import * as treasury from "./treasury";
import * as upgrades from "./upgrades";
import * as vip from "./vip";
import * as weekBattlePass from "./week_battle_pass";
import * as weeklyDraws from "./weekly_draws";
import * as welfares from "./welfares";
import * as wingDraw from "./wing_draw";
import * as wings from "./wings";
import * as worldBoss from "./world_boss";

/** Every feature that the services know. A new one adds its file here. */
export const features: readonly Feature[] = [
  accumulatedRecharge,
  ads,
  adventurer,
  gameServers,
  appVersions,
  arena,
  artifactForge,
  artifacts,
  bag,
  battlePass,
  bingo,
  blessings,
  cakeParty,
  celebrationTasks,
  collections,
  cookieFactory,
  crossover,
  crossoverCards,
  crossoverInvites,
  cuju,
  dailyMessages,
  dayMarks,
  decorations,
  digTreasure,
  draws,
  dungeons,
  dungeonTickets,
  events,
  eventGifts,
  exchangeShops,
  farm,
  farmThieves,
  farmWheel,
  fightChecks,
  firstRecharge,
  flyBoxes,
  freeOffers,
  funds,
  gear,
  gloopDraws,
  gloops,
  guards,
  guildBoss,
  guildLeaders,
  guildRanks,
  guildScience,
  guildWar,
  guilds,
  heroPools,
  idleRewards,
  journey,
  limitedGifts,
  lineupRewards,
  lineups,
  luckyCards,
  mail,
  mainLine,
  mine,
  mineChampionship,
  mineRegion,
  mounts,
  mountTrial,
  pacts,
  playerCards,
  privilegeCards,
  profile,
  progressChampion,
  purchases,
  quests,
  ranks,
  redeemCodes,
  relics,
  research,
  rosterFashions,
  runChampionship,
  sevenDays,
  sevenWelfare,
  skills,
  subscriptions,
  talents,
  temple,
  tenThousandDraw,
  territory,
  territoryFights,
  territoryReports,
  tokenEvent,
  treasury,
  upgrades,
  vip,
  weekBattlePass,
  weeklyDraws,
  welfares,
  wingDraw,
  wings,
  worldBoss,
  // Behind the quests, of which it lets developers ask for more.
  development,
];

export const handlers: Handlers = Object.assign({}, ...features.map((feature) => feature.handlers));
