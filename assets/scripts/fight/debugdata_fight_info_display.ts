/** Switches on the figures that testers read: who dealt, took and healed how much. */
export const DebugFightInfo = {
  enableDebug: false,
  /** The last report between two players. */
  lastReport: undefined as unknown,

  handlePvpInfo(report: unknown) {
    DebugFightInfo.lastReport = report;
  },
};
