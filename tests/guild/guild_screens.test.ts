import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { isLit } from "../support/screen_contents";
import "#scripts/client_core/main";
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import type { Component } from "#engine/component";
import type { Node } from "#engine/node";
import { screenReveal } from "#engine/screen_reveal";
import { getGuildBossHealth } from "#scripts/battle/definitions/guild_boss_facts";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import { BOSS_TICKET_ID, GuildPosition, GuildText } from "#scripts/game_data/rules/guild_rules";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { ActTimeType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { GuildManager } from "#scripts/guild/gamedata_guild";
import { gamedata_guild_mastery as science } from "#scripts/guild/gamedata_guild_mastery";
import type { GuildApplicationWindow } from "#scripts/guild/guild_application_window";
import type { GuildBossFightView } from "#scripts/guild/guild_boss_fight_view";
import type { GuildBossMainWindow } from "#scripts/guild/guild_boss_main_window";
import type { GuildBossPageWindow } from "#scripts/guild/guild_boss_page_window";
import type { GuildBossWinWindow } from "#scripts/guild/guild_boss_win_window";
import { type GuildChangeTipWindow, GuildEdit } from "#scripts/guild/guild_change_tip_window";
import type { GuildCreateWindow } from "#scripts/guild/guild_create_window";
import { GuildDetailsItem } from "#scripts/guild/guild_details_item";
import type { GuildDetailsWindow } from "#scripts/guild/guild_details_window";
import { getRemainingHealth } from "#scripts/guild/guild_display";
import type { GuildListWindow } from "#scripts/guild/guild_list_window";
import { GuildLogItem } from "#scripts/guild/guild_log_item";
import type { GuildLogWindow } from "#scripts/guild/guild_log_window";
import type { GuildManageWindow } from "#scripts/guild/guild_manage_window";
import type { GuildMasteryView } from "#scripts/guild/guild_mastery_window";
import type { GuildSettingWindow } from "#scripts/guild/guild_setting_window";
import type { GuildGvgSignupWindow } from "#scripts/guild_war/week/guild_gvg_signup_window";
import { AppConst } from "#scripts/protocol/app_const";
import { getOrCreateStack } from "#server/game/bag";
import { pushGuildChanges } from "#server/game/guild/guild_changes";
import { addMember, decideApplication, GuildNewsText, removeMember } from "#server/game/guild/guild_members";
import { addGuildLog, editGuild, findGuild, type Guild } from "#server/game/guild/guild_store";
import { GEM_ID } from "#server/game/items";
import { createPlayer } from "#server/game/new_player";
import type { Player } from "#server/game/player";
import { sendRequest } from "../server/game/new_player";
import { GUILD_BOSS_TICKET_ID, GUILD_COIN_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, type RealServices, resetGame } from "../support/real_services";

let game: OpenGame;
let player: Player;
let friend: Player;
let services: RealServices;
let change: Play["change"];

beforeAll(async () => {
  game = await openGame();
  ({ player, services, change } = await playUnlockedGame(game));
  friend = createPlayer(services.players, 2002);
  for (const { record } of [player, friend]) record.MineManager.Deep = 80;
  for (const prop of [player.record.AttackProp, player.record.HpProp]) prop.Level = 3000;
  services.service.settleOnlinePlayers();
  await game.play(3);
}, 60_000);

let tips: ReturnType<typeof vi.spyOn>;
beforeEach(async () => {
  await resetGame(game);
  // Begin without a guild, and with enough gems to found one.
  await change(() => {
    for (const request of ["GuildLeave", "GuildDisband"] as const) sendRequest(player, request);
    for (const { record } of [player, friend]) record.GuildManager.NextJoinTime = 0;
    getOrCreateStack(player.record, GEM_ID).Count = 1_000_000;
  });
  tips = vi.spyOn(GF, "showTip").mockReturnValue(undefined as never);
});

const open = <Window extends Component>(name: string, param?: unknown) =>
  game.openWindow<Window>(name as never, param);
/** Confirms the question in the message box. */
const confirm = async () => {
  const box = await game.findWindow<Component>("msg_box_window");
  await game.tapAndWait(box.node.find("window.right:but"));
};
const getLastTip = () => tips.mock.calls.at(-1)?.[0];

/** Founds the player's guild on the server, with these other members. */
async function createOwnGuild(...others: Player[]) {
  await change(() => {
    sendRequest(player, "GuildCreate", { IconId: 1, JoinType: 2, JoinCondition: 1 });
    const guild = editGuild(services.players, player.record.GuildManager.GuildId) as Guild;
    for (const { id } of others) addMember(services.players, guild, id);
  });
  void GuildManager.c2sGetMyGuildData();
  await game.play(0.2);
}

it("without a guild, the client sends no requests, and the player has no rights", async () => {
  expect(GuildManager.isJoinGuild()).toBe(false);
  expect(GuildManager.getCurBossId()).toBe(1);
  expect(GuildManager.isPresident()).toBe(false);
  expect(GuildManager.isAuthority()).toBe(false);
  expect(GuildManager.isRed()).toBe(false);
  await change(() => player.push("GuildSynData", { Buff: encodeSnapshot({ 1: "Owls" }) }));
  expect(GuildManager.gameGuildInfo).toBeUndefined();
  expect(GuildManager.formatName("12345678")).toBe("12345678");
  expect(GuildManager.formatName("123456789")).toBe("12345678...");
});

it("guilds are listed, found by their ID, and joined", async () => {
  const window = await open<GuildListWindow>("guild_list_window");
  await game.waitUntil(() => window.list.itemInitCompleted);
  expect(window.none.active).toBe(false);
  await game.tapAndWait(window.node.find("search"));
  expect(getLastTip()).toBe("i18n_910");
  window.editBox.text = "900x001";
  window.onTyped();
  expect(window.editBox.text).toBe("900001");
  await game.tapAndWait(window.node.find("search"));
  await game.waitUntil(() => window.list.itemInitCompleted);
  expect(window.list.getCellDatalist()).toHaveLength(1);
  await game.tapAndWait(window.refreshButton.node);
  expect(window.refreshButton.interactable).toBe(false);
  await game.play(3.2);
  expect(window.refreshButton.interactable).toBe(true);
  window.editBox.text = "900001";
  await game.tapAndWait(window.node.find("search"));
  await game.waitUntil(() => window.list.itemInitCompleted);
  const join = window.list.cellItemList[0].find("join") as Node;
  // The guild is full until some members leave.
  const guild = editGuild(services.players, 900_001) as Guild;
  const { members } = guild;
  const memberEntries = Array.from({ length: 50 }, (_, index) => [
    5000 + index,
    Object.values(members).at(-1),
  ]);
  guild.members = { ...members, ...Object.fromEntries(memberEntries) };
  await game.tapAndWait(join);
  expect(getLastTip()).toBe("i18n_883");
  expect(join.active).toBe(false);
  guild.members = members;
  await game.tapAndWait(window.node.find("search"));
  await game.tapAndWait(join);
  expect(player.record.GuildManager.GuildId).toBe(900_001);
  expect(window.isShow).toBe(false);
  await change(() => sendRequest(player, "GuildLeave"));
  expect(GuildManager.isJoinGuild()).toBe(false);
  expect(GuildManager.gameGuildInfo).toBeUndefined();
});

it.each(["guild_list_window", "guild_create_window"])(
  "%s closes when a guild accepts the player's application",
  async (name) => {
    const window = await open<GuildListWindow | GuildCreateWindow>(name);
    await change(() => sendRequest(player, "GuildJoin", { GuildId: 900_002 }));
    expect(window.isShow).toBe(true);
    const guild = editGuild(player.players, 900_002) as Guild;
    await change(() => decideApplication(player.players, guild, player.id, true));
    expect(GuildManager.isJoinGuild()).toBe(true);
    expect(window.isShow).toBe(false);
  },
);

it.each(["never", "before", "immediately"])(
  "an accepted player has the guild's data without opening its page (connection lost: %s)",
  async (disconnection) => {
    await change(() => sendRequest(player, "GuildJoin", { GuildId: 900_002 }));
    if (disconnection === "before") services.disconnect();
    decideApplication(player.players, editGuild(player.players, 900_002) as Guild, player.id, true);
    services.service.deliver();
    if (disconnection === "immediately") services.disconnect();
    await game.play(1.5);
    if (disconnection !== "never") services.reconnect();
    await game.play(0.5);
    expect(GuildManager.gameGuildInfo?.GuildId).toBe(900_002);
  },
);

it("a guild is founded with its icon and its rules", async () => {
  const window = await open<GuildCreateWindow>("guild_create_window");
  getOrCreateStack(player.record, GEM_ID).Count = 999;
  await change(() => {});
  const create = window.node.find("bg.create");
  await game.tapAndWait(create);
  expect(getLastTip()).toBe("i18n_729");
  getOrCreateStack(player.record, GEM_ID).Count = 1000;
  await change(() => {});
  await game.tapAndWait(window.icons.children[3]);
  const tapArrow = (name: string) => game.tapAndWait(window.node.find(`bg.con_layer.${name}`));
  await tapArrow("join_type_left");
  await tapArrow("join_con_left");
  expect(window.choice.type).toBe(2);
  expect(window.choice.condition).toBe(3);
  await tapArrow("join_con_right");
  await game.tapAndWait(create);
  await confirm();
  const guild = findGuild(services.players, player.record.GuildManager.GuildId);
  expect(guild?.icon).toBe(4);
  expect(guild?.joinType).toBe(2);
  expect(guild?.joinCondition).toBe(1);
  expect(tips.mock.calls).toEqual(expect.arrayContaining([["i18n_897"]]));
  expect(window.isShow).toBe(false);
});

it("applicants are shown immediately, and accepted one by one", async () => {
  friend.record.timeManger.LastOfflineTime = Math.floor(clock.now() / 1000);
  await createOwnGuild();
  const { GuildId } = player.record.GuildManager;
  const stranger = createPlayer(services.players, 2003);
  stranger.record.MineManager.Deep = 80;
  for (const applicant of [friend, stranger])
    await change(() => sendRequest(applicant, "GuildJoin", { GuildId }));
  expect(isLit(RedDotKey.GuildApplication)).toBe(true);
  expect(GuildManager.gameGuildInfo?.ApplyMembers.size).toBe(2);
  const window = await open<GuildApplicationWindow>("guild_application_window");
  await game.waitUntil(() => window.list.itemInitCompleted);
  const tapButton = (button: string) => game.tap(window.list.cellItemList[0].find(button) as Node);
  // The second tap follows too quickly to be meant for the next applicant.
  for (let taps = 0; taps < 2; taps++) {
    tapButton("agree");
    await game.play(0.3);
  }
  expect(getLastTip()).toBe("i18n_884");
  expect(friend.record.GuildManager.GuildId).toEqual(GuildId);
  expect(stranger.record.GuildManager.GuildId).toBe(0);
  expect(GuildManager.gameGuildInfo?.ApplyMembers.size).toBe(1);
  tapButton("igonr");
  await game.play(1);
  expect(window.none.active).toBe(true);
  expect(isLit(RedDotKey.GuildApplication)).toBe(false);

  const details = await open<GuildDetailsWindow>("guild_details_window", GuildManager.gameGuildInfo);
  await game.waitUntil(() => details.list.itemInitCompleted);
  const rows = details.list.cellItemList.map(
    (cell) => cell.getComponent(GuildDetailsItem) as GuildDetailsItem,
  );
  expect(rows.map(({ jobLabel, manageButton }) => [jobLabel.text, manageButton.active])).toEqual([
    ["Leader", false],
    ["Member", true],
  ]);
  expect(rows[1].time.text).toBe("Just Now");
});

it("a leader sees what another leader decides about the same member", async () => {
  await createOwnGuild(friend);
  const guild = editGuild(services.players, player.record.GuildManager.GuildId) as Guild;
  const window = await open<GuildManageWindow>("guild_manage_window", friend.id);
  const decide = (work: () => void) =>
    change(() => {
      work();
      pushGuildChanges(services.players, guild.id);
    });
  const getShownRights = () => [
    window.jobLabel.text,
    window.promoteButton.active,
    window.demoteButton.active,
  ];
  const before = getShownRights();
  await decide(() => {
    guild.members[friend.id].position = GuildPosition.Vice;
  });
  expect(before).toEqual(["Member", true, false]);
  expect(getShownRights()).toEqual(["Co-Leader", false, true]);
  await decide(() => removeMember(services.players, guild, friend.id));
  expect(window.isShow).toBe(false);

  // The player is no longer the president.
  const settings = await open<GuildSettingWindow>("guild_setting_window");
  const ownMember = guild.members[player.id];
  await decide(() => {
    ownMember.position = GuildPosition.Member;
  });
  expect(settings.isShow).toBe(false);
  ownMember.position = GuildPosition.President;
});

it("a sign-in is rewarded once a day", async () => {
  await createOwnGuild();
  expect(isLit(RedDotKey.GuildSign)).toBe(true);
  const window = await open<GuildDetailsWindow>("guild_details_window", GuildManager.gameGuildInfo);
  const coins = getOrCreateStack(player.record, GUILD_COIN_ID).Count;
  await game.tapAndWait(window.node.find("window.doors.sign.inner:but"));
  await game.findWindow("reward_show_window");
  expect(getOrCreateStack(player.record, GUILD_COIN_ID).Count - coins).toBe(20);
  expect(isLit(RedDotKey.GuildSign)).toBe(false);
});

it("names are shown as typed, and can't pass for the game's own texts", async () => {
  player.record.UgcManager.editGuildNameCnt = 0;
  await createOwnGuild();
  const window = await open<GuildChangeTipWindow>("guild_change_tip_window", GuildEdit.Name);
  expect(window.cost.text).toBe("Free for the first time");
  expect(window.diamond.active).toBe(false);
  const save = window.node.find("name_view.btn");
  for (const [typed, tip] of [
    ["  ", "i18n_888"],
    ["i18n_123", "i18n_1079"],
  ]) {
    window.nameBox.text = typed;
    await game.tapAndWait(save);
    expect(getLastTip()).toBe(tip);
  }
  const { guildName } = GuildManager;
  for (const [typed, name] of [
    [" i18n_123", guildName],
    ["<b>Owls, (we)", "<b>Owls, (we)"],
  ]) {
    window.nameBox.text = typed;
    await game.tapAndWait(save);
    await confirm();
    expect(GuildManager.guildName).toBe(name);
  }
  expect(getLastTip()).toBe("i18n_891");
  expect(GuildManager.guildName).toBe("<b>Owls, (we)");

  const notice = await open<GuildChangeTipWindow>("guild_change_tip_window", GuildEdit.Notice);
  await game.play(1.2);
  expect(notice.noticeButton.interactable).toBe(false);
  expect(notice.time.text).toEqual(expect.stringMatching(/^59:/));
  const log = await open<GuildLogWindow>("guild_log_window");
  const [today] = log.content.getComponentsInChildren(GuildLogItem);
  expect(today.log.text.split("\n")[0]).toContain("<b>Owls, (we)");
  expect(new GuildLogItem().getStrLen("ab公会☀")).toBe(4);
  const days = log.content.children.length;
  log.onShow();
  expect(log.content.children).toHaveLength(days);

  // A name that looks like a text key is still a name.
  const guild = editGuild(services.players, player.record.GuildManager.GuildId) as Guild;
  await change(() => {
    guild.name = "i18n_27";
    addGuildLog(guild, GuildNewsText.joined, "Mole");
    pushGuildChanges(services.players, guild.id);
  });
  const [lastDay] = log.content.getComponentsInChildren(GuildLogItem);
  expect(lastDay.log.text.split("\n")[0], "the open log shows new entries").toContain("Mole");
  const again = await open<GuildChangeTipWindow>("guild_change_tip_window", GuildEdit.Name);
  expect(again.nameBox.text).toBe("i18n_27");
});

it("members see each other's changes immediately, even after a lost connection", async () => {
  await createOwnGuild();
  const { GuildId } = player.record.GuildManager;
  getOrCreateStack(player.record, GEM_ID).Count = 50_000;
  await change(() => sendRequest(player, "GuildSetting", { Name: "Cats", Fields: GuildText.Name }));
  expect(GuildManager.guildName).toBe("Cats");
  services.disconnect();
  (editGuild(services.players, GuildId) as Guild).notice = "While you were away";
  pushGuildChanges(services.players, GuildId);
  await game.play(2);
  services.reconnect();
  await game.waitUntil(() => GuildManager.gameGuildInfo?.Notice === "While you were away");
});

it("members fight the boss together, even after a lost connection, and each fight has a result", async () => {
  await createOwnGuild();
  const sendMsg = vi.spyOn(core.TCP, "sendMsg").mockReturnValue();
  const window = await open<GuildBossMainWindow>("guild_boss_main_window");
  await game.tapAndWait(window.challengeButton);
  expect(getLastTip()).toBe("i18n_879");
  sendMsg.mockRestore();
  services.disconnect();
  await game.play(1.5);
  services.reconnect();
  await game.play(1);
  expect(window.percent.text).toBe("100%");
  expect(window.ownCell.none.active).toBe(true);
  expect(window.challengeText.text).toContain("4/4");
  // The guild's page closes for the fight, but the hall doesn't become visible in between.
  const hidden: boolean[] = [];
  Notifier.listen(GameEventType.ENTER_INSTANCE, () => hidden.push(screenReveal.isDisplayFrozen), hidden);
  const start = window.challengeButton;
  game.tap(start);
  await game.tapAndWait(start);
  const view = (await game.waitUntil(() => {
    const found = GameViewFactory.findView("guild_boss_fight_view")[0]?.getMainComp();
    return found?.isShow ? found : undefined;
  })) as unknown as GuildBossFightView;
  await game.waitUntil(() => FightManager.isInFighting);
  expect(hidden).toEqual([true]);
  const losses: number[] = [];
  Notifier.listen(FightEventType.GUILD_BOSS_DAMAGED, (loss: number) => losses.push(loss), view);
  expect(FightManager.getCurrentType()).toEqual(AppConst.GuildBossType);
  expect(view.dungeons.active).toBe(false);
  const result = await game.waitUntil(() => {
    const found = ViewFactory.findView("guild_boss_win_window")[0]?.getMainComp() as
      | GuildBossWinWindow
      | undefined;
    return found?.isShow ? found : undefined;
  });
  const boss = new GameEntity.GuildBossRecord();
  boss.MsgReadFromBuffer(sendRequest(player, "GuildBossRecordInfo", { BossId: 1 }).Data);
  expect(boss.TotalDamage).toBeGreaterThan(0);
  // The boss's health bar falls gradually, to about the value on the server.
  const lossShares = [losses[0], losses.at(-1) ?? 0].map((loss) => loss / boss.TotalDamage);
  expect(lossShares[0]).toBeLessThan(0.1);
  expect(lossShares[1]).toBeGreaterThan(0.8);
  expect(lossShares[1]).toBeLessThan(1.05);
  expect(GuildManager.gameGuildInfo?.GuildExpeditionBossManager.CurBossTotalDamage).toBe(boss.TotalDamage);
  expect(result.count.text).toBe("+20");
  expect(getOrCreateStack(player.record, GUILD_BOSS_TICKET_ID).Count).toBe(3);
  expect(view.isShow).toBe(false);
  await game.waitUntil(() => FightManager.getCurrentType() === AppConst.MainFieldType);
}, 90_000);

it("a boss who has lost exactly all health stays down until the next hit", () => {
  const shown = [0, 0.5, 1, 1.5].map((part) => getRemainingHealth(1, part * getGuildBossHealth(1)));
  expect(shown).toEqual([
    { isUpAgain: false, fraction: 1 },
    { isUpAgain: false, fraction: 0.5 },
    { isUpAgain: false, fraction: 0 },
    { isUpAgain: true, fraction: 0.5 },
  ]);
});

it("a fight costs nothing if its screen doesn't open, or is replaced by a page of the hall", async () => {
  await createOwnGuild();
  const tickets = getOrCreateStack(player.record, GUILD_BOSS_TICKET_ID).Count;
  const window = await open<GuildBossMainWindow>("guild_boss_main_window");
  const showView = vi.spyOn(GameViewFactory, "showView").mockReturnValue();
  await game.tapAndWait(window.challengeButton);
  await game.waitUntil(() => showView.mock.calls.length > 0);
  await game.play(1);
  expect(FightManager.getCurrentType()).toEqual(AppConst.MainFieldType);
  expect(window.isShow).toBe(true);
  showView.mockRestore();
  await game.tapAndWait(window.challengeButton);
  await game.waitUntil(() => FightManager.getCurrentType() === AppConst.GuildBossType);
  Jump.to(JumpTarget.PersonalView);
  await game.waitUntil(() => FightManager.getCurrentType() === AppConst.MainFieldType);
  expect(getOrCreateStack(player.record, GUILD_BOSS_TICKET_ID).Count).toBe(tickets);
});

it("the player can leave a fight whose result was lost", async () => {
  await createOwnGuild();
  GameViewFactory.showView("guild_boss_fight_view", { callback() {} });
  const view = (await game.waitUntil(() => {
    const found = GameViewFactory.findView("guild_boss_fight_view")[0]?.getMainComp();
    return found?.isShow ? found : undefined;
  })) as unknown as GuildBossFightView;
  // The last hit is done, and the response to it is on its way.
  const decided = vi.spyOn(FightManager, "isDecided").mockReturnValue(true);
  view.onClickRunAway();
  expect(view.isShow).toBe(true);
  decided.mockRestore();
  FightManager.isInFighting = false;
  await game.tapAndWait(view.runAwayButton);
  expect(view.isShow).toBe(true);
  await game.waitUntil(() => {
    FightManager.isInFighting = false;
    view.onClickRunAway();
    return !view.isShow;
  });
});

it("the war's badge is lit for members who can sign up, and later for those who have", async () => {
  await createOwnGuild();
  const war = bus.GameDataGVG;
  const now = ServerTime.getServerTime();
  let begins = now;
  vi.spyOn(war, "isServerOpen").mockReturnValue(true);
  vi.spyOn(war, "getGvgParamValue").mockReturnValue(0);
  // The sign-up lasts one hour, and the war begins an hour after it.
  vi.spyOn(war, "convertTimeNode2ActTime").mockImplementation((phase) => {
    const startTs = begins + (phase === GVGTimeNodeType.Signup ? 0 : 2 * TIME_ONE_HOUR_SEC);
    const delaySeconds = phase === GVGTimeNodeType.GVGEnd ? TIME_ONE_HOUR_SEC : 0;
    return {
      timeType: ActTimeType.BEGIN_END,
      startTs: startTs + delaySeconds,
      duration: TIME_ONE_HOUR_SEC,
      endTs: startTs + TIME_ONE_HOUR_SEC,
    };
  });
  const ownMember = GuildManager.gameGuildInfo?.Members.get(player.id);
  const checkBadge = async (start: number, signedUp: boolean) => {
    begins = start;
    Object.assign(ownMember ?? {}, {
      MemGVGSignupTime: signedUp ? 1000 * now : 1000 * (now - 8 * TIME_ONE_DAY_SEC),
    });
    await GuildManager.checkGvgRed();
    return GuildManager.isGvgRed();
  };
  const cases = [
    now - 10,
    now - 1.5 * TIME_ONE_HOUR_SEC,
    now - 2.5 * TIME_ONE_HOUR_SEC,
    now - 4 * TIME_ONE_HOUR_SEC,
  ];
  const notifications: boolean[][] = [];
  for (const start of cases)
    notifications.push([await checkBadge(start, false), await checkBadge(start, true)]);
  expect(notifications).toEqual([
    [true, false],
    [false, false],
    [false, true],
    [false, false],
  ]);
  vi.mocked(war.getGvgParamValue).mockReturnValue(1e9);
  expect(await checkBadge(now, false)).toBe(false);
});

it("techniques are learned stage by stage, and can be refunded", async () => {
  await createOwnGuild();
  getOrCreateStack(player.record, GUILD_COIN_ID).Count = 100;
  getOrCreateStack(player.record, GEM_ID).Count = 10;
  await change(() => {});
  vi.spyOn(science, "getTechnoBreakState").mockReturnValue(false);
  const window = await open<GuildMasteryView>("guild_mastery_window");
  expect(science.selectMasteryPointId[1]).toBe(1011);
  expect(science.isLocked(1021)).toBe(true);
  await game.tapAndWait(window.lock);
  expect(window.commonTab.isChecked, "a locked tree does not open").toBe(true);
  const strengthen = window.detail.strengthenButton;
  const reset = window.detail.resetButton;
  await game.tapAndWait(reset);
  expect(getLastTip()).toBe("i18n_918");
  for (let stage = 1; stage <= 5; stage++) await game.tapAndWait(strengthen);
  expect(science.getMasteryPointStage(1011)).toBe(5);
  expect(science.isLocked(1021)).toBe(false);
  expect(strengthen.active).toBe(false);
  expect(window.detail.effectLabel.text).toBe("ATK +25%");
  await game.tapAndWait(reset);
  await confirm();
  expect(science.getMasteryPointStage(1011)).toBe(0);
  expect(getOrCreateStack(player.record, GUILD_COIN_ID).Count).toBe(100);
});

it("the next boss appears even while the player looks at the previous one", async () => {
  await createOwnGuild();
  await change(() => {
    const guild = editGuild(player.players, player.record.GuildManager.GuildId) as Guild;
    guild.bosses[guild.bossId] = { damage: 0, killer: player.id, hits: {} };
    getOrCreateStack(player.record, BOSS_TICKET_ID).Count = 0;
  });
  const window = await open<GuildBossMainWindow>("guild_boss_main_window");
  const list = await open<GuildBossPageWindow>("guild_boss_page_window");
  const getShownBoss = () => [window.bossNumberLabel.text, window.challengeText.text];
  expect(getShownBoss()).toEqual(["1", "Challenge\n0/4"]);
  game.clock.advance(1000 * TIME_ONE_DAY_SEC);
  services.service.settleOnlinePlayers();
  await game.play(1);
  expect(getShownBoss()).toEqual(["2", "Challenge\n4/4"]);
  expect(list.list.getCellDatalist()).toEqual([2, 1]);
});

it("when the president closes the guild, all members leave it", async () => {
  await createOwnGuild(friend);
  const war = await open<GuildGvgSignupWindow>("guild_gvg_signup_window");
  const window = await open<GuildDetailsWindow>("guild_details_window", GuildManager.gameGuildInfo);
  await game.tapAndWait(window.disbandButton);
  await confirm();
  expect(GuildManager.isJoinGuild()).toBe(false);
  expect(friend.record.GuildManager.GuildId).toBe(0);
  expect(window.isShow).toBe(false);
  expect(war.isShow).toBe(false);
  expect(getLastTip()).toBe("i18n_31710029");
});
