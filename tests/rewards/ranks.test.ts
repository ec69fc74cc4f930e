import { beforeEach, expect, it } from "vitest";
import type { Label } from "#engine/widgets/label";
import { I18N } from "#scripts/client_core/texts/i18n";
import { GameDataRankList, type ProgressEntry } from "#scripts/commons/ranks/gamedata_rank_list";
import { Const } from "#scripts/global/definitions/const2";
import { GuideManager } from "#scripts/guide/guide_manager";
import type { GuildRankListItem } from "#scripts/rewards/guild_rank_list_item";
import type { RankListItem } from "#scripts/rewards/rank_list_item";
import type { RankListWindow } from "#scripts/rewards/rank_list_window";
import { type OpenHall, openHall } from "../hall/open_hall";

const OWN_ID = 7;
const STAGE_ID = 220101021;
const NO_PROGRESS = 0;
const NO_TITLE_ID = 11142000;
const TITLE_ID = 11142001;

let hall: OpenHall;

const createEntry = (Uid: number, fields: Partial<ProgressEntry> = {}): ProgressEntry => ({
  Uid,
  Progress: STAGE_ID,
  UpdateTime: 0,
  FightProp: 0,
  ImageUrl: "",
  Name: `Player ${Uid}`,
  BlopId: 0,
  GloopImage: "",
  UsingAvatar: 0,
  UsingTitle: NO_TITLE_ID,
  WingGroupId: 0,
  MountId: 0,
  ...fields,
});

const createGuild = (GuildId: number, GuildName = "Moles") => ({
  GuildId,
  GuildName,
  GuildIcon: 0,
  GuildLevel: 3,
  GuildFp: 12_345,
  PresidentRoleId: 1,
  PresidentName: "",
  PresidentBlopId: 0,
  PresidentUsingTitle: 0,
  PresidentFashionId: 0,
  PresidentWingId: 0,
  PresidentMountId: 0,
});

function setRanking(players: ProgressEntry[], ownRank: number) {
  const self = players[ownRank - 1] ?? createEntry(OWN_ID);
  Object.assign(GameDataRankList, { _rankInfo: players, _selfIdx: ownRank, _selfRankInfo: self });
  Object.assign(GameDataRankList, { _rankFpInfo: [], _selfGuildIdx: 0, _selfRankFpInfo: null });
}

async function open() {
  const window = await hall.openWindow<RankListWindow>("rank_list_window");
  await hall.waitUntil(() => window.list.itemInitCompleted);
  return window;
}

const getTopNames = ({ topPlayers }: RankListWindow) =>
  topPlayers.map(({ none, nameLabel }) => (none.active ? "" : nameLabel.text));

const createPlayers = (count: number) =>
  Array.from({ length: count }, (_, index) => createEntry(index + 101));

beforeEach(async () => {
  hall = await openHall();
  // Skip the guide, which would catch the taps.
  GuideManager.skipGudie();
});

it.each([
  { count: 0, place: 0, names: ["", "", ""], rows: 0, own: "1000+" },
  { count: 2, place: 0, names: ["Player 101", "Player 102", ""], rows: 0, own: "1000+" },
  { count: 3, place: 3, names: ["Player 101", "Player 102", "Player 103"], rows: 0, own: "3" },
  { count: 40, place: 12, names: ["Player 101", "Player 102", "Player 103"], rows: 37, own: "12" },
])("ranks $count players", async ({ count, place, names, rows, own }) => {
  setRanking(createPlayers(count), place);
  const window = await open();
  expect(getTopNames(window)).toEqual(names);
  expect(window.list.cellDatalist?.length).toEqual(rows);
  expect(window.ownRow.rank.text).toEqual(own);
  if (rows === 0) return;
  const first = window.list.cellItemList[0].getComponent<RankListItem>("rank_list_item");
  expect(first?.rank.text).toBe("4");
  expect(first?.nameLabel.text).toBe("Player 104");
  window.onClickLocation();
  const top = window.list.getScrollOffset().y;
  window.list.scrollToIndexItem(place - 4);
  expect(top).toBeGreaterThan(0);
  expect(window.list.getScrollOffset().y).toEqual(top);
});

it("shows a player's name, title and progress in their row", async () => {
  setRanking([], 0);
  const { ownRow } = await open();
  const readRow = (entry: Partial<ProgressEntry>) => {
    ownRow.updateView(0, createEntry(1, entry), 4);
    const { nameLabel, colorProgress, progress } = ownRow;
    return [nameLabel.text, nameLabel.node.y, colorProgress.text, colorProgress.color, progress.text];
  };
  expect(readRow({})).toEqual(["Player 1", 0, "Normal", "#6FCB3C", "1-2"]);
  expect(readRow({ UsingTitle: TITLE_ID })[1]).toBe(-25);
  expect(readRow({ Name: "" })[0]).toBe("Cool Gloop");
  // Names aren't used as text keys, and shortening them doesn't split an emoji.
  expect(readRow({ Name: "i18n_27" })[0]).toBe("i18n_27");
  expect(readRow({ Name: `${"🍡".repeat(Const.NameLimitLength - 1)}🇧🇷` })[0]).toMatch(/🍡\.\.\.$/u);
  expect(readRow({ Progress: NO_PROGRESS }).slice(2)).toEqual(["", "#ffffff", " "]);
});

it("shows the guilds on the second tab", async () => {
  setRanking(createPlayers(5), 5);
  const window = await open();
  const tapGuildTab = () => hall.tap(window.node.find("window.bottom_bg.toggleGroup.Toggle2") as never);
  const ownRow = window.ownGuildRow as GuildRankListItem;
  tapGuildTab();
  expect(getTopNames(window)).toEqual(["", "", ""]);
  expect(ownRow.none.active).toBe(true);
  expect(window.selfItem.active).toBe(false);

  const guilds = [createGuild(1, "Twelve Moles"), createGuild(2), createGuild(3), createGuild(4)];
  Object.assign(GameDataRankList, { _rankFpInfo: guilds, _selfGuildIdx: 4, _selfRankFpInfo: guilds[3] });
  await hall.play(0.4);
  window.onShow();
  tapGuildTab();
  await hall.waitUntil(() => window.list.itemInitCompleted);
  expect(getTopNames(window)).toEqual(["Twelve Mol...", "Moles", "Moles"]);
  expect(ownRow.none.active).toBe(false);
  expect(ownRow.rank.text).toBe("4");
  expect(ownRow.powerLabel.text).toBe("12.34A");
  const row = window.list.cellItemList[0].find("g_name:lab")?.getComponent<Label>("Label");
  expect(row?.text).toBe("Moles");
  I18N.setLang("zh");
  window.topPlayers[0].initFpData(0, guilds[0]);
  expect(getTopNames(window)[0]).toBe("Twelv...");
  I18N.setLang("en");
});
