/* Interfaces of the parts that other features add to the hall. */

export interface HallChat {
  /** Shows the chat bar only next to fights that leave room for it. */
  showEnter(fightType: number): void;
}

export interface HallGuildTab {
  initGuildMainEntrance(): void;
}
