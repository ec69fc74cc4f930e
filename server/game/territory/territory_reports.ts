import { GameEntity } from "#scripts/entity/game_entity";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import type { Handlers } from "../handler";
import { playerDirectory } from "../inhabitants/player_directory";
import type { Player } from "../player";
import { requireInteger } from "../request_error";
import { editHome, readHome } from "./territory_homes";
import { landPlayerInfo } from "./territory_players";
import { fightOf } from "./territory_replays";

/** Encodes the player's reports. The one with the ID `opened` includes its fight. */
function reportsImage(player: Player, opened = 0) {
  const { players, id } = player;
  const images = (readHome(players, id)?.reports ?? []).map(({ id: ID, type, at, other, isRead }) => {
    const person = playerDirectory(players).find(other);
    const report = Object.assign(new GameEntity.GameDomainReport(), person && landPlayerInfo(person), {
      ID,
      Type: type,
      ReportTime: at,
      Read: Number(isRead),
    });
    const fight = fightOf(player, ID);
    // Clients offer to replay a fight if there is a gloop. One is enough, because a whole line-up would
    // require a record.
    if (fight && person) report.GloopIds.add(0, person.summary.leader.gloop);
    if (fight && ID === opened) report.Content = fight;
    return [ID, report.MsgWriteAll()];
  });
  return encodeSnapshot(Object.fromEntries(images));
}

/** ID 0 stands for all reports. */
const isMeant = (claim: unknown) => (report: { id: number }) =>
  !requireInteger(claim) || report.id === requireInteger(claim);

export const handlers: Handlers = {
  DomainQueryReports: (player) => ({ Data: reportsImage(player) }),

  DomainReportRead(player, { ReportId }) {
    for (const report of editHome(player).reports.filter(isMeant(ReportId))) report.isRead = true;
    return { Data: reportsImage(player, requireInteger(ReportId)) };
  },

  /** If all are to be deleted, unread ones stay. */
  DomainReportDel(player, { ReportId }) {
    const home = editHome(player);
    const isGone = isMeant(ReportId);
    home.reports = home.reports.filter(
      (report) => !isGone(report) || (!requireInteger(ReportId) && !report.isRead),
    );
    return { Data: reportsImage(player) };
  },
};
