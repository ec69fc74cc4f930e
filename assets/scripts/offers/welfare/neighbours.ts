import { neighbour } from "#scripts/client_core/modules/business";

export const funds = () => neighbour("FundManager");
