import { neighbour } from "#scripts/client_core/modules/business";

export const introduction = () => neighbour("GameDataManager");
