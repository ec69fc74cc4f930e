import * as dailyMessages from "#server/chat/daily_messages";
import { conversions } from "#server/older_versions/conversions";
import * as appVersions from "./account/app_versions";
import * as gameServers from "./account/game_servers";
import * as playerCards from "./account/player_cards";
import * as profile from "./account/profile";
import * as surveys from "./account/surveys";
import * as bag from "./bag";
import * as bingo from "./celebration/bingo";
import * as cakeParty from "./celebration/cake_party";
import * as celebrationTasks from "./celebration/celebration_tasks";
import * as cookieFactory from "./celebration/cookie_factory";
import * as luckyCards from "./celebration/lucky_cards";
import * as treasury from "./celebration/treasury";
import * as arena from "./contests/arena";
import * as mainLineRanking from "./contests/main_line_ranking";
import * as mineChampionship from "./contests/mine_championship";
import * as progressChampion from "./contests/progress_champion";
import * as runChampionship from "./contests/run_championship";
import * as worldBoss from "./contests/world_boss";
import * as dailyCounters from "./daily_counters";
import * as development from "./development";
import * as artifactForge from "./draws/artifact_forge";
import * as draws from "./draws/draws";
import * as gloopDraws from "./draws/gloop_draws";
import * as heroPools from "./draws/hero_pools";
import * as temple from "./draws/temple";
import * as wingDraw from "./draws/wing_draw";
import * as adventurer from "./events/adventurer";
import * as calendarGifts from "./events/calendar_gifts";
import * as crossover from "./events/crossover";
import * as crossoverCards from "./events/crossover_cards";
import * as crossoverInvites from "./events/crossover_invites";
import * as cuju from "./events/cuju";
import * as digTreasure from "./events/dig_treasure";
import * as eventProducts from "./events/event_products";
import * as events from "./events/events";
import * as sevenDays from "./events/seven_days";
import * as sevenWelfare from "./events/seven_welfare";
import * as tenThousandDraw from "./events/ten_thousand_draw";
import * as tokenEvent from "./events/token_event";
import * as weeklyDraws from "./events/weekly_draws";
import * as farm from "./farm/farm";
import * as farmThieves from "./farm/farm_thieves";
import * as farmWheel from "./farm/farm_wheel";
import * as dungeonTickets from "./fights/dungeon_tickets";
import * as dungeons from "./fights/dungeons";
import * as fightChecks from "./fights/fight_checks";
import * as flyBoxes from "./fights/fly_boxes";
import * as idleRewards from "./fights/idle_rewards";
import * as journey from "./fights/journey";
import * as lineupRewards from "./fights/lineup_rewards";
import * as lineups from "./fights/lineups";
import * as mainLine from "./fights/main_line";
import * as mountTrial from "./fights/mount_trial";
import * as artifacts from "./growth/artifacts";
import * as collections from "./growth/collections";
import * as decorations from "./growth/decorations";
import * as gear from "./growth/gear";
import * as gloops from "./growth/gloops";
import * as guards from "./growth/guards";
import * as mounts from "./growth/mounts";
import * as pacts from "./growth/pacts";
import * as relics from "./growth/relics";
import * as research from "./growth/research";
import * as rosterFashions from "./growth/roster_fashions";
import * as skills from "./growth/skills";
import * as talents from "./growth/talents";
import * as upgrades from "./growth/upgrades";
import * as wings from "./growth/wings";
import * as guildBoss from "./guild/guild_boss";
import * as guildLeaders from "./guild/guild_leaders";
import * as guildRanks from "./guild/guild_ranks";
import * as guildScience from "./guild/guild_science";
import * as guildWar from "./guild/guild_war";
import * as guilds from "./guild/guilds";
import type { Feature, Handlers } from "./handler";
import * as strengthCurve from "./inhabitants/strength_curve";
import * as mail from "./mail";
import * as mine from "./mine/mine";
import * as mineRegion from "./mine/mine_region";
import * as quests from "./quests";
import * as accumulatedRecharge from "./shop/accumulated_recharge";
import * as ads from "./shop/ads";
import * as battlePass from "./shop/battle_pass";
import * as blessings from "./shop/blessings";
import * as exchangeShops from "./shop/exchange_shops";
import * as firstRecharge from "./shop/first_recharge";
import * as freeOffers from "./shop/free_offers";
import * as funds from "./shop/funds";
import * as limitedGifts from "./shop/limited_gifts";
import * as privilegeCards from "./shop/privilege_cards";
import * as purchases from "./shop/purchases";
import * as redeemCodes from "./shop/redeem_codes";
import * as subscriptions from "./shop/subscriptions";
import * as vip from "./shop/vip";
import * as weekBattlePass from "./shop/week_battle_pass";
import * as welfares from "./shop/welfares";
import * as territory from "./territory/territory";
import * as territoryFights from "./territory/territory_fights";
import * as territoryReports from "./territory/territory_reports";

/** All features of the server. Add the file of a new feature here. */
export const features: readonly Feature[] = [
  // Before the others, because they mail rewards in today's amounts.
  ...conversions,
  accumulatedRecharge,
  ads,
  adventurer,
  // `mail` comes after `adventurer`, which removes old points from mails before they are paid, and before all
  // features that look for new items.
  mail,
  appVersions,
  arena,
  artifactForge,
  artifacts,
  bag,
  battlePass,
  bingo,
  blessings,
  cakeParty,
  calendarGifts,
  celebrationTasks,
  collections,
  cookieFactory,
  crossover,
  crossoverCards,
  crossoverInvites,
  cuju,
  dailyMessages,
  dailyCounters,
  decorations,
  digTreasure,
  draws,
  dungeons,
  dungeonTickets,
  eventProducts,
  events,
  exchangeShops,
  farm,
  farmThieves,
  farmWheel,
  fightChecks,
  firstRecharge,
  flyBoxes,
  freeOffers,
  funds,
  gameServers,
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
  mainLineRanking,
  redeemCodes,
  relics,
  research,
  rosterFashions,
  strengthCurve,
  runChampionship,
  sevenDays,
  sevenWelfare,
  skills,
  subscriptions,
  surveys,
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
  // `development` comes after the quests, because it replaces one of their handlers.
  development,
];

export const handlers: Handlers = Object.assign({}, ...features.map((feature) => feature.handlers));
