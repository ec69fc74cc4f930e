import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import type { Handlers } from "../handler";
import { getPlayerDirectory } from "../inhabitants/player_directory";
import type { Player } from "../player";
import { requireInteger } from "../request_error";
import { editHome, readHome } from "./territory_homes";
import { getLandPlayerInfo } from "./territory_players";
import { findReplay } from "./territory_replays";

/** Encodes the player's reports. The report with the ID `openedId` includes its replay. */
function encodeReports(player: Player, openedId = 0) {
  const { players, id } = player;
  const reportInfos = (readHome(players, id)?.reports ?? []).map(({ id: ID, type, at, other, isRead }) => {
    const person = getPlayerDirectory(players).find(other);
    const report = Object.assign(new GameEntity.GameDomainReport(), person && getLandPlayerInfo(person), {
      ID,
      Type: type,
      ReportTime: at,
      Read: Number(isRead),
    });
    const fight = findReplay(player, ID);
    // The client offers a replay if the report contains a gloop. One gloop is enough. For a whole line-up,
    // the server would have to load the person's record.
    if (fight && person) report.GloopIds.add(0, person.summary.leader.gloop);
    if (fight && ID === openedId) report.Content = fight;
    return [ID, report.MsgWriteAll()];
  });
  return encodeSnapshot(Object.fromEntries(reportInfos));
}

/** Returns a filter for the requested reports: one by ID, or all for ID 0. */
const createIdFilter = (value: unknown) => (report: { id: number }) =>
  !requireInteger(value) || report.id === requireInteger(value);

export const handlers: Handlers = {
  DomainQueryReports: (player) => ({ Data: encodeReports(player) }),

  DomainReportRead(player, { ReportId }) {
    for (const report of editHome(player).reports.filter(createIdFilter(ReportId))) report.isRead = true;
    return { Data: encodeReports(player, requireInteger(ReportId)) };
  },

  /** Deletes a report, or all read ones for ID 0. */
  DomainReportDel(player, { ReportId }) {
    const home = editHome(player);
    const matchesId = createIdFilter(ReportId);
    home.reports = home.reports.filter(
      (report) => !matchesId(report) || (!requireInteger(ReportId) && !report.isRead),
    );
    return { Data: encodeReports(player) };
  },
};
