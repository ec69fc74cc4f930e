import { neighbour } from "#scripts/client_core/business";

/** Sells the pass of the guide funds; missing while its feature is. */
interface Funds {
  getChapterPassId(): string;
  bChapterByPass(): boolean;
}

export const funds = () => neighbour<Funds>("FundManager");
