import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import { getLeagueIconPath } from "#scripts/commons/fights/arena_players";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { formatSeasonTime } from "#scripts/commons/ranks/season_text";
import { HELPER_COUNT } from "#scripts/game_data/rules/lineup_slots";
import { ActivityTimeState } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { setButtonReady } from "#scripts/global/widgets/button_look";
import { openWindow } from "#scripts/global/windows/open_window";
import { Page } from "#scripts/global/windows/page";
import { AppConst } from "#scripts/protocol/app_const";
import { CONNECTION_LOST } from "#scripts/protocol/send_request";
import { ArenaPodium } from "./arena_podium";
import { ArenaPvpMainItem } from "./arena_pvp_main_item";
import GameDataPvpArena from "./gamedata_pvp_arena";
import pvp_data from "./pvp_data";

const arena = GameDataPvpArena.instance;

const CHALLENGE_WINDOW = "arena_pvp_challenge_window";
/** Position of an image that players can find on this page during the crossover event. */
const HIDDEN_VISITOR = { index: 6, pos: { x: -300, y: 30 } };

interface ArenaOpening {
  /**
   * Whether a fight has just ended. If so, the page opens the result, then the window from which the fight
   * was started.
   */
  showChildView?: boolean;
}

/** The arena: the player's league, and buttons for all its other windows. */
@component("arena_pvp_main_window")
export class ArenaPvpMainWindow extends Page {
  static readonly resPath = "prefab/hall/arena/arena_pvp_main_window";

  @ncg({ path: "podium", comp: ArenaPodium, type: ArenaPodium }) podium: ArenaPodium;
  @ncg({ path: "league.icon", type: "Sprite" }) leagueIcon: Sprite;
  @ncg("league.name:lab") leagueNameLabel: Label;
  @ncg("league.time:lab") seasonLabel: Label;
  @ncg({ path: "sheet.list", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "sheet.own.arena_pvp_main_item", comp: ArenaPvpMainItem, type: ArenaPvpMainItem })
  ownRow: ArenaPvpMainItem;
  @ncg("sheet.waiting") waiting: Node;
  @ncg("sheet.challenge:but") challengeButton: Button;
  @ncg("sheet.challenge:but.face.cost.costIcon:spr") ticket: Sprite;
  @ncg("sheet.challenge:but.face.cost.cost:lab") cost: Label;
  @ncg("sheet.team") team: Node;
  @ncg("sheet.record.inner:but.redpoint") recordBadge: Node;
  @ncg("sheet.challenge:but.face.redpoint") freeBadge: Node;

  override onLoad() {
    super.onLoad();
    showBadges({
      [RedDotKey.PVPArenaRecord]: this.recordBadge,
      [RedDotKey.PVPArenaFreeItem]: this.freeBadge,
    });
    registerGuideTargets(this, {
      pvp_troop: () => this.team,
      pvp_challenge: () => this.challengeButton.node,
    });
    Notifier.listen(GameEventType.ARENA_PVP_INFO, this.onGroup, this);
    Notifier.listen(GameEventType.PLAYER_ARENA_PVP_INFO, this.showLeague, this);
    Notifier.listen(GameEventType.ARENA_PVP_REDPOINT_UPDATE, this.showCost, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.showCost, this);
    getFeature("Linkage86Manager").addLinkageIcon({ ...HIDDEN_VISITOR, view: this.podium.node });
    // Repeat the request after a reconnect, because its response may have been lost.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.loadArena, this);
    pvp_data.onSeasonChange(this.loadArena, this);
    this.schedule(this.showSeason, 1);
  }

  override onShow({ showChildView = false }: ArenaOpening = {}) {
    this.showLeague();
    this.showCost();
    this.showSeason();
    this.showGroup();
    this.loadArena();
    if (showChildView) this.showOutcome();
  }

  @ccg("sheet.challenge:but")
  onClickChallenge() {
    openWindow(CHALLENGE_WINDOW);
  }

  @ccg("sheet.record.inner:but")
  onClickRecord() {
    openWindow("arena_pvp_record_window");
  }

  @ccg(["sheet.reward.inner:but", "league"])
  onClickReward() {
    openWindow("arena_pvp_reward_window");
  }

  @ccg("sheet.kings.inner:but")
  onClickKings() {
    openWindow("arena_pvp_king_window");
  }

  @ccg("sheet.team.inner:but")
  onClickTeam() {
    const topbg = "images/hall/lineup/mount_lineup_bg";
    openWindow("select_heroes_window2", { aidCount: HELPER_COUNT, fightType: AppConst.ArenaPVPType, topbg });
  }

  @ccg("rules:but")
  onClickRules() {
    openWindow("arena_pvp_rule_window");
  }

  override onClickClose() {
    // Offer notifications, because others may attack while the player is away.
    GameDataSubscribe.subArena();
    this.close();
  }

  /**
   * Loads the arena. If the server refuses, closes the window, unless it already shows the player's group.
   * After a lost connection, the next login repeats the request.
   */
  private async loadArena() {
    const { Code } = await arena.c2sGetArenaInfo();
    if (!Code || Code === CONNECTION_LOST || !this.isAlive || !this.waiting.active) return;
    GF.showTip("i18n_11210");
    this.close();
  }

  private onGroup(kingRank: unknown) {
    if (!kingRank) this.showGroup();
  }

  private showGroup() {
    const entries = arena.SortedRankList;
    const ownIndex = entries.findIndex(({ ID }) => ID === arena.myCommonRank?.ID);
    this.waiting.active = entries.length === 0;
    this.podium.show(entries);
    this.list.createCellListByData(entries, true);
    this.ownRow.node.active = ownIndex >= 0;
    if (ownIndex >= 0) this.ownRow.updateView(ownIndex, entries[ownIndex]);
  }

  private showLeague() {
    GF.setTexture(this.leagueIcon, getLeagueIconPath(arena.currentStage));
    this.leagueNameLabel.text = arena.getCurrStageInfo()?.name ?? "i18n_532";
  }

  private showSeason() {
    const time = pvp_data.getActTimeData()?.getTimeCmpInfo();
    if (!time) return;
    this.seasonLabel.text = formatSeasonTime(time);
    setButtonReady(
      this.challengeButton,
      arena.isCanChallengeTime() && time.state === ActivityTimeState.running,
    );
  }

  private showCost() {
    const remainingCount = arena.FreeFightTimes - arena.TodayChallengeTimes;
    this.ticket.node.active = remainingCount <= 0;
    this.cost.text =
      remainingCount > 0
        ? `i18n_31460007(${remainingCount},${arena.FreeFightTimes})`
        : `${arena.getOwnCostItemCount()}`;
  }

  /** Shows the result of a fight, then the window from which it was started. */
  private showOutcome() {
    const next = arena.enterPvpFightView || CHALLENGE_WINDOW;
    arena.enterPvpFightView = "";
    if (!arena.fightResult) return;
    openWindow("arena_pvp_result_window", { closeCallback: () => openWindow(next) });
  }
}
