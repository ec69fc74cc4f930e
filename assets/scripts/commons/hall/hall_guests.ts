/* What the hall asks of the parts that other features put into it. */

export interface HallChat {
  /** Shows the chat's strip only beside the fights that leave room for it. */
  showEnter(fightType: number): void;
}

export interface HallGuildTab {
  initGuildMainEntrance(): void;
}
